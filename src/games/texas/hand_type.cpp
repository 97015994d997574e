/*
 * Recognises the best poker hand among a player's cards and works out the chance of each type once
 * the board is full. Both tasks put the cards into a set of 52 bits, which Counted splits by suit
 * and condenses into masks of ranks. FindTexasHand then returns to the given cards to pick those
 * that make the hand. GetTexasOdds needs only the type and runs Counted on each board that can
 * still come.
 */
#include "games/texas/hand_type.h"

#include <algorithm>
#include <bit>

namespace cr {
namespace {

constexpr int kRanks = 13, kCards = 52;
constexpr uint32_t kSuitMask = (1u << kRanks) - 1;

/// A bit for each card, suit by suit, the ace first.
using CardSet = uint64_t;

constexpr CardSet BitOf(CardValue card) {
    // The ace of suit 1 is bit 0, that of suit 2 bit 13, and the king of suit 4 bit 51. The shift
    // relies on the ranges that IsTexasCard checks.
    return CardSet{1} << (GinVodiUtil::GetRank(card) - 1 + kRanks * (GinVodiUtil::GetSuit(card) - 1));
}

/// The lowest ranks of the straights in a set of ranks; the ace also ends one.
constexpr uint32_t GetStraights(uint32_t ranks) {
    // Copies the ace to bit 13, above the king. Bit n then survives only if n to n + 4 are all
    // set: ten to ace are bits 9 to 13 and leave bit 9.
    ranks |= (ranks & 1) << kRanks;
    return ranks & ranks >> 1 & ranks >> 2 & ranks >> 3 & ranks >> 4;
}

/// Ranks in their order of worth: bit 12 is the ace.
constexpr uint32_t ByWorth(uint32_t ranks) {
    return ranks >> 1 | (ranks & 1) << (kRanks - 1);
}
/// The rank, 1 for the ace, of the best in a set.
constexpr int GetBest(uint32_t ranks) {
    // The set must not be empty: worth would be -1 and the result 1, the same as for an ace.
    const int worth = std::bit_width(ByWorth(ranks)) - 1;
    return worth == kRanks - 1 ? 1 : worth + 2;
}

struct Counted {
    explicit Counted(CardSet cards) {
        for (int i = 0; i < 4; ++i) suits[i] = static_cast<uint32_t>(cards >> i * kRanks) & kSuitMask;
        const auto [a, b, c, d] = suits;
        // The masks nest: a rank held three times is in three, but also in two and any.
        any = a | b | c | d;
        two = (a & b) | (c & d) | ((a | b) & (c | d));
        three = (a & b & (c | d)) | (c & d & (a | b));
        four = a & b & c & d;
        for (int i = 0; i < 4; ++i)
            if (std::popcount(suits[i]) >= 5) flush = i;
    }
    eTexasType GetType() const {
        // Goes from the strongest type down. The straight is sought within the flush suit, since
        // one of mixed suits beside a flush does not make a straight flush. Bit 9, the ten, as
        // lowest card means it ends in the ace.
        if (flush >= 0)
            if (const uint32_t lowest = GetStraights(suits[flush]))
                return lowest >> (kRanks - 4) & 1 ? ROYAL_FLUSH : STRAIGHT_FLUSH;
        if (four) return FOUR_KIND;
        // The triple's own rank is in two as well, so a second rank is needed there, be it a pair
        // or another triple.
        if (three && std::popcount(two) >= 2) return FULL_HOUSE;
        if (flush >= 0) return FLUSH;
        if (GetStraights(any)) return STRAIGHT;
        if (three) return THREE_KIND;
        return std::popcount(two) >= 2 ? TWO_PAIRS : two ? ONE_PAIRS : HIGH_CARD;
    }

