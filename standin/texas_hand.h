#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "cards/card_value.h"

namespace cr::standin {

/// What five cards are worth: the kind in bits 56 to 59, then the ranks, a byte each, those that make the hand first.
uint64_t RateFive(const std::array<CardValue, 5>& cards);

struct TexasBest {
    uint64_t score = 0;
    std::array<CardValue, 5> five{};
};
/// Of five to seven cards.
TexasBest FindBest(std::span<const CardValue> cards);

struct TexasStake {
    int64_t paid = 0;
    uint64_t score = 0;  ///< 0: has folded
};
struct TexasPot {
    struct Share {
        size_t player;
        int64_t money;
        bool hasWon;
    };
    std::vector<Share> shares;  ///< of those who could win it
};
/// Who gets what, the main pot first. Players as they sit, from the dealer's left on: odd chips go to the first of the
/// winners. What nobody else has matched goes back with the last pot.
std::vector<TexasPot> SplitPots(std::span<const TexasStake> players);

}  // namespace cr::standin
