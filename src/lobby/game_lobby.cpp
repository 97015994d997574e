/*
 * Holds the player's session with the lobby: the link, the answer to the log-in, the records that
 * end with it and the server's clock. LobbyEnter makes the link, OnConnectSuc sends the log-in
 * over it, and LobbyConnectServerCallBack keeps the answer and leads to the lobby's view or back
 * to a table. Refusals and lost links go through ConnectErrorControl, TryTimeOutCallBack and
 * OnReConnect. What would throw the player out of a running game is kept under a name and runs
 * when eEnterLobby arrives.
 */
#include "lobby/game_lobby.h"

#include <fmt/format.h>

#include "boot/device_verify.h"
#include "boot/loading_view.h"
#include "boot/login_mgr.h"
#include "boot/login_views.h"
#include "boot/old_login.h"
#include "boot/res_util.h"
#include "boot/version.h"
#include "contracts/account.pb.h"
#include "contracts/codec.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "contracts/server_error.h"
#include "core/audio_mgr.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/picture_effects.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "engine/tween.h"
#include "lobby/click_log.h"
#include "lobby/contests.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "lobby/horse_lamp.h"
#include "lobby/lobby_handlers.h"
#include "lobby/lobby_notice.h"
#include "lobby/lobby_view.h"
#include "lobby/offers.h"
#include "lobby/people.h"
#include "lobby/play_info_view.h"
#include "lobby/private_invites.h"
#include "lobby/private_room.h"
#include "lobby/private_table_purchase.h"
#include "lobby/rewards.h"
#include "lobby/role_info.h"
#include "lobby/round_detail_view.h"
#include "lobby/view_inputs.h"
#include "lobby/visit.h"
#include "net/net_settings.h"
#include "net/web_socket_connect.h"

namespace cr {
namespace {

// Init registers for these and ReleaseIns takes them back by the same list. A new one also needs
// its case in HandleMsg, or it is ignored.
constexpr eMsg kLobbyBus[] = {eMsg::eEnterLobby, eMsg::eFaceBookFriends, eMsg::eLobbyReconnect, eMsg::eRadioTableMsg,
                              eMsg::eLobbyViewShow};

void Logout() {
    LoginMgr::Instance()->Logout();
}

/// One button, and whatever the player does, it happens. Who must log in again need not read what else was wrong.
void Tell(const std::string& text, const Action& then) {
    if (Node* other = Node::FindInScene("UGUI/Root/comPopWindow_view"))
        UIManager::Instance()->CloseView("comPopWindow_view", other->Get<UIBase>());
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("NET_6"), text, then,
                                          Localization::GetStr("TUT_MSG_BUTTON_2"), {}, "", then);
}

void TryTimeOutAction() {
    Tell(Localization::GetStr("NET_7"), Logout);
}

/// No other log-in would help.
bool TellsOfServer(int error) {
    return error == GlobalGameUtil::kMaintenance || error == ServerError::eOldClient;
}

/// What the player sees when the lobby refuses the log-in.
Action ErrorAction(int error, const gin::role::LoginRsp& answer) {
    // Gives back what to do instead of doing it, because the player may still be in a game. Each
    // action holds copies of its text, address or number: the answer is gone by the time it runs,
    // and perhaps the lobby too.
    if (error == GlobalGameUtil::kMaintenance)
        return [text = answer.errmsg()] {
            Logout();
            GlobalGameUtil::ServerMaintainHandle(text);
        };
    if (error == ServerError::eOldClient)
        return [url = answer.forceupdateurl()] {
            Logout();
            AskForNewVersion(url, {});
        };
    return [error] { Tell(Localization::GetStr(fmt::format("SERVER_ERROR_{}", error)), Logout); };
}

/// In English, also of those that we have no texts for.
std::string_view GetDeviceLanguage() {
    static constexpr std::pair<std::string_view, std::string_view> kNames[] = {
        {"af", "Afrikaans"},  {"ar", "Arabic"},    {"as", "Assamese"},   {"bg", "Bulgarian"}, {"bn", "Bengali"},
        {"ca", "Catalan"},    {"cs", "Czech"},     {"da", "Danish"},     {"de", "German"},    {"el", "Greek"},
        {"en", "English"},    {"es", "Spanish"},   {"et", "Estonian"},   {"fa", "Persian"},   {"fi", "Finnish"},
        {"fil", "Filipino"},  {"fr", "French"},    {"gu", "Gujarati"},   {"he", "Hebrew"},    {"hi", "Hindi"},
        {"hr", "Croatian"},   {"hu", "Hungarian"}, {"id", "Indonesian"}, {"it", "Italian"},   {"ja", "Japanese"},
        {"kn", "Kannada"},    {"ko", "Korean"},    {"lt", "Lithuanian"}, {"lv", "Latvian"},   {"ml", "Malayalam"},
        {"mr", "Marathi"},    {"ms", "Malay"},     {"my", "Burmese"},    {"nb", "Norwegian"}, {"ne", "Nepali"},
        {"nl", "Dutch"},      {"or", "Odia"},      {"pa", "Punjabi"},    {"pl", "Polish"},    {"ps", "Pashto"},
        {"pt", "Portuguese"}, {"ro", "Romanian"},  {"ru", "Russian"},    {"si", "Sinhala"},   {"sk", "Slovak"},
        {"sl", "Slovenian"},  {"sr", "Serbian"},   {"sv", "Swedish"},    {"sw", "Swahili"},   {"ta", "Tamil"},
        {"te", "Telugu"},     {"th", "Thai"},      {"tr", "Turkish"},    {"uk", "Ukrainian"}, {"ur", "Urdu"},
        {"vi", "Vietnamese"}, {"zh", "Chinese"}};
    const std::string device = Platform::Get().device->GetLanguage();
    // Only the part before the first dash or underscore counts: "pt-BR" and "pt_BR" both give
    // Portuguese, and "fil" is taken whole. The comparison heeds upper and lower case, and what is
    // not in the list gives "Unknown".
    const auto name =
        std::ranges::find(kNames, device.substr(0, device.find_first_of("-_")), [](auto& n) { return n.first; });
    return name == std::end(kNames) ? "Unknown" : name->second;
}

}  // namespace

