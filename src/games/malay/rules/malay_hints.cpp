/*
 * Works out which melds a player could lay, without changing hand or table. MalayRummyCalcator
 * takes a selection and looks for melds that use all of it, while MalayRySupposeMachine searches a
 * whole hand for likely ones. MalayRyHints runs that search, falls back on feeding small
 * selections to the calculator when nothing turns up, and groups the results for lookup. As long
 * as isFirst is set, only new sequences are proposed. New melds share the next free group index,
 * and none is proposed once that index reaches kMostMalayMelds.
 */
#include "games/malay/rules/malay_hints.h"

#include <algorithm>
#include <array>

namespace cr {
namespace {

using namespace strategyUtil;
using GinVodiUtil::GetRank;
using GinVodiUtil::GetSuit;

constexpr int kAce = 1, kKing = 13, kHighAce = 14;

// Takes 14 as well as 1 for the ace, so callers can count past the king without a special case.
CardValue MakeCard(int suit, int rank) {
    return GinVodiUtil::SuitRank2Value(suit, rank == kHighAce ? kAce : rank);
}

bool IsSequence(const MalayRyTableItem& meld) {
    return meld.GetGroupType() == eMalayRyTabGroupEnum::eSequence;
}

/// The ends of a sequence on the table; a high ace counts 14.
std::pair<int, int> GetEnds(const MalayCards& sequence) {
    // The sequence must not be empty. Q K A gives 12 and 14, A 2 3 gives 1 and 3: only an ace in
    // last place is high.
    const int last = GetRealRank(sequence.back());
    return {GetRealRank(sequence.front()), last == kAce ? kHighAce : last};
}

/// Cards of one suit by ranks, the ace at one end or at the other.
class Places {
public:
    /// False: two cards want the same place.
    bool Put(const MalayCards& cards, bool isAceHigh) {
        // -1 marks a free place, since Fill takes values from 0 up as cards. mMin and mMax are not
        // reset here, so each attempt needs a fresh Places.
        mCards.fill(-1);
        for (CardValue card : cards) {
            const int rank = GetRank(card) == kAce && isAceHigh ? kHighAce : GetRank(card);
            if (mCards[static_cast<size_t>(rank)] >= 0) return false;
            mCards[static_cast<size_t>(rank)] = card;
            mMin = std::min(mMin, rank);
            mMax = std::max(mMax, rank);
        }
        return true;
    }
    int GetMin() const { return mMin; }
    int GetMax() const { return mMax; }