    std::array<uint32_t, 4> suits{};
    uint32_t any, two, three, four;  ///< ranks that so many cards have
    int flush = -1;                  ///< its suit
};

}  // namespace

bool IsTexasCard(CardValue card) {
    const int rank = GinVodiUtil::GetRank(card), suit = GinVodiUtil::GetSuit(card);
    // Rebuilding the value from its suit and rank refuses one that holds anything besides them.
    return card == GinVodiUtil::SuitRank2Value(suit, rank) && rank >= 1 && rank <= kRanks && suit >= 1 && suit <= 4;
}

TexasHand FindTexasHand(std::span<const CardValue> cards) {
    CardSet set = 0;
    for (CardValue card : cards) set |= BitOf(card);
    const Counted counted(set);
    TexasHand hand{counted.GetType(), {}};
    /// Cards of a rank, in one suit if it is given, in the order in which they lie.
    auto take = [&](int rank, size_t most, int suit = -1) {
        // Here suit counts from 0, as an index into Counted::suits, while the cards count theirs
        // from 1.
        for (CardValue card : cards)
            if (most && GinVodiUtil::GetRank(card) == rank && (suit < 0 || GinVodiUtil::GetSuit(card) == suit + 1)) {
                hand.cards.push_back(card);
                --most;
            }
    };
    auto takeStraight = [&](uint32_t ranks, int suit) {
        // The highest bit belongs to the best straight. For ten to ace lowest is 9, and the modulo
        // turns 9 + 4 into rank 1, the ace.
        const int lowest = std::bit_width(GetStraights(ranks)) - 1;
        for (int i = 4; i >= 0; --i) take((lowest + i) % kRanks + 1, 1, suit);
    };
    auto without = [](uint32_t ranks, int rank) { return ranks & ~(1u << (rank - 1)); };
    switch (hand.type) {
        case ROYAL_FLUSH:
        case STRAIGHT_FLUSH:
            takeStraight(counted.suits[counted.flush], counted.flush);
            break;
        case STRAIGHT:
            takeStraight(counted.any, -1);
            break;
        case FLUSH:
            // The flush suit has at least five ranks and each pass uses up one, so GetBest never
            // sees an empty set.
            for (uint32_t ranks = counted.suits[counted.flush]; hand.cards.size() < 5;) {
                const int rank = GetBest(ranks);
                take(rank, 1, counted.flush);
                ranks = without(ranks, rank);
            }
            break;
        case FOUR_KIND:
            take(GetBest(counted.four), 4);
            break;
        case FULL_HOUSE:
        case THREE_KIND: {
            const int rank = GetBest(counted.three);
            take(rank, 3);
            // The triple's rank must go first, or it could be taken as the pair too. Of K K K 7 7
            // 7 this takes two sevens.
            if (hand.type == FULL_HOUSE) take(GetBest(without(counted.two, rank)), 2);
            break;
        }
        case TWO_PAIRS:
        case ONE_PAIRS: {
            const int rank = GetBest(counted.two);
            take(rank, 2);
            if (hand.type == TWO_PAIRS) take(GetBest(without(counted.two, rank)), 2);
            break;
        }
        case HIGH_CARD:
            break;
    }
    return hand;
}

std::array<float, ROYAL_FLUSH + 1> GetTexasOdds(std::span<const CardValue> known) {
    std::array<float, ROYAL_FLUSH + 1> odds{};
    // Odds exist only with one or two board cards to come; otherwise all entries stay 0.
    if (known.size() != 5 && known.size() != 6) return odds;
    CardSet set = 0;
    for (CardValue card : known) set |= BitOf(card);
    std::array<int, ROYAL_FLUSH + 1> counts{};
    int all = 0;
    auto count = [&](CardSet board) {
        ++counts[Counted(board).GetType()];
        ++all;
    };
    for (int i = 0; i < kCards; ++i) {
        const CardSet turn = CardSet{1} << i;
        if (set & turn) continue;
        if (known.size() == 6) {
            count(set | turn);
            continue;
        }
        // Keeping j below i counts each pair of cards once, whichever of them comes first.
        for (int j = 0; j < i; ++j)
            if (const CardSet river = CardSet{1} << j; !(set & river)) count(set | turn | river);
    }
    // The best of straight flushes is one of them to who hopes for it.
    counts[STRAIGHT_FLUSH] += std::exchange(counts[ROYAL_FLUSH], 0);
    // Each board was counted under its best type alone, so the shares add up to 100 percent, apart
    // from rounding.
    for (size_t type = 0; type < odds.size(); ++type)
        odds[type] = 100.f * static_cast<float>(counts[type]) / static_cast<float>(all);
    return odds;
}

}  // namespace cr
