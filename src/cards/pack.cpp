/*
 * Lists the packs in a fixed order, then shuffles them with the caller's generator.
 */
#include "cards/pack.h"

namespace cr {

std::vector<CardValue> ShuffledPacks(std::mt19937_64& random, int packs, int jokers) {
    std::vector<CardValue> cards;
    // Two packs with two jokers each give 2 * (2 + 4 * 13) = 108.
    for (int stack = 0; stack < packs; ++stack)
        for (int suit = GinVodiData::Joker; suit <= GinVodiData::Heart; ++suit)
            for (int rank = 1; rank <= (suit ? 13 : jokers); ++rank)
                cards.push_back(GinVodiUtil::StackSuitRank2Value(stack, suit, rank));
    std::ranges::shuffle(cards, random);
    return cards;
}

}  // namespace cr
