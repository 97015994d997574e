#pragma once
#include "games/rummy500/rules/r500_hints.h"

namespace cr {

/// What a player has in a round.
struct R500Hand {
    R500Cards cards, laid;
    bool hasPicked = false;  ///< in this turn
    CardValue must = 0;      ///< taken from the pile, and to be laid down first
    int GetScore() const;    ///< what lies on the table counts for a player, what is left in the hand, against
};

/// The table as its server keeps it: who may do what with which card. It knows no turns and no messages; each server
/// has its own.
struct R500Game {
    static constexpr size_t kMostMelds = 18;
    static constexpr size_t GetDealt(size_t players) { return players == 2 ? 13 : 7; }
    static int GetPoints(const R500Cards& cards);

    R500Cards stock, pile;
    R500Melds melds;

    void Begin(R500Cards pack);
    void Deal(R500Hand& hand, size_t cards);  ///< until the hand has so many
    /// fromPile 0: the stock's next card. Newest first, the chosen one last; none: refused.
    R500Cards Pick(R500Hand& hand, CardValue fromPile);
    /// The place on the table; -1: refused.
    int Lay(R500Hand& hand, int slot, const R500Cards& cards);
    bool Discard(R500Hand& hand, CardValue card, bool isForced = false);

    static CardValue ChooseDiscard(const R500Hand& hand);  ///< a dear card that has no neighbour
};

}  // namespace cr