    /// All from one rank to the other, jokers where cards are missing. They must be enough, and none may be left.
    std::optional<MalayCards> Fill(int min, int max, int suit, const MalayCards& jokers) const {
        // Refuses a range that runs past either ace or leaves out a card that was put.
        if (min < kAce || max > kHighAce || mMin < min || mMax > max) return {};
        MalayCards cards;
        auto joker = jokers.begin();
        for (int rank = min; rank <= max; ++rank) {
            const CardValue card = mCards[static_cast<size_t>(rank)];
            if (card < 0 && joker == jokers.end()) return {};
            // Each gap takes the next joker, marked with the card it replaces: 5 and 7 with one
            // joker, filled from 5 to 7, give 5, a joker as 6, and 7.
            cards.push_back(card >= 0 ? card : AddExtensionData(*joker++, MakeCard(suit, rank)));
        }
        // A joker left over would be a selected card missing from the meld, so the whole range is
        // refused.
        if (joker != jokers.end()) return {};
        return cards;
    }

private:
    std::array<CardValue, kHighAce + 1> mCards{};
    // The limits start crossed over, so that with no cards put the test in Fill rejects no range
    // between the two aces. Selections of jokers alone rely on this.
    int mMin = kHighAce, mMax = kAce;
};

/// What a player has selected.
struct Selection {
    explicit Selection(std::span<const CardValue> cards) {
        // A suit of 0 marks a joker. What a joker stood for before is stripped, so it can be given
        // a new meaning.
        for (CardValue card : cards) (GetSuit(card) ? normals : jokers).push_back(RemoveExtensionData(card));
    }
    int Count() const { return static_cast<int>(normals.size() + jokers.size()); }
    /// The one answer for all normal cards; 0: they differ, or there are none.
    int GetCommon(int (*get)(CardValue)) const {
        const int first = normals.empty() ? 0 : get(normals.front());
        return std::ranges::all_of(normals, [&](CardValue c) { return get(c) == first; }) ? first : 0;
    }
    // Every joker stands for the same card, so the result is a set only if the normal cards
    // already share a rank; callers check that first.
    MalayCards GetSet(CardValue as) const {
        MalayCards cards = normals;
        for (CardValue joker : jokers) cards.push_back(AddExtensionData(joker, as));
        return cards;
    }
    MalayCards normals, jokers;
};

using Melds = std::vector<MalayRyTableItem>;

void AddNewSequences(const Selection& cards, int index, Melds& found) {
    const int suit = cards.GetCommon(GetSuit), count = cards.Count();
    // Two normal cards are needed to start a sequence, as in MalayGame::Lay. GetCommon returns 0
    // for mixed suits, which ends the attempt here too.
    if (cards.normals.size() < 2 || !suit || count < 3 || count > kLongestMalaySequence) return;
    const bool hasAce = std::ranges::count(cards.normals, kAce, GetRank) > 0;
    for (bool isAceHigh : {false, true}) {
        Places places;
        // Two cards of one rank collide whichever end the ace takes, so there is no point in
        // trying the other.
        if (!places.Put(cards.normals, isAceHigh)) return;
        // Jokers that fill no gap go below, or above: an ace can have no neighbour on its other side.
        const auto below = places.Fill(places.GetMax() - count + 1, places.GetMax(), suit, cards.jokers);
        // With 5, 6 and a joker, below covers 4 to 6 and above covers 5 to 7, so both are offered.
        // With 5, 7 and a joker both cover 5 to 7, and the comparison keeps the second copy out.
        const auto above = places.Fill(places.GetMin(), places.GetMin() + count - 1, suit, cards.jokers);
        if (below) found.push_back(MalayRySequence(*below, index));
        if (above && above != below) found.push_back(MalayRySequence(*above, index));
        // The second pass only matters for an ace that did not fit low. Q K A fails from 1 to 3
        // and from 11 to 13, then fits from 12 to 14. Without an ace it would repeat the same
        // melds.
        if (!hasAce || below || above) return;
    }
}

void AddToSequence(const Selection& cards, const MalayRyTableItem& meld, Melds& found) {
    const int suit = meld.GetEleSuit(), count = cards.Count();
    if (meld.GetEleCount() + count > kLongestMalaySequence) return;
    // Jokers alone have no suit to compare and may go to either end.
    if (!cards.normals.empty() && cards.GetCommon(GetSuit) != suit) return;
    const auto [min, max] = GetEnds(meld.GetDatas());
    for (bool isAbove : {false, true}) {
        Places places;
        // isAbove also decides the ace: below a meld it can only be 1, above it only 14.
        if (!places.Put(cards.normals, isAbove)) return;
        // The added cards must fill exactly the places next to the meld: two cards at 5 6 7 need 3
        // to 4 or 8 to 9. At an end that is already an ace the range leaves 1 to 14, and Fill
        // refuses it.
        const int first = isAbove ? max + 1 : min - count;
        auto added = places.Fill(first, first + count - 1, suit, cards.jokers);
        if (!added) continue;
        added->insert(isAbove ? added->begin() : added->end(), meld.GetDatas().begin(), meld.GetDatas().end());
        found.push_back(MalayRySequence(*added, meld.GetGroupIndex()));
    }
}

void AddToSet(const Selection& cards, const MalayRyTableItem& meld, Melds& found) {
    // Mixed ranks yield 0 from GetCommon and so do not match the rank of a set. Jokers alone skip
    // the test.
    if (!cards.normals.empty() && cards.GetCommon(GetRank) != meld.GetEleRank()) return;
    MalayCards all = meld.GetDatas();
    const MalayCards added = cards.GetSet(GetRealPreData(all.front()));
    all.insert(all.end(), added.begin(), added.end());
    found.push_back(MalayRySet(std::move(all), meld.GetGroupIndex()));
}

/// The search for likely melds of a hand.
class Search {
public:
    // Sorts the hand into suits, ranks and runs once, for all later steps. The table is kept by
    // reference and must outlive the search.
    Search(std::span<const CardValue> hand, const MalayTable& table) : mTable(table), mNew(GetNewGroupIndex(table)) {
        for (CardValue card : hand) {
            if (!GetSuit(card)) {
                mJokers.push_back(card);
                continue;
            }
            mSuits[static_cast<size_t>(GetSuit(card) - 1)].push_back(card);
            // Reading front() is allowed because a group gets its first card as soon as it is
            // created.
            auto same = std::ranges::find(mRanks, GetRank(card), [](auto& cards) { return GetRank(cards.front()); });
            if (same == mRanks.end()) same = mRanks.insert(same, MalayCards());
            same->push_back(card);
        }
        for (size_t suit = 0; suit < mSuits.size(); ++suit) {
            MalayCards& all = mSuits[suit];
            // CutRuns and the split below both need equal ranks side by side in rising order.
            std::ranges::stable_sort(all, {}, GetRank);
            MalayCards first, more;
            for (CardValue card : all)
                (first.empty() || GetRank(first.back()) != GetRank(card) ? first : more).push_back(card);
            // For 5 6 6 7 of one suit, mParts gets 5 6 and 6 7, as a repeated rank breaks a run.
            // mWholes gets 5 6 7 and the second 6 as a run of its own.
            mParts[suit] = CutRuns(all);
            mWholes[suit] = CutRuns(first);
            for (CardValue card : more) mWholes[suit].push_back({card});
        }
    }

