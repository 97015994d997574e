/*
 * Takes a player from a chosen game to a seat at its table. Ask and enterGin10 build the request,
 * and AskForTable sends it once Visit admits it and the last table has been left. The answer comes
 * back through the handlers of AddHandlers, which put the seat into Visit and the kind of table
 * into GameChoice before Enter runs what the game registered. Visit holds one seat for all games,
 * so the getters at the end use its gin flag and the current choice to decide whether to show it.
 */
#include "lobby/entry_util.h"

#include <algorithm>
#include <charconv>

#include "contracts/account.pb.h"
#include "contracts/codec.h"
#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/global_game_util.h"
#include "core/message_box.h"
#include "core/msg_hide_view.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/tween.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/opens_soon.h"
#include "lobby/role_info.h"
#include "lobby/try_out.h"
#include "lobby/visit.h"

namespace cr {

using gin::role::MatchRsp;

// --- The games' doors

std::map<PlayMethodType, GinEntryUtil::Door>& GinEntryUtil::Doors() {
    // Built on first use, so a game may register even while other statics are still being
    // initialised.
    static std::map<PlayMethodType, Door> doors;
    return doors;
}

std::shared_ptr<Request> GinEntryUtil::Preload(PlayMethodType game) {
    std::vector<std::string> assets{"ui_atlas/table/", "ui_atlas/cards/"};
    // The game's own assets go in front of the two shared folders. A game that isn't registered
    // gets the shared ones alone.
    if (const GameSign* sign = GetSign(game)) assets.insert(assets.begin(), sign->assets.begin(), sign->assets.end());
    return Engine::Get().GetAssets().Preload(std::move(assets));
}

const GameSign* GinEntryUtil::GetSign(PlayMethodType game) {
    const auto door = Doors().find(game);
    // Points into the map, where it survives the registration of other games. Registering the same
    // game again changes the sign behind it.
    return door == Doors().end() ? nullptr : &door->second.sign;
}

std::vector<PlayMethodType> GinEntryUtil::GetGames() {
    std::vector<PlayMethodType> games;
    for (auto& [game, door] : Doors()) games.push_back(game);
    return games;
}

bool GinEntryUtil::Enter(PlayMethodType game) {
    auto door = Doors().find(game);
    if (door == Doors().end()) {
        OpensSoon::Tell();
        return false;
    }
    AndroidBackMessageBox::Close();  // the lobby's question, over which the answer came
    Visit::Get().Offer(game);
    // A new entry for each visit, destroyed when this function returns: the game must not keep a
    // pointer to it.
    const auto entry = door->second.entry();
    if (door->second.connection)
        WarpEntry::EnterGame(*entry, door->second.connection());
    else
        entry->EnterGame();
    Visit::Get().Decline();  // the game has taken no seat
    return true;
}

void GinEntryUtil::BuildTable(PlayMethodType game) {
    // Leaves out the registered connection, and does nothing for a game that isn't registered.
    if (const auto door = Doors().find(game); door != Doors().end()) door->second.entry()->EnterGame();
}

// --- Asking for a table

namespace {

/// Whoever still has a seat is only told where it is: first the server hears that he has left it. A table that does not
/// answer keeps nobody for long.
void SendOnceFree(eMsgId id, const std::string& request, uint32_t number, double until) {
    const Visit& visit = Visit::Get();
    // The number tells whether this is still the request the player waits for. If he has stopped
    // asking or asked anew, this call sends nothing and the chain ends.
    const bool isAwaited = GameLobby::Exists() && visit.IsAsking() && number == visit.GetRequest();
    // Waiting has a limit: asked at 10 s with a patience of 3, it still waits at 12.9 s and sends
    // at 13 s, even if the old table hasn't answered.
    const bool waits = isAwaited && visit.IsLeaving() && Engine::Get().GetRealTime() < until;
    // Set on every pass, so the notice also disappears when the request is dropped.
    MsgHideView::SetShow("lastTable", "lastTable", waits);
    if (waits)
        After(0, [=] { SendOnceFree(id, request, number, until); });
    else if (isAwaited)
        GameLobby::Instance()->SendNetMsg(static_cast<int>(id), request);
}

void AskForTable(eMsgId id, const google::protobuf::Message& request) {
    constexpr double kPatience = 3;
    // MatchCallBack discards answers with a session below this number. If it is 7, a late answer
    // to request 5 is ignored, while the answer to this request, 8 or higher, passes.
    const uint32_t number = NetMgr::GetSessionId();  // the request itself has a higher one
    if (!Visit::Get().Ask(number)) return;           // a double click: the first has asked
    SendOnceFree(id, Encode(request).value_or(""), number, Engine::Get().GetRealTime() + kPatience);
}

bool IsPrivate() {
    return GameChoice::Get().ePrivateGameState != ePrivateGameState::NoPrivate;
}

/// A made-up answer: no server is asked, and none is needed.
bool EnterLocally(PlayMethodType game) {
    auto answer = std::make_shared<MatchRsp>();
    answer->set_gameid(1);
    answer->set_gameinfo("");
    answer->set_ip("");
    answer->set_port(2);
    answer->mutable_game_detail()->mutable_headinfo();
    // The seat must be there before Enter, since the game may read it while it starts. False keeps
    // it out of gin's getter.
    Visit::Get().SetSeat(answer, false);
    return GinEntryUtil::Enter(game);
}

}  // namespace

bool GinEntryUtil::Ask(PlayMethodType game, int64_t roomId) {
    // An unregistered game goes to Enter just to have the player told. Past this line GetSign
    // can't return null.
    if (!IsHere(game)) return Enter(game);
    const GameSign& rules = *GetSign(game);
    // Before the log-in check, because a try-out needs no server.
    if (TryOut::IsOn(game)) return EnterLocally(game);
    if (!GameLobby::IsLoggedIn()) return false;
    Preload(game);  // again, for who comes without choosing a stake

    gin::role::Match request;
    request.set_gametype(static_cast<int>(game));
    const bool hasStake = game != PlayMethodType::Play_13PRIX && game != PlayMethodType::Play_RedBlackFight;
    request.set_point2glod(hasStake ? GameChoice::Get().mCurPointIndex : 0);
    // Three cases: a private table is asked for by its id, an ordinary one clears EnterGameInfo,
    // and a game that can't be private leaves both alone, whatever the lobby has chosen.
    if (rules.canBePrivate && IsPrivate()) {
        request.set_is_private(true);
        request.set_private_game_id(roomId);
    } else if (rules.canBePrivate) {
        *EnterGameInfo::Get() = {};
    }
    AskForTable(game == PlayMethodType::Play_13PRIX ? eMsgId::CMD_C2S_ROLE_PRIX_MATCH : eMsgId::CMD_C2S_ROLE_MATCH,
                request);
    // True means the request was accepted, not that there is a seat. A second click, which
    // AskForTable drops, gives true as well.
    return true;
}

bool GinEntryUtil::enterGin10(int64_t roomId, bool tutorial) {
    if (!IsHere(PlayMethodType::Play_Gin)) return Enter(PlayMethodType::Play_Gin);
    if (!GameLobby::IsLoggedIn()) return false;
    gin::role::GinMatch request;
    request.set_game_type(static_cast<int>(PlayMethodType::Play_Gin));
    // The tutorial ignores the chosen stake and score and plays for 0 up to 10. It is never
    // private, even if the lobby still holds a private choice.
    request.set_game_bet(tutorial ? 0 : GameChoice::Get().mCurPointIndex);
    request.set_score(tutorial ? 10 : GameChoice::Get().mCurSettleCondition);
    request.set_knock_gin(GameChoice::Get().mCurKnockAndGin != 0);
    request.set_beginner(tutorial);
    if (!tutorial && IsPrivate()) request.set_private_game_id(roomId);
    AskForTable(eMsgId::CMD_C2S_ROLE_GIN_MATCH, request);
    return true;
}

void GinEntryUtil::EnterAgain(PlayMethodType game, float patience) {
    // After a table of gin this is null, so gin isn't asked for again here.
    const auto last = mMatchInfo();
    if (!last || !GameLobby::IsLoggedIn()) return;
    GameChoice& choice = GameChoice::Get();
    // Stakes that are here but have none like the last end the attempt at once. Only missing
    // stakes are waited for, in steps of 0.1 s: a patience of 5 gives about 50 tries.
    if (choice.ChooseStake(game, last->game_detail().point2glod()))
        Ask(game);
    else if (!choice.GetGameChipsDataCarry(game) && patience > 0)  // they are on their way
        After(.1f, [=] {
            // Meanwhile the player may have entered a game or asked for a table himself, and then
            // this chain must not ask too.
            if (!GameLobby::InGame() && !Visit::Get().IsAsking()) EnterAgain(game, patience - .1f);
        });
}

bool GinEntryUtil::EnterGame(int64_t roomId, bool tutorial) {
    const PlayMethodType game = GameChoice::Get().GetGame();
    switch (game) {
        case PlayMethodType::Play_Gin:
            // A private choice overrides the tutorial: GetGame may say gin while
            // mCurChooseGameType says Play_Private, and then the room id is sent.
            return enterGin10(roomId, tutorial && GameChoice::Get().mCurChooseGameType != PlayMethodType::Play_Private);
        case PlayMethodType::Play_13PRIX:  // these two are asked for in their own ways
        case PlayMethodType::Play_RedBlackFight:
        case PlayMethodType::Null:
        case PlayMethodType::WinningGoalTournament:
            return false;
        default:
            return Ask(game, roomId);
    }
}

// --- Entering by an answer

namespace {

/// Whose table it is, as the answer tells.
void InitGameState(PlayMethodType game, const std::string& host) {
    auto* lobby = GameLobby::Instance();
    GameChoice::Get().ePrivateGameState = host.empty()                          ? ePrivateGameState::NoPrivate
                                          : host == lobby->GetPlayer().roleid() ? ePrivateGameState::PrivateMaster
                                                                                : ePrivateGameState::PrivateGuest;
    // The cast needs both enums to number the games alike. An ordinary table leaves the earlier
    // private type as it was.
    if (!host.empty()) GameChoice::Get().ePrivateGameType = static_cast<ePrivateGameType>(game);
}

bool EnterAnswered(PlayMethodType game, const std::shared_ptr<MatchRsp>& answer, std::string_view missing) {
    if (!answer) {
        TipsMessage::Open(missing);
        return false;
    }
    const GameSign* rules = GinEntryUtil::GetSign(game);
    // Without a sign there is nothing to log or to choose; Enter tells the player and returns
    // false.
    if (!rules) return GinEntryUtil::Enter(game);
    LogWarning("{} table id is :{:x}", rules->name, answer->gameid());
    LogWarning("enter ip:{}:{}", answer->ip(), answer->port());
    // The choice is set before Enter, which runs the game's entry at once.
    GameChoice::Get().mCurChooseGameType = game;
    InitGameState(game, answer->game_detail().host());
    return GinEntryUtil::Enter(game);
}

/// To the table. Else the player is back in the lobby, or still at the last table's result.
void MatchCallBack(GameLobby&, const S2CMsgData& data) {
    Visit& visit = Visit::Get();
    // Session 0 answers no particular request and is never old.
    const bool isOld = data.session && data.session < visit.GetRequest();  // he has asked anew, and that answer follows
    if (!visit.IsAsking() || isOld) return;
    auto answer = std::make_shared<MatchRsp>();  // gin's answer has the same fields
    // An answer with an error isn't read, so isRead also means that the server agreed.
    const bool isRead = !data.errorCode && data.Read(*answer), isForGin = data.ms == eMsgId::CMD_S2C_ROLE_GIN_MATCH_RET;
    if (isRead) {
        // The seat is stored first because both ways in read it back from Visit, and the flag
        // decides which of them finds it.
        visit.SetSeat(answer, isForGin);
        if (isForGin ? GinEntryUtil::Gin10MatchEnter() : GinEntryUtil::EnterGin13OrPool(answer)) return;
    }
    // Reached by an error, a damaged answer or a game that couldn't be entered. Asking has to end
    // here, or Visit would go on refusing new requests.
    visit.StopAsking();
    if (!data.errorCode && !isRead) LogError("the way to a table is damaged");
    // Maintenance gets no message from here.
    if (data.errorCode && data.errorCode != GlobalGameUtil::kMaintenance)
        GlobalGameUtil::ShowCommonError(static_cast<int>(data.ms), data.errorCode);
    if (!GameLobby::InGame()) UIManager::Instance()->OpenView("lobby_view_v2");
}

/// The tutorial's table.
void BeginnerCallBack(GameLobby&, gin::role::ResultBeginnerIP& answer) {
    if (GameLobby::InGame()) return;  // it is late
    std::string place = answer.ip();
    std::erase(place, ' ');
    const size_t colon = place.find(':');
    int port = 0;
    const char* end = place.data() + place.size();
    // The number must fill the rest: "table: 9000" loses its space and gives port 9000,
    // "table:9000x" is refused. A missing or too large number leaves port at 0 and is refused too.
    if (colon == place.npos || std::from_chars(place.data() + colon + 1, end, port).ptr != end || port <= 0)
        return LogError("the tutorial's table has no address");

    enum { e13Cards, e10Cards, eRummy500 };
    // Without a lesson hook the type is -1, which is refused like e10Cards. Only 0 and 2 lead to a
    // table.
    const int type = RoomHooks::Get().lessons.getLesson ? RoomHooks::Get().lessons.getLesson() : -1;
    if (type != e13Cards && type != eRummy500) return LogError("新手引导类型设置错误");
    const auto game = type == e13Cards ? PlayMethodType::Play_13 : PlayMethodType::Play_Rummy500;
    GameChoice::Get().mCurChooseGameType = game;
    GameChoice::Get().ePrivateGameState = ePrivateGameState::NoPrivate;

    auto match = std::make_shared<MatchRsp>();
    match->set_ip(place.substr(0, colon));
    match->set_port(port);
    // The game's own number stands in for a table id, and gameinfo carries the account's token,
    // empty when there is no account.
    match->set_gameid(static_cast<int>(game));
    match->set_gameinfo(RoleInfo::Instance()->mAccountRsp() ? RoleInfo::Instance()->mAccountRsp()->token() : "");
    match->mutable_game_detail();
    Visit::Get().SetSeat(match, false);
    // Skipped for an unregistered game, where Enter builds no table that could serve the lesson.
    if (GinEntryUtil::IsHere(game)) RoomHooks::Get().lessons.awaitTable();  // first: the table is built for a lesson
    GinEntryUtil::Enter(game);
}

}  // namespace

bool GinEntryUtil::EnterMatched(PlayMethodType game) {
    return EnterAnswered(game, mMatchInfo(), "matchInfo is null!! check server!!");
}

bool GinEntryUtil::Gin10MatchEnter() {
    return EnterAnswered(PlayMethodType::Play_Gin, mGinMatchInfo(), "ginmatchInfo is null!! Check server!!");
}

bool GinEntryUtil::EnterGin13OrPool(const std::shared_ptr<MatchRsp>& answer) {
    if (!answer || !answer->has_game_detail()) return false;
    const auto game = static_cast<PlayMethodType>(answer->game_detail().game_type());
    if (game == PlayMethodType::Play_RedBlackFight) LogInfo("redBlack call back................................");
    // Gin is refused here because EnterMatched looks in mMatchInfo, which is empty whenever the
    // seat is gin's.
    if (IsHere(game) && game != PlayMethodType::Play_Gin) return EnterMatched(game);
    LogError("客户端没有对应的type:{}", answer->game_detail().game_type());
    return false;
}

void GinEntryUtil::AddHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_ROLE_MATCH, MatchCallBack);
    // Both answers share one handler, which tells gin's by the message id.
    h.On(eMsgId::CMD_S2C_ROLE_GIN_MATCH_RET, MatchCallBack);
    h.On(eMsgId::CMD_S2C_ROLE_RESULT_BEGINNER_IP, BeginnerCallBack);
}

