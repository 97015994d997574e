#include "profile/setting_view.h"

#include "boot/loading_view.h"
#include "boot/login_mgr.h"
#include "boot/phone_services.h"
#include "boot/version.h"
#include "contracts/common.pb.h"
#include "contracts/role_social.pb.h"
#include "core/button_warp.h"
#include "core/localization.h"
#include "core/system_setting.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/log.h"
#include "engine/template.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "net/net_mgr.h"
#include "profile/push_friends.h"

namespace cr {
namespace {

const ViewPaths kPaths("prefab/ui/setting_view", {"constNode/versionTip_txt",
                                                  "constNode/accelerator_txt",
                                                  "constNode/btnClose_tr",
                                                  "settingNode_tr/connectNode/connectRewardTips_txt",
                                                  "settingNode_tr/connectNode/btnFacebookConnect_tr",
                                                  "settingNode_tr/connectNode/btnGoogleConnect_tr",
                                                  "settingNode_tr/connectNode/btnFacebookLogout_tr",
                                                  "settingNode_tr/setDetailNode_0/anti_tr/antiOpen/choose",
                                                  "settingNode_tr/setDetailNode_0/anti_tr/antiClose/choose",
                                                  "settingNode_tr/setDetailNode_0/language_tr",
                                                  "settingNode_tr/setDetailNode_1/SoundsNode_tr/openIcon",
                                                  "settingNode_tr/setDetailNode_1/VibrationNode_tr/openIcon",
                                                  "settingNode_tr/setDetailNode_1/MusicNode_tr/openIcon",
                                                  "settingNode_tr/setDetailNode_1/NotificationsNode_tr/openIcon",
                                                  "settingNode_tr/setDetailNode_1/FriendsRequestsNode_tr/openIcon",
                                                  "settingNode_tr/setDetailNode_1/ChallengeRequestsNode_tr/openIcon",
                                                  "inviteCodeNode_tr/inputCode_tr",
                                                  "inviteCodeNode_tr/confirm_tr",
                                                  "userAgreementNode_tr/btnPolicy_tr/on_img",
                                                  "userAgreementNode_tr/btnTermsOfService_tr/on_img",
                                                  "userAgreementNode_tr/ContentNode/noContent_tr",
                                                  "userAgreementNode_tr/ContentNode/content_tr/Viewport/content_0",
                                                  "userAgreementNode_tr/ContentNode/content_tr/Viewport/content_1"});

struct SettingTab {
    const char *button, *page;
};
constexpr SettingTab kTabNodes[] = {{"tabSetting_tr", "settingNode_tr"},
                                    {"tabInviteCode_tr", "inviteCodeNode_tr"},
                                    {"tabNotification_tr", "notificationNode_tr"},
                                    {"tabUser_tr", "userAgreementNode_tr"}};

/// The words ask before a switch changes what others can do.
struct Switch {
    const char *row, *key, *offWords = nullptr, *onWords = nullptr;
};
constexpr Switch kSwitches[] = {
    {"SoundsNode_tr", SystemSetting::sound_key},
    {"VibrationNode_tr", SystemSetting::vibration_key},
    {"MusicNode_tr", SystemSetting::music_key},
    {"NotificationsNode_tr", SystemSetting::notifications_key},
    {"FriendsRequestsNode_tr", SystemSetting::friendsRequest_key, "TIPS_SETTING_6", "TIPS_SETTING_5"},
    {"ChallengeRequestsNode_tr", SystemSetting::challengeRequest_key, "TIPS_SETTING_4", "TIPS_SETTING_3"},
};
constexpr size_t kNotifications = 3;  // the server keeps it

bool IsOn(size_t row) {
    return row == kNotifications ? GameLobby::Instance()->IsNotification
                                 : SystemSetting::Instance()->GetValue(kSwitches[row].key);
}

void Ask(const char* words, const Action& then) {
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("SHARED_22"), Localization::GetStr(words), then,
                                          Localization::GetStr("SHARED_18"));
}

void Connect(eLoginType account) {
    LogInfo("连接到{}", account == eFaceBook ? "Facebook" : "Google");
    ChangeAccount(account);
}

}  // namespace

