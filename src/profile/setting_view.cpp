/*
 * Draws the settings page and turns its clicks into changes of shared state. OnCreate finds the
 * nodes and binds the buttons, and OnShow redraws the page and listens for the server's answer
 * until OnHide. The page holds no copy of the settings: a click changes SystemSetting, the lobby,
 * the login or the language, and the Show methods read the state back from there. The notification
 * switch takes a longer way, since its click sends a request and the icon is redrawn when the
 * answer arrives.
 */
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
#include "core/view_nodes.h"
#include "engine/log.h"
#include "engine/widgets.h"
#include "lobby/game_lobby.h"
#include "lobby/view_parts.h"
#include "net/net_mgr.h"
#include "profile/push_friends.h"

namespace cr {
namespace {

/// The words ask before a switch changes what others can do.
struct Switch {
    // onWords is asked before turning on, offWords before turning off. OnClickSwitch looks at
    // onWords alone to decide whether to ask, so a row needs both or neither.
    const char *key, *offWords = nullptr, *onWords = nullptr;
};
// The row number ties a switch to its nodes, so this order must match the name lists for switches,
// on and off in kNodes. Row 2, for example, is music_key here and MusicNode_tr there. A new row
// also needs larger arrays in Nodes.
constexpr Switch kSwitches[] = {
    {SystemSetting::sound_key},
    {SystemSetting::vibration_key},
    {SystemSetting::music_key},
    {SystemSetting::notifications_key},
    {SystemSetting::friendsRequest_key, "TIPS_SETTING_6", "TIPS_SETTING_5"},
    {SystemSetting::challengeRequest_key, "TIPS_SETTING_4", "TIPS_SETTING_3"},
};
// This is an index into kSwitches and has to move with the notifications row. IsOn and
// OnClickSwitch both branch on it.
constexpr size_t kNotifications = 3;  // the server keeps it

bool IsOn(size_t row) {
    return row == kNotifications ? GameLobby::Instance()->IsNotification
                                 : SystemSetting::Instance()->GetValue(kSwitches[row].key);
}

// The change itself is in then, so a player who backs out of the box leaves the setting as it was.
void Ask(const char* words, const Action& then) {
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("SHARED_22"), Localization::GetStr(words), then,
                                          Localization::GetStr("SHARED_18"));
}

void Connect(eLoginType account) {
    LogInfo("连接到{}", account == eFaceBook ? "Facebook" : "Google");
    ChangeAccount(account);
}

}  // namespace

struct LanguageNodes {
    Node* chosen;
};
// The path names the eng node, but ShowLanguage uses the same description on the other children of
// language_tr too. Each language node therefore needs a child called choose.
const ViewNodes<LanguageNodes> kLanguage("setting_view", "settingNode_tr/setDetailNode_0/language_tr/eng",
                                         {{"choose", &LanguageNodes::chosen}});

// A {} in a path is filled from the list beside it, and the position in that list becomes the
// array index. The tab and page lists must follow tabEnum, the anti lists go from false to true,
// and the small print has the policy before the terms.
const ViewNodes<setting_view::Nodes> setting_view::kNodes(
    "setting_view",
    {{"constNode/btnClose_tr", &Nodes::close},
     {"constNode/versionTip_txt", &Nodes::version},
     {"constNode/accelerator_txt", &Nodes::server},
     {"normalTabs_tr/{}", &Nodes::tabs, {"tabSetting_tr", "tabInviteCode_tr", "tabNotification_tr", "tabUser_tr"}},
     {"selectTabs_tr/{}",
      &Nodes::chosenTabs,
      {"tabSetting_tr", "tabInviteCode_tr", "tabNotification_tr", "tabUser_tr"}},
     {"{}", &Nodes::pages, {"settingNode_tr", "inviteCodeNode_tr", "notificationNode_tr", "userAgreementNode_tr"}},
     {"settingNode_tr/connectNode/connectRewardTips_txt", &Nodes::accountWords},
     {"settingNode_tr/connectNode/btnFacebookConnect_tr", &Nodes::facebook},
     {"settingNode_tr/connectNode/btnGoogleConnect_tr", &Nodes::google},
     {"settingNode_tr/connectNode/btnFacebookLogout_tr", &Nodes::logout},
     {"settingNode_tr/setDetailNode_1/{}",
      &Nodes::switches,
      {"SoundsNode_tr", "VibrationNode_tr", "MusicNode_tr", "NotificationsNode_tr", "FriendsRequestsNode_tr",
       "ChallengeRequestsNode_tr"}},
     {"settingNode_tr/setDetailNode_1/{}/openIcon",
      &Nodes::on,
      {"SoundsNode_tr", "VibrationNode_tr", "MusicNode_tr", "NotificationsNode_tr", "FriendsRequestsNode_tr",
       "ChallengeRequestsNode_tr"}},
     {"settingNode_tr/setDetailNode_1/{}/closeIcon",
      &Nodes::off,
      {"SoundsNode_tr", "VibrationNode_tr", "MusicNode_tr", "NotificationsNode_tr", "FriendsRequestsNode_tr",
       "ChallengeRequestsNode_tr"}},
     {"settingNode_tr/setDetailNode_0/anti_tr/{}", &Nodes::edges, {"antiClose", "antiOpen"}},
     {"settingNode_tr/setDetailNode_0/anti_tr/{}/choose", &Nodes::edgeMarks, {"antiClose", "antiOpen"}},
     {"settingNode_tr/setDetailNode_0/language_tr", &Nodes::languages},
     {"inviteCodeNode_tr/inputCode_tr", &Nodes::code},
     {"inviteCodeNode_tr/confirm_tr", &Nodes::confirmCode},
     {"userAgreementNode_tr/{}", &Nodes::smallPrint, {"btnPolicy_tr", "btnTermsOfService_tr"}},
     {"userAgreementNode_tr/{}/on_img", &Nodes::smallPrintMarks, {"btnPolicy_tr", "btnTermsOfService_tr"}},
     {"userAgreementNode_tr/ContentNode/noContent_tr", &Nodes::noText},
     {"userAgreementNode_tr/ContentNode/content_tr", &Nodes::textScroll},
     {"userAgreementNode_tr/ContentNode/content_tr/Viewport/content_{}", &Nodes::texts}});