    // The order matters: jokers are tried for a first lay only if AddRuns found nothing, and
    // Screen comes last because it needs the new sets as well as the new runs.
    Melds Run(bool isFirst) {
        AddRuns();
        if (!isFirst) AddChains();
        if (!isFirst || mNewPure.empty()) {
            AddRunsWithJoker();
            if (!isFirst) AddChainsWithJoker();
        }
        if (!isFirst) {
            AddSets();
            Screen();
        }
        return Flatten();
    }

private:
    using Runs = std::vector<MalayCards>;

    static bool IsOrder(CardValue a, CardValue b) {
        return GetRank(b) == GetRank(a) + 1 || (GetRank(a) == kKing && GetRank(b) == kAce);
    }

    // Expects one suit sorted with the ace first. A 2 3 Q K becomes A 2 3 and Q K A, while a
    // single run from ace to king already holds the ace and does not get it again.
    static Runs CutRuns(const MalayCards& cards) {
        Runs runs;
        for (size_t i = 0; i < cards.size(); ++i) {
            if (!i || !IsOrder(cards[i - 1], cards[i])) runs.emplace_back();
            runs.back().push_back(cards[i]);
        }
        // An ace may stand in two runs.
        if (!cards.empty() && GetRank(cards.front()) == kAce && GetRank(cards.back()) == kKing &&
            std::ranges::count(runs.back(), kAce, GetRank) == 0)
            runs.back().push_back(cards.front());
        return runs;
    }

    // The common gate for the lists: it drops new melds when the table has no index left, and
    // melds that are too long, sets included.
    void Add(Melds& to, MalayRyTableItem meld) const {
        if (meld.GetGroupIndex() < kMostMalayMelds && meld.GetEleCount() <= kLongestMalaySequence)
            to.push_back(std::move(meld));
    }

    static MalayCards Join(MalayCards a, const MalayCards& b) {
        a.insert(a.end(), b.begin(), b.end());
        return a;
    }

    void AddRuns() {
        for (const Runs& runs : mWholes)
            for (const MalayCards& run : runs)
                if (run.size() >= 3) Add(mNewPure, MalayRySequence(run, mNew));
    }

    /// What goes on from a rank without a gap; downwards the highest comes first.
    static MalayCards GetChain(const MalayCards& cards, int rank, int step) {
        MalayCards chain;
        for (; rank >= kAce && rank <= kHighAce; rank += step) {
            // Takes one card for each rank, and rank 14 finds the ace. From 8 upwards, 8 9 J gives
            // 8 9. A start outside 1 to 14 gives an empty chain.
            const auto card = std::ranges::find(cards, rank == kHighAce ? kAce : rank, GetRank);
            if (card == cards.end()) break;
            chain.push_back(*card);
        }
        return chain;
    }