void RegistLobby() {
    // The hooks look the lobby up at each call and hold no pointer, so they stay right when one
    // lobby ends and the next begins.
    RoomHooks::Get().lobby.find = []() -> ILobby* { return GameLobby::Instance(); };
    RoomHooks::Get().lobby.send = [](eMsgId id, const google::protobuf::Message& contract) {
        GameLobby::Instance()->SendNetMsg(id, contract);
    };
    // Waiting for a table counts as being at one.
    RoomHooks::Get().lobby.isAtTable = [] { return Visit::Get().IsWaiting() || Visit::Get().IsAtTable(); };
    RoomHooks::Get().lobby.countClick = [](int type) { LogClick(static_cast<GeneralDataPoint>(type)); };
    RoomHooks::Get().lobby.choosePlayer = [](const RoleDisplayInfo& player) {
        RoleDisplayInfo::GetSelected() = player;
    };
    RegistLobbyScripts();
    RegistLoginViews();
    UIManager::RegistView<lobby_view_v2>();
    UIManager::RegistView<lobby_notice_view>();
    UIManager::RegistView<newGameTips_view>();
    UIManager::RegistView<horseLamp_view>();
    UIManager::RegistView<PlayInfo_view>();
    UIManager::RegistView<private_room>();
    UIManager::RegistView<privateTablePurchase_view>();
    UIManager::RegistView<roundDetail_view>();
}

// --- Its life

struct GameLobby::Records {
    GameChoice choice;
    People people;
    Offers offers;
    Rewards rewards;
    Contests contests;
};

// The answer is never null, even before the first log-in: GetPlayer can be called at once and has
// an empty role id, which IsLoggedIn takes for logged out.
GameLobby::GameLobby()
    : mLoginRsp(std::make_shared<gin::role::LoginRsp>()),
      mlastLoginRsp(std::make_shared<gin::role::LoginRsp>()),
      mRecords(std::make_unique<Records>()) {}

// Stands here and not in the header because unique_ptr needs the whole of Records to delete it.
GameLobby::~GameLobby() = default;

// This and the four below lead into the lobby's own records. A reference kept beyond a log-out
// points to what has been destroyed.
GameChoice& GameChoice::Get() {
    return GameLobby::Instance()->mRecords->choice;
}
People& People::Get() {
    return GameLobby::Instance()->mRecords->people;
}
Offers& Offers::Get() {
    return GameLobby::Instance()->mRecords->offers;
}
Rewards& Rewards::Get() {
    return GameLobby::Instance()->mRecords->rewards;
}
Contests& Contests::Get() {
    return GameLobby::Instance()->mRecords->contests;
}

