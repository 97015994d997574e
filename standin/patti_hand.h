#pragma once
#include <span>

#include "cards/card_value.h"

namespace cr::standin {

/// What three cards are worth at Teen Patti; the better hand is the greater one.
struct PattiHand {
    /// As clients count them.
    enum eType { eHighCard, ePair, eColor, eSequence, ePureSequence, eSet };

    explicit PattiHand(std::span<const CardValue> cards);
    double GetRank() const;  ///< how many of all hands are worse, 0 to 1
    friend bool operator<(const PattiHand& a, const PattiHand& b) { return a.score < b.score; }

    eType type;
    int score;
};

}  // namespace cr::standin
