/*
 * Judges whether a few cards form a run or a set, and lays such a meld out in order. Calc() tries
 * a run first and a set after that, so cards that fit both count as a run. The run check collects
 * ranks in a bit mask and compares the gaps with the number of jokers. GroupCalc() starts from
 * that verdict and rebuilds the order, first with wild cards at their own rank, then with them as
 * plain jokers. GetCardsGroups() keeps its result in the object's own lists, which the next call
 * reuses.
 */
#include "rummy/cards/meld_rules.h"

#include "engine/list_pool.h"

namespace cr {
namespace {

/// The ranks that a run holds, bit r for rank r; an ace is bit 1 when it is low and bit 14 when it is high.
struct RunRanks {
    uint32_t bits = 0;
    // These bounds give way to the first rank added. With nothing added, the loop in Gaps() does
    // not run and the answer is 0.
    int min = 100;
    int max = -1;

    void Add(int rank) {
        bits |= 1u << rank;
        min = std::min(min, rank);
        max = std::max(max, rank);
    }
    bool Has(int rank) const { return bits >> rank & 1; }
    int Gaps() const {
        int gaps = 0;
        for (int rank = min; rank <= max; ++rank) gaps += !Has(rank);
        return gaps;
    }
    RunRanks With(int rank) const {
        RunRanks more = *this;
        more.Add(rank);
        return more;
    }
};

bool IsAllPureJokers(CardSpan cards) {
    return std::ranges::all_of(cards, &GinVodiData::IsPureJoker);
}

bool IsSameCard(CardSpan cards) {
    return std::ranges::all_of(cards, [&](auto& c) { return c.mValueNoStack == cards[0].mValueNoStack; });
}

/// A single joker spoils no run when it is the very card that its place asks for.
bool IsAtItsPlace(const GinVodiData& joker, int suit, RunRanks& run) {
    if (joker.mSuit != suit) return false;
    RunRanks placed;
    if (joker.mRank == 1) {
        const RunRanks low = run.With(1), high = run.With(14);
        placed = high.Gaps() <= low.Gaps() ? high : low;
    } else {
        if (run.Has(joker.mRank)) return false;
        placed = run.With(joker.mRank);
    }
    if (placed.Gaps()) return false;
    // The caller's run grows by the joker, so the joker itself may become the top: with sevens
    // wild, 4h 5h 6h 7h gets the maximum 7 and gives up 7h.
    run = placed;
    return true;
}

MeldKind CheckRun(CardSpan cards) {
    MeldKind kind;
    const bool canGive = cards.size() > 3;
    if (IsAllPureJokers(cards) || IsSameCard(cards)) {
        kind.mIsRun = kind.mIsPure = true;
        if (canGive) kind.mInvalidCard = cards[0].mValue;
        return kind;
    }

    RunRanks run;
    int suit = -1, aces = 0, jokers = 0;
    const GinVodiData* firstJoker = nullptr;
    for (const GinVodiData& card : cards) {
        if (card.IsJoker()) {
            if (!jokers++) firstJoker = &card;
            continue;
        }
        if (suit >= 0 && card.mSuit != suit) return kind;
        suit = card.mSuit;
        if (card.mRank == 1) {
            ++aces;
        } else {
            if (run.Has(card.mRank)) return kind;
            run.Add(card.mRank);
        }
    }
    if (!run.bits || aces > 2) return kind;  // aces alone make no run

    // Qh and Ah leave ten gaps with the ace low and one with it high, so it goes high. On a tie it
    // stays low.
    if (aces == 1) {
        const RunRanks low = run.With(1), high = run.With(14);
        run = high.Gaps() < low.Gaps() ? high : low;
    } else if (aces == 2) {
        run = run.With(1).With(14);
    }
    if (jokers < run.Gaps()) return kind;

    kind.mIsRun = true;
    kind.mIsPure = jokers == 0 || (jokers == 1 && IsAtItsPlace(*firstJoker, suit, run));
    if (!canGive) return kind;
    // One natural card among jokers is kept and a joker goes instead. firstJoker is set here, as
    // the other cards, three or more, can only be jokers.
    if (run.max == run.min) {
        kind.mInvalidCard = firstJoker->mValue;
        return kind;
    }
    // A high ace makes the maximum 14, but the card itself has rank 1, so nothing is found and no
    // card is named. The same goes for a top card that lies first.
    const auto top = std::ranges::find_if(cards, [&](auto& c) { return c.mRank == run.max && c.mSuit == suit; });
    if (top != cards.end() && top != cards.begin()) kind.mInvalidCard = top->mValue;
    return kind;
}

MeldKind CheckSet(CardSpan cards) {
    MeldKind kind;
    kind.mIsSet = GinJokerInfinite::IsSet(cards);
    if (!kind.mIsSet || cards.size() < 4) return kind;
    const bool isAllJoker = std::ranges::all_of(cards, &GinVodiData::IsJoker);
    auto given = std::ranges::find_if(cards, isAllJoker ? &GinVodiData::IsPureJoker : &GinVodiData::IsJoker);
    if (given == cards.end()) given = cards.begin();
    kind.mInvalidCard = given->mValue;
    return kind;
}

/// From the lowest card up, jokers in the gaps, the others behind as far as the ace and then in front.
/// Empty when a gap stays open.
CardList LayAscending(CardSpan naturals, CardSpan jokers) {
    CardList out{naturals[0]};
    size_t used = 0;
    for (size_t i = 1; i < naturals.size();) {
        // The rank due next is the first rank plus the number of cards laid: after Jh and a joker
        // that is 11 + 2 = 13, the king.
        if (naturals[i].mRank == naturals[0].mRank + static_cast<int>(out.size()))
            out.push_back(naturals[i++]);
        else if (used < jokers.size())
            out.push_back(jokers[used++]);
        else
            return {};
    }
    const size_t room = 14 - naturals.back().mRank;
    for (size_t behind = 0; used < jokers.size(); ++used)
        out.insert(behind++ < room ? out.end() : out.begin(), jokers[used]);
    return out;
}

/// From an ace above the king down, jokers in the gaps and in front. Empty when a gap stays open.
CardList LayDescending(CardSpan naturals, CardSpan jokers) {
    if (naturals[0].mRank != 1) return {};
    CardList out{naturals[0]};
    size_t used = 0;
    // Index 0 is the ace already laid, and the loop goes down from the highest rank. A second ace
    // has rank 1, so it is due when 13 cards lie.
    for (size_t i = naturals.size() - 1; i > 0;) {
        if (naturals[i].mRank == 14 - static_cast<int>(out.size()))
            out.push_back(naturals[i--]);
        else if (used < jokers.size())
            out.push_back(jokers[used++]);
        else
            return {};
    }
    out.insert(out.end(), jokers.begin() + used, jokers.end());
    std::ranges::reverse(out);
    return out;
}

CardList LayRun(CardList naturals, CardSpan jokers) {
    std::ranges::stable_sort(naturals, {}, &GinVodiData::mRank);
    CardList laid = LayAscending(naturals, jokers);
    return laid.empty() ? LayDescending(naturals, jokers) : laid;
}

/// A wild card whose own place in the run is free stands there, or a pure run would be one no more.
CardList LayRunPure(CardList naturals, CardSpan jokers) {
    const int suit = naturals[0].mSuit;
    CardList others;
    for (const GinVodiData& joker : jokers) {
        // naturals grows during the loop, so a second copy of the same wild card finds the place
        // taken and stays a joker.
        const bool isFree = std::ranges::find(naturals, joker.mRank, &GinVodiData::mRank) == naturals.end();
        (joker.mSuit == suit && isFree ? naturals : others).push_back(joker);
    }
    return LayRun(std::move(naturals), others);
}

}  // namespace

CardValue GetCardToThrow(CardValue advised, CardSpan hand) {
    if (advised != -1 || hand.empty()) return advised;
    const auto last = std::find_if_not(hand.rbegin(), hand.rend(), std::mem_fn(&GinVodiData::IsJoker));
    return (last != hand.rend() ? *last : hand.back()).mValue;
}

const std::vector<CardGroup>& GinVodiRuleBase::GetCardsGroups(CardSpan hand) {
    mNGroup.NewSrategyWithSplit(hand, mGroupInfo);

    ListPool<CardValue>::ReleaseInner(mGroupsRes);
    for (const NGroupData& group : mGroupInfo) {
        mGroupsRes.push_back(ListPool<CardValue>::Get());
        for (const GinVodiData& card : hand.subspan(group.lIdx, group.Count()))
            mGroupsRes.back().push_back(card.mValue);
    }
    return mGroupsRes;
}

bool GinJokerInfinite::IsSet(CardSpan cards) {
    // Among jokers alone, the cards of the wild rank take the part of the natural ones.
    const bool isAllJoker = std::ranges::all_of(cards, &GinVodiData::IsJoker);
    int suits = 0, rank = 0;
    for (const GinVodiData& card : cards) {
        if (isAllJoker ? card.IsPureJoker() : card.IsJoker()) continue;
        if (suits >> card.mSuit & 1 || (rank && card.mRank != rank)) return false;
        suits |= 1 << card.mSuit;
        rank = card.mRank;
    }
    return true;
}

MeldKind GinJokerInfinite::Calc(CardSpan cards) const {
    if (cards.size() < 3 || !IsGinHand(cards)) return {};
    const MeldKind run = CheckRun(cards);
    return run.mIsRun ? run : CheckSet(cards);
}

CardList GinJokerInfinite::GroupCalc(CardSpan group, bool& isInvalid) const {
    const MeldKind kind = Calc(group);
    isInvalid = !kind.isValid();
    const CardList given(group.begin(), group.end());
    if (isInvalid) return given;

    CardList naturals, jokers;
    for (const GinVodiData& card : group) (card.IsJoker() ? jokers : naturals).push_back(card);
    if (kind.mIsSet) {
        // With one joker among three cards or more there are at least two natural ones, so
        // position 1 exists: * 9s 9d becomes 9s * 9d.
        if (jokers.size() != 1) return given;
        naturals.insert(naturals.begin() + 1, jokers[0]);
        return naturals;
    }
    // This also stops a group without natural cards, since LayRunPure() reads the suit from the
    // first of them.
    if (std::ranges::all_of(naturals, [&](auto& c) { return c.mRank == naturals[0].mRank; })) return given;
    // With sevens wild, 7h 6h 4h fails while the seven holds its own rank, as nothing is left for
    // the five. The second try lays 4h 7h 6h.
    CardList laid = LayRunPure(naturals, jokers);
    if (laid.empty()) laid = LayRun(naturals, jokers);
    return laid.empty() ? given : laid;
}

}  // namespace cr