    template <class F>
    void ForEachOpenSequence(F f) {
        for (auto& [index, meld] : mTable) {
            // The count check keeps the room in AddChains above zero, and the suit check keeps the
            // index into mSuits from falling below 0.
            if (!IsSequence(meld) || meld.GetEleCount() >= kLongestMalaySequence || meld.GetEleSuit() < 1) continue;
            const auto [min, max] = GetEnds(meld.GetDatas());
            f(meld, static_cast<size_t>(meld.GetEleSuit() - 1), min, max);
        }
    }

    void AddChains() {
        ForEachOpenSequence([&](const MalayRyTableItem& meld, size_t suit, int min, int max) {
            const auto room = static_cast<size_t>(kLongestMalaySequence - meld.GetEleCount());
            MalayCards below = GetChain(mSuits[suit], min - 1, -1), above = GetChain(mSuits[suit], max + 1, 1);
            // Must be cut before it is reversed, while the card next to the meld is still first.
            // For 6 7 8 with 3 4 5 in the hand and room for two, 5 4 3 becomes 5 4 and then 4 5.
            below.resize(std::min(below.size(), room));
            above.resize(std::min(above.size(), room));
            std::ranges::reverse(below);
            const int index = meld.GetGroupIndex();
            // Each end is a suggestion of its own; the two are not combined, so each may use the
            // full room.
            if (!below.empty()) Add(mMorePure, MalayRySequence(Join(below, meld.GetDatas()), index));
            if (!above.empty()) Add(mMorePure, MalayRySequence(Join(meld.GetDatas(), above), index));
        });
    }

    // Needs a joker in the hand, which callers check first. The suggestions are alternatives, so
    // all of them can use the same one.
    CardValue Joker(int suit, int rank) const { return AddExtensionData(mJokers.front(), MakeCard(suit, rank)); }

    void AddRunsWithJoker() {
        if (mJokers.empty()) return;
        for (const Runs& runs : mParts) {
            for (const MalayCards& run : runs) {
                if (run.size() != 2) continue;
                const int suit = GetSuit(run.front());
                const auto [min, max] = GetEnds(run);
                // 5 6 is offered with the joker as 4 and as 7. A 2 can only grow upwards and K A
                // only downwards.
                if (min > kAce) Add(mNewJoker, MalayRySequence(Join({Joker(suit, min - 1)}, run), mNew));
                if (max < kHighAce) Add(mNewJoker, MalayRySequence(Join(run, {Joker(suit, max + 1)}), mNew));
            }
        }
        for (const Runs& runs : mParts) {
            auto bridge = [&](const MalayCards& a, const MalayCards& b) {
                // The joker takes the one missing rank: 5 6 and 8 become 5 6, a joker as 7, and 8.
                const CardValue joker = Joker(GetSuit(a.back()), GetRank(a.back()) + 1);
                Add(mNewJoker, MalayRySequence(Join(Join(a, {joker}), b), mNew));
            };
            for (size_t i = 1; i < runs.size(); ++i)
                if (GetRank(runs[i].front()) == GetRank(runs[i - 1].back()) + 2) bridge(runs[i - 1], runs[i]);
            // The ace is sorted first, so the gap at the king needs its own test: J Q and a lone
            // ace get a joker as king. The ace must stand alone, since nothing can follow it
            // there.
            if (runs.size() > 1 && runs.front().size() == 1 && GetRank(runs.front().front()) == kAce &&
                GetRank(runs.back().back()) == kKing - 1)
                bridge(runs.back(), runs.front());
        }
    }

    void AddChainsWithJoker() {
        if (mJokers.empty()) return;
        ForEachOpenSequence([&](const MalayRyTableItem& meld, size_t suit, int min, int max) {
            const int index = meld.GetGroupIndex(), s = meld.GetEleSuit();
            auto findLone = [&](int rank) {
                const Runs& runs = mWholes[suit];
                // Only runs of one card count, which includes the repeated ranks that mWholes
                // keeps apart.
                return std::ranges::find_if(runs, [&](auto& run) {
                    return run.size() == 1 && GetRank(run.front()) == (rank == kHighAce ? kAce : rank);
                });
            };
            // For 6 7 8 on the table and a lone 4, the joker becomes 5. This adds two cards
            // although only one place is sure to be free, so Add may still drop the meld.
            if (const auto run = findLone(min - 2); min > 2 && run != mWholes[suit].end())
                Add(mMoreJoker, MalayRySequence(Join(Join(*run, {Joker(s, min - 1)}), meld.GetDatas()), index));
            // An upper end of 12 is the last that works: the joker is then the king and the lone
            // card a high ace.
            if (const auto run = findLone(max + 2); max < kKing && run != mWholes[suit].end())
                Add(mMoreJoker, MalayRySequence(Join(Join(meld.GetDatas(), {Joker(s, max + 1)}), *run), index));
        });
    }