void setting_view::OnCreate() {
    PageView::OnCreate();
    mNodes = kNodes.Find(GetNode());
    auto bind = [](const Ref<Node>& button, PointerCall click) {
        ButtonWarp::Get(button.Get(), kClick)->SetClickFunc(std::move(click));
    };
    CloseBy({mNodes.close});
    // i is captured by value, so each button keeps its own tab number after the loop has moved on.
    for (int i = 0; i < kTabs; ++i) bind(mNodes.tabs[i], [this, i] { SetDetailView(static_cast<tabEnum>(i)); });
    bind(mNodes.facebook, [] { Connect(eFaceBook); });
    bind(mNodes.google, [] { Connect(eGoogle); });
    bind(mNodes.logout, [] {
        LogInfo("登出Facebook");
        LoginMgr::Instance()->Logout();
    });
    bind(mNodes.confirmCode, {this, &setting_view::OnCodeConfirm});
    bind(mNodes.smallPrint[0], [this] { SetAgreementShow(PrivacyPolicy); });
    bind(mNodes.smallPrint[1], [this] { SetAgreementShow(TermsOfService); });
    BindSwitches();
    // OnShow calls mFriends without a check, so it has to be made here, before the first show.
    mFriends = mNodes.pages[notification]->Add<PushFriends>();
}

void setting_view::BindSwitches() {
    for (size_t i = 0; i < std::size(kSwitches); ++i)
        ButtonWarp::Get(mNodes.switches[i].Get(), kClick)->SetClickFunc([this, i] { OnClickSwitch(i); });
    // The bool doubles as the index: false is 0, antiClose, and true is 1, antiOpen.
    for (const bool smooth : {false, true})
        ButtonWarp::Get(mNodes.edges[smooth].Get(), kClick)->SetClickFunc([this, smooth] { AskForAnti(smooth); });
    // The node's name is what Localization gets as the language, so a node called hin switches to
    // "hin". Renaming a node breaks its button.
    Node* languages = mNodes.languages.Get();
    for (int i = 0; i < languages->GetChildCount(); ++i)
        ButtonWarp::Get(languages->GetChild(i), kClick)->SetClickFunc([this](PointerEvent&, Node* language) {
            OnClickChangeLanguage(language->GetName());
        });
}

void setting_view::OnShow(const Args& args) {
    PageView::OnShow(args);
    // Registered at show and taken off in OnHide with the same message and method; the two calls
    // must stay a pair.
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_ROLE_RECHARGE_FORWARD_NEWS_RET,
                                     {this, &setting_view::ResponseSaveNotification}, false);
    if (VersionUtil::resVer().empty())
        LogError("本地版本文件错误或者不存在");
    else
        ShowText(mNodes.version, "v" + VersionUtil::versionAll());
    ShowText(mNodes.server, std::to_string(NetMgr::Instance()->mCurrentUrlKey));
    ShowAccount();
    ShowSwitches();
    ShowLanguage();
    mFriends->Ask();
    // The last tab is passed through SetDetailView again because isDeliver may have changed since
    // the page was last shown.
    SetDetailView(_curViewEnum);
}

void setting_view::OnHide() {
    UIBase::OnHide();
    NetMgr::Instance()->UnRegistHandle(eMsgId::CMD_S2C_ROLE_RECHARGE_FORWARD_NEWS_RET,
                                       {this, &setting_view::ResponseSaveNotification});
}

