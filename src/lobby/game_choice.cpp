/*
 * Keeps the player's choice and the stakes of each game, which the server sends when asked. A
 * lookup without stakes sends the request and comes back empty-handed; the request is repeated
 * until UpdataGameChipsControl stores the answer and tells the bus. A caller therefore tries again
 * after eRefGameChipsData.
 */
#include "lobby/game_choice.h"

#include <algorithm>

#include "contracts/role_lobby.pb.h"
#include "engine/tween.h"
#include "lobby/contests.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/visit.h"

namespace cr {

bool GameChoice::isConnectMatch() {
    return Visit::Get().IsWaiting();
}

PlayMethodType GameChoice::GetGame() const {
    // The cast needs each private game type to have the same number as its game in PlayMethodType.
    return mCurChooseGameType == PlayMethodType::Play_Private ? static_cast<PlayMethodType>(ePrivateGameType)
                                                              : mCurChooseGameType;
}

static void GetChipsData(GameLobby&, gin::role::RoomChipControlRes& table) {
    GameChoice::Get().UpdataGameChipsControl(table);
}

void AddChoiceHandlers(LobbyHandlers& h) {
    h.On(eMsgId::CMD_S2C_ROOM_CHIPS_CONTROL, GetChipsData);
}

std::shared_ptr<const gin::role::RoomChipControlRes> GameChoice::GetGameChipsDataCarry(PlayMethodType type) {
    if (auto table = mGameChipsControl.find(type); table != mGameChipsControl.end()) return table->second;
    // Only the first caller gets true from insert, so many lookups start one chain of requests,
    // not one each.
    if (mAwaited.insert(type).second) AskForStakes(type);
    return nullptr;
}

/// Again and again: an answer may be lost, or the link that it was to come over.
void GameChoice::AskForStakes(PlayMethodType game) {
    constexpr float kPatience = 3;
    gin::role::RoomChipControlReq ask;
    ask.set_gametype(static_cast<int>(game));
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROOM_CHIPS_CONTROL, ask);
    After(kPatience, [game] {
        // The lobby may have ended meanwhile, so Exists() stands before Get(). An answer has taken
        // the game out of mAwaited, which ends the chain.
        if (GameLobby::Exists() && Get().mAwaited.contains(game)) AskForStakes(game);
    });
}

int GameChoice::FindStake(PlayMethodType game, int bet) {
    const auto stakes = GetGameChipsDataCarry(game);
    if (!stakes) return -1;
    const auto& rows = stakes->chipinfo();
    // With rows that bet 10 and 100, the bet 100 gives 1 and the bet 50 gives -1.
    const auto row = std::find_if(rows.begin(), rows.end(), [bet](auto& r) { return r.roombet() == bet; });
    return row == rows.end() ? -1 : static_cast<int>(row - rows.begin());
}

bool GameChoice::ChooseStake(PlayMethodType game, int bet) {
    const int row = FindStake(game, bet);
    // Leaves before anything is written: the former game and row stay together.
    if (row < 0) return false;
    mCurChooseGameType = game;
    mCurPointIndex = row;
    return true;
}

void GameChoice::UpdataGameChipsControl(const gin::role::RoomChipControlRes& table) {
    const auto type = static_cast<PlayMethodType>(table.gametype());
    mAwaited.erase(type);
    // A new object each time: whoever still holds the former stakes keeps them unchanged.
    mGameChipsControl[type] = std::make_shared<gin::role::RoomChipControlRes>(table);
    Tell(eMsg::eRefGameChipsData, type);
    if (type != PlayMethodType::Play_13PRIX) return;
    const auto& rows = table.chipinfo();
    // A closed one has -1.
    Contests::Get().tournamentActive =
        std::any_of(rows.begin(), rows.end(), [](auto& row) { return row.roombet() != -1; });
    Tell(eMsg::eRefDailyPrixInfo);
}

}  // namespace cr