void setting_view::OnCreate() {
    PageView::OnCreate();
    Node* n = GetNode();
    auto bind = [n](const std::string& path, PointerCall click) {
        ButtonWarp::Get(n->Find(path), kClick)->SetClickFunc(std::move(click));
    };
    CloseBy({"constNode/btnClose_tr"});
    for (int i = 0; i < kTabs; ++i)
        bind(std::string("normalTabs_tr/") + kTabNodes[i].button,
             [this, i] { SetDetailView(static_cast<tabEnum>(i)); });
    bind("settingNode_tr/connectNode/btnFacebookConnect_tr", [] { Connect(eFaceBook); });
    bind("settingNode_tr/connectNode/btnGoogleConnect_tr", [] { Connect(eGoogle); });
    bind("settingNode_tr/connectNode/btnFacebookLogout_tr", [] {
        LogInfo("登出Facebook");
        LoginMgr::Instance()->Logout();
    });
    bind("inviteCodeNode_tr/confirm_tr", {this, &setting_view::OnCodeConfirm});
    bind("userAgreementNode_tr/btnPolicy_tr", [this] { SetAgreementShow(PrivacyPolicy); });
    bind("userAgreementNode_tr/btnTermsOfService_tr", [this] { SetAgreementShow(TermsOfService); });
    BindSwitches();
    mFriends = n->Find("notificationNode_tr")->Add<PushFriends>();
}

void setting_view::BindSwitches() {
    Node* rows = GetNode()->Find("settingNode_tr/setDetailNode_1");
    for (size_t i = 0; i < std::size(kSwitches); ++i)
        ButtonWarp::Get(rows->Find(kSwitches[i].row), kClick)->SetClickFunc([this, i] { OnClickSwitch(i); });
    Node* edges = GetNode()->Find("settingNode_tr/setDetailNode_0/anti_tr");
    ButtonWarp::Get(edges->Find("antiOpen"), kClick)->SetClickFunc([this] { AskForAnti(true); });
    ButtonWarp::Get(edges->Find("antiClose"), kClick)->SetClickFunc([this] { AskForAnti(false); });
    Node* languages = GetNode()->Find("settingNode_tr/setDetailNode_0/language_tr");
    for (int i = 0; i < languages->GetChildCount(); ++i)
        ButtonWarp::Get(languages->GetChild(i), kClick)->SetClickFunc([this](PointerEvent&, Node* language) {
            OnClickChangeLanguage(language->GetName());
        });
}

void setting_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_ROLE_RECHARGE_FORWARD_NEWS_RET,
                                     {this, &setting_view::ResponseSaveNotification}, false);
    if (!VersionUtil::resVer().empty())
        ShowText(GetNode(), "constNode/versionTip_txt", "v" + VersionUtil::versionAll());
    ShowText(GetNode(), "constNode/accelerator_txt", std::to_string(NetMgr::Instance()->mCurrentUrlKey));
    ShowAccount();
    ShowSwitches();
    ShowLanguage();
    mFriends->Ask();
    SetDetailView(_curViewEnum);
}

void setting_view::OnHide() {
    UIBase::OnHide();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_ROLE_RECHARGE_FORWARD_NEWS_RET,
                                       {this, &setting_view::ResponseSaveNotification});
}

void setting_view::SetDetailView(tabEnum tab) {
    const bool hidesCode = GameLobby::Instance()->isDeliver;
    if (hidesCode && tab == inviteCode) tab = setting;
    _curViewEnum = tab;
    for (int i = 0; i < kTabs; ++i) {
        const bool isThere = i != inviteCode || !hidesCode;
        ShowPart(GetNode(), std::string("normalTabs_tr/") + kTabNodes[i].button, isThere && i != tab);
        ShowPart(GetNode(), std::string("selectTabs_tr/") + kTabNodes[i].button, isThere && i == tab);
        ShowPart(GetNode(), kTabNodes[i].page, i == tab);
    }
}

// --- The account

void setting_view::ShowAccount() {
    const auto* login = LoginMgr::Instance()->mCurrentLogin;
    const eLoginType type = login ? login->LoginType() : eGuist;
    Node* account = GetNode()->Find("settingNode_tr/connectNode");
    Localization::SetTxt(account->Find<Text>("connectRewardTips_txt"), type == eGuist ? "SETTINGS_2" : "SETTINGS_3");
    ShowPart(account, "btnFacebookConnect_tr", type != eFaceBook);
    ShowPart(account, "btnGoogleConnect_tr", type == eGuist);
    ShowPart(account, "btnFacebookLogout_tr", type == eFaceBook);
}

