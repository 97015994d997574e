#include "core/message_box.h"

#include "core/back_key.h"
#include "core/button_warp.h"
#include "core/fit_text.h"
#include "core/localization.h"
#include "core/pop_ui_animation.h"
#include "core/small_widgets.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/image.h"
#include "engine/template.h"

namespace cr {

static const ViewPaths kBoxPaths("prefab/ui/comPopWindow_view",
                                 {"bgmask_tr", "ViewNode_tr/title_txt", "ViewNode_tr/contentNode/content_txt",
                                  "ViewNode_tr/btnSure_tr/sureLabel_txt", "ViewNode_tr/btnCancel_tr/cancelLabel_txt",
                                  "ViewNode_tr/btnClose_tr"});
static const ViewPaths kMaintainPaths("prefab/ui/maintainNotify_view",
                                      {"bgmask_tr", "ViewNode_tr/title_txt", "ViewNode_tr/contentNode/Mask/content_txt",
                                       "ViewNode_tr/btnSure_tr/sureLabel_txt",
                                       "ViewNode_tr/btnCancel_tr/cancelLabel_txt", "ViewNode_tr/btnClose_tr"});
static const ViewPaths kModelPaths("prefab/ui/messagebox_model",
                                   {"back_tr", "ViewNode_tr/title_txt", "ViewNode_tr/content_txt",
                                    "ViewNode_tr/btns/NoBtn_tr/NoBtn_txt", "ViewNode_tr/btns/OkBtn_tr/OkBtn_txt",
                                    "ViewNode_tr/btnClose_tr"});

static constexpr float kContentSize = 30;

static void SetText(Node* n, std::string_view path, const std::string& text) {
    if (auto* t = n->Find<Text>(path)) t->SetText(text);
}

// --- The message box

void comPopWindow_view::OnCreate() {
    PopPage::OnCreate();
    Node* n = GetNode();
    auto click = [&](const char* path, void (comPopWindow_view::*f)()) {
        ButtonWarp::Get(n->Find(path), -1)->SetClickFunc({this, f});
    };
    CloseBy({"bgmask_tr", "ViewNode_tr/btnClose_tr"});
    click("ViewNode_tr/btnSure_tr", &comPopWindow_view::OnClickSure);
    click("ViewNode_tr/btnCancel_tr", &comPopWindow_view::OnClickCancel);
}

void comPopWindow_view::OnShow(const Args& args) {
    PopPage::OnShow({});
    Node* n = GetNode();
    sureAction = args.GetAction(2);
    cancelAction = args.GetAction(4);
    closeAction = args.GetAction(6) ? args.GetAction(6) : cancelAction;
    const bool two = static_cast<bool>(cancelAction);
    if (Node* b = n->Find("ViewNode_tr/btnCancel_tr")) b->SetActive(two);
    if (Node* b = n->Find("ViewNode_tr/btnSure_tr")) {
        const Vec2 place = Mirrored::Place(b, {two ? twoBtnPos_x : oneBtnPos_x, b->GetLocalPosition().y});
        b->SetLocalPosition(Vec3(place, 0));
    }
    // Without a text the template's stays.
    if (auto t = args.Text(3); !t.empty()) SetText(n, "ViewNode_tr/btnSure_tr/sureLabel_txt", t);
    if (auto t = args.Text(5); !t.empty()) SetText(n, "ViewNode_tr/btnCancel_tr/cancelLabel_txt", t);
    SetText(n, "ViewNode_tr/title_txt", args.Text(0));
    ShowContent(args.Text(1));
}

void comPopWindow_view::WarnOfSure() {
    constexpr Color kOnRed = Color::Hex(0xfff6e2);
    Node* sure = GetNode()->Find("ViewNode_tr/btnSure_tr");
    if (auto* ground = sure ? sure->Get<Image>() : nullptr) ground->SetSprite("ui_atlas/common/button_red");
    if (auto* label = sure ? sure->Find<Text>("sureLabel_txt") : nullptr) label->SetColor(kOnRed);
}

void comPopWindow_view::ShowContent(const std::string& content) {
    SetFitting(GetNode()->Find<Text>("ViewNode_tr/contentNode/content_txt"), content, kContentSize);
}

void comPopWindow_view::Decide(const Action& action) {
    if (IsClosing()) return;
    PopPage::Close();
    action();
}

// --- Maintenance

void maintainNotify_view::OnShow(const Args& args) {
    comPopWindow_view::OnShow(args);
    if (auto* close = args.As<OfView>(8)) mCloseAc_ = *close;
    if (auto* show = args.As<OfView>(7)) (*show)(this);
}

void maintainNotify_view::OnRelease() {
    comPopWindow_view::OnRelease();
    mCloseAc_(this);
}

void maintainNotify_view::ShowContent(const std::string& content) {
    SetText(GetNode(), "ViewNode_tr/contentNode/Mask/content_txt", content);
}

// --- The smallest pop-up

void test_view::OnCreate() {
    PopPage::OnCreate();
    ButtonWarp::Get(GetNode()->Find("ViewNode_tr/bg/btn_tr"), kClick)->SetClickFunc({this, &test_view::Dismiss});
}

// --- The model

Node* messagebox_model::CreateOb(Node* parent) {
    return Engine::Get().GetAssets().Make("prefab/ui/messagebox_model", parent);
}

void messagebox_model::Init() {
    Node* n = GetNode();
    back_tr = n->Find("back_tr");
    ViewNode_tr = n->Find("ViewNode_tr");
    content_txt = n->Find<Text>("ViewNode_tr/content_txt");
    title_txt = n->Find<Text>("ViewNode_tr/title_txt");
    NoBtn_tr = n->Find("ViewNode_tr/btns/NoBtn_tr");
    NoBtn_txt = n->Find<Text>("ViewNode_tr/btns/NoBtn_tr/NoBtn_txt");
    OkBtn_tr = n->Find("ViewNode_tr/btns/OkBtn_tr");
    OkBtn_txt = n->Find<Text>("ViewNode_tr/btns/OkBtn_tr/OkBtn_txt");
    btnClose_tr = n->Find("ViewNode_tr/btnClose_tr");
}

// --- The back key's question

AndroidBackMessageBox* AndroidBackMessageBox::Instance() {
    Camera* camera = UIManager::Instance()->UiCamera();
    if (!mInstance_ && camera)
        if (Node* n = CreateOb(nullptr)) {
            auto* canvas = n->GetOrAdd<Canvas>();
            canvas->SetCamera(camera);
            canvas->SetPlaneDistance(4);
            canvas->SetOrder(25100);
            mInstance_ = n->Add<AndroidBackMessageBox>();
            n->SetActive(false);
        }
    return mInstance_.Get();
}

void AndroidBackMessageBox::OnCreate() {
    Init();
    ButtonWarp::Get(OkBtn_tr.Get(), kClick)->SetClickFunc({this, &AndroidBackMessageBox::OnClickOk});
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
    if (std::exchange(mShown, true)) return;
    GetNode()->SetActive(true);
    PopUIAnimation::Instance()->OpenAnimation(GetNode());
}

void AndroidBackMessageBox::SetDataWithLocalKey(std::string_view title, std::string_view content, std::string_view ok,
                                                std::string_view cancle, Action okFun, Action cancleFun) {
    auto str = [](std::string_view key) { return key.empty() ? std::string() : Localization::GetStr(key); };
    SetData(str(title), str(content), str(ok), str(cancle), std::move(okFun), std::move(cancleFun));
}

void AndroidBackMessageBox::Decide(Action action) {
    // Let go first: the action may ask the next question.
    if (mInstance_.Get() != this) return;
    mInstance_ = nullptr;
    action();
    PopUIAnimation::Instance()->CloseAnimation(GetNode(), [this] { GetNode()->Destroy(); });
}

}  // namespace cr
