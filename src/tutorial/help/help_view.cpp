/*
 * Drives a help window with four top-level pages, of which the rules and the lessons have tab
 * strips of their own. OnCreate wires nodes, tabs, clicks and the answer to a sent letter; OnShow
 * then picks the page and the rules tab from its arguments, so it relies on the tabs set before.
 * Send and OnAnswer share the state of the send button: one disables it and starts a timer, the
 * other ends the wait early. The lesson chosen last is static and so outlives the window.
 */
#include "tutorial/help/help_view.h"

#include "contracts/role_lobby.pb.h"
#include "core/animation_holder.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tabs.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/platform.h"
#include "engine/tween.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/help_pages.h"
#include "lobby/opens_soon.h"
#include "lobby/view_parts.h"

namespace cr {
namespace {

using enum eMsgId;

/// Who publishes the client fills in the addresses.
void OpenLink(const std::string& key) {
    const std::string address = Localization::GetStr(key);
    // Text without a web scheme in front, such as a blank entry, ends in the notice and does not
    // reach the device.
    if (!address.starts_with("https://") && !address.starts_with("http://")) return OpensSoon::Tell();
    Platform::Get().device->OpenAddress(address);
}

}  // namespace

const ViewNodes<help_view::Nodes> help_view::kNodes(
    "help_view",
    {{"constNode/btnClose_tr", &Nodes::close},
     {"help0", &Nodes::tabRow},
     {"help0/normalNode_tr/{}", &Nodes::tabs, {"rules_tr", "video_tr", "report_tr", "lessons_tr"}},
     {"help0/normalNode_tr/{}/choose", &Nodes::tabMarks, {"rules_tr", "video_tr", "report_tr", "lessons_tr"}},
     {"help1/contentNode_tr/{}", &Nodes::pages, {"rules_tr", "video_tr", "report_tr", "lessons_tr"}},
     {"help1/contentNode_tr/rules_tr/rulesTabContent_tr", &Nodes::rulesTabs},
     {"help1/contentNode_tr/rules_tr/rulesContent_tr/view/content", &Nodes::rulesPages},
     {"help1/contentNode_tr/rules_tr/rulesContent_tr", &Nodes::rulesScroll},
     {"help1/contentNode_tr/lessons_tr/tabs_tr/_{}CardTab_tr", &Nodes::lessons, {"13", "10", "Ry500", "MalayRy"}},
     {"help1/contentNode_tr/lessons_tr/tabs_tr/_{}CardTab_tr/choose",
      &Nodes::lessonMarks,
      {"13", "10", "Ry500", "MalayRy"}},
     {"help1/contentNode_tr/lessons_tr/pages_tr/_{}Card_tr", &Nodes::lessonPages, {"13", "10", "Ry500", "MalayRy"}},
     {"help1/contentNode_tr/lessons_tr/pages_tr/{}_tr",
      &Nodes::begin,
      {"_13Card_tr/btnGuide_13", "_10Card_tr/btnGuide_10", "_Ry500Card_tr/btnGuide_Ry500",
       "_MalayRyCard_tr/btnGuide_MalayRy"}},
     {"help1/contentNode_tr/video_tr/vedio{}_tr", &Nodes::videos},
     {"help1/contentNode_tr/report_tr/feedBackInputField_tr", &Nodes::letter},
     {"help1/contentNode_tr/report_tr/sendFeedbackBtn_tr", &Nodes::send},
     {"help1/contentNode_tr/report_tr/facebookBtn_tr", &Nodes::facebook}});

void help_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    CloseBy({mNodes.close});

    // The outer tabs sit on the view's own node and the inner ones on the node of their page;
    // OnShow looks them up in those places.
    Tabs::Set(GetNode(), Tabs::Join(mNodes.tabs, mNodes.tabMarks, mNodes.pages), {});
    FindRules();
    // The exchange hands the stored lesson to Choose and leaves -1 behind. With 3 stored,
    // SetTutorialPage then compares 3 with -1, sees a change, plays the unfolding and stores 3
    // again; without the -1 it would return at once.
    Tabs::Set(mNodes.pages[Tutorial].Get(), Tabs::Join(mNodes.lessons, mNodes.lessonMarks, mNodes.lessonPages),
              {this, &help_view::SetTutorialPage})
        ->Choose(std::exchange(_curTutorialEnum, -1));  // it unfolds again
    for (int i = 0; i < std::ssize(mNodes.begin); ++i)
        ButtonWarp::Get(mNodes.begin[i].Get(), kClick)->SetClickFunc([i] {
            // The index is captured by value and nothing of this view is used, so the lesson can
            // start after the window has been closed.
            if (!RoomHooks::Get().lessons.start) return OpensSoon::Tell();
            UIManager::Instance()->CloseView("help_view");
            RoomHooks::Get().lessons.start(i);
        });

