#include "table/table_web.h"

#include "boot/avator.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/audio_mgr.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "lobby/lost_seat.h"
#include "lobby/people.h"
#include "net/heart.h"
#include "net/local_server_web.h"
#include "net/net_mgr.h"
#include "net/net_settings.h"
#include "net/web_socket_connect.h"
#include "table/scene.h"
#include "table/table_messages.h"
#include "table/tutorial.h"

namespace cr {
namespace {

/// What follows a table: the lobby, where its game is chosen. Nothing after a log-out.
void ShowLobby(PlayMethodType game) {
    constexpr int kMusic = 1, kUnused = 100;
    UIManager::Instance()->CloseAll(false);
    TipsMessage::ClearTips();  // what the table said
    SceneUIInfoMgr::BackToLobby();
    if (!GameLobby::Exists()) return;
    UIManager::Instance()->OpenView("lobby_view_v2", {game});
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, kMusic);
    TextureGC::GC(kUnused);
    People::Get().tableChatDatas.clear();
    TableMessages::ClearUnread();
    MsgMgr::Instance()->SendMsg(0, eMsg::eEnterLobby);
}

/// isHeard: as far as anyone can know. Else the seat plays on.
void GiveUpSeat(PlayMethodType game, bool isHeard) {
    auto giveUp = [isHeard](const auto& match) {
        if (!match) return;
        LostSeat::sUnwanted = match->gameid();
        if (!isHeard) LostSeat::GiveBack(*match);
    };
    game == PlayMethodType::Play_Gin ? giveUp(GinEntryUtil::mGinMatchInfo) : giveUp(GinEntryUtil::mMatchInfo);
}

std::shared_ptr<IWebFuction> MakeTransport(IWebConfig* owner, std::string_view lesson,
                                           std::shared_ptr<ILocalServer> server) {
    if (server) return std::make_shared<WarpLocalServerWeb>(owner, std::move(server));
    const auto& match = GinEntryUtil::mMatchInfo;
    const bool hasAddress = match && !match->ip().empty();  // then a server leads the lesson
    if (lesson.empty() || !Tutorial::IsInTutorial() || hasAddress) return std::make_shared<WebSocketConnect>(owner);
    auto script = std::make_shared<LuaLocalServer>(owner);
    script->Init(lesson);
    return script;
}

}  // namespace

TableWeb::TableWeb(std::string name, std::string_view lesson, std::shared_ptr<ILocalServer> server)
    : mName(std::move(name)), mWeb(MakeTransport(this, lesson, std::move(server))) {
    if (IsHere()) sNow->Drop();  // nobody sits at two tables
    NetMgr::Instance()->SetGameWeb(mWeb);
    sNow = this;
}

TableWeb::~TableWeb() {
    if (sNow == this) sNow = nullptr;
    if (!NetMgr::isRelaseIns() && NetMgr::Instance()->GetGameWeb() == mWeb) NetMgr::Instance()->CloseGameWeb();
}

// --- Entering

void TableWeb::EntryConnect() {
    const auto web = mWeb;  // a server inside the client answers at once, and may end this
    web->Connect();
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

bool TableWeb::LetIn(const S2CMsgData& answer) {
    if (mState != eEntering) return true;
    mState = eIn;
    mHasQuit = false;
    mWeb->AddHeart<GameHeart>();
    if (!std::exchange(mIsBack, false) || !IsBuiltAnew()) return true;
    Renew();
    NetMgr::Instance()->HandleMsg(answer);
    return false;
}

void TableWeb::Renew() {
    MsgMgr::Instance()->SendMsg(0, eMsg::eGameOver);
    if (mState != eGone) GinEntryUtil::BuildTable(GetGame());
}

void TableWeb::SetGameId(int64_t id) {
    if (const auto& match = GinEntryUtil::mMatchInfo) match->set_gameid(id);
}

void TableWeb::SendNetMsg(eMsgId id, const google::protobuf::Message& contract) {
    if (id == eMsgId::CMD_C2S_GAME_QUIT) {
        const auto* link = dynamic_cast<const WebSocketConnect*>(mWeb.get());
        mHasQuit = true;
        mIsQuitLost = link && link->IsBuilding() && (mState == eIn || mIsBack);
    }
    // What is touched while the player comes back was meant for a table that has gone on.
    const bool isHeard = mState == eIn || id == eMsgId::CMD_C2S_GAME_ENTER || id == eMsgId::CMD_C2S_GAME_QUIT;
    if (!mReplay.mStopSendMsg && mState != eGone && isHeard) mWeb->SendMsg(id, contract);
}

void TableWeb::Send(eMsgId id, const google::protobuf::Message& contract) {
    if (sNow) sNow->SendNetMsg(id, contract);
}

// --- A lost link

bool TableWeb::OnReConnect() {
    if (mState == eGone) return false;
    if (Tutorial::IsInTutorial()) {
        Fail("NET_6", "TUT_TIT_07");
        return false;
    }
    mIsBack |= mState == eIn;
    mState = eEntering;
    const auto web = mWeb;
    web->ReConnect();
    return true;
}

void TableWeb::TryTimeOutCallBack() {
    if (mState != eGone) Fail("NET_6", "NET_8");
}

// --- The ways out

void TableWeb::EndGame() {
    MsgMgr::Instance()->SendMsg(0, eMsg::eGameOver);
}

void TableWeb::Drop() {
    mState = eGone;
    mReplay = {};  // one that runs ends here
    EndGame();
}

void TableWeb::LetGo() {
    mState = eGone;
    mReplay = {};
    if (!NetMgr::isRelaseIns() && NetMgr::Instance()->GetGameWeb() == mWeb) NetMgr::Instance()->CloseGameWeb();
}

void TableWeb::Leave(bool tells) {
    if (!IsHere()) return;
    const PlayMethodType game = sNow->GetGame();
    const auto web = sNow->mWeb;
    sNow->mReplay.mStopSendMsg = false;
    if (tells) sNow->SendNetMsg(eMsgId::CMD_C2S_GAME_QUIT, gin::game::Quit());
    if (sNow->mHasQuit) GiveUpSeat(game, !sNow->mIsQuitLost);
    sNow->Drop();
    if (NetMgr::Instance()->GetGameWeb() == web) NetMgr::Instance()->CloseGameWeb();
    if (!IsHere()) ShowLobby(game);
}

void TableWeb::Fail(std::string_view title, std::string_view text) {
    if (Tutorial::IsInTutorial()) Tutorial::ReleaseInsData();  // which leaves the table
    Leave(false);
    TableMessages::OpenBox(title, text, "SHARED_1");
}

void TableWeb::TurnAway(int error) {
    const std::string why = fmt::format("SERVER_ERROR_{}", error);
    // Who comes for the first time has just been told where he sits.
    if (!IsHere() || !sNow->mIsBack) return Fail("NET_6", why);
    Leave(false);
    LostSeat::Find([why] { TableMessages::OpenBox("NET_6", why, "SHARED_1"); });
}

}  // namespace cr
