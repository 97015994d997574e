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
#include "net/refusals.h"
#include "net/web_socket_connect.h"
#include "table/scene.h"
#include "table/table_messages.h"
#include "table/tutorial.h"

namespace cr {
namespace {

/// What follows a table: the lobby, where its game is chosen. Nothing after a log-out.
void ShowLobby(PlayMethodType game) {
    constexpr int kUnused = 100;
    UIManager::Instance()->CloseAll(false);
    TipsMessage::ClearTips();  // what the table said
    SceneUIInfoMgr::BackToLobby();
    if (!GameLobby::Exists()) return;
    UIManager::Instance()->OpenView("lobby_view_v2", {game});
    AudioMgr::Instance()->FadeHideBackGroundSoundPlayOther(2, eSound::eLobbyMusic);
    TextureGC::GC(kUnused);
    People::Get().tableChatDatas.clear();
    Tell(eMsg::eEnterLobby);
}

/// He has said goodbye, and nobody has answered.
void GiveBackSeat(IWebFuction* web) {
    const Visit& visit = Visit::Get();
    auto* link = dynamic_cast<WebSocketConnect*>(web);
    if (visit.GetSeat()) LostSeat::GiveBack(*visit.GetSeat(), visit.IsForGin(), link ? link->TakeLink() : nullptr);
}

std::shared_ptr<IWebFuction> MakeTransport(IWebConfig* owner, std::string_view lesson,
                                           std::shared_ptr<ILocalServer> server) {
    if (server) return std::make_shared<WarpLocalServerWeb>(owner, std::move(server));
    const auto& seat = Visit::Get().GetSeat();
    const bool hasAddress = seat && !seat->ip().empty();  // then a server leads the lesson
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
    Visit::Get().Sit(this);
}

TableWeb::~TableWeb() {
    Visit::Get().Rise(this, {});
    if (sNow == this) sNow = nullptr;
    if (!NetMgr::isRelaseIns() && NetMgr::Instance()->GetGameWeb() == mWeb) NetMgr::Instance()->CloseGameWeb();
}

// --- Entering

void TableWeb::EntryConnect() {
    const auto web = mWeb;  // a server inside the client answers at once, and may end this
    web->Connect();
}

std::string TableWeb::GetHost() {
    const auto& seat = Visit::Get().GetSeat();
    return seat ? WebUrl(seat->ip(), seat->port(), "/game") : std::string();
}

void TableWeb::OnConnectSuc() {
    const auto& seat = Visit::Get().GetSeat();
    if (!seat) return;
    auto enter = TableMessages::MakeEnter();
    enter.set_gameid(seat->gameid());
    enter.set_gameinfo(seat->gameinfo());
    SendNetMsg(eMsgId::CMD_C2S_GAME_ENTER, enter);
}

bool TableWeb::LetIn(const S2CMsgData& answer, bool wasHere) {
    Visit& visit = Visit::Get();
    const bool isBack = visit.Where() == Visit::eLinkLost;
    if (!isBack && visit.Where() != Visit::eEntering) return true;
    visit.Go(Visit::eIn);
    mWeb->AddHeart<GameHeart>();
    visit.mHasHeard = false;
    mIsDue = isBack || wasHere;
    if (!isBack || !IsBuiltAnew()) return true;
    Renew();
    NetMgr::Instance()->HandleMsg(answer);
    return false;
}

void TableWeb::Renew() {
    Tell(eMsg::eGameOver);
    if (Visit::Get().SitsAt(this)) GinEntryUtil::BuildTable(GetGame());
}

void TableWeb::SetGameId(int64_t id) {
    if (const auto& seat = Visit::Get().GetSeat()) seat->set_gameid(id);
}

void TableWeb::SendNetMsg(eMsgId id, const google::protobuf::Message& contract) {
    Visit& visit = Visit::Get();
    if (!visit.SitsAt(this)) return;
    if (mReplay.mStopSendMsg) return;
    if (id == eMsgId::CMD_C2S_GAME_QUIT) {
        if (visit.Where() == Visit::eLeaving) return;  // once is enough
        visit.Go(Visit::eLeaving);
    }
    // What is touched while the player comes back was meant for a table that has gone on.
    const bool isThere = IsIn() || visit.Where() == Visit::eLeaving;
    if (isThere || id == eMsgId::CMD_C2S_GAME_ENTER) mWeb->SendMsg(id, contract);
}

void TableWeb::Send(eMsgId id, const google::protobuf::Message& contract) {
    if (sNow) sNow->SendNetMsg(id, contract);
}

// --- How the round stands

void TableWeb::Hear(const S2CMsgData& message) {
    Visit& visit = Visit::Get();
    mTurns.Hear(message, IsRebuild());
    const bool isAnswer = message.ms == eMsgId::CMD_S2C_GAME_QUIT || RefusalOf(message.ms) == eMsgId::CMD_S2C_GAME_QUIT;
    if (isAnswer && visit.Where() == Visit::eLeaving) visit.Go(Visit::eIn);  // now the game leaves, or stays
    switch (message.ms) {
        case eMsgId::CMD_S2C_GAME_NOTIFY_BEGIN:
        case eMsgId::CMD_S2C_GAME_PREPARE_NEXT_ROUND:
        case eMsgId::CMD_S2C_GAME_SWITCH_TABLE:
            visit.mHasHeard = true;
            NetReconnectControl::Instance()->ConnectSuc(mName);
            break;
        case eMsgId::CMD_S2C_GAME_TURN:
        case eMsgId::CMD_S2C_GAME_ROUND_TEENPATTI:
        case eMsgId::CMD_S2C_GAME_PERSIANRUMMY_TURN:
            if (IsBack() && !mSilence.IsAlive()) AwaitRecord();
            break;
        default:
            break;
    }
}

/// Somebody moves in a round that was never told. Its record may still be on the way; else the player would sit there
/// without his cards.
void TableWeb::AwaitRecord() {
    constexpr float kPatience = 3;
    mSilence = After(kPatience, [this] {
        if (!Visit::Get().SitsAt(this) || !IsIn() || Visit::Get().mHasHeard) return;
        LogWarning("{}: the record of the round has not come", mName);
        mIsDue = NetReconnectControl::Instance()->CanReconnect(mName);  // else he sees the next one
        if (mIsDue) OnReConnect();
    });
}

// --- A lost link

bool TableWeb::OnReConnect() {
    Visit& visit = Visit::Get();
    if (!visit.SitsAt(this)) return false;
    if (Tutorial::IsInTutorial()) {
        Fail("NET_6", "TUT_TIT_07");
        return false;
    }
    if (visit.Where() == Visit::eLeaving) {  // nobody has answered, and nobody will
        Leave(false);
        return false;
    }
    if (visit.Where() != Visit::eEntering && !visit.Go(Visit::eLinkLost)) return false;  // the next table is asked for
    const auto web = mWeb;
    web->ReConnect();
    return true;
}

void TableWeb::TryTimeOutCallBack() {
    // He did not ask to go: his seat waits, and the next log-in or a touch on the game leads back to it.
    if (Visit::Get().SitsAt(this)) Fail("NET_6", "NET_8");
}

// --- The ways out

void TableWeb::EndGame() {
    Tell(eMsg::eGameOver);
}

void TableWeb::Drop() {
    Visit::Get().Rise(this, [this] {
        mReplay = {};  // one that runs ends here
        EndGame();
    });
}

void TableWeb::LetGo() {
    Visit::Get().Rise(this, [this] {
        mReplay = {};
        if (!NetMgr::isRelaseIns() && NetMgr::Instance()->GetGameWeb() == mWeb) NetMgr::Instance()->CloseGameWeb();
    });
}

void TableWeb::Leave(bool tells) {
    if (!IsHere()) return;
    const PlayMethodType game = sNow->GetGame();
    const auto web = sNow->mWeb;
    sNow->mReplay.mStopSendMsg = false;
    if (tells) sNow->SendNetMsg(eMsgId::CMD_C2S_GAME_QUIT, gin::game::Quit());
    if (Visit::Get().Where() == Visit::eLeaving) GiveBackSeat(web.get());
    sNow->Drop();
    if (NetMgr::Instance()->GetGameWeb() == web) NetMgr::Instance()->CloseGameWeb();
    if (!IsHere()) ShowLobby(game);
}

void TableWeb::Fail(std::string_view title, std::string_view text) {
    if (Tutorial::IsInTutorial()) Tutorial::ReleaseInsData();  // which leaves the table
    Leave(false);
    if (GameLobby::Exists() && GameLobby::Instance()->IsGivenUp()) return;  // which says more: log in again
    TableMessages::OpenBox(title, text, "SHARED_1");
}

void TableWeb::TurnAway(int error) {
    const std::string why = fmt::format("SERVER_ERROR_{}", error);
    // Who comes for the first time has just been told where he sits.
    if (Visit::Get().Where() != Visit::eLinkLost) return Fail("NET_6", why);
    Leave(false);
    LostSeat::Find([why] { TableMessages::OpenBox("NET_6", why, "SHARED_1"); });
}

}  // namespace cr
