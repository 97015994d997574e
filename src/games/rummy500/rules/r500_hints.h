#pragma once
#include <map>

#include "games/rummy500/rules/r500_meld.h"

namespace cr {

/// What can be laid down of a hand: new melds, and cards that go to those on the table. First all that need no joker,
/// then those with one, and so on. Each set of cards once. It ends with the step that brings it to "most".
std::vector<R500Cards> FindHints(std::span<const CardValue> hand, const R500Melds& table, size_t most = SIZE_MAX);
/// Those with one card of the hand, which must be laid.
std::vector<R500Cards> FindHintsWith(CardValue card, std::span<const CardValue> hand, const R500Melds& table);

/// Who takes a card from the pile takes all above it too, and must lay that card down in the same turn. Finds which are
/// worth it, and what can be laid with each; a card at a time, from the newest on, since a long pile takes a while.
class R500PileSearch {
public:
    R500PileSearch(std::span<const CardValue> hand, std::span<const CardValue> pile, R500Melds table);
    bool Step();  ///< false: there is nothing left to do

    std::map<CardValue, std::vector<R500Cards>> mFound;

private:
    R500Cards mWith, mPile;
    R500Melds mTable;
};
std::map<CardValue, std::vector<R500Cards>> FindPileHints(std::span<const CardValue> hand,
                                                          std::span<const CardValue> pile, const R500Melds& table);

/// A selection ready to be sent: where it goes first, and what its jokers stand for.
struct R500Lay {
    static constexpr int kNew = 18;  ///< stands for a new meld
    int slot = -1;                   ///< -1: it goes nowhere
    R500Cards cards;
};
R500Lay FindLay(std::span<const CardValue> cards, const R500Melds& table);

}  // namespace cr