// The parts of the lobby put their handlers into one list, which is then kept as mMsgCallBacks:
// ReleaseIns needs the same pairs to take them back. A handler registered past the list would stay
// behind when the lobby ends.
void GameLobby::Init() {
    LobbyHandlers handlers{*this, {}};
    handlers.list.emplace_back(eMsgId::CMD_S2C_ROLE_LOGIN,
                               NetMgr::Handler(this, &GameLobby::LobbyConnectServerCallBack));
    AddAccountHandlers(handlers);
    AddNoticeHandlers(handlers);
    AddChoiceHandlers(handlers);
    AddPeopleHandlers(handlers);
    AddOfferHandlers(handlers);
    AddRewardHandlers(handlers);
    AddContestHandlers(handlers);
    GinEntryUtil::AddHandlers(handlers);
    PrivateInvites::AddHandlers(handlers);
    mMsgCallBacks = std::move(handlers.list);
    for (auto& [id, handler] : mMsgCallBacks) NetMgr::Instance()->RegistHandle(id, handler);
    for (eMsg id : kLobbyBus) MsgMgr::Instance()->Regist(id, this);
}

// Handlers and bus go first, so that no message reaches a lobby that is half taken down; then the
// link and the data. The base's ReleaseIns comes last, since all steps before it still use
// members.
void GameLobby::ReleaseIns() {
    for (auto& [id, handler] : mMsgCallBacks) NetMgr::Instance()->UnRegistHandle(id, handler);
    mMsgCallBacks.clear();
    for (eMsg id : kLobbyBus) MsgMgr::Instance()->UnRegist(id, this);
    if (mWeb) mWeb->Close();
    if (!StackUIManager::isRelaseIns()) StackUIManager::Instance()->Clear();
    ReleaseData();
    Singleton::ReleaseIns();
}

void GameLobby::ReleaseData() {
    // Killed before the list forgets them: after clear() nothing here could stop them any more.
    for (const Tween& countdown : mRecords->rewards.activityTweens) countdown.Kill();
    mRecords->rewards.activityTweens.clear();
    mRecords->rewards.ReleaseDataWhenRewardsFromAdsFinsihed();
    Visit::Get().LogOut();
}

// Reached from OnReConnect by way of eLobbyReconnect, which is told before the link is made anew.
void GameLobby::ReConnectReleaseData() {
    RoleDisplayInfo::CanBeAsked() = true;
    mRecords->people.collectCoinsList.clear();  // the server sends them all again
}

bool GameLobby::IsLoggedIn() {
    // Exists() stands first, so that the question alone does not reach for a lobby that is not
    // there.
    return Exists() && !Instance()->GetPlayer().roleid().empty();
}

// Leads into the current answer. The next log-in puts another object in its place, so do not keep
// the reference.
gin::common::PlayerInfo& GameLobby::GetPlayer() const {
    return *mLoginRsp->mutable_playeinfo();
}

bool GameLobby::HandleMsg(int, eMsg id, const Extra& extra) {
    switch (id) {
        case eMsg::eLobbyReconnect:
            ReConnectReleaseData();
            break;
        case eMsg::eRadioTableMsg:
            // Read gives nothing when the extra does not fit the message; such a message is passed
            // over.
            if (auto* line = Read<eMsg::eRadioTableMsg>(extra)) TableChatInfo(*line);
            break;
        case eMsg::eLobbyViewShow:
            ShowLobbyView();
            break;
        case eMsg::eFaceBookFriends:
            if (auto* ids = Read<eMsg::eFaceBookFriends>(extra)) GetFaceBookFriendsData(*ids);
            break;
        case eMsg::eEnterLobby:
            EnterLobby();
            break;
        default:
            break;
    }
    return false;
}

// --- The connection

void GameLobby::SetLoginAccount(const gin::account::LoginRsp& answer) {
    RoleInfo::Instance()->SetLoginAccount(answer);
}

void GameLobby::LobbyEnter() {
    // A later attempt uses the same link object again; only a new one has the collected coins
    // cleared.
    if (!mWeb) {
        mWeb = std::make_shared<WebSocketConnect>(this);
        mRecords->people.collectCoinsList.clear();  // what the former player's link may still have brought
    }
    mWeb->Connect();
}

