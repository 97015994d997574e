/*
 * The views around logging in: the choice of an account, the binding of one by a guest, the
 * maintenance notice and the busy spinner. They look up their nodes through tables of paths, and
 * the account buttons lead to LoginMgr::Login or ChangeAccount. The notice shows a saved text if
 * that was stored under the message key LoginMgr holds now, and otherwise downloads it while the
 * title already shows. The spinner listens on the bus and closes itself. RegistLoginViews makes
 * all four known to the UIManager.
 */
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
#include "core/view_nodes.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/http.h"
#include "engine/log.h"
#include "engine/store.h"
#include "engine/text.h"

namespace cr {
namespace {

struct LoginNodes {
    std::array<Node*, 4> buttons;  ///< by kLogins
    Node* apple;
    Text *reward, *version;
};
// The four names fill the {} in turn and must keep the order of kLogins, or a button would log in
// with another account. The Apple button appears a second time by itself, so that OnShow can hide
// it.
const ViewNodes<LoginNodes> kLogin(
    "login_view", {{"logicLayer_tr/{}",
                    &LoginNodes::buttons,
                    {"btnGuest_tr", "btnsNode/btnGoogle_tr", "btnsNode/btn_fcb_tr", "btnsNode/btnApple_tr"}},
                   {"logicLayer_tr/btnsNode/btnApple_tr", &LoginNodes::apple},
                   {"logicLayer_tr/btnsNode/btn_fcb_tr/Image/faceAward_txt", &LoginNodes::reward},
                   {"logicLayer_tr/version_txt", &LoginNodes::version}});
struct JoinNodes {
    Node *mask, *close, *google, *facebook, *apple;
    Text *reward, *words;
};
const ViewNodes<JoinNodes> kJoin("joinLogin_view",
                                 {{"bgmask_tr", &JoinNodes::mask},
                                  {"ViewNode_tr/btnClose_tr", &JoinNodes::close},
                                  {"ViewNode_tr/btnGoogleConnect_tr", &JoinNodes::google},
                                  {"ViewNode_tr/btnFacebookConnect_tr", &JoinNodes::facebook},
                                  {"ViewNode_tr/btnIosConnect_tr", &JoinNodes::apple},
                                  {"ViewNode_tr/btnFacebookConnect_tr/Image/faceAward_txt", &JoinNodes::reward},
                                  {"ViewNode_tr/contentNode/content_txt", &JoinNodes::words}});
struct NotifyNodes {
    Node *ground, *page, *close;
    Text* words;
};
const ViewNodes<NotifyNodes> kNotify("notify_view",
                                     {{"back_tr", &NotifyNodes::ground},
                                      {"root_tr", &NotifyNodes::page},
                                      {"root_tr/btnSure_tr", &NotifyNodes::close},
                                      {"root_tr/scroll/Viewport/Content/Content_txt", &NotifyNodes::words}});
struct HideNodes {
    Node* ring;
};
const ViewNodes<HideNodes> kHide("login_hide_view", {{"back/circle_tr", &HideNodes::ring}});

constexpr eLoginType kLogins[] = {eGuist, eGoogle, eFaceBook, eApple};

/// Its ribbon promises nothing that has come already.
void ShowFaceBookReward(Text* words) {
    // A reward of 10000 reads "Get 10,000" in English.
    words->SetText(Localization::Format(
        "WATCH_button_3", NumberShow::GetShowNumber(singleValue::GetInt("LOGIN_FACEBOOK_REWARD"), true, false)));
    // The parent of the words is the ribbon, so both go together once the store has the mark.
    words->GetNode()->GetParent()->SetActive(!Engine::Get().GetStore().Has(kFacebookPaid));
}

// The maintenance text as saved on the device, together with the key that tells which maintenance
// it belongs to.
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
    // Takes the place of the loading view, which exists after a start but not after a later
    // log-out.
    if (auto* loading = loading_view::Instance()) loading->GetNode()->Destroy();
    const LoginNodes n = kLogin.Find(GetNode());
    for (size_t i = 0; i < std::size(kLogins); ++i)
        ButtonWarp::Get(n.buttons[i], kClick)->SetClickFunc([type = kLogins[i]] {
            LoginMgr::Instance()->Login(type, eHideMs);
        });
}

void login_view::OnShow(const Args& args) {
    UIBase::OnShow(args);
    const LoginNodes n = kLogin.Find(GetNode());
    n.apple->SetActive(false);
    // Decided at each showing, since the reward may have come in the meantime.
    ShowFaceBookReward(n.reward);
    n.version->SetText("v" + VersionUtil::versionAll());
}

// --- Account binding

void joinLogin_view::OnCreate() {
    PopPage::OnCreate();
    const JoinNodes n = kJoin.Find(GetNode());
    CloseBy({n.mask, n.close});
    SetThen([] { UIManager::Instance()->OpenView("dailyPrix_view1"); });
    struct Bind {
        Node* button;
        eLoginType type;
        const char* log;
    };
    // The list is a temporary that ends with the loop, so the handlers copy type and log and keep
    // no reference to b.
    for (const Bind& b : {Bind{n.google, eGoogle, "连接到Google"}, Bind{n.facebook, eFaceBook, "连接到Facebook"},
                          Bind{n.apple, eApple, "连接到ios"}})
        EventListener::get(b.button)->onClick = [type = b.type, log = b.log] {
            LogInfo("{}", log);
            ChangeAccount(type);
        };
}

void joinLogin_view::OnShow(const Args& args) {
    PopPage::OnShow(args);
    const JoinNodes n = kJoin.Find(GetNode());
    n.apple->SetActive(false);
    ShowFaceBookReward(n.reward);
    n.words->SetText(Localization::GetStr("PRIX_TIPS_12"));
}

// --- Maintenance

void notify_view::OnCreate() {
    PageView::OnCreate();
    const NotifyNodes n = kNotify.Find(GetNode());
    CloseBy({n.ground, n.close});
    SetContent(GetServerWarming());
}

void notify_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    // eOutBack runs a little past full size and settles back within the 0.3 seconds.
    ScaleTo(kNotify.Find(GetNode()).page, Vec3(1), 0.3f).SetEase(eEase::eOutBack);
}