// --- The table of now

std::shared_ptr<MatchRsp> GinEntryUtil::mMatchInfo() {
    // The same seat is behind both getters, and the flag lets at most one of them return it.
    return Visit::Get().IsForGin() ? nullptr : Visit::Get().GetSeat();
}

std::shared_ptr<MatchRsp> GinEntryUtil::mGinMatchInfo() {
    return Visit::Get().IsForGin() ? Visit::Get().GetSeat() : nullptr;
}

std::shared_ptr<MatchRsp> GinEntryUtil::GetNowMatch() {
    const bool isPrivate = GameChoice::Get().mCurChooseGameType == PlayMethodType::Play_Private;
    switch (GameChoice::Get().GetGame()) {
        case PlayMethodType::Play_TeenPatti:
        case PlayMethodType::Play_TeenPattiGem:
        case PlayMethodType::Play_Texas:
            // These games hide a private table, while 13 and Rummy 500 below show theirs either
            // way.
            return isPrivate ? nullptr : mMatchInfo();
        case PlayMethodType::Play_13:
        case PlayMethodType::Play_Rummy500:
            return mMatchInfo();
        case PlayMethodType::Play_Gin:
            return mGinMatchInfo();
        default:
            return nullptr;
    }
}

const gin::common::GameDetail* GinEntryUtil::GetNowGameDetail() {
    const auto match = GetNowMatch();
    // The pointer doesn't keep the match alive; use it only while Visit still holds this seat.
    return match ? &match->game_detail() : nullptr;
}

int64_t GinEntryUtil::GetNowGameId() {
    const auto match = GetNowMatch();
    return match ? match->gameid() : 0;
}

}  // namespace cr