    void AddSets() {
        // Collected apart from mNewPure and mMorePure, which may already hold runs and chains;
        // those should not count in the test for joker sets.
        Melds sets, more;
        for (const MalayCards& cards : mRanks)
            if (cards.size() >= 3) Add(sets, MalayRySet(cards, mNew));
        for (auto& [index, meld] : mTable) {
            if (IsSequence(meld)) continue;
            const auto cards =
                std::ranges::find(mRanks, meld.GetEleRank(), [](auto& all) { return GetRank(all.front()); });
            if (cards != mRanks.end()) Add(more, MalayRySet(Join(meld.GetDatas(), *cards), index));
        }
        if (sets.empty() && more.empty()) {
            AddSetsWithJokers(2);
            // Single cards need two jokers each, so they are tried only if no rank has exactly two
            // cards.
            if (mJokers.size() > 1 && std::ranges::count(mRanks, 2, &MalayCards::size) == 0) AddSetsWithJokers(1);
        }
        std::ranges::move(sets, std::back_inserter(mNewPure));
        std::ranges::move(more, std::back_inserter(mMorePure));
    }

    void AddSetsWithJokers(size_t normals) {
        if (mJokers.empty()) return;
        for (const MalayCards& cards : mRanks) {
            if (cards.size() != normals) continue;
            MalayCards set = cards;
            // Pairs use one joker and singles two. The caller makes sure of the second, so the
            // index stays within mJokers.
            for (size_t i = 0; set.size() < 3; ++i) set.push_back(AddExtensionData(mJokers[i], cards.front()));
            Add(mNewJoker, MalayRySet(std::move(set), mNew));
        }
    }

    /// Cards that make a meld of their own are not offered to others.
    void Screen() {
        MalayCards used;
        for (const auto& meld : mNewPure) used = Join(std::move(used), meld.GetDatas());
        const auto isUsed = [&](const MalayRyTableItem& meld) {
            return std::ranges::any_of(meld.GetDatas(), [&](CardValue c) { return std::ranges::count(used, c) > 0; });
        };
        // A suggestion goes as a whole if it shares one card: with 5 6 7 as a new run, extending 8
        // 9 10 by these cards is not offered. Melds in mNewJoker stay.
        std::erase_if(mMorePure, isUsed);
        std::erase_if(mMoreJoker, isUsed);
    }

    /// Place by place, each where its first meld comes.
    Melds Flatten() const {
        Melds all;
        for (const Melds* melds : {&mMorePure, &mNewPure, &mNewJoker, &mMoreJoker})
            for (const MalayRyTableItem& meld : *melds) {
                // Searching from the back finds the last meld of the same group, and base() is the
                // position right after it. Groups arriving as 2, 0, 3, 2 end up as 2, 2, 0, 3.
                const auto last = std::find_if(all.rbegin(), all.rend(), [&](auto& other) {
                    return other.GetGroupIndex() == meld.GetGroupIndex();
                });
                all.insert(last == all.rend() ? all.end() : last.base(), meld);
            }
        return all;
    }