/// One of some days ago may lead to a server that has moved: there nobody answers.
void GameLobby::CallState(int state) {
    // State 1 with an old log-in at hand starts a new one, and the callback is not called:
    // TryNewLogin has released the lobby by then. State 1 without one, and every other state, go
    // to the callback.
    if (state != 1 || !TryNewLogin()) mWebStateCallBack(state);
}

/// An address or a token that the log-in server gave some days ago has failed. False: it was of today.
bool GameLobby::TryNewLogin() {
    // Taken out as it is read, so an old log-in is replaced once and a second failure is reported.
    // The local copy also outlives StaticRelease; after that line no member may be touched.
    const Action askAnew = std::exchange(OldLogin::sAskAnew, {});
    if (!askAnew) return false;
    mWebStateCallBack = {};
    StaticRelease();
    askAnew();
    return true;
}

bool GameLobby::IsConnecting() const {
    return mWeb && mWeb->IsBuilding();
}

bool GameLobby::HasLink() const {
    return mWeb && mWeb->IsUp();
}

// There was an attempt, and it is neither under way nor up. Without any attempt this is false, as
// are the two above.
bool GameLobby::IsGivenUp() const {
    return mWeb && !IsConnecting() && !HasLink();
}

std::string GameLobby::GetHost() {
    const AreaInfo& area = NetMgr::Instance()->mLobbyArea;
    return WebUrl(area.ip, area.port, "/logic");
}

void GameLobby::OnConnectSuc() {
    const auto* account = RoleInfo::Instance()->mAccountRsp();
    const GameLogin* current = LoginMgr::Instance()->mCurrentLogin;
    // Without an account or a chosen way to log in nothing is sent, though the link is up.
    if (!account || !current) return;
    gin::role::Login login;
    LogInfo("send Name{}", current->Name());
    login.set_token(account->token());
    login.set_logintype(current->LoginType());
    login.set_name(current->Name());
    login.set_avator(current->Avator());
    login.set_timekey(GetDeviceVerify());
    login.set_version(VersionUtil::BigVer());
    login.set_routeid(NetMgr::Instance()->mCurrentUrlKey);
    login.set_packagename(BootSettings::Get().mPackageName);
    login.set_versioninfo(VersionUtil::versionAll());
    SendNetMsg(eMsgId::CMD_C2S_ROLE_LOGIN, login);
}

void GameLobby::SendNetMsg(eMsgId id, const google::protobuf::Message& contract) {
    SendNetMsg(id, contract, 1);
}

void GameLobby::SendNetMsg(eMsgId id, const google::protobuf::Message& contract, int count) {
    // Without a link object the message is dropped, not kept for later.
    if (mWeb) mWeb->SendMsg(id, contract, count, {});
}

void GameLobby::SendNetMsg(int id, std::string body) {
    if (mWeb) mWeb->SendMsg(static_cast<eMsgId>(id), std::move(body));
}

bool GameLobby::OnReConnect() {
    Tell(eMsg::eLobbyReconnect);
    if (mWeb) mWeb->ReConnect();
    if (Visit::Get().IsAsking()) {  // the next log-in names the table, if one was found
        // Read before StopAsking, which ends the wait. If the wait had lapsed already, the action
        // tells nothing, but it is set all the same: that it is there makes the next log-in look
        // for a table even while the player sits at his last one.
        const bool isWaiting = Visit::Get().IsWaiting();
        Visit::Get().StopAsking();
        Visit::Get().mNoSeat = [isWaiting] {
            if (isWaiting) TipsMessage::Open(Localization::GetStr("SERVER_ERROR_8"));
        };
    }
    return true;
}

void GameLobby::TryTimeOutCallBack() {
    Visit::Get().StopAsking();
    if (InGame()) {
        LogWarning("lobby web try out,is in game");
        // Put off until the player is back in the lobby. ConnectErrorControl uses the same name,
        // so only the latest of the two is told, not both.
        return AddEnterLobbyAction("NetDisconnect", TryTimeOutAction);
    }
    LogWarning("lobby web try out,is not in game");
    TryTimeOutAction();
}

// --- The log-in

