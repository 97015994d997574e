#pragma once
#include <cstdint>
#include <span>
#include <vector>

#include "games/texas/hand_type.h"

namespace cr {

/// How a server rates the best hand of a player: its kind, then the ranks of its five cards, those that make it first.
/// Greater is better.
class TexasScore {
public:
    explicit TexasScore(uint64_t score) : mScore(score) {}
    bool IsValid() const;  ///< anything may come over the wire
    eTexasType GetType() const { return static_cast<eTexasType>(mScore >> 56 & 15); }
    int GetRank(int card) const;  ///< 0 to 4; an ace is 1
    int CountMain() const;        ///< cards that make the hand; the others are kickers
    bool IsSameMain(const TexasScore& other) const;

    /// Of the winner's five cards, those that make the hand.
    std::vector<CardValue> GetMainCards(std::span<const CardValue> five) const;
    /// The kickers that broke the tie with losing hands, down to the one that did it.
    std::vector<CardValue> GetDecidingKickers(std::span<const CardValue> five, std::span<const TexasScore> lost) const;

private:
    uint64_t mScore;
};

}  // namespace cr