    const MalayTable& mTable;
    const int mNew;
    MalayCards mJokers;
    std::array<MalayCards, 4> mSuits;
    std::array<Runs, 4> mParts, mWholes;  // of all cards, and of one of each rank: the others stand alone
    Runs mRanks;                          // in the hand's order
    Melds mNewPure, mNewJoker, mMorePure, mMoreJoker;
};

/// A move with as few jokers as it takes, for a hand that has no likely one.
Melds FindLastResort(std::span<const CardValue> hand, const MalayTable& table, bool isFirst) {
    const Selection all(hand);
    MalayRummyCalcator calc;
    // Counting up from one joker finds the cheapest move first; a hand without jokers gets no
    // result.
    for (size_t jokers = 1; jokers <= all.jokers.size(); ++jokers) {
        MalayCards cards(all.jokers.begin(), all.jokers.begin() + static_cast<std::ptrdiff_t>(jokers));
        auto isFound = [&] {
            calc.PossibleCalc(cards, table, isFirst);
            return !calc.mCalcResults.empty();
        };
        // Two cards are enough to hold any meld together.
        for (size_t i = 0; i < all.normals.size(); ++i)
            for (size_t k = i + 1; k < all.normals.size(); ++k) {
                cards.insert(cards.end(), {all.normals[i], all.normals[k]});
                if (isFound()) return calc.mCalcResults.begin()->second;
                // The jokers stand at the front, so shrinking to their number removes just the
                // pair tried last.
                cards.resize(jokers);
            }
        for (CardValue card : all.normals) {
            cards.push_back(card);
            if (isFound()) return calc.mCalcResults.begin()->second;
            cards.pop_back();
        }
        // Jokers alone come last for each count, and can only extend melds on the table.
        if (isFound()) return calc.mCalcResults.begin()->second;
    }
    return {};
}

}  // namespace

void MalayRummyCalcator::PossibleCalc(std::span<const CardValue> selection, const MalayTable& table, bool isFirst) {
    // Cleared before the empty check, so an empty selection does not keep the results of an
    // earlier call.
    mCalcResults.clear();
    const Selection cards(selection);
    if (!cards.Count()) return;
    Melds found;
    if (const int index = GetNewGroupIndex(table); index < kMostMalayMelds) {
        AddNewSequences(cards, index, found);
        // The rank test also fails for jokers alone, which protects front() on the next line.
        if (!isFirst && cards.Count() >= 3 && cards.GetCommon(GetRank))
            found.push_back(MalayRySet(cards.GetSet(cards.normals.front()), index));
    }
    if (!isFirst)
        for (auto& [index, meld] : table)
            if (meld.GetEleCount() > 0)
                IsSequence(meld) ? AddToSequence(cards, meld, found) : AddToSet(cards, meld, found);
    // One index can collect several melds, for instance when a joker fits both ends of a sequence.
    for (MalayRyTableItem& meld : found) mCalcResults[meld.GetGroupIndex()].push_back(std::move(meld));
}

void MalayRySupposeMachine::PossibleCalc(std::span<const CardValue> hand, const MalayTable& table, bool isFirst) {
    mSupposeResults = Search(hand, table).Run(isFirst);
}

MalayRyHints::MalayRyHints(std::span<const CardValue> hand, const MalayTable& table, bool isFirst) {
    MalayRySupposeMachine machine;
    machine.PossibleCalc(hand, table, isFirst);
    Melds melds = std::move(machine.mSupposeResults);
    if (melds.empty()) melds = FindLastResort(hand, table, isFirst);
    std::map<TabItemUniID, size_t> hints;
    for (const MalayRyTableItem& meld : melds) {
        // Every meld is stored under its key, but only the first of each key goes on to
        // mPossibles. The rest are variants that GetJokerSelPossibles returns.
        Melds& same = mUniqDic[meld.GetUniqueKey()];
        same.push_back(meld);
        if (same.size() > 1) continue;
        // Melds with equal stick cards share one hint. The size passed here is the index that the
        // new group gets on the next line.
        const auto [hint, isNew] = hints.try_emplace(TabItemUniID(MalayStick(table, meld).cards), mPossibles.size());
        if (isNew) mPossibles.emplace_back();
        mPossibles[hint->second].push_back(meld);
    }
}

std::vector<MalayRyTableItem> MalayRyHints::GetJokerSelPossibles(size_t hint, int groupIndex) const {
    if (hint >= mPossibles.size()) return {};
    const auto meld = std::ranges::find(mPossibles[hint], groupIndex, &MalayRyTableItem::GetGroupIndex);
    // The constructor stored each listed meld under this same key, so at() finds an entry. An
    // unknown hint or group index gives an empty list.
    return meld == mPossibles[hint].end() ? Melds() : mUniqDic.at(meld->GetUniqueKey());
}

}  // namespace cr
