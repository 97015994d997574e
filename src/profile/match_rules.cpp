/*
 * Stateless arithmetic on one match message: it reads the start time from text, compares the
 * scores after the handicap and works out what a bet pays. The time and payout helpers build on
 * the parser and the stake, and bad text or an overflowing sum ends in a bounded number instead of
 * an error.
 */
#include "profile/match_rules.h"

#include <fmt/format.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <limits>

#include "contracts/game_betting.pb.h"
#include "engine/log.h"
#include "lobby/game_lobby.h"

namespace cr {

// The whole text must be digits with at most a leading minus: "12a", an empty text and a number
// beyond 64 bits all give 0.
int64_t MatchRules::GetNumber(const std::string& text, const char* note) {
    int64_t number = 0;
    const char* end = text.data() + text.size();
    const auto read = std::from_chars(text.data(), end, number);
    if (read.ec == std::errc() && read.ptr == end) return number;
    LogError("转换numstr错误：{}{}", text, note);
    return 0;
}

int64_t MatchRules::GetTimeLeft(const Match& m) {
    constexpr int64_t kLongest = 1'000'000'000'000;
    const int64_t begins = GetNumber(m.matchsystemdate(), "winningGoadsItem.matchSystemDate is not number:");
    // The clamp keeps the subtraction from overflowing. An unreadable date counts as 0, so the
    // match appears to have begun long ago.
    return std::clamp(begins, -kLongest, kLongest) - GameLobby::Instance()->ServerTime();
}

int MatchRules::GetStake(const Match& m) {
    return m.currencycategory() ? m.singlebetgem() : m.singlebetgold();
}

bool MatchRules::IsOver(const Match& m) {
    constexpr int kSettled = 3;
    return m.datastate() == kSettled;
}

int MatchRules::GetWinner(const Match& m) {
    const int64_t a = m.ascore(), b = int64_t{m.bscore()} + m.atoconcede();
    return a == b ? 0 : a > b ? 1 : 2;
}

/// Winners share nine tenths of what lies on the other side. The servers reckon in the same steps.
int MatchRules::GetPayout(const Match& m, int side, bool isPlaced) {
    constexpr float kShare = 9.f / 10.f;
    const auto stake = static_cast<float>(GetStake(m));
    const auto others = static_cast<float>(side == 1 ? m.bbetamount() : m.abetamount());
    const auto same = static_cast<float>(side == 1 ? m.abettotal() : m.bbettotal());
    float won;
    if (isPlaced)
        won = kShare * (others != 0 ? others : stake) / (same != 0 ? same : 1) + stake;
    else if (others != 0)
        won = kShare * (others / (same + 1)) + stake;
    else
        won = kShare * stake / (same + 1) + stake;
    // A double holds this limit exactly; a float would round it up to 2^31, which no int can take.
    constexpr double kMost = std::numeric_limits<int32_t>::max();
    return std::isfinite(won) ? static_cast<int>(std::clamp(std::floor(static_cast<double>(won)), -kMost, kMost)) : 0;
}

std::string MatchRules::Tenths(int n) {
    return fmt::format("{}", n / 10.);
}

}  // namespace cr
