/*
 * Turns the server's messages about a finished round or game into plain data for the views. Cards,
 * flags and points are copied, so the data outlives the message.
 */
#include "rummy/gin10/results/gin_results.h"

#include <algorithm>

#include "contracts/common.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"

namespace cr {
namespace {

CardList ReadCards(const gin::game::CardGroup& group) {
    return {group.cards().begin(), group.cards().end()};
}

template <class Groups>
std::vector<CardList> ReadMelds(const Groups& groups) {
    std::vector<CardList> melds;
    for (auto& group : groups) melds.push_back(ReadCards(group));
    return melds;
}

// Negative points become 0, and 1,500,000 becomes 1,000,000.
int ReadPoints(int points) {
    return std::clamp(points, 0, 1'000'000);  // no sum of them overflows
}

}  // namespace

ginJiesuanData::ginJiesuanData(const gin::game::GinRummyRoundSettle& settle)
    : ownMeldGroupsDataList(ReadMelds(settle.own_card_group())),
      opMeldGroupsDataList(ReadMelds(settle.op_card_group())),
      ownDeadwoodGroupDataList(ReadCards(settle.own_dead())),
      opDeadwoodGroupDataList(ReadCards(settle.op_dead())),
      isOwnJiesuan(settle.is_own_jiesuan()),
      isOwnWin(settle.is_own_win()),
      isGameOver(settle.is_game_over()),
      isGin(settle.is_gin()),
      ownRoundPoint(ReadPoints(settle.own_round_point())),
      opRoundPoint(ReadPoints(settle.op_round_point())),
      ownTotalPoint(ReadPoints(settle.own_total_point())),
      opTotalPoint(ReadPoints(settle.op_total_point())) {
    // Group indices are taken as sent; the board checks them against the melds.
    for (auto& fix : settle.fixed_group())
        fixGroupDataList.push_back({GinVodiData(fix.data()), fix.group_index(), fix.dir()});
}

// The loser's points less the winner's, plus the bonus: 24 - 2 gives 22, and 47 with gin.
int ginJiesuanData::GetGain() const {
    return (isOwnWin ? opRoundPoint - ownRoundPoint : ownRoundPoint - opRoundPoint) + (isGin ? kGinBonus : 0);
}

// A loser gets 0 for game and total_win, whatever the message holds, while the jackpot is kept for
// both. opInfo is a copy of its own.
GinJiesuanResultData::GinJiesuanResultData(const gin::game::GinRummyGameOver& over)
    : game(over.is_own_win() ? over.game() : 0),
      jackpot(over.jackpot()),
      total_win(over.is_own_win() ? over.total_win() : 0),
      isWin(over.is_own_win()),
      selfTotalPoint(over.own_total_point()),
      opTotalPoint(over.op_total_point()),
      opInfo(std::make_shared<gin::common::PlayerInfo>(over.op())) {}

}  // namespace cr
