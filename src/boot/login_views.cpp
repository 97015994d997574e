#include "boot/login_views.h"

#include "boot/file_cache.h"
#include "boot/loading_view.h"
#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "boot/res_util.h"
#include "boot/version.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/number_show.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/template.h"
#include "engine/text.h"

namespace cr {
namespace {

const ViewPaths kLogin("prefab/ui/login_view",
                       {"logicLayer_tr/btnGuest_tr", "logicLayer_tr/btnsNode/btnGoogle_tr",
                        "logicLayer_tr/btnsNode/btnApple_tr", "logicLayer_tr/btnsNode/btn_fcb_tr",
                        "logicLayer_tr/btnsNode/btn_fcb_tr/Image/faceAward_txt", "logicLayer_tr/version_txt"});
const ViewPaths kJoin("prefab/ui/joinLogin_view",
                      {"bgmask_tr", "ViewNode_tr/contentNode/content_txt", "ViewNode_tr/btnFacebookConnect_tr",
                       "ViewNode_tr/btnFacebookConnect_tr/Image/faceAward_txt", "ViewNode_tr/btnGoogleConnect_tr",
                       "ViewNode_tr/btnIosConnect_tr", "ViewNode_tr/btnClose_tr"});
const ViewPaths kNotify("prefab/ui/notify_view",
                        {"back_tr", "root_tr", "root_tr/btnSure_tr", "root_tr/scroll/Viewport/Content/Content_txt"});
const ViewPaths kHide("prefab/ui/login_hide_view", {"back/circle_tr"});

void Show(Node* view, const char* path, const std::string& text) {
    if (auto* t = view->Find<Text>(path)) t->SetText(text);
}

std::string FaceBookReward() {
    return Localization::Format("WATCH_button_3",
                                NumberShow::GetShowNumber(singleValue::GetInt("LOGIN_FACEBOOK_REWARD"), true, false));
}

struct ServerMaintain {
    static constexpr const char* PATH = "servermaintain.txt";
    std::string hash;  ///< the key that the log-in server gave for it
    std::string content;
    std::vector<CacheField> Fields() { return {{"hash", &hash}, {"content", &content}}; }
};

}  // namespace

void RegistLoginViews() {
    UIManager::RegistView<login_view>();
    UIManager::RegistView<joinLogin_view>();
    UIManager::RegistView<notify_view>();
    UIManager::RegistView<login_hide_view>();
}

// --- Log-in

void login_view::OnCreate() {
    UIBase::OnCreate();
    if (auto* loading = loading_view::Instance()) loading->GetNode()->Destroy();
    static constexpr std::pair<const char*, eLoginType> kButtons[] = {{"logicLayer_tr/btnGuest_tr", eGuist},
                                                                      {"logicLayer_tr/btnsNode/btnGoogle_tr", eGoogle},
                                                                      {"logicLayer_tr/btnsNode/btn_fcb_tr", eFaceBook},
                                                                      {"logicLayer_tr/btnsNode/btnApple_tr", eApple}};
    for (auto& [path, type] : kButtons)
        if (Node* button = GetNode()->Find(path))
            ButtonWarp::Get(button, kClick)->SetClickFunc([type = type] {
                LoginMgr::Instance()->Login(type, eHideMs);
            });
}

void login_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    if (Node* apple = GetNode()->Find("logicLayer_tr/btnsNode/btnApple_tr")) apple->SetActive(false);
    Show(GetNode(), "logicLayer_tr/btnsNode/btn_fcb_tr/Image/faceAward_txt", FaceBookReward());
    Show(GetNode(), "logicLayer_tr/version_txt", "v" + VersionUtil::versionAll());
}

// --- Account binding

