#pragma once
#include "games/malay/rules/malay_hints.h"

namespace cr {

/// What a player has in a round.
struct MalayHand {
    MalayCards cards;
    bool isFirst = true;  ///< has laid nothing yet
};

/// The table as its server keeps it: who may lay what. It knows no turns and no messages.
struct MalayGame {
    static constexpr size_t kDealt = 20;
    static int GetPoints(const MalayCards& cards);  ///< what cards left in the hand cost
    /// A new meld without jokers raises the multiplier: four of a kind or five in a row by one, each further card by
    /// one more.
    static int GetBoom(const MalayCards& meld);

    MalayTable table;
    int boom = 1;  ///< what all points are worth in this round

    /// Cards as they leave the hand, jokers with what they stand for. They go before a meld's first card, or after its
    /// last. Returns what the multiplier grows by, or nothing: refused.
    std::optional<int> Lay(MalayHand& hand, const std::string& role, int index, const MalayCards& cards, bool isLeft);
};

}  // namespace cr