// --- Switches

void setting_view::ShowSwitches() {
    Node* rows = GetNode()->Find("settingNode_tr/setDetailNode_1");
    for (size_t i = 0; i < std::size(kSwitches); ++i) {
        ShowPart(rows->Find(kSwitches[i].row), "openIcon", IsOn(i));
        ShowPart(rows->Find(kSwitches[i].row), "closeIcon", !IsOn(i));
    }
    const bool smooth = SystemSetting::Instance()->Anti();
    Node* edges = GetNode()->Find("settingNode_tr/setDetailNode_0/anti_tr");
    ShowPart(edges, "antiOpen/choose", smooth);
    ShowPart(edges, "antiClose/choose", !smooth);
}

void setting_view::OnClickSwitch(size_t row) {
    if (row == kNotifications) {
        ++GameLobby::Instance()->mNotificationAsks;
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_RECEIVE_FORWARD_NEWS, gin::common::EmptyMessage());
        return;
    }
    const Switch& s = kSwitches[row];
    const bool on = !IsOn(row);
    const Action change = [self = Ref(this), key = s.key, on] {
        SystemSetting::Instance()->SetValue(key, on);
        if (self) self->ShowSwitches();
    };
    s.onWords ? Ask(on ? s.onWords : s.offWords, change) : change();
}

/// The lobby has taken it.
void setting_view::ResponseSaveNotification(const S2CMsgData&) {
    ShowSwitches();
}

void setting_view::AskForAnti(bool on) {
    if (SystemSetting::Instance()->Anti() == on) return;
    Ask(on ? "TIPS_SETTING_1" : "TIPS_SETTING_2", [self = Ref(this), on] {
        SystemSetting::Instance()->SetAnti(on);
        if (self) self->ShowSwitches();
    });
}

// --- The language

void setting_view::ShowLanguage() {
    const std::string now = SystemSetting::Instance()->Language();
    Node* languages = GetNode()->Find("settingNode_tr/setDetailNode_0/language_tr");
    for (int i = 0; i < languages->GetChildCount(); ++i)
        ShowPart(languages->GetChild(i), "choose", languages->GetChild(i)->GetName() == now);
}

void setting_view::OnClickChangeLanguage(const std::string& name) {
    if (!Localization::ChangeLanguage(name)) return;
    LoadingTextShow::KeepPlayersLanguage();
    ShowLanguage();
    mFriends->Show();
}

// --- A friend's code, the small print

void setting_view::OnCodeConfirm() {
    const std::string code = GetNode()->Find<TextField>("inviteCodeNode_tr/inputCode_tr")->GetText();
    if (code.empty()) return TipsMessage::Open(Localization::GetStr("SETTINGS_INVITE_CODE_4"), 5);
    gin::role::InvitationCodeReward redeem;
    redeem.set_code(code);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_INVITATION_CODE_REWARD, redeem);  // the lobby hears of it
}

void setting_view::SetAgreementShow(AgreementIndex text) {
    LogInfo("{}", text == PrivacyPolicy ? "隐私条例" : "服务条款");
    if (text == mCurAgreementIndex) return;
    mCurAgreementIndex = text;
    Node* page = GetNode()->Find("userAgreementNode_tr");
    ShowPart(page, "btnPolicy_tr/on_img", text == PrivacyPolicy);
    ShowPart(page, "btnTermsOfService_tr/on_img", text == TermsOfService);
    ShowPart(page, "ContentNode/noContent_tr", false);
    auto* scroll = page->Find<ScrollView>("ContentNode/content_tr");
    scroll->GetNode()->SetActive(true);
    Node* shown = scroll->GetNode()->Find(text == PrivacyPolicy ? "Viewport/content_0" : "Viewport/content_1");
    ShowPart(scroll->GetNode(), "Viewport/content_0", text == PrivacyPolicy);
    ShowPart(scroll->GetNode(), "Viewport/content_1", text == TermsOfService);
    scroll->SetParts(shown, shown->GetParent());
}

}  // namespace cr
