#include "table/table_web.h"

#include "boot/avator.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/people.h"
#include "net/heart.h"
#include "net/net_mgr.h"
#include "net/net_settings.h"
#include "net/web_socket_connect.h"
#include "table/scene.h"
#include "table/stage_system.h"
#include "table/table_messages.h"

namespace cr {

TableWeb::TableWeb(std::string name, std::shared_ptr<IWebFuction> transport)
    : mWeb(transport ? std::move(transport) : std::make_shared<WebSocketConnect>(this)), mName(std::move(name)) {
    NetMgr::Instance()->SetGameWeb(mWeb);
    sNow = this;
}

TableWeb::~TableWeb() {
    if (sNow == this) sNow = nullptr;
    if (!NetMgr::isRelaseIns() && NetMgr::Instance()->GetGameWeb() == mWeb) NetMgr::Instance()->CloseGameWeb();
}

void TableWeb::EntryConnect() {
    const auto web = mWeb;  // a server inside the client answers at once, and may end this
    web->Connect();
}

void TableWeb::SendNetMsg(eMsgId id, const google::protobuf::Message& contract) {
    if (!mReplay.mStopSendMsg) mWeb->SendMsg(id, contract);
}

std::string TableWeb::GetHost() {
    const auto& match = GinEntryUtil::mMatchInfo;
    return match ? WebUrl(match->ip(), match->port(), "/game") : std::string();
}

void TableWeb::OnConnectSuc() {
    const auto& match = GinEntryUtil::mMatchInfo;
    if (!match) return;
    auto enter = TableMessages::MakeEnter();
    enter.set_gameid(match->gameid());
    enter.set_gameinfo(match->gameinfo());
    SendNetMsg(eMsgId::CMD_C2S_GAME_ENTER, enter);
}

void TableWeb::AddGameHeart() {
    mWeb->AddHeart<GameHeart>();
}

// --- The ways out

void TableWeb::Close(bool comesBack) {
    if (sNow) sNow->mReplay.mIsRebuild = false;  // a replay that runs ends here
    StageSystem::sGoesOn = comesBack;
    MsgMgr::Instance()->SendMsg(0, eMsg::eGameOver);
    MsgMgr::Instance()->SendMsg(0, eMsg::eQuitGame);
    StageSystem::sGoesOn = false;
    NetMgr::Instance()->CloseGameWeb();
}

void TableWeb::Leave(bool tells) {
    if (sNow && tells) {
        sNow->mReplay.mStopSendMsg = false;
        sNow->SendNetMsg(eMsgId::CMD_C2S_GAME_QUIT, gin::game::Quit());
    }
    Close();
}

bool TableWeb::ComeBack(PlayMethodType game) {
    const bool comesBack = NetReconnectControl::Instance()->CanReconnect(mName);
    Close(comesBack);
    if (comesBack) GinEntryUtil::Enter(game);
    return false;
}

void ShowLobby(PlayMethodType game) {
    constexpr int kMusic = 1, kUnused = 100;
    UIManager::Instance()->CloseAll(false);
    SceneUIInfoMgr::BackToLobby();
    if (!GameLobby::Exists()) return;
    UIManager::Instance()->OpenView("lobby_view_v2", {game});
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, kMusic);
    TextureGC::GC(kUnused);
    People::Get().tableChatDatas.clear();
    MsgMgr::Instance()->SendMsg(0, eMsg::eEnterLobby);
}

}  // namespace cr
