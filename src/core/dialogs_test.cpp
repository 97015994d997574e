/*
 * Plays through toasts, the busy overlay, message boxes, the back key and server errors with the
 * real templates, on a clock turned by hand. A test opens something, lets frames pass with Wait,
 * taps through the engine's input as a player would, and looks at nodes found by their paths. The
 * actions given to dialogs note their names in one list, so a test can check which ran and in what
 * order.
 */
#include "core/global_game_util.h"

#include <google/protobuf/descriptor.pb.h>
#include <google/protobuf/source_context.pb.h>
#include <gtest/gtest.h>

#include "core/android_back.h"
#include "core/localization.h"
#include "core/message_box.h"
#include "core/msg_hide_view.h"
#include "core/pop_ui_animation.h"
#include "core/room_hooks.h"
#include "core/shared_widgets.h"
#include "core/tips_message.h"
#include "core/ui_test.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/graphic.h"
#include "engine/image.h"
#include "engine/input.h"
#include "engine/text.h"

namespace cr {
namespace {

/// The real templates and texts.
class Dialogs : public UiTest {
protected:
    UIManager* ui;
    // The words of the Say actions that have run, in order.
    std::vector<std::string> heard;

    Dialogs() : ui(UIManager::Instance()) {
        // The fixture is built anew for each test, but a static is set once a process, so the
        // widgets are registered once.
        static const bool kOnce = (RegisterCoreWidgets(), true);
        (void)kOnce;
        EXPECT_TRUE(Localization::ChangeLanguage("eng"));
        TipsMessage::ClearTips();  // those of former tests that had no screen
    }
    // The action keeps the fixture and the bare pointer, so pass literals and do not let it run
    // after the test.
    Action Say(const char* what) {
        return [this, what] { heard.push_back(what); };
    }
    // Goes by the place on the screen, so whatever lies on top gets the touch; the tests of
    // closing views rely on that. Press and release need a frame each, so a tap takes 1/15 s.
    void Tap(Node* n) {
        ASSERT_TRUE(n);
        const Vec2 at = WorldToScreen(n, n->ToWorld(Vec3(n->GetRect().Center(), 0)));
        engine->GetInput().PointerDown(at);
        Frame();
        engine->GetInput().PointerUp(at);
        Frame();
    }
    // Null once the box is gone, so look it up again after each opening.
    Node* Box() { return ui->UiParent()->Find("comPopWindow_view"); }
    Node* Toast() { return Node::FindInScene("UGUI/Root/top_view/tips_msg/tipsMessage(Clone)/transNode"); }
    std::string ToastText() {
        return Toast() && Toast()->IsActive() ? Toast()->Find<Text>("content_txt")->GetText() : "";
    }
};

TEST_F(Dialogs, ToastsComeOneAtATime) {
    TipsMessage::Open("one", 1);
    TipsMessage::Open("two", 1);
    // The same words are still waiting, so this adds nothing: after 1.8 s "two" shows and no "one"
    // is left.
    TipsMessage::Open("one", 1);
    Wait(0.5);
    EXPECT_EQ(ToastText(), "one");
    // By now it has finished sliding in.
    EXPECT_NEAR(Toast()->GetLocalPosition().y, 0, .01f);
    Wait(0.8);
    EXPECT_EQ(ToastText(), "one");
    Wait(0.5);
    EXPECT_EQ(ToastText(), "two");
    EXPECT_FALSE(TipsMessage::IsHas("one"));

    // Closed while it slides in.
    Tap(Toast()->Find("btnClose_tr"));
    Wait(0.4);
    EXPECT_EQ(ToastText(), "");
    EXPECT_FALSE(TipsMessage::IsHas("two"));

    // What is no longer true goes, shown or not.
    for (const char* words : {"one", "two", "three"}) TipsMessage::Open(words);
    Wait(0.5);
    // "one" is on the screen and "two" still waits; both must go to make way for "three".
    for (const char* words : {"one", "two"}) TipsMessage::Withdraw(words);
    Wait(0.4);
    EXPECT_EQ(ToastText(), "three");
    TipsMessage::ClearTips();

    // A flood keeps the first and the latest.
    for (int i = 0; i < 100; ++i) TipsMessage::Open(std::to_string(i));
    EXPECT_TRUE(TipsMessage::IsHas("0") && TipsMessage::IsHas("99"));
    EXPECT_FALSE(TipsMessage::IsHas("50"));
    Frame();
    EXPECT_EQ(ToastText(), "0");
    TipsMessage::ClearTips();
    TipsMessage::Open("at once");
    Wait(0.1);
    EXPECT_EQ(ToastText(), "at once");
    // With true, this drops the toasts as well, and the next one must still appear.
    ui->CloseAll(true);
    Frame();
    EXPECT_FALSE(TipsMessage::IsHas("at once"));
    TipsMessage::Open("new");
    Wait(0.1);
    EXPECT_EQ(ToastText(), "new");

    // The scene changes under it: the same news come again.
    engine->ClearScene();
    MakeMainScene();
    Frame();
    // The words that were on the screen when the old scene went. If they were still remembered as
    // showing, this would be dropped as a duplicate.
    TipsMessage::Open("new");
    Wait(0.1);
    EXPECT_EQ(ToastText(), "new");
}

TEST_F(Dialogs, TheBusyOverlayHoldsWhileAnyRequestWaits) {
    MsgHideView::Create();
    auto* back = Node::FindInScene("UGUI/Root/MsgHideView/msg_hide_view(Clone)/back")->Get<Graphic>();
    // The overlay can be up while still clear; it counts as dark once its colour has some opacity.
    auto dark = [&] { return MsgHideView::IsShowing() && back->GetColor().a > 0; };
    MsgHideView::SetShow("a", "", true);
    MsgHideView::SetShow("b", "", true);
    // Darkening starts between 0.4 and 0.6 s after the first request.
    Wait(0.4);
    EXPECT_TRUE(MsgHideView::IsShowing());
    EXPECT_FALSE(dark());
    Wait(0.2);
    EXPECT_TRUE(dark());
    EXPECT_FALSE(back->GetNode()->Find<Text>("tips")->GetText().empty());
    // Requests are kept apart by name: with "a" done, "b" alone holds the overlay.
    MsgHideView::SetShow("a", "", false);
    Frame();
    EXPECT_TRUE(dark());
    MsgHideView::SetShow("b", "", false);
    Frame();
    EXPECT_FALSE(MsgHideView::IsShowing());
    EXPECT_FALSE(dark());

    // A short one never darkens; a forgotten one lets go by itself.
    MsgHideView::SetShow("a", "", true);
    Wait(0.4);
    EXPECT_FALSE(dark());
    // 14.4 s in all, and it still holds; a second later it has let go, though nobody ended the
    // request.
    Wait(14);
    EXPECT_TRUE(dark());
    Wait(1);
    EXPECT_FALSE(MsgHideView::IsShowing());
}

TEST_F(Dialogs, TheMessageBoxHasOneButtonOrTwo) {
    ui->OpenMessageBox("Title", "Content", Say("sure"));
    // Long enough for a box to open or close; the tests use it for both.
    Wait(0.4);
    Node* box = Box();
    EXPECT_EQ(box->Find<Text>("ViewNode_tr/contentNode/content_txt")->GetText(), "Content");
    // No label was given, so the default text stands on the button.
    EXPECT_EQ(box->Find<Text>("ViewNode_tr/btnSure_tr/sureLabel_txt")->GetText(), Localization::GetStr("SHARED_1"));
    EXPECT_FALSE(box->Find("ViewNode_tr/btnCancel_tr")->IsActive());
    // Alone it sits in the middle; with a second button it moves aside to 181.
    EXPECT_EQ(box->Find("ViewNode_tr/btnSure_tr")->GetLocalPosition().x, 0);
    ui->CloseAll(false);

    ui->OpenMessageBox("Title", "Content", Say("sure"), "Go", Say("cancel"), "Stay");
    Wait(0.4);
    box = Box();
    EXPECT_EQ(box->Find("ViewNode_tr/btnSure_tr")->GetLocalPosition().x, 181);
    EXPECT_EQ(box->Find<Text>("ViewNode_tr/btnCancel_tr/cancelLabel_txt")->GetText(), "Stay");
    Tap(box->Find("ViewNode_tr/btnClose_tr"));  // without an action of its own it cancels
    EXPECT_EQ(heard, (std::vector<std::string>{"cancel"}));
    Wait(0.4);
    EXPECT_FALSE(Box());
}

TEST_F(Dialogs, TheFirstTapDecides) {
    ui->OpenMessageBox("", "", Say("sure"), "", Say("cancel"), "", Say("close"));
    Wait(0.4);
    Node* box = Box();
    Tap(box->Find("ViewNode_tr/btnSure_tr"));
    // These three taps take six frames, 0.2 s, during which the closing box is still there to be
    // hit. None of them may add a second answer.
    for (const char* path : {"ViewNode_tr/btnSure_tr", "ViewNode_tr/btnCancel_tr", "ViewNode_tr/btnClose_tr"})
        Tap(box->Find(path));
    EXPECT_EQ(heard, (std::vector<std::string>{"sure"}));
    Wait(0.4);
    EXPECT_FALSE(Box());

    // Any other pop-up is covered while it closes.
    auto* pop = ui->OpenView("test_view");
    Wait(0.4);
    PopUIAnimation::Instance()->CloseAnimation(pop->GetNode(), Say("closed"));
    Tap(pop->GetNode()->Find("ViewNode_tr/bg/btn_tr"));
    Wait(0.4);
    // "sure" and "closed": the tap on the covered button did nothing, and closing by animation
    // alone leaves the view alive.
    EXPECT_EQ(heard.size(), 2u);
    EXPECT_TRUE(pop->IsAlive());

    // A view that was only hidden takes touches again when it is next shown.
    Ref<UIBase> again(pop);
    PopUIAnimation::Instance()->OpenAnimation(pop->GetNode());
    Wait(0.4);
    // Now the button works again and closes the view for good, which empties the reference.
    Tap(pop->GetNode()->Find("ViewNode_tr/bg/btn_tr"));
    Wait(0.5);
    EXPECT_FALSE(again);

    // What was never opened does not close.
    PopUIAnimation::Instance()->CloseAnimation(Node::Create("other"), Say("other"));
    Wait(0.5);
    EXPECT_EQ(heard.size(), 2u);
}

TEST_F(Dialogs, TheBackKeysQuestionOutlivesALogOut) {
    auto* box = AndroidBackMessageBox::Instance();
    // Takes keys and looks up the texts, while SetData below takes the words themselves.
    box->SetDataWithLocalKey("QUIT_GAME_01", "QUIT_GAME_02", "SHARED_9", "SHARED_10", Say("quit"), Say("stay"));
    EXPECT_EQ(box->title_txt->GetText(), Localization::GetStr("QUIT_GAME_01"));
    Wait(0.4);
    // The open box gets new words and actions in place, so "quit" can no longer be heard. An empty
    // second label hides that button.
    AndroidBackMessageBox::Instance()->SetData("", "Leave?", "Yes", "", Say("leave"), {});
    EXPECT_EQ(AndroidBackMessageBox::Instance(), box);
    EXPECT_EQ(box->ViewNode_tr->GetLocalScale().x, 1);  // it does not open again
    EXPECT_FALSE(box->NoBtn_tr->IsActive());

    // What a log-out does: views closed and both kinds of singletons released. The box and its
    // action must survive it.
    ui->CloseAll(false);
    SingleBase::ReleaseAll();
    MonoSingletonBase::ReleaseAll();
    // Fetched while the box surely exists, as the taps below start its closing.
    Node* node = box->GetNode();
    Tap(box->OkBtn_tr.Get());
    Tap(box->OkBtn_tr.Get());
    EXPECT_EQ(heard, (std::vector<std::string>{"leave"}));
    // Checked while the old box is still closing, so the new one cannot have the same address.
    EXPECT_NE(AndroidBackMessageBox::Instance(), box);
    Ref<Node> closing(node);
    Wait(0.4);
    EXPECT_FALSE(closing);
}

TEST_F(Dialogs, TheBackKeyClosesWhatIsInFront) {
    auto box = [this](const char* closed) {
        // The back key takes the cancel action, so "sure" must not turn up among the words heard.
        ui->OpenMessageBox("Title", "Content", Say("sure"), "Yes", Say(closed), "No");
    };
    box("first");
    box("second");
    Wait(0.4);
    AndroidBackMessageBox::Instance()->SetData("", "Quit?", "Yes", "No", Say("quit"), Say("stay"));
    Wait(0.4);
    // One press closes one box, the newest first; the pause lets it finish before the next press.
    for (int i = 0; i < 3; ++i) {
        AndroidBackInvoke::DoBack();
        Wait(0.5);
    }
    EXPECT_EQ(heard, (std::vector<std::string>{"stay", "second", "first"}));
    EXPECT_FALSE(Box());
    EXPECT_FALSE(Node::FindInScene("messagebox_model(Clone)"));
}

/// In all screens alike: where lines end.
TEST_F(Dialogs, TheCrossStandsOnOneSide) {
    Node* screen = Node::CreateRect("screen", ui->UiParent(), kDesignSize);
    std::vector<Node*> crosses;
    const std::function<void(Node*)> collect = [&](Node* n) {
        // At scale 0 all points of the node would fall together and the measuring below would mean
        // nothing.
        if (n->GetLocalScale().x == 0) n->SetLocalScale(1);  // it opens by growing
        auto* picture = n->Get<Image>();
        // Known by its picture, because the nodes' names differ from screen to screen.
        if (picture && picture->GetSprite() == engine->GetAssets().GetSprite("ui_atlas/common/icon_close"))
            crosses.push_back(n);
        for (Node* child : n->GetChildren())
            if (child->IsActive()) collect(child);
    };
    // To the right of the middle in English, to the left in Urdu, which is written from right to
    // left.
    for (auto [language, side] : {std::pair("eng", 1), std::pair("urd", -1)}) {
        ASSERT_TRUE(Localization::ChangeLanguage(language));
        size_t found = 0;
        for (const std::string& file : engine->GetAssets().List("prefab/ui")) {
            if (file.ends_with("game_emoji.lua")) continue;  // its cross folds it up, below
            // Templates are made by path without the ending. What yields no node is passed over.
            Node* view = engine->GetAssets().Make(file.substr(0, file.rfind('.')), screen);
            if (!view) continue;
            // Gives the layout a frame to settle before places are measured.
            Frame();
            crosses.clear();
            collect(view);
            const Node* drawer = view->Find("viewport_tr");  // the chat's, at one edge of the screen
            const Node* page = drawer ? drawer : view;
            // The sign turns both languages into one check: 300 right of the middle in English and
            // 300 left of it in Urdu both give 300.
            for (Node* cross : crosses)
                EXPECT_GT(
                    (page->ToLocal(cross->GetPosition()).x - page->GetRect().Center().x) * static_cast<float>(side),
                    100)
                    << language << " " << file;
            found += crosses.size();
            view->Destroy();
        }
        // Without this the test would pass even if no cross were found.
        EXPECT_GT(found, 20u);
    }
    // The language is shared by the whole process, so it is put back.
    Localization::ChangeLanguage("eng");
}

TEST_F(Dialogs, ServersRefuseInThePlayersWords) {
    LogLines lines;
    // Only 7 has a name here; 8 gets an empty one, so its toast below shows the bare number.
    RoomHooks::Get().net.messageName = [](int id) { return std::string(id == 7 ? "CMD_SEVEN" : ""); };
    // Code 0 is no error: nothing to handle.
    EXPECT_FALSE(GlobalGameUtil::SwitchTableErrorHandle(7, 0));
    EXPECT_TRUE(GlobalGameUtil::SwitchTableErrorHandle(7, 135));
    EXPECT_NE(lines.All().find("CMD_SEVEN:135"), std::string::npos);
    EXPECT_TRUE(TipsMessage::IsHas(Localization::GetStr("SERVER_ERROR_135")));
    GlobalGameUtil::PrintMsgError(8, 99);
    EXPECT_TRUE(TipsMessage::IsHas("8:99"));

    google::protobuf::SourceContext record;
    // Quotes in the value show that the printed JSON escapes them.
    record.set_file_name("\"a\"");
    GlobalGameUtil::PrintJson(record);
    EXPECT_NE(lines.All().find("{\n \"file_name\": \"\\\"a\\\"\"\n}\n"), std::string::npos) << lines.All();
    // A required field is left unset, so there is no JSON for it and the plain text form is
    // expected instead.
    google::protobuf::UninterpretedOption::NamePart incomplete;
    incomplete.set_is_extension(true);
    EXPECT_EQ(GlobalGameUtil::GetJsonStr(incomplete), "is_extension: true");

    // Maintenance is a dialog, never a toast.
    GlobalGameUtil::ServerMaintainHandle(7, 169, "NET_7", Say("first"));
    // The action runs at once, without waiting for a tap on the dialog.
    EXPECT_EQ(heard, (std::vector<std::string>{"first"}));
    EXPECT_FALSE(TipsMessage::IsHas(Localization::GetStr("SERVER_ERROR_169")));
    Node* box = ui->UiParent()->Find("maintainNotify_view");
    ASSERT_TRUE(box);
    Wait(0.4);
    EXPECT_EQ(box->Find<Text>("ViewNode_tr/contentNode/Mask/content_txt")->GetText(), Localization::GetStr("NET_7"));
    Tap(box->Find("ViewNode_tr/btnSure_tr"));
    Wait(0.4);
    EXPECT_FALSE(ui->UiParent()->Find("maintainNotify_view"));
    // The hooks are shared by the whole process; later tests must not find this one.
    RoomHooks::Get().net.messageName = nullptr;
}

}  // namespace
}  // namespace cr