// Returns the saved text if it fits the present maintenance. Otherwise it starts the download and
// returns nothing, so the title stands alone until DoDownLoad sets the content.
std::string notify_view::GetServerWarming() {
    const auto known = CacheFileUtil::ReadFile<ServerMaintain>(ServerMaintain::PATH);
    // Without a usable file the hash is empty. If LoginMgr has no key either, the two would be
    // equal and an empty notice would pass for a known one; the first check prevents that.
    if (!known.hash.empty() && known.hash == LoginMgr::Instance()->mLoginMs()) return known.content;
    StartRoutine(DoDownLoad());
    return {};
}

void notify_view::SetContent(const std::string& content) {
    kNotify.Find(GetNode()).words->SetText(Localization::GetStr("LOGIN_LNG_10") + "\n" + content);
}

Routine notify_view::DoDownLoad() {
    HttpCall call;
    call.url = ResUtil::remoteUrl(ServerMaintain::PATH);
    // At most 65536 bytes are accepted.
    call.mostBytes = 64 << 10;
    // Logged before the call is moved into Send, after which its url can no longer be relied on.
    LogWarning("下载文件.........{}", call.url);
    auto request = Engine::Get().GetHttp().Send(std::move(call));
    while (!request->IsDone()) co_await NextFrame();
    // On a failed download or an unreadable text the title stays alone and nothing is saved, so
    // the next opening tries again.
    if (!request->IsOk()) co_return;
    auto news = CacheFileUtil::Parse<ServerMaintain>(request->GetBody(), ServerMaintain::PATH);
    if (!news) co_return;
    SetContent(news->content);
    // Replaces whatever hash the download carried. Saved under MAINTENANCE_1, the text is found
    // again for that key, while MAINTENANCE_2 leads to a new download.
    news->hash = LoginMgr::Instance()->mLoginMs();
    CacheFileUtil::SaveFile(*news, ServerMaintain::PATH);
}

// --- Spinner

void login_hide_view::OnCreate() {
    UIBase::OnCreate();
    // OnRelease must take back the same two ids, or the bus would go on calling a view that is
    // gone.
    for (eMsg id : {eMsg::eLoginHideClose, eMsg::eHttpSendTimeOut}) MsgMgr::Instance()->Regist(id, this);
    Node* circle = kHide.Find(GetNode()).ring;
    if (!circle) return;
    // The ring gets its full scale and starts to turn after 0.2 seconds. A turn of 360 degrees in
    // 1.5 seconds makes 240 a second; the linear ease keeps that speed where one loop meets the
    // next, and -1 repeats it without end.
    MultiAnimation::Get(circle)->ShowAni(
        After(0.2f, [circle = Ref<Node>(circle)] {
            circle->SetLocalScale(1);
            MultiAnimation::Get(circle.Get())
                ->ShowAni(RotateTo(circle.Get(), {0, 0, -360}, 1.5f).SetEase(eEase::eLinear).SetLoops(-1));
        }).SetOwner(circle));
}

// The id does not matter: both registered messages mean that the waiting is over.
bool login_hide_view::HandleMsg(int, eMsg, const Extra&) {
    UIManager::Instance()->CloseView("login_hide_view", this);
    return true;
}

void login_hide_view::OnRelease() {
    for (eMsg id : {eMsg::eLoginHideClose, eMsg::eHttpSendTimeOut}) MsgMgr::Instance()->UnRegist(id, this);
    UIBase::OnRelease();
}

}  // namespace cr