    for (int i = 0; i < std::ssize(mNodes.videos); ++i)
        ButtonWarp::Get(mNodes.videos[i].Get(), kClick)->SetClickFunc([i] {
            // The three buttons ask for LINK_VIDEO_4, LINK_VIDEO_5 and LINK_VIDEO_6.
            OpenLink(fmt::format("LINK_VIDEO_{}", 4 + i));
        });
    ButtonWarp::Get(mNodes.facebook.Get(), kClick)->SetClickFunc([] { OpenLink("LINK_FACEBOOK"); });
    ButtonWarp::Get(mNodes.send.Get(), kClick)->SetClickFunc([this] { Send(); });
    mAnswers = std::make_unique<Answers>();
    // An answer with an error code is passed over: the text stays in the field, and the button
    // comes back through the timer in Send. The Ref guards against an answer that arrives after
    // the view is gone.
    mAnswers->Add(CMD_S2C_ROLE_REPORT_BUG, [self = Ref(this)](const S2CMsgData& answer) {
        if (self && !answer.errorCode) self->OnAnswer();
    });
}

void help_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    // Coming back without arguments during a game keeps the page and the scroll place. On the
    // first show mCurRulesType is still -1, so the full set-up below runs.
    if (!args.Count() && mCurRulesType >= 0 && GameLobby::InGame()) return;  // a result lay over it
    const bool isAtTable = args.Count() > 1;
    // One argument names the page, a second the rules tab. The clamp keeps the page within 0 to 3,
    // so a 7 would open the lessons.
    const int page = std::clamp(args.Int(0), 0, kPages - 1);
    ShowNode(mNodes.tabRow, !isAtTable);
    // Where there is nothing to choose, the rules have the room.
    constexpr float kHeight = 502, kTabsHeight = 58;
    Node* rules = mNodes.pages[Rules].Get();
    // With the tab row hidden the rules get 502 + 58 = 560 units of height, otherwise 502.
    rules->SetSize({rules->GetSize().x, isAtTable ? kHeight + kTabsHeight : kHeight});
    GetNode()->Get<Tabs>()->Choose(page);
    // Forgetting the last rules tab makes SetRulesShow treat the next choice as new and scroll
    // back, even when the same game is opened again.
    mCurRulesType = -1;
    mNodes.pages[Rules]->Get<Tabs>()->Choose(args.Int(1, static_cast<int>(eRulesPage::eMalay)));
}

void help_view::OnRelease() {
    PageView::OnRelease();
    mAnswers.reset();
}

/// The games that the template has, each with its number (eRulesPage).
void help_view::FindRules() {
    constexpr std::string_view kTab = "rules", kPage = "content_";
    std::vector<Tabs::Tab> rules;
    for (int i = 0; i < mNodes.rulesTabs->GetChildCount(); ++i) {
        Node* tab = mNodes.rulesTabs->GetChild(i);
        const std::string number = tab->GetName().substr(kTab.size());
        // A child named "rules7" gives place 7 and the page "content_7". The list grows to 8
        // entries and unused places stay empty, so an index equals its eRulesPage number whatever
        // the order of the children. Each child needs a number after the prefix, since std::stoul
        // throws without one.
        const size_t place = std::stoul(number);
        if (rules.size() <= place) rules.resize(place + 1);
        rules[place] = {Ref(tab), Ref(tab->Find("choose")), Ref(mNodes.rulesPages->Find(std::string(kPage) + number))};
    }
    Tabs::Set(mNodes.pages[Rules].Get(), std::move(rules), {this, &help_view::SetRulesShow});
}

void help_view::SetRulesShow(int page) {
    // Stores the new tab and compares it with the old one in one go; choosing the open tab again
    // keeps the reader's place.
    if (std::exchange(mCurRulesType, page) == page) return;
    // Stopped first, so that a scroll still running from the last page does not carry the new one
    // away from its start.
    mNodes.rulesScroll->StopMoving();
    mNodes.rulesScroll->SetPlace({0, 1});
}

void help_view::SetTutorialPage(int page) {
    if (std::exchange(_curTutorialEnum, page) == page) return;
    Node* shown = mNodes.lessonPages[page].Get();
    shown->SetLocalScale(0);
    SingleAnimation::Get(shown)->ShowAni(ScaleTo(shown, Vec3(1), .3f));
}

// --- The letter

void help_view::Send() {
    constexpr float kPatience = 5;  // then the answer is lost, and one may try again
    const std::string text = mNodes.letter->GetText();
    // An empty letter, or one of spaces and line breaks alone, is not sent.
    if (text.find_first_not_of(" \n") == text.npos) return;
    gin::role::ReportBug report;
    report.set_text(text);
    GameLobby::Instance()->SendNetMsg(CMD_C2S_ROLE_REPORT_BUG, report);
    auto* button = ButtonWarp::Get(mNodes.send.Get(), kClick);
    button->SetBtnState(ButtonWarp::eDisable);
    // The timer runs as the animation of the button's node, which is where OnAnswer finds it to
    // clear it.
    SingleAnimation::Get(button->GetNode())->ShowAni(After(kPatience, [button = Ref(button)] {
        if (button) button->SetBtnState(ButtonWarp::eNormal);
    }));
}

void help_view::OnAnswer() {
    TipsMessage::Open(Localization::GetStr("TIPS_FEEDBACK_1"), 5);
    mNodes.letter->SetText("");
    Node* button = mNodes.send.Get();
    // Ends the timer that Send started; the button is then enabled here instead of after the five
    // seconds.
    SingleAnimation::Get(button)->ClearAni();
    ButtonWarp::Get(button, kClick)->SetBtnState(ButtonWarp::eNormal);
}

}  // namespace cr
