/*
 * Finds melds in a row of cards by position, without moving a card. Read copies the row into
 * members that the searches share; FindPure then gathers anchors, and BorrowSeq builds one trial
 * around each, or a single trial without an anchor if there is none. The trial with the fewest
 * uncovered positions is kept in mBest, and BuildSeqTypes turns it into ranges that cover the
 * whole row. NewSrategyWithSplit adds splitting and, for a result that cannot be declared, a
 * search over all cuts. PreStrategy uses the same candidates in one plain pass.
 */
#include "rummy/cards/auto_grouping.h"

namespace cr {
namespace {

using Type = eNGroupType;

/// Where a sequence through a card may take it to stand: an ace also above the king.
std::span<const int> RanksOf(CardValue card) {
    static constexpr int kAce[] = {1, 14};
    // Each rank stands at its own index, so a span of one rank can point into static storage and
    // outlive the call. The rank must lie in 0 to 13.
    static constexpr int kRanks[] = {0, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13};
    const int rank = GinVodiUtil::GetRank(card);
    if (rank == 1) return kAce;
    return std::span(kRanks).subspan(rank, 1);
}

/// The left end of a new meld that wants to reach e, where the neighbour d lies. An anchor keeps three cards; another
/// meld also when it is not taken whole.
int BorrowFromLeft(const NGroupData& d, int e) {
    // A meld that is not the anchor and is wanted from its first card on is given up whole, but
    // the new meld goes no further left than that.
    if (!Type::isSth(d.mSeqType, Type::ePureStay) && e <= d.lIdx) return d.lIdx;
    // With d on 0 to 3 and e = 3 the answer is max(3, 3) = 3, so d keeps 0 to 2. With e = 1 it is
    // still 3.
    return d.Count() == 3 ? d.rIdx + 1 : std::max(d.lIdx + 3, e);
}

// Needs no case for a meld taken whole: trials fill from left to right, so what already lies on
// the right can only be the anchor.
int BorrowFromRight(const NGroupData& anchor, int e) {
    return anchor.Count() == 3 ? anchor.lIdx - 1 : std::min(anchor.rIdx - 3, e);
}

}  // namespace

void NGroup::Trial::Place(const NGroupData& meld) {
    // The count is the index that Add is about to give the meld, so cover is written first.
    // Positions taken from a neighbour are overwritten here.
    for (int i = meld.lIdx; i <= meld.rIdx; ++i) cover[i] = melds.count;
    melds.Add(meld);
}

bool NGroup::Read(CardSpan row) {
    mCount = 0;
    if (!IsGinHand(row)) return false;
    for (const GinVodiData& card : row) {
        mCards[mCount] = card.mValueNoStack;
        mIsJoker[mCount++] = card.IsJoker();
    }
    return true;
}

// Position p is taken untested. The left side is finished before the right one starts, and fits
// may keep state between calls, as SetCheck does with the suits it has seen.
template <class Fits>
NGroupData NGroup::Extend(int type, int p, int min, int max, Fits fits) {
    NGroupData found{type, p, p};
    while (found.lIdx > min && fits(found.lIdx - 1)) --found.lIdx;
    while (found.rIdx < max && fits(found.rIdx + 1)) ++found.rIdx;
    return found;
}

NGroupData NGroup::JokerPure(int p, int min) const {
    if (!IsPrinted(p)) return {0, p, p};
    return Extend(Type::ePureJoker, p, min, mCount - 1, [&](int q) { return IsPrinted(q); });
}

NGroupData NGroup::SamePure(int p, int min) const {
    if (IsPrinted(p)) return {0, p, p};
    return Extend(Type::ePureSame, p, min, mCount - 1, [&](int q) { return mCards[q] == mCards[p]; });
}

NGroupData NGroup::RunCheck(int p, int rank, int step, int min, int max, bool jokersStandIn) const {
    const int suit = GinVodiUtil::GetSuit(mCards[p]);
    bool stoodIn = false;
    NGroupData run = Extend(0, p, min, max, [&](int q) {
        // With a 7 at p = 2 and step -1, position 0 must hold 7 + (0 - 2) * -1 = 9. Rank 14 is the
        // ace above the king and is looked up as rank 1 below; nothing follows it.
        const int expected = rank + (q - p) * step;
        if (expected < 1 || expected > 14) return false;
        // Comes before the joker test, so a wild card that lies in its own place leaves the run
        // pure.
        if (mCards[q] == GinVodiUtil::SuitRank2Value(suit, expected == 14 ? 1 : expected)) return true;
        if (!jokersStandIn || !mIsJoker[q]) return false;
        return stoodIn = true;
    });
    // Known only after both sides have been extended, hence the provisional type 0 above.
    run.mSeqType = stoodIn ? Type::eRun : Type::ePureRun;
    return run;
}

// Holds a bit for each suit seen, so a second card of a suit ends the set. Jokers claim no suit.
// Since the left side goes first, its suits can shut out cards on the right.
NGroupData NGroup::SetCheck(int p, int min) const {
    int taken = 1 << GinVodiUtil::GetSuit(mCards[p]);
    return Extend(Type::eSet, p, min, mCount - 1, [&](int q) {
        if (mIsJoker[q]) return true;
        const int suit = 1 << GinVodiUtil::GetSuit(mCards[q]);
        if (GinVodiUtil::GetRank(mCards[q]) != GinVodiUtil::GetRank(mCards[p]) || taken & suit) return false;
        taken |= suit;
        return true;
    });
}

NGroupData NGroup::PureGreedy(int p) const {
    if (NGroupData found = JokerPure(p, 0); found.Count() >= 3) return found;
    if (NGroupData found = SamePure(p, 0); found.Count() >= 3) return found;
    if (!mIsJoker[p])
        for (int rank : RanksOf(mCards[p]))
            for (int step : {1, -1})
                if (NGroupData found = RunCheck(p, rank, step, 0, mCount - 1, false); found.Count() >= 3) return found;
    return {};
}

// The order of the reports matters: pure kinds come first, then runs, then the set. PreStrategy
// takes the first, and BorrowSeq lets the earlier win among equals. No meld reaches left of min.
NGroup::Candidates NGroup::SeqGreedy(int p, int min) const {
    Candidates found;
    const auto report = [&](const NGroupData& meld) {
        if (meld.Count() >= 3) found.Add(meld);
    };
    report(JokerPure(p, min));
    report(SamePure(p, min));
    if (mIsJoker[p]) return found;
    for (int rank : RanksOf(mCards[p]))
        for (int step : {1, -1}) report(RunCheck(p, rank, step, min, mCount - 1, true));
    report(SetCheck(p, min));
    return found;
}

// An anchor may reach back over an earlier one, because PureGreedy looks from position 0; that is
// allowed, as a trial holds just one anchor.
void NGroup::FindPure() {
    mAnchors.count = 0;
    for (int p = 0; p < mCount; ++p)
        if (NGroupData found = PureGreedy(p); found.mSeqType) {
            mAnchors.Add(found);
            p = found.rIdx;
        }
}

// The stretch is a run only if it can be extended from its first card that is no joker to exactly
// l and r. Jokers alone give 0.
int NGroup::RunType(int l, int r) const {
    int p = l;
    while (p <= r && mIsJoker[p]) ++p;
    if (p > r) return 0;
    for (int rank : RanksOf(mCards[p]))
        for (int step : {1, -1})
            if (NGroupData run = RunCheck(p, rank, step, l, r, true); run.lIdx == l && run.rIdx == r)
                return run.mSeqType;
    return 0;
}

int NGroup::SequenceType(int l, int r) const {
    const auto cards = std::span(mCards).subspan(l, r - l + 1);
    if (std::ranges::all_of(cards, [](CardValue card) { return GinVodiUtil::GetSuit(card) == 0; }))
        return Type::ePureJoker;
    if (std::ranges::all_of(cards, [&](CardValue card) { return card == cards[0]; })) return Type::ePureSame;
    return RunType(l, r);
}

int NGroup::MeldType(int l, int r) const {
    if (r - l < 2) return 0;
    if (const int type = SequenceType(l, r)) return type;
    int natural = l;
    while (natural <= r && mIsJoker[natural]) ++natural;
    if (natural > r) return 0;
    const NGroupData set = SetCheck(natural, l);
    if (set.lIdx > l || set.rIdx < r) return 0;
    // One natural card among jokers counts as a run. RunType misses * Ah *, since an ace as 1
    // would need a rank 0 beside it and as 14 a rank 15, so such a stretch gets here as a set.
    return NormalCount(l, r) == 1 ? Type::eRun : Type::eSet;
}

int NGroup::GetSeqType(CardSpan cards) {
    NGroup group;
    return group.Read(cards) ? group.MeldType(0, group.mCount - 1) : 0;
}

int NGroup::NormalCount(int l, int r) const {
    return static_cast<int>(std::count(mIsJoker.begin() + l, mIsJoker.begin() + r + 1, false));
}

/// Cuts a meld to l..r and types it anew; the whole type changes, so an anchor that gave cards is an anchor no more.
void NGroup::SeqTypeChange(NGroupData& meld, int l, int r) const {
    // A neighbour that is taken whole comes here with r = l - 1 and stays as it was; after Place
    // no position refers to it.
    if (r - l < 2) return;
    if (Type::isRun(meld.mSeqType)) {
        // Losing the card for which a joker stood in can make a run pure. The new type also lacks
        // ePureStay.
        meld.mSeqType = SequenceType(l, r);
    } else if (Type::isSet(meld.mSeqType) && NormalCount(l, r) == 1) {
        meld.mSeqType = Type::eRun;
    }
    meld.lIdx = l;
    meld.rIdx = r;
}

void NGroup::BorrowSeq(Trial& trial, const NGroupData* anchor) const {
    trial.melds.count = 0;
    trial.cover.fill(-1);
    if (anchor) {
        NGroupData stay = *anchor;
        stay.mSeqType = Type::setSth(stay.mSeqType, Type::ePureStay);
        trial.Place(stay);
    }
    for (int p = 0; p < mCount; ++p) {
        if (trial.cover[p] >= 0) continue;
        // Candidates may run into covered positions; the neighbours decide below how much of that
        // they yield.
        const Candidates found = SeqGreedy(p, 0);
        if (!found.count) continue;
        NGroupData meld = found.items[0];  // the one that reaches furthest right, the earlier of equals
        for (int i = 1; i < found.count; ++i)
            if (found.items[i].rIdx > meld.rIdx) meld = found.items[i];

        // The nearest meld in one direction, past uncovered cards, or null at the end of the row.
        const auto neighbour = [&](int step) -> NGroupData* {
            int q = p + step;
            while (q >= 0 && q < mCount && trial.cover[q] < 0) q += step;
            return q >= 0 && q < mCount ? &trial.melds.items[trial.cover[q]] : nullptr;
        };
        NGroupData *left = neighbour(-1), *right = neighbour(1);
        const int l = left && left->rIdx >= meld.lIdx ? BorrowFromLeft(*left, meld.lIdx) : meld.lIdx;
        const int r = right && right->lIdx <= meld.rIdx ? BorrowFromRight(*right, meld.rIdx) : meld.rIdx;
        // Too little is left for a meld, so p stays uncovered for now; a meld found from a later
        // card may still reach back to it.
        if (r - l < 2) continue;

        SeqTypeChange(meld, l, r);
        if (left && left->rIdx >= l) SeqTypeChange(*left, left->lIdx, l - 1);
        if (right && right->lIdx <= r) SeqTypeChange(*right, r + 1, right->rIdx);
        trial.Place(meld);
        p = r;
    }
    trial.noGroupCount = static_cast<int>(std::count(trial.cover.begin(), trial.cover.begin() + mCount, -1));
}

// Each pass adds exactly one range, and the loop steps on from its end. So p is always the first
// position of a meld or of a loose stretch.
void NGroup::BuildSeqTypes(std::vector<NGroupData>& result) const {
    for (int p = 0; p < mCount; p = result.back().rIdx + 1) {
        if (mBest.cover[p] >= 0) {
            result.push_back(mBest.melds.items[mBest.cover[p]]);
            continue;
        }
        NGroupData loose{0, p, p};
        while (loose.rIdx + 1 < mCount && mBest.cover[loose.rIdx + 1] < 0) ++loose.rIdx;
        result.push_back(loose);
    }
}

// mNext carries the search between calls. The first call only reads the row and finds the anchors;
// the later ones run a trial each. The result stays empty until the call that answers true, and
// for a refused row that is the first call.
bool NGroup::FramecalNewStrategy(CardSpan row, std::vector<NGroupData>& result) {
    result.clear();
    if (mNext < 0) {
        if (!Read(row)) return true;
        FindPure();
        mNext = 0;
        return false;
    }
    Trial trial;
    BorrowSeq(trial, mAnchors.count ? &mAnchors.items[mNext] : nullptr);
    // The first trial replaces what an earlier search left in mBest; among equal trials the
    // earlier anchor wins.
    if (mNext == 0 || trial.noGroupCount < mBest.noGroupCount) mBest = trial;
    // With a card to discard, one card over is as good as none.
    const bool isDone = trial.noGroupCount == 0 || (mCount == kMaxGinHand && trial.noGroupCount == 1);
    if (++mNext < mAnchors.count && !isDone) return false;
    mNext = -1;
    BuildSeqTypes(result);
    return true;
}

void NGroup::NewStrategy(CardSpan row, std::vector<NGroupData>& result) {
    // Drops a search that was left halfway over frames.
    mNext = -1;
    while (!FramecalNewStrategy(row, result)) {
    }
}

void NGroup::NewSrategyWithSplit(CardSpan row, std::vector<NGroupData>& result) {
    const auto split = [&] {
        result.clear();
        for (const NGroupData& group : mGroupTmp) SplitGroup(group, result);
    };
    NewStrategy(row, mGroupTmp);
    split();
    // Judged after the split, since a pure sequence of six then counts as two runs. CutForDeclare
    // changes the groups only when it succeeds, and its long melds are split as well.
    if (!CanDeclare(result) && CutForDeclare(mGroupTmp)) split();
}

bool NGroup::CanDeclare(const std::vector<NGroupData>& groups) const {
    int over = 0, runs = 0;
    bool hasPure = false;
    for (const NGroupData& group : groups) {
        if (!group.mSeqType) over += group.Count();
        runs += Type::isRun(group.mSeqType);
        hasPure |= Type::isPure(group.mSeqType);
    }
    // Pure sequences count among the runs too. A hand of kMaxGinHand cards may have one over, one
    // card fewer none, and a shorter hand never passes.
    return hasPure && runs >= 2 && over <= mCount - (kMaxGinHand - 1);
}

/// Tries every cut: from each position on, by what the melds before it bring along.
bool NGroup::CutForDeclare(std::vector<NGroupData>& result) const {
    if (mCount < kMaxGinHand - 1 || !mAnchors.count) return false;

    struct Brought {
        int runs = 0, pure = 0, over = 0;
        // Packs the three values into 0 to 11, with runs capped at 2: two runs, a pure one and
        // nothing over give (2 * 2 + 1) * 2 + 0 = 10. The decoding in take must match.
        int Index() const { return (runs * 2 + pure) * 2 + over; }
    };
    struct Way {
        NGroupData last;
        int before = -1;  // what was brought to where the last group begins, -1 for no way
    };
    // ways[p][i] is the last group of a way to cut the first p cards that brings along state i.
    std::array<std::array<Way, 12>, kMaxGinHand + 1> ways;
    // Any value from 0 up marks the empty start as reachable; the way back stops before it would
    // read this.
    ways[0][0].before = 0;
    for (int l = 0; l < mCount; ++l) {
        const auto take = [&](int type, int r) {
            for (int i = 0; i < 12; ++i) {
                if (ways[l][i].before < 0) continue;
                Brought next{i / 4, i / 2 % 2, i % 2};
                if (type)
                    next.runs = std::min(2, next.runs + Type::isRun(type));
                else if (++next.over > mCount - (kMaxGinHand - 1))
                    continue;
                next.pure |= Type::isPure(type);
                ways[r + 1][next.Index()] = {{type, l, r}, i};  // the latest: melds on the left stay long
            }
        };
        if (std::ranges::all_of(ways[l], [](const Way& way) { return way.before < 0; })) continue;
        take(0, l);
        for (int r = l + 2; r < mCount; ++r) {
            // Jokers alone may be no meld and yet become one with the next card, so only a stretch
            // with a natural card ends the loop.
            const int type = MeldType(l, r);
            if (type)
                take(type, r);
            else if (NormalCount(l, r))
                break;  // no longer one is a meld either
        }
    }
    // A cut with nothing over is preferred. The way is then followed from the end of the row to
    // its start, which is why the groups are reversed.
    for (int over : {0, 1}) {
        int i = Brought{2, 1, over}.Index();
        if (ways[mCount][i].before < 0) continue;
        result.clear();
        for (int end = mCount; end > 0; end = result.back().lIdx) {
            result.push_back(ways[end][i].last);
            i = ways[end][i].before;
        }
        std::ranges::reverse(result);
        return true;
    }
    return false;
}

void NGroup::SplitGroup(const NGroupData& group, std::vector<NGroupData>& result) {
    const int type = group.mSeqType;
    // Other groups pass unchanged. Seven cards on 0 to 6 become 0 to 2 and 3 to 6; nine become
    // three and six, and the six are not split again.
    if (group.Count() < 6 || Type::isSet(type) || !Type::isPure(type)) {
        result.push_back(group);
        return;
    }
    result.push_back({type, group.lIdx, group.lIdx + 2});
    result.push_back({type, group.lIdx + 3, group.rIdx});
}

void NGroup::PreStrategy(CardSpan row, std::vector<NGroupData>& result) {
    result.clear();
    if (!Read(row)) return;
    int end = 0;  // the first position after the last meld
    const auto addLoose = [&](int until) {
        if (until > end) result.push_back({0, end, until - 1});
    };
    for (int p = 0; p < mCount; ++p) {
        // With end as the limit, a meld cannot reach back into the one before it.
        const Candidates found = SeqGreedy(p, end);
        if (!found.count) continue;
        const NGroupData& meld = found.items[0];
        addLoose(meld.lIdx);
        result.push_back(meld);
        end = meld.rIdx + 1;
        p = meld.rIdx;
    }
    addLoose(mCount);
}

}  // namespace cr
