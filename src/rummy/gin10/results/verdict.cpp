/*
 * Puts the end of a round into two texts: why it was won or lost, and what it was worth. The worth
 * is points and gold while the game goes on, and OfGame()'s text once the round has ended the
 * game. Stakes and the game's result are read from IGinResults at the moment of the call.
 */
#include "rummy/gin10/results/verdict.h"

#include "core/localization.h"
#include "lobby/view_parts.h"
#include "rummy/gin10/results/gin_results.h"

namespace cr {
namespace {

std::string GetReason(const ginJiesuanData& round, const std::string& rival) {
    // If the winner is also the one who declared, the declaration held; otherwise it was undercut.
    // When the own side declares with 10 and loses to 8, the key is GIN_LOST_UNDERCUT and the text
    // gets 10, then 8: the declarer's points come first, whoever won.
    const bool hasDeclarerWon = round.isOwnWin == round.isOwnJiesuan;
    const int own = round.ownRoundPoint, op = round.opRoundPoint;
    const int declarer = round.isOwnJiesuan ? own : op, defender = round.isOwnJiesuan ? op : own;
    const char* key = !hasDeclarerWon ? (round.isOwnWin ? "GIN_WON_UNDERCUT" : "GIN_LOST_UNDERCUT")
                      : round.isGin   ? (round.isOwnWin ? "GIN_WON_GIN" : "GIN_LOST_GIN")
                                      : (round.isOwnWin ? "GIN_WON_KNOCK" : "GIN_LOST_KNOCK");
    return Localization::Format(key, rival, declarer, defender);
}

std::string GetWorth(const ginJiesuanData& round) {
    if (round.isGameOver) return GinVerdict::OfGame();
    const auto* table = IGinResults::Get();
    const GinStakes stakes = table ? table->GetStakes() : GinStakes();
    return Localization::Format("GIN_POINTS", round.GetGain(), stakes.points, Amount(stakes.GetGain()));
}

}  // namespace

std::string GinVerdict::OfGame() {
    const auto* table = IGinResults::Get();
    const auto game = table ? table->mCurGinJiesuanResultData : nullptr;
    if (!game) return "";
    // Who loses without a single point pays the jackpot too.
    return game->isWin ? Localization::Format("GIN_GAME_WON", Amount(game->total_win))
                       : Localization::Format("GIN_GAME_LOST", Amount(table->GetStakes().gold + game->jackpot));
}

GinVerdict GinVerdict::Of(const ginJiesuanData& round, const std::string& rival) {
    return {GetReason(round, rival), GetWorth(round)};
}

}  // namespace cr
