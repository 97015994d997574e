/*
 * Decides whether a group of cards is a run or a set under rules that let at most one joker stand
 * in for another card. Calc tries the run first, then the set. For a run the cards are split into
 * naturals and jokers and laid on a row of places, once with the ace low and once with it high,
 * and if that fails, again with one wild card counted as natural. A joker that a valid meld can do
 * without is reported in mInvalidCard.
 */
#include "rummy/cards/meld_rules.h"

namespace cr {
namespace {

/// The rank expected at each place of a run, with the ace below the two or above the king. No card can take kNone.
using Places = std::array<int, 15>;
constexpr int kNone = 100;
constexpr int kTaken = 0;
constexpr Places kAceLow{kNone, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, kNone};
constexpr Places kAceHigh{kNone, kNone, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 1};

struct Split {
    CardList naturals, jokers;
};

Split SplitJokers(CardSpan cards) {
    Split split;
    for (const GinVodiData& card : cards) (card.IsJoker() ? split.jokers : split.naturals).push_back(card);
    return split;
}

/// Counts one card of the wild rank as the natural card that it also is; false when there is none of the suit.
bool MoveJokerToNaturals(Split& split) {
    // LayOut takes the suit of the run from the first natural, so the card moved must share it.
    // With sevens wild, 5h 7h and a printed joker fail at first, as both jokers are left over;
    // with 7h as a natural, the printed joker fills the gap at 6 and the run stands.
    if (split.naturals.empty()) return false;
    const auto own = std::ranges::find(split.jokers, split.naturals[0].mSuit, &GinVodiData::mSuit);
    if (own == split.jokers.end()) return false;
    split.naturals.push_back(*own);
    split.jokers.erase(own);
    return true;
}

MeldKind LayOut(const Split& split, Places places) {
    const CardList& naturals = split.naturals;
    CardList jokers = split.jokers;
    // Without naturals there is no suit to lay out; groups of wild cards alone are left to
    // CheckStrictSet.
    if (naturals.empty()) return {};
    const int suit = naturals[0].mSuit;
    for (const GinVodiData& card : naturals) {
        // Only the ace can find kNone at its own rank, in the ace-high row, and then it goes to
        // place 14. A second card of the same rank finds the place taken and ends the attempt.
        int& place = places[places[card.mRank] == kNone ? 14 : card.mRank];
        if (card.mSuit != suit || place == kTaken) return {};
        place = kTaken;
    }
    const int first = static_cast<int>(std::ranges::find(places, kTaken) - places.begin());
    int last = 14;
    while (places[last] != kTaken) --last;

    const auto standsAt = [&](int rank) {  // a joker that is the very card takes its own place
        const auto own =
            std::ranges::find(jokers, GinVodiUtil::SuitRank2Value(suit, rank), &GinVodiData::mValueNoStack);
        if (own == jokers.end()) return false;
        jokers.erase(own);
        return true;
    };
    // A wild card filling its own gap is no substitute: with sevens wild, 6h 7h 8h stays pure.
    // This must come before the other gaps are filled, or the card could be spent elsewhere.
    for (int i = first; i <= last; ++i)
        if (places[i] == naturals[0].mJoker && standsAt(places[i])) places[i] = kTaken;
    size_t substitutes = 0;
    for (int i = first; i <= last; ++i) {
        if (places[i] == kTaken) continue;
        if (jokers.empty()) return {};
        // Jokers of other suits are spent first, because one of the run's own suit may still lie
        // at an end as itself. If there are none, the last joker goes; the check above ensures
        // that one exists.
        auto joker = std::ranges::find_if(jokers, [&](auto& c) { return c.mSuit != suit; });
        jokers.erase(joker == jokers.end() ? joker - 1 : joker);
        ++substitutes;
    }
    // Once the gaps are closed, an own-suit wild card just below or above the run extends it as
    // itself and no longer counts as a joker.
    if (first > 1) standsAt(places[first - 1]);
    if (last < 14) standsAt(places[last + 1]);

    MeldKind kind;
    // Substitutes and leftover jokers count together, and one is allowed. 5h 7h with a joker is a
    // run that isn't pure; 4h 5h 6h with a joker is one too, but there the joker is left over and
    // becomes mInvalidCard.
    kind.mIsRun = substitutes + jokers.size() < 2;
    kind.mIsPure = substitutes + jokers.size() == 0;
    if (kind.mIsRun && !jokers.empty()) kind.mInvalidCard = jokers[0].mValue;
    return kind;
}

MeldKind CheckStrictRun(CardSpan cards) {
    // Printed jokers alone, or copies of one and the same card, count as a pure run. LayOut would
    // refuse both: the first for lack of naturals, the second because the place is taken.
    if (std::ranges::all_of(cards, &GinVodiData::IsPureJoker) ||
        std::ranges::all_of(cards, [&](auto& c) { return c.mValueNoStack == cards[0].mValueNoStack; })) {
        MeldKind kind;
        kind.mIsRun = kind.mIsPure = true;
        return kind;
    }
    Split split = SplitJokers(cards);
    for (bool isPlain : {true, false}) {
        if (!isPlain && !MoveJokerToNaturals(split)) break;
        for (const Places& places : {kAceLow, kAceHigh})
            if (MeldKind kind = LayOut(split, places); kind.mIsRun) return kind;
    }
    return {};
}

bool IsUniqueSuitAndSameRank(CardSpan cards) {
    int suits = 0;
    for (const GinVodiData& card : cards) {
        // The bits of suits mark what has been seen, so a second card of a suit fails even when
        // the rank fits.
        if (card.mRank != cards[0].mRank || suits >> card.mSuit & 1) return false;
        suits |= 1 << card.mSuit;
    }
    return true;
}

MeldKind CheckStrictSet(CardSpan cards) {
    if (cards.size() > 4) return {};
    auto [naturals, jokers] = SplitJokers(cards);
    const GinVodiData* spare = nullptr;
    if (naturals.empty()) {  // cards of the wild rank are a set of their own, with one printed joker at most
        // The partition puts the wild cards first and returns the printed jokers behind them. In a
        // group of three the printed joker is needed; in a group of four it is spare.
        const auto printed = std::ranges::partition(jokers, [](auto& c) { return !c.IsPureJoker(); });
        if (printed.size() > 1) return {};
        naturals.assign(jokers.begin(), printed.begin());
        if (cards.size() == 4 && !printed.empty()) spare = &printed.front();
    } else if (naturals.size() == 1 || (naturals.size() == 2 && jokers.size() != 1)) {
        return {};
    } else if (!jokers.empty()) {
        spare = &jokers[0];
    }
    MeldKind kind;
    kind.mIsSet = IsUniqueSuitAndSameRank(naturals);
    if (kind.mIsSet && spare) kind.mInvalidCard = spare->mValue;
    return kind;
}

}  // namespace

MeldKind GinVodiRules::Calc(CardSpan cards) const {
    // The run check reads cards[0], so the size has to be tested before it.
    if (cards.size() < 3 || !IsGinHand(cards)) return {};
    const MeldKind run = CheckStrictRun(cards);
    return run.mIsRun ? run : CheckStrictSet(cards);
}

}  // namespace cr
