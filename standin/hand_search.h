#pragma once
#include <span>

#include "rummy/cards/meld_rules.h"

namespace cr::standin {

/// The best way to lay 13 or 14 cards out in melds, whatever their order. Simple players think with it.
class HandSearch {
public:
    HandSearch(std::span<const CardValue> hand, int wild);

    struct Result {
        std::vector<CardGroup> groups;  ///< melds, and last the cards in none
        CardValue discard = -1;         ///< of 14 cards, what is missed least
        int cost = 0;                   ///< how far the hand is from winning: 0 is there
    };
    Result Find();

private:
    /// What melds a hand has already: in steps of 1 the sequences, up to two; from 3 on one of them is pure.
    static constexpr int kStates = 6;
    using Costs = std::array<uint16_t, kStates>;
    struct Meld {
        uint32_t mask;
        int state;
        CardGroup cards;
    };
    static int Join(int a, int b) { return std::min(a % 3 + b % 3, 2) + 3 * (a >= 3 || b >= 3); }

    void FindMelds();
    void Lay(std::span<const CardValue> wanted, CardGroup& cards, uint32_t mask, int lastJoker);
    const Costs& Search(uint32_t mask);
    static std::pair<int, int> Best(const Costs& costs);

    int mWild;
    std::vector<GinVodiData> mHand;
    std::vector<int> mLoose;  // what each card costs outside a meld
    std::vector<Meld> mMelds;
    std::unordered_map<uint32_t, Costs> mKnown;
};

}  // namespace cr::standin
