#pragma once
#include <memory>
#include <vector>

#include "cards/card_value.h"
#include "rummy/table/game_data.h"

namespace gin::common {
class PlayerInfo;
}
namespace gin::game {
class GinRummyGameOver;
class GinRummyRoundSettle;
}  // namespace gin::game

namespace cr {

/// A card of the defender's that fits the declarer's melds.
struct ginJiesuanFixItemData {
    GinVodiData _data;
    int _groupIndex = 0;
    int _dir = 0;  ///< 0: joins the group at its front
};

/// The end of a round: both hands, and what they count. "Own" is the player here, "op" the other one.
struct ginJiesuanData {
    ginJiesuanData() = default;
    explicit ginJiesuanData(const gin::game::GinRummyRoundSettle& settle);

    std::vector<CardList> ownMeldGroupsDataList, opMeldGroupsDataList;
    CardList ownDeadwoodGroupDataList, opDeadwoodGroupDataList;  ///< with the cards that are laid off
    std::vector<ginJiesuanFixItemData> fixGroupDataList;
    bool isOwnJiesuan = false;  ///< the own player knocked
    bool isOwnWin = false, isGameOver = false, isGin = false;
    int ownRoundPoint = 0, opRoundPoint = 0;
    int ownTotalPoint = 0, opTotalPoint = 0;  ///< after the round

    static constexpr int kGinBonus = 25;
    int GetGain() const;  ///< the winner's, in points
};

/// The end of a game.
struct GinJiesuanResultData {
    GinJiesuanResultData() = default;
    explicit GinJiesuanResultData(const gin::game::GinRummyGameOver& over);

    int game = 0, jackpot = 0, total_win = 0;  ///< game and total only for the winner
    bool isWin = false;
    int selfTotalPoint = 0, opTotalPoint = 0;
    std::shared_ptr<const gin::common::PlayerInfo> opInfo;  ///< never none once filled
};

/// What a game is played for.
struct GinStakes {
    int points = 0;                                   ///< they end it
    int gold = 0;                                     ///< each player's
    int GetGain() const { return gold - gold / 10; }  ///< the winner's: the house keeps 5% of both stakes
};

/// A 10-card table as its results see it. The game's flow derives from this beside IGameData, and so is found through
/// that.
class IGinResults {
public:
    virtual ~IGinResults() = default;
    virtual void EnterNewGame() = 0;         ///< runs what BEGIN or ENTER left to do, if anything
    virtual void QuitGame(bool isQuit) = 0;  ///< the flag goes to the server
    virtual GinStakes GetStakes() const = 0;

    std::shared_ptr<const ginJiesuanData> mCurGinRoundJiesuanData;         ///< until the board has shown it
    std::shared_ptr<const ginJiesuanData> mCopyCurGinRoundJiesuanData;     ///< until the game's result has gone
    std::shared_ptr<const GinJiesuanResultData> mCurGinJiesuanResultData;  ///< until its view has gone

    /// The running table's, or none. Asked for anew at each use.
    static IGinResults* Get() { return dynamic_cast<IGinResults*>(IGameData::Get()); }
};

}  // namespace cr
