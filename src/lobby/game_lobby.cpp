#include "lobby/game_lobby.h"

#include "boot/avator.h"
#include "boot/device_verify.h"
#include "boot/loading_view.h"
#include "boot/login_mgr.h"
#include "boot/login_views.h"
#include "boot/res_update_manager.h"
#include "boot/res_util.h"
#include "boot/version.h"
#include "contracts/account.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/global_game_util.h"
#include "core/localization.h"
#include "core/lua_helper.h"
#include "core/ui_manager.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/platform.h"
#include "engine/store.h"
#include "lobby/lobby_view.h"
#include "lobby/role_info.h"
#include "net/net_settings.h"
#include "net/web_socket_connect.h"

namespace cr {
namespace {

void Logout() {
    LoginMgr::Instance()->Logout();
}

/// One button, and whatever the player does, it happens.
void Tell(const std::string& text, const Action& then) {
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("NET_6"), text, then,
                                          Localization::GetStr("TUT_MSG_BUTTON_2"), {}, "", then);
}

/// Without a "later", there is no other way.
void AskForNewVersion(const std::string& url, const Action& later) {
    const Action update = [url] {
        Platform::Get().device->OpenAddress(url);
        Engine::Get().Quit();
    };
    UIManager::Instance()->OpenMessageBox(Localization::GetStr("SHARED_22"), Localization::GetStr("TIPS_UPDATE_1"),
                                          update, Localization::GetStr("TIPS_UPDATE_2"), later,
                                          later ? Localization::GetStr("LOBBY_STATS_6") : "", later ? later : update);
}

}  // namespace

void RegistLobby() {
    ILobby::sFind = +[]() -> ILobby* { return GameLobby::Instance(); };
    HeartBase::sSendToLobby = [](eMsgId id, const google::protobuf::Message& contract) {
        GameLobby::Instance()->SendNetMsg(id, contract);
    };
    auto& scripts = LuaHelper::GetOutside();
    scripts.SendNetMsg = [](int id, std::string_view body) {
        GameLobby::Instance()->SendNetMsg(id, std::string(body));
    };
    scripts.SetAvatorImage = [](Image* head, const std::string& icon, const std::string& url, bool save) {
        AvatorSetUtil::Instance()->SetImage(head, std::atoi(icon.c_str()), url, save);
    };
    RegistLoginViews();
    UIManager::RegistView<lobby_view_v2>();
}

void GameLobby::Init() {
    auto* net = NetMgr::Instance();
    net->RegistHandle(eMsgId::CMD_S2C_ROLE_LOGIN, {this, &GameLobby::LobbyConnectServerCallBack});
    net->RegistHandle(eMsgId::CMD_S2C_ROLE_RES_UPDATE, {this, &GameLobby::ResponseCompareUpdateMsg});
}

void GameLobby::ReleaseIns() {
    auto* net = NetMgr::Instance();
    net->UnRegistHandle(eMsgId::CMD_S2C_ROLE_LOGIN, {this, &GameLobby::LobbyConnectServerCallBack});
    net->UnRegistHandle(eMsgId::CMD_S2C_ROLE_RES_UPDATE, {this, &GameLobby::ResponseCompareUpdateMsg});
    if (mWeb) mWeb->Close();
    Singleton::ReleaseIns();
}

void GameLobby::SetLoginAccount(const gin::account::LoginRsp& answer) {
    RoleInfo::Instance()->SetLoginAccount(answer);
}

// --- The connection

void GameLobby::LobbyEnter() {
    if (!mWeb) mWeb = std::make_shared<WebSocketConnect>(this);
    mWeb->Connect();
}

std::string GameLobby::GetHost() {
    const AreaInfo& area = NetMgr::Instance()->mLobbyArea;
    return WebUrl(area.ip, area.port, "/logic");
}

