/*
 * Asks the player questions with one or two buttons, in two ways. comPopWindow_view and the view
 * derived from it are pages: OnCreate wires the buttons, OnShow takes texts and actions from the
 * arguments by position, and both buttons and Close end in Decide, which closes the page and then
 * runs the chosen action. AndroidBackMessageBox is a single object on its own canvas: Instance
 * makes it inactive, SetData fills and opens it, and its own Decide drops the shared reference
 * before the action runs. The tables at the top tie node paths to struct members.
 */
#include "core/message_box.h"

#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/small_widgets.h"
#include "core/ui_manager.h"
#include "core/view_nodes.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/template.h"

namespace cr {

namespace {

struct BoxNodes {
    Node *mask, *close, *sure, *cancel;
    Text *title, *sureWord, *cancelWord;
};
const ViewNodes<BoxNodes> kBox("comPopWindow_view",
                               {{"bgmask_tr", &BoxNodes::mask},
                                {"ViewNode_tr/btnClose_tr", &BoxNodes::close},
                                {"ViewNode_tr/btnSure_tr", &BoxNodes::sure},
                                {"ViewNode_tr/btnCancel_tr", &BoxNodes::cancel},
                                {"ViewNode_tr/title_txt", &BoxNodes::title},
                                {"ViewNode_tr/btnSure_tr/sureLabel_txt", &BoxNodes::sureWord},
                                {"ViewNode_tr/btnCancel_tr/cancelLabel_txt", &BoxNodes::cancelWord}});
// The inherited OnCreate and OnShow look up the kBox nodes in this prefab too, so it must keep the
// same paths. Only the content text lies elsewhere, below Mask, which is why kScrolling exists.
const ViewPaths kMaintainPaths("prefab/ui/maintainNotify_view", kBox.GetPaths());

struct Content {
    Text* words;
};
const ViewNodes<Content> kContent("comPopWindow_view", {{"ViewNode_tr/contentNode/content_txt", &Content::words}}),
    kScrolling("maintainNotify_view", {{"ViewNode_tr/contentNode/Mask/content_txt", &Content::words}});

struct TestNodes {
    Node* close;
};
const ViewNodes<TestNodes> kTest("test_view", {{"ViewNode_tr/bg/btn_tr", &TestNodes::close}});

using Model = messagebox_model;
const ViewNodes<Model> kModel("messagebox_model", {{"back_tr", &Model::back_tr},
                                                   {"ViewNode_tr", &Model::ViewNode_tr},
                                                   {"ViewNode_tr/content_txt", &Model::content_txt},
                                                   {"ViewNode_tr/title_txt", &Model::title_txt},
                                                   {"ViewNode_tr/btns/NoBtn_tr", &Model::NoBtn_tr},
                                                   {"ViewNode_tr/btns/NoBtn_tr/NoBtn_txt", &Model::NoBtn_txt},
                                                   {"ViewNode_tr/btns/OkBtn_tr", &Model::OkBtn_tr},
                                                   {"ViewNode_tr/btns/OkBtn_tr/OkBtn_txt", &Model::OkBtn_txt},
                                                   {"ViewNode_tr/btnClose_tr", &Model::btnClose_tr}});

constexpr float kContentSize = 30;

}  // namespace

// --- The message box

void comPopWindow_view::OnCreate() {
    PopPage::OnCreate();
    const BoxNodes n = kBox.Find(GetNode());
    CloseBy({n.mask, n.close});
    ButtonWarp::Get(n.sure, -1)->SetClickFunc({this, &comPopWindow_view::OnClickSure});
    ButtonWarp::Get(n.cancel, -1)->SetClickFunc({this, &comPopWindow_view::OnClickCancel});
}

void comPopWindow_view::OnShow(const Args& args) {
    PopPage::OnShow({});
    const BoxNodes n = kBox.Find(GetNode());
    // Arguments go by position: 0 title, 1 content, 2 and 3 the confirm action and its word, 4 and
    // 5 the same for cancel, 6 the close action. maintainNotify_view adds 7 and 8.
    sureAction = args.GetAction(2);
    cancelAction = args.GetAction(4);
    // Without an action of its own, closing counts as cancelling.
    closeAction = args.GetAction(6) ? args.GetAction(6) : cancelAction;
    // The action decides, not the word: with a cancel word but no cancel action the button stays
    // hidden and the confirm button goes to x = 0 instead of 181.
    const bool two = static_cast<bool>(cancelAction);
    n.cancel->SetActive(two);
    const Vec2 place = Mirrored::Place(n.sure, {two ? twoBtnPos_x : oneBtnPos_x, n.sure->GetLocalPosition().y});
    n.sure->SetLocalPosition(Vec3(place, 0));
    // Without a text the template's stays.
    if (auto t = args.Text(3); !t.empty()) n.sureWord->SetText(t);
    if (auto t = args.Text(5); !t.empty()) n.cancelWord->SetText(t);
    n.title->SetText(args.Text(0));
    ShowContent(args.Text(1));
}

void comPopWindow_view::WarnOfSure() {
    constexpr Color kOnRed = Color::Hex(0xfff6e2);
    Node* sure = GetNode()->Find("ViewNode_tr/btnSure_tr");
    if (auto* ground = sure ? sure->Get<Image>() : nullptr) ground->SetSprite("ui_atlas/common/button_red");
    if (auto* label = sure ? sure->Find<Text>("sureLabel_txt") : nullptr) label->SetColor(kOnRed);
}

void comPopWindow_view::ShowContent(const std::string& content) {
    SetFitting(kContent.Find(GetNode()).words, content, kContentSize);
}

void comPopWindow_view::Decide(const Action& action) {
    // A second click while the page closes must not run a second action.
    if (IsClosing()) return;
    // The qualified call passes by this class's own Close, which would lead back into Decide with
    // closeAction.
    PopPage::Close();
    action();
}

// --- Maintenance

void maintainNotify_view::OnShow(const Args& args) {
    // The base calls the virtual ShowContent, so the text already goes into the scrolling node
    // here.
    comPopWindow_view::OnShow(args);
    // Stored before the delegate at 7 runs, so it is in place even if that one closes the view.
    if (auto* close = args.As<OfView>(8)) mCloseAc_ = *close;
    if (auto* show = args.As<OfView>(7)) (*show)(this);
}

void maintainNotify_view::OnRelease() {
    comPopWindow_view::OnRelease();
    mCloseAc_(this);
}

void maintainNotify_view::ShowContent(const std::string& content) {
    kScrolling.Find(GetNode()).words->SetText(content);
}

// --- The smallest pop-up

void test_view::OnCreate() {
    PopPage::OnCreate();
    ButtonWarp::Get(kTest.Find(GetNode()).close, 2)->SetClickFunc({this, &test_view::Dismiss});
}

// --- The model

Node* messagebox_model::CreateOb(Node* parent) {
    return Engine::Get().GetAssets().Make("prefab/ui/messagebox_model", parent);
}

void messagebox_model::Init() {
    kModel.Find(GetNode(), *this);
}

// --- The back key's question

AndroidBackMessageBox* AndroidBackMessageBox::Instance() {
    Camera* camera = UIManager::Instance()->UiCamera();
    // Without a camera for the interface nothing is built, and the result is null unless a box
    // already stands.
    if (!mInstance_ && camera)
        if (Node* n = CreateOb(nullptr)) {
            auto* canvas = n->GetOrAdd<Canvas>();
            canvas->SetCamera(camera);
            canvas->SetPlaneDistance(4);
            canvas->SetOrder(kOrder);
            mInstance_ = n->Add<AndroidBackMessageBox>();
            n->SetActive(false);
        }
    return mInstance_.Get();
}

void AndroidBackMessageBox::OnCreate() {
    Init();
    ButtonWarp::Get(OkBtn_tr.Get(), kClick)->SetClickFunc({this, &AndroidBackMessageBox::OnClickOk});
    // No, the cross and the background all count as cancelling, as does the back key below.
    for (Node* n : {NoBtn_tr.Get(), btnClose_tr.Get(), back_tr.Get()})
        ButtonWarp::Get(n, kClick)->SetClickFunc({this, &AndroidBackMessageBox::OnClickCancel});
    BackKey::Set(GetNode(), {this, &AndroidBackMessageBox::OnClickCancel});
}

void AndroidBackMessageBox::SetData(std::string_view title, std::string_view content, std::string_view ok,
                                    std::string_view cancle, Action okFun, Action cancleFun) {
    title_txt->SetText(title);
    SetFitting(content_txt.Get(), content, kContentSize);
    OkBtn_txt->SetText(ok);
    NoBtn_txt->SetText(cancle);
    OkBtn_tr->SetActive(!ok.empty());
    NoBtn_tr->SetActive(!cancle.empty());
    mOkFunc_ = std::move(okFun);
    mCancelFunc_ = std::move(cancleFun);
    // Only the first call opens the box. A later one on the same box replaces texts and actions,
    // drops the former actions without running them, and plays no second opening.
    if (std::exchange(mShown, true)) return;
    GetNode()->SetActive(true);
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
}

void AndroidBackMessageBox::SetDataWithLocalKey(std::string_view title, std::string_view content, std::string_view ok,
                                                std::string_view cancle, Action okFun, Action cancleFun) {
    // An empty key stays an empty text instead of being looked up, so SetData still hides that
    // button.
    auto str = [](std::string_view key) { return key.empty() ? std::string() : Localization::GetStr(key); };
    SetData(str(title), str(content), str(ok), str(cancle), std::move(okFun), std::move(cancleFun));
}

void AndroidBackMessageBox::Decide(Action action) {
    // Let go first: the action may ask the next question.
    if (mInstance_.Get() != this) return;
    // From here on a second click ends at the check above, and Instance builds a new box while
    // this one plays its closing animation.
    mInstance_ = nullptr;
    action();
    // The node has to outlive the animation, so it is destroyed only in the callback.
    PopUIAnimation::Instance()->CloseAnimation(GetNode(), [this] { GetNode()->Destroy(); });
}

}  // namespace cr