void GameLobby::LobbyConnectServerCallBack(const S2CMsgData& data) {
    if (data.errorCode) return ConnectErrorControl(data);
    auto answer = std::make_shared<gin::role::LoginRsp>();
    if (!data.Read(*answer) || answer->playeinfo().roleid().empty()) {
        LogError("the lobby's answer to the log-in is damaged");
        return;  // the attempt times out and is made again
    }
    if (mWeb) mWeb->AddHeart<LobbyHeart>();
    if (auto* loading = loading_view::Instance()) loading->GetNode()->Destroy();
    // Has to come before the next line, which replaces the answer that GetPlayer reads.
    const bool hasMissedGold = GetPlayer().gold() != answer->playeinfo().gold();
    mLoginRsp = answer;
    RoleInfo::Instance()->SetLoginRsp(answer);
    // Points into the answer that this function itself holds, so it stays good even if a listener
    // below logs out.
    const auto& player = answer->playeinfo();
    LogWarning("roleID:{}", player.roleid());
    SetServerTime(player.lastlogintime());
    People::Get().AnalysisBlackList(player.annexs().blacklist());
    RoomHooks::Get().shop.loggedIn();
    IsNotification = player.annexs().ispush();
    mNotificationAsks = 0;

    gin::role::UpdateLanguage language;
    language.set_role(player.roleid());
    language.set_languageid(std::string(GetDeviceLanguage()));
    language.set_countyid(NetMgr::Instance()->mCountry);
    SendNetMsg(eMsgId::CMD_C2S_ROLE_UPDATE_LANGUAGE, language);

    const GameLogin* current = LoginMgr::Instance()->mCurrentLogin;
    if (current && current->LoginType() == eFaceBook) LoginMgr::Instance()->GetFriendsList();
    Tell(eMsg::eLoginSuc);
    if (IsRelease()) return;  // somebody logged out
    // Taken out, so that it serves this log-in and not also the next one.
    const Action noSeat = std::exchange(Visit::Get().mNoSeat, {});
    // Asked before the views are closed and a table is rebuilt, as all that follows depends on how
    // the log-in found the player.
    const bool wasInGame = IsInGame(true);
    if (!wasInGame) {
        FadeFromLastFrame();
        UIManager::Instance()->CloseAll(false);
        UIManager::Instance()->OpenView("lobby_view_v2");
    }
    // At a table with no request open, nothing is rebuilt and the table stays. Away from a table,
    // or if a request was cut off, the table named by the answer is entered; if there is none,
    // noSeat runs. It may be empty here, so an empty Action has to do nothing when called.
    if ((!wasInGame || noSeat) && !ReBuildGame()) noSeat();
    People::Get().InvitationCode();
    gin::role::RoomChipControlReq stakes;  // the line of bankruptcy comes with them
    stakes.set_gametype(static_cast<int>(PlayMethodType::Play_13));
    SendNetMsg(eMsgId::CMD_C2S_ROOM_CHIPS_CONTROL, stakes);
    if (hasMissedGold && wasInGame) Tell(eMsg::eRefreshHeadInfo);  // a table is not built anew, as the lobby is
}

void GameLobby::ConnectErrorControl(const S2CMsgData& data) {
    gin::role::LoginRsp answer;
    // Goes on with an empty answer: the error number is enough to choose the action.
    if (!data.Read(answer)) LogWarning("the lobby refuses without words");
    const Action action = ErrorAction(data.errorCode, answer);
    // Tried before anything is shown: if the new log-in starts, the player never hears of the
    // refusal. Maintenance and an old client are left out, as these would refuse it too.
    if (!TellsOfServer(data.errorCode) && TryNewLogin()) return;
    OldLogin::sAskAnew = {};
    CallState(2);
    if (InGame()) {
        // Only the link is closed. The lobby has to stay, for it holds the action that waits for
        // the player's return.
        if (mWeb) mWeb->Close();
        return AddEnterLobbyAction("NetDisconnect", action);
    }
    // The action was built before and holds its own copies, so it can run after the lobby is gone.
    StaticRelease();
    action();
}

bool GameLobby::ReBuildGame() {
    const Visit& visit = Visit::Get();
    // The answer may still name a table that the player has given back; he is not to be led there
    // again.
    if (visit.IsGivenBack(mLoginRsp->match().gameid()) || visit.IsGivenBack(mLoginRsp->gin_match().gameid()))
        return false;
    if (mLoginRsp->match().gameid()) {
        const auto match = std::make_shared<gin::role::MatchRsp>(mLoginRsp->match());
        // The seat is set before the entry, which can then find the table there: Gin10MatchEnter
        // below gets no argument at all.
        Visit::Get().SetSeat(match, false);
        return GinEntryUtil::EnterGin13OrPool(match);
    }
    if (!mLoginRsp->gin_match().gameid()) return false;
    const auto match = std::make_shared<gin::role::MatchRsp>();
    // The ten-card answer is written out and read back as the common one. This holds only while
    // both messages use the same field numbers and types; a field that differs would be lost or
    // misread.
    const bool isRead = Decode(Encode(mLoginRsp->gin_match()).value_or(""), *match);  // the same fields
    Visit::Get().SetSeat(match, true);
    return isRead && GinEntryUtil::Gin10MatchEnter();
}