void GameLobby::OnConnectSuc() {
    const auto* account = RoleInfo::Instance()->mAccountRsp();
    const GameLogin* current = LoginMgr::Instance()->mCurrentLogin;
    if (!account || !current) return;
    gin::role::Login login;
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
    if (mWeb) mWeb->SendMsg(id, contract);
}

void GameLobby::SendNetMsg(int id, std::string body) {
    if (mWeb) mWeb->SendMsg(static_cast<eMsgId>(id), std::move(body));
}

bool GameLobby::OnReConnect() {
    MsgMgr::Instance()->SendMsg(0, eMsg::eLobbyReconnect);
    if (mWeb) mWeb->ReConnect();
    return true;
}

void GameLobby::TryTimeOutCallBack() {
    LogWarning("lobby web try out,is not in game");
    Tell(Localization::GetStr("NET_7"), Logout);
}

eNetQuality GameLobby::GetQuality() const {
    return mWeb ? mWeb->GetQuality() : eNetQuality::eLost;
}

// --- The log-in

void GameLobby::LobbyConnectServerCallBack(const S2CMsgData& data) {
    if (data.errorCode) return ConnectErrorControl(data);
    gin::role::LoginRsp answer;
    if (!data.Read(answer) || answer.playeinfo().roleid().empty()) {
        LogError("the lobby's answer to the log-in is damaged");
        return;  // the attempt times out and is made again
    }
    mWeb->AddHeart<LobbyHeart>();
    if (auto* loading = loading_view::Instance()) loading->GetNode()->Destroy();
    RoleInfo::Instance()->SetLoginRsp(answer);
    LogWarning("roleID:{}", answer.playeinfo().roleid());
    if (LoginMgr::Instance()->mCurrentLogin->LoginType() == eFaceBook) LoginMgr::Instance()->GetFriendsList();
    MsgMgr::Instance()->SendMsg(0, eMsg::eLoginSuc);
    if (NetMgr::Instance()->isInGame()) return;
    UIManager::Instance()->CloseAll(false);
    UIManager::Instance()->OpenView("lobby_view_v2");
}

void GameLobby::ConnectErrorControl(const S2CMsgData& data) {
    gin::role::LoginRsp answer;
    if (!data.Read(answer)) LogWarning("the lobby refuses without words");
    CallState(2);
    StaticRelease();
    switch (data.errorCode) {
        case GlobalGameUtil::kMaintenance:
            Logout();
            return GlobalGameUtil::ServerMaintainHandle(answer.errmsg());
        case 188:
            Logout();
            return AskForNewVersion(answer.forceupdateurl(), {});
        default:
            Tell(Localization::GetStr(fmt::format("SERVER_ERROR_{}", data.errorCode)), Logout);
    }
}

// --- New versions

void GameLobby::ResponseCompareUpdateMsg(const S2CMsgData& data) {
    gin::role::ResUpdate update;
    if (!data.Read(update) || update.verlist_size() < 4) return LogError("the lobby's list of versions is damaged");
    const int big = update.verlist(0), configuration = update.verlist(1), resources = update.verlist(2),
              little = update.verlist(3);
    if (VersionUtil::BigVer() < big) return LogInfo("大版本需要更新Server:{}  Local:{}", big, VersionUtil::BigVer());
    if (VersionUtil::littleVer() < little && Engine::Get().Random(0, 100) < 26)  // not everyone at once
        AskForNewVersion(update.url(), [] {});
    const auto version = VersionConfig::Parse(ReadFileWhole(ResUtil::versionFileReadPath()).value_or(""));
    const auto parts = version ? version->GetParts() : std::vector<std::string>();
    if (parts.size() < 4) return LogError("文件损坏");
    const int ownConfiguration = std::atoi(parts[2].c_str()), ownResources = std::atoi(parts[3].c_str());
    LogInfo("configuration {} of {}, resources {} of {}", ownConfiguration, configuration, ownResources, resources);
    ResUpdateManager::SetUpdateFlag(ownConfiguration < configuration || ownResources < resources);
}

}  // namespace cr
