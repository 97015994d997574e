#pragma once
#include <cstdint>
#include <string>

namespace gin::game {
class WinningGoalsItem;
}

namespace cr {

/// What clients know of a match that players bet on. Sides count from 1; scores and handicaps come in tenths.
struct MatchRules {
    using Match = gin::game::WinningGoalsItem;

    static int64_t GetNumber(const std::string& text, const char* note);  ///< 0 when it is none, with a line in the log
    static int64_t GetTimeLeft(const Match& m);                           ///< seconds; below 1: it has begun
    static int GetStake(const Match& m);
    static bool IsOver(const Match& m);
    static int GetWinner(const Match& m);  ///< 0: a draw
    /// What a bet brings when its side wins. isPlaced: it is among those that the match counts.
    static int GetPayout(const Match& m, int side, bool isPlaced);
    static std::string Tenths(int n);  ///< 1.5, 2
};

}  // namespace cr
