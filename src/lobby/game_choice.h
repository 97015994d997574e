#pragma once
#include <map>
#include <memory>
#include <set>

#include "lobby/lobby_types.h"

namespace gin::role {
class RoomChipControlRes;
}

namespace cr {

/// What the player has chosen to play, and for how much: match requests send it, tables ask for it. It ends with the
/// lobby's log-in, as all that Get() gives here: ask each time.
struct GameChoice {
    static GameChoice& Get();

    static bool isConnectMatch();    ///< the player waits for a table (visit.h)
    PlayMethodType GetGame() const;  ///< the chosen one; of a private table, the one that is played there
    PlayMethodType mCurChooseGameType = PlayMethodType::Play_13;
    cr::ePrivateGameState ePrivateGameState = cr::ePrivateGameState::NoPrivate;
    cr::ePrivateGameType ePrivateGameType = cr::ePrivateGameType::Play_13;
    int mCurPointIndex = 0;  ///< the row of the stake, which match requests send
    int mCurPointScore = 0;  ///< its value, as the table shows it
    int mCurAllowJoker = 0, mCurKnockAndGin = 0, mCurSettleCondition = 50;

    /// The stakes of a game; none yet: they are asked for until they come, and eRefGameChipsData tells it.
    std::shared_ptr<const gin::role::RoomChipControlRes> GetGameChipsDataCarry(PlayMethodType type);
    void UpdataGameChipsControl(const gin::role::RoomChipControlRes& table);
    std::map<PlayMethodType, std::shared_ptr<const gin::role::RoomChipControlRes>> mGameChipsControl;
    /// The row of the stake that bets so much; -1: none, or they are not here yet.
    int FindStake(PlayMethodType game, int bet);
    /// Another table like this one. False while the game's stakes are not here, or have none like it.
    bool ChooseStake(PlayMethodType game, int bet);

private:
    static void AskForStakes(PlayMethodType game);
    std::set<PlayMethodType> mAwaited;  ///< games whose stakes are on their way
};

}  // namespace cr