// With isDeliver set, the invite code's tab is hidden in both its forms and a wish for it lands on
// setting. Asking for tab 1 then shows page 0, with chosenTabs[0] lit and tabs[0] hidden.
void setting_view::SetDetailView(tabEnum tab) {
    const bool hidesCode = GameLobby::Instance()->isDeliver;
    if (hidesCode && tab == inviteCode) tab = setting;
    _curViewEnum = tab;
    for (int i = 0; i < kTabs; ++i) {
        const bool isThere = i != inviteCode || !hidesCode;
        ShowNode(mNodes.tabs[i], isThere && i != tab);
        ShowNode(mNodes.chosenTabs[i], isThere && i == tab);
        ShowNode(mNodes.pages[i], i == tab);
    }
}

// --- The account

void setting_view::ShowAccount() {
    // Without a login the player counts as a guest and is offered both connections. Any other
    // account that isn't Facebook, such as Google, still gets the Facebook button but neither
    // Google nor logout.
    const auto* login = LoginMgr::Instance()->mCurrentLogin;
    const eLoginType type = login ? login->LoginType() : eGuist;
    Localization::SetTxt(mNodes.accountWords.Get(), type == eGuist ? "SETTINGS_2" : "SETTINGS_3");
    ShowNode(mNodes.facebook, type != eFaceBook);
    ShowNode(mNodes.google, type == eGuist);
    ShowNode(mNodes.logout, type == eFaceBook);
}

// --- Switches

void setting_view::ShowSwitches() {
    for (size_t i = 0; i < std::size(kSwitches); ++i) {
        ShowNode(mNodes.on[i], IsOn(i));
        ShowNode(mNodes.off[i], !IsOn(i));
    }
    const bool smooth = SystemSetting::Instance()->Anti();
    for (const bool each : {false, true}) ShowNode(mNodes.edgeMarks[each], each == smooth);
}

void setting_view::OnClickSwitch(size_t row) {
    // The row isn't redrawn here: its icon stays as it is until ResponseSaveNotification. The ask
    // is counted before it is sent, so the count already covers it when an answer comes.
    if (row == kNotifications) {
        ++GameLobby::Instance()->mNotificationAsks;
        GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_RECEIVE_FORWARD_NEWS, gin::common::EmptyMessage());
        return;
    }
    const Switch& s = kSwitches[row];
    const bool on = !IsOn(row);
    // The box may be answered after the page has gone. The setting is saved all the same, and self
    // guards just the redraw. The wanted value is fixed at the click, not when the player
    // confirms.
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
    // A press on the choice that is already in force opens no box.
    if (SystemSetting::Instance()->Anti() == on) return;
    Ask(on ? "TIPS_SETTING_1" : "TIPS_SETTING_2", [self = Ref(this), on] {
        SystemSetting::Instance()->SetAnti(on);
        if (self) self->ShowSwitches();
    });
}

// --- The language

void setting_view::ShowLanguage() {
    const std::string now = SystemSetting::Instance()->Language();
    Node* languages = mNodes.languages.Get();
    for (int i = 0; i < languages->GetChildCount(); ++i)
        kLanguage.Find(languages->GetChild(i)).chosen->SetActive(languages->GetChild(i)->GetName() == now);
}

void setting_view::OnClickChangeLanguage(const std::string& name) {
    // When the change fails, nothing below runs and the old choice stays marked.
    if (!Localization::ChangeLanguage(name)) return;
    // Comes after the change, so that the words it keeps are those of the new language.
    LoadingTextShow::KeepPlayersLanguage();
    ShowLanguage();
    mFriends->Show();
}

// --- A friend's code, the small print

void setting_view::OnCodeConfirm() {
    const std::string code = mNodes.code->GetText();
    // An empty code gets a tip and no request. Other text goes to the server as typed, with no
    // check of its form here.
    if (code.empty()) return TipsMessage::Open(Localization::GetStr("SETTINGS_INVITE_CODE_4"), 5);
    gin::role::InvitationCodeReward redeem;
    redeem.set_code(code);
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_INVITATION_CODE_REWARD, redeem);  // the lobby hears of it
}

void setting_view::SetAgreementShow(AgreementIndex text) {
    LogInfo("{}", text == PrivacyPolicy ? "隐私条例" : "服务条款");
    // Pressing the same document again leaves the scroll alone. The first press gets through for
    // either one, as the index starts at Nothing.
    if (text == mCurAgreementIndex) return;
    mCurAgreementIndex = text;
    // The enum starts with Nothing, so its values are one above the array's: PrivacyPolicy is 1
    // but texts[0], TermsOfService is 2 but texts[1].
    const size_t chosen = text == PrivacyPolicy ? 0 : 1;
    for (size_t i = 0; i < mNodes.texts.size(); ++i) {
        ShowNode(mNodes.smallPrintMarks[i], i == chosen);
        ShowNode(mNodes.texts[i], i == chosen);
    }
    ShowNode(mNodes.noText, false);
    mNodes.textScroll->GetNode()->SetActive(true);
    // Both texts share one scroll view, so it must be handed the text now shown, with that text's
    // parent as the frame around it.
    Node* shown = mNodes.texts[chosen].Get();
    mNodes.textScroll->SetParts(shown, shown->GetParent());
}

}  // namespace cr
