#pragma once
#include <array>
#include <cstdint>
#include <span>
#include <vector>

#include "cards/card_value.h"

namespace cr {

/// Kinds of hands, numbered as servers, texts and sounds number them.
enum eTexasType {
    HIGH_CARD = 1,
    ONE_PAIRS,
    TWO_PAIRS,
    THREE_KIND,
    STRAIGHT,
    FLUSH,
    FULL_HOUSE,
    FOUR_KIND,
    STRAIGHT_FLUSH,
    ROYAL_FLUSH
};

/// Whether it is one of the 52: cards come from servers, and the rules count them in bits.
bool IsTexasCard(CardValue card);

/// The best hand that two to seven cards make, for showing it: who wins is the server's to say.
struct TexasHand {
    eTexasType type = HIGH_CARD;
    std::vector<CardValue> cards;  ///< that make it, without kickers; none for a high card
};
TexasHand FindTexasHand(std::span<const CardValue> cards);

/// The chance, in per cent and by kind of hand, of what the own two cards will be once the whole board lies there.
/// Known are five or six cards; nothing is computed for others.
std::array<float, ROYAL_FLUSH + 1> GetTexasOdds(std::span<const CardValue> known);

}  // namespace cr