void joinLogin_view::OnCreate() {
    PopPage::OnCreate();
    CloseBy({"bgmask_tr", "ViewNode_tr/btnClose_tr"});
    SetThen([] { UIManager::Instance()->OpenView("dailyPrix_view1"); });
    struct Bind {
        const char* path;
        eLoginType type;
        const char* log;
    };
    static constexpr Bind kButtons[] = {{"ViewNode_tr/btnGoogleConnect_tr", eGoogle, "连接到Google"},
                                        {"ViewNode_tr/btnFacebookConnect_tr", eFaceBook, "连接到Facebook"},
                                        {"ViewNode_tr/btnIosConnect_tr", eApple, "连接到ios"}};
    for (const Bind& b : kButtons)
        if (Node* n = GetNode()->Find(b.path))
            EventListener::get(n)->onClick = [b] {
                LogInfo("{}", b.log);
                ChangeAccount(b.type);
            };
}

void joinLogin_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    if (Node* ios = GetNode()->Find("ViewNode_tr/btnIosConnect_tr")) ios->SetActive(false);
    Show(GetNode(), "ViewNode_tr/btnFacebookConnect_tr/Image/faceAward_txt", FaceBookReward());
    Show(GetNode(), "ViewNode_tr/contentNode/content_txt", Localization::GetStr("PRIX_TIPS_12"));
}

// --- Maintenance

void notify_view::OnCreate() {
    PageView::OnCreate();
    CloseBy({"back_tr", "root_tr/btnSure_tr"});
    SetContent(GetServerWarming());
}

void notify_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    if (Node* root = GetNode()->Find("root_tr")) ScaleTo(root, Vec3(1), 0.3f).SetEase(eEase::eOutBack);
}

std::string notify_view::GetServerWarming() {
    const auto known = CacheFileUtil::ReadFile<ServerMaintain>(ServerMaintain::PATH);
    if (!known.hash.empty() && known.hash == LoginMgr::Instance()->mLoginMs()) return known.content;
    StartRoutine(DoDownLoad());
    return {};
}

void notify_view::SetContent(const std::string& content) {
    Show(GetNode(), "root_tr/scroll/Viewport/Content/Content_txt",
         Localization::GetStr("LOGIN_LNG_10") + "\n" + content);
}

Routine notify_view::DoDownLoad() {
    HttpCall call;
    call.url = ResUtil::remoteUrl(ServerMaintain::PATH);
    call.mostBytes = 64 << 10;
    LogWarning("下载文件.........{}", call.url);
    auto request = Engine::Get().GetHttp().Send(std::move(call));
    while (!request->IsDone()) co_await NextFrame();
    if (!request->IsOk()) co_return;
    auto news = CacheFileUtil::Parse<ServerMaintain>(request->GetBody(), ServerMaintain::PATH);
    if (!news) co_return;
    SetContent(news->content);
    news->hash = LoginMgr::Instance()->mLoginMs();
    CacheFileUtil::SaveFile(*news, ServerMaintain::PATH);
}

// --- Spinner

void login_hide_view::OnCreate() {
    UIBase::OnCreate();
    for (eMsg id : {eMsg::eLoginHideClose, eMsg::eHttpSendTimeOut}) MsgMgr::Instance()->Regist(id, this);
    Node* circle = GetNode()->Find("back/circle_tr");
    if (!circle) return;
    MultiAnimation::Get(circle)->ShowAni(
        After(0.2f, [circle = Ref<Node>(circle)] {
            circle->SetLocalScale(1);
            MultiAnimation::Get(circle.Get())
                ->ShowAni(RotateTo(circle.Get(), {0, 0, -360}, 1.5f).SetEase(eEase::eLinear).SetLoops(-1));
        }).SetOwner(circle));
}

bool login_hide_view::HandleMsg(int, eMsg, const Extra&) {
    UIManager::Instance()->CloseView("login_hide_view", this);
    return true;
}

void login_hide_view::OnRelease() {
    for (eMsg id : {eMsg::eLoginHideClose, eMsg::eHttpSendTimeOut}) MsgMgr::Instance()->UnRegist(id, this);
    UIBase::OnRelease();
}

}  // namespace cr
