#pragma once
#include "games/malay/rules/malay_meld.h"

namespace cr {

/// What becomes of selected cards, all of them together: new melds, and melds on the table with them. isFirst: the
/// player has no meld of this round yet, and must begin with a new sequence.
class MalayRummyCalcator {
public:
    void PossibleCalc(std::span<const CardValue> selection, const MalayTable& table, bool isFirst);

    /// By the place where they would lie. Several at one place are the same cards: the player chooses what the jokers
    /// stand for, or where the ace goes.
    std::map<int, std::vector<MalayRyTableItem>> mCalcResults;
};

/// Likely melds of a whole hand, quickly found, in the order in which they are offered. It misses moves that spend many
/// jokers.
class MalayRySupposeMachine {
public:
    void PossibleCalc(std::span<const CardValue> hand, const MalayTable& table, bool isFirst);

    std::vector<MalayRyTableItem> mSupposeResults;
};

/// The hints of one turn. Whoever can lay something has at least one.
struct MalayRyHints {
    MalayRyHints() = default;
    MalayRyHints(std::span<const CardValue> hand, const MalayTable& table, bool isFirst);

    /// Each is all ways to lay the same cards of the hand: on different melds, say.
    std::vector<std::vector<MalayRyTableItem>> mPossibles;
    /// The same cards with their jokers elsewhere, to choose from.
    std::map<TabItemUniID, std::vector<MalayRyTableItem>> mUniqDic;

    bool IsPossible() const { return !mPossibles.empty(); }  ///< if not, the turn is lost
    /// Of that hint, at that place on the table. Empty: the hint does not go there.
    std::vector<MalayRyTableItem> GetJokerSelPossibles(size_t hint, int groupIndex) const;
};

}  // namespace cr