// The log is only for reading; the result depends on the visit alone. The red-black entry in the
// log comes from NetMgr and does not count for the result.
bool GameLobby::IsInGame(bool showLog) {
    using enum PlayMethodType;
    const Visit& visit = Visit::Get();
    if (showLog) {
        auto plays = [&](auto... games) {
            return visit.IsAtTable() && ((visit.GetGame() == games) || ...) ? "True" : "False";
        };
        LogWarning("isInGame: gin13:{},gin10:{},teenpatti:{},rummy500:{},redblack:{},malayRy:{}",
                   plays(Play_13, Play_Pool, Play_13PRIX), plays(Play_Gin), plays(Play_TeenPatti, Play_TeenPattiGem),
                   plays(Play_Rummy500, Play_Rummy500Tow), NetMgr::Instance()->isInGame() ? "True" : "False",
                   plays(Play_MalayRy_3, Play_MalayRy_4));
    }
    return visit.IsAtTable();
}

// Only asks where the tutorial's table is; the entry follows when the server answers.
void GameLobby::EnterTutorialGame() {
    SendNetMsg(eMsgId::CMD_C2S_ROLE_GET_BEGINNER_IP, gin::common::EmptyMessage());
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, eSound::eTableMusic);
}

// --- What waits for the player's return

void GameLobby::Keep(NamedActions& actions, std::string_view name, Action ac) {
    if (name.empty() || !ac) return;
    auto old = std::find_if(actions.begin(), actions.end(), [&](auto& a) { return a.first == name; });
    if (old == actions.end())
        actions.emplace_back(name, std::move(ac));
    else
        old->second = std::move(ac);
}

/// Each once, whatever the others do: one may even log out.
void GameLobby::RunOnce(NamedActions& actions) {
    // The list is emptied before the first action runs. What an action adds meanwhile goes to the
    // new list and waits for the next return, and the loop does not walk over a list that changes.
    // One that throws is logged, and the next still runs.
    for (auto& [name, action] : std::exchange(actions, {})) try {
            action();
        } catch (const std::exception& e) {
            WriteLog(eLogLevel::eException, fmt::format("{}: {}", name, e.what()));
        }
}

void GameLobby::AddEnterLobbyAction(std::string_view actionName, Action ac) {
    Keep(mBackLobbyInvoke, actionName, std::move(ac));
}

void GameLobby::AddShowLobbyViewAction(std::string_view actionName, Action ac) {
    Keep(mShowLobbyViewInvoke, actionName, std::move(ac));
}

void GameLobby::EnterLobby() {
    RunOnce(mBackLobbyInvoke);
}

void GameLobby::ShowLobbyView() {
    RunOnce(mShowLobbyViewInvoke);
}

// --- The server's clock

void GameLobby::SetServerTime(int64_t seconds) {
    constexpr int64_t kLatest = int64_t{1} << 40;  // tables count it in milliseconds
    // A negative time becomes 0. The upper bound gives about 1.1e15 milliseconds, far below the
    // 9.2e18 that int64_t can hold.
    serverTime = std::clamp<int64_t>(seconds, 0, kLatest);
    // Rounded down, so the clock moves on with whole seconds of the engine's time. Set at 12.7 it
    // keeps 12: at 12.9 nothing has passed, at 13.0 one second has.
    syncTime = std::floor(Engine::Get().GetRealTime());
}

int64_t GameLobby::ServerTime() const {
    return serverTime + static_cast<int64_t>(Engine::Get().GetRealTime() - syncTime);
}

std::tm GameLobby::GetDateTime(int64_t seconds) {
    // Eight hours are added and the sum is read as UTC, so the result is the time at UTC+8
    // whatever zone the device is in. 57600 seconds, 16:00 in UTC, give midnight of the next day.
    const std::time_t there = seconds + 8 * 60 * 60;
    std::tm date{};
    gmtime_r(&there, &date);
    return date;
}

}  // namespace cr
