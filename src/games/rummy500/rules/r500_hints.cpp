/*
 * Finds what can be laid down from a hand, and where a selection would go. Search tries runs, sets
 * and cards for the table's melds, first without jokers and then with one more each time.
 * R500PileSearch moves pile cards into a copy of the hand one by one and asks FindHintsWith after
 * each. FindLay goes the other way: it takes cards already chosen, finds them a place and gives
 * their jokers a meaning.
 */
#include "games/rummy500/rules/r500_hints.h"

#include <algorithm>
#include <set>

namespace cr {
namespace {

using namespace strategyUtil;

/// A hand by suits and ranks.
struct CardsCalcInfo {
    // Sorts the hand into two views of the same cards, by suit and rank for runs and by rank for
    // sets. In suits, -1 marks a rank that is not held.
    explicit CardsCalcInfo(std::span<const CardValue> hand) {
        for (auto& suit : suits) suit.fill(-1);
        for (CardValue value : hand) {
            const CardValue card = RemoveExtensionData(value);
            const auto suit = static_cast<size_t>(GinVodiUtil::GetSuit(card));
            const auto rank = static_cast<size_t>(GinVodiUtil::GetRank(card));
            // This check has to come before suit and rank are used as indexes: it leaves suits 1
            // to 4 and ranks 1 to 13, and jokers go to their own list.
            if (!IsR500Card(card)) continue;
            if (!suit) {
                jokers.push_back(card);
                continue;
            }
            suits[suit][rank] = card;
            ranks[rank].push_back(card);
        }
    }
    R500Cards jokers;
    std::array<RankArray, 5> suits;
    std::array<R500Cards, 14> ranks;
};

class Search {
public:
    // The table is held by reference and must outlive the search.
    Search(std::span<const CardValue> hand, const R500Melds& table) : mInfo(hand), mTable(table) {}

    // The limit is looked at between the steps, not within them, so the result can be longer than
    // asked. The finds are moved out, so a search is good for one run.
    std::vector<R500Cards> Run(size_t most) {
        for (size_t jokers = 0; jokers <= mInfo.jokers.size() && mFound.size() < most; ++jokers) {
            AddRuns(jokers);
            if (mFound.size() < most) AddSets(jokers);
            if (mFound.size() < most) AddLayOffs(jokers);
        }
        return std::move(mFound);
    }

private:
    void Add(R500Cards cards) {
        // The same cards can be found by two ways: a lone joker fits below and above a run on the
        // table, but is listed once.
        if (!cards.empty() && mSeen.insert(GetListId(cards)).second) mFound.push_back(std::move(cards));
    }

    void AddRuns(size_t jokers) {
        for (size_t suit = 1; suit < mInfo.suits.size(); ++suit) {
            RankArray& ranks = mInfo.suits[suit];
            IntLists runs;
            if (!jokers) GetLinked(ranks, runs, 3);
            const IntLists places = jokers ? Insert2Empty(ranks, static_cast<int>(jokers)) : IntLists();
            for (auto& place : places) {
                // The jokers are put into the hand's own array for a moment, so that GetLinked
                // sees them as cards. They must be taken out again, or the next places and AddEnd
                // would find them there.
                for (size_t i = 0; i < place.size(); ++i) ranks[static_cast<size_t>(place[i])] = mInfo.jokers[i];
                GetLinked(ranks, runs, 3);
                for (int rank : place) ranks[static_cast<size_t>(rank)] = -1;
            }
            for (auto& run : runs) Add(std::move(run));
        }
    }

    void AddSets(size_t jokers) {
        for (const R500Cards& cards : mInfo.ranks) {
            // One joker needs a pair beside it. A single card with two jokers is not offered here;
            // FindHintsWith adds that case.
            if (cards.size() < (jokers ? 2 : 3)) continue;
            R500Cards set = cards;
            set.insert(set.end(), mInfo.jokers.begin(), mInfo.jokers.begin() + static_cast<int>(jokers));
            Add(std::move(set));
        }
    }

    void AddLayOffs(size_t jokers) {
        for (auto& meld : mTable) {
            if (!meld) continue;
            const int first = GetRealRank(meld->GetInfo().front()), last = GetRealRank(meld->GetInfo().back());
            if (meld->GetType() == eLinkedType::eRun) {
                AddEnd(meld->GetSuit(), first, -1, jokers);
                AddEnd(meld->GetSuit(), last, 1, jokers);
                continue;
            }
            R500Cards cards = mInfo.ranks[static_cast<size_t>(first)];
            cards.insert(cards.end(), mInfo.jokers.begin(), mInfo.jokers.begin() + static_cast<int>(jokers));
            Add(std::move(cards));
        }
    }

    // Walks outwards from one end of a run and fills holes with jokers until they run out. Below
    // 5h 6h 7h, a hand of 4h, 2h and one joker gives 4h, the joker for 3h, then 2h; it stops at
    // the missing ace.
    void AddEnd(int suit, int rank, int step, size_t jokers) {
        R500Cards cards;
        for (rank += step; rank >= 1 && rank <= 13; rank += step) {
            const CardValue card = mInfo.suits[static_cast<size_t>(suit)][static_cast<size_t>(rank)];
            if (card < 0 && !jokers) break;
            cards.push_back(card < 0 ? mInfo.jokers[--jokers] : card);
        }
        Add(std::move(cards));
    }

    CardsCalcInfo mInfo;
    const R500Melds& mTable;
    std::vector<R500Cards> mFound;
    std::set<uint64_t> mSeen;
};

}  // namespace

std::vector<R500Cards> FindHints(std::span<const CardValue> hand, const R500Melds& table, size_t most) {
    return Search(hand, table).Run(most);
}

std::vector<R500Cards> FindHintsWith(CardValue card, std::span<const CardValue> hand, const R500Melds& table) {
    auto hints = FindHints(hand, table);
    std::erase_if(hints, [&](auto& hint) { return !std::ranges::count(hint, card); });
    // An ace has no place for jokers below it, where they are tried first.
    R500Cards withJokers{card};
    for (CardValue other : hand)
        if (other != card && !GinVodiUtil::GetSuit(other)) withJokers.push_back(other);
    // Used only when nothing else was found: the card and exactly two jokers make the three that a
    // meld needs.
    if (hints.empty() && withJokers.size() == 3) hints.push_back(std::move(withJokers));
    return hints;
}

R500PileSearch::R500PileSearch(std::span<const CardValue> hand, std::span<const CardValue> pile, R500Melds table)
    : mWith(hand.begin(), hand.end()), mPile(pile.begin(), pile.end()), mTable(std::move(table)) {}

bool R500PileSearch::Step() {
    if (mPile.empty()) return false;
    // The card stays in the hand for the later steps, because whoever takes a deeper card gets
    // this one too. With 4h 8h 3h in the pile, 3h is tried alone, then 8h with 3h, then 4h with
    // both.
    const CardValue card = RemoveExtensionData(mPile.back());
    mPile.pop_back();
    mWith.push_back(card);
    auto hints = FindHintsWith(card, mWith, mTable);
    if (!hints.empty()) mFound[card] = std::move(hints);
    return true;
}

std::map<CardValue, std::vector<R500Cards>> FindPileHints(std::span<const CardValue> hand,
                                                          std::span<const CardValue> pile, const R500Melds& table) {
    R500PileSearch search(hand, pile, table);
    while (search.Step()) {
    }
    return std::move(search.mFound);
}

R500Lay FindLay(std::span<const CardValue> cards, const R500Melds& table) {
    RummySeleData selection(cards);
    auto take = [&](int slot, const R500Fit& fit) {
        const auto places = fit.GetPlaces(selection);
        // The places go from low to high, so the last one that is not empty puts spare jokers as
        // high as they can go: 7s 8s and a joker become 7s 8s 9s. Without spare jokers the place
        // is empty and only gaps are filled.
        const auto last = std::find_if(places.rbegin(), places.rend(), [](auto& p) { return !p.empty(); });
        fit.Stamp(selection, last == places.rend() ? R500Cards() : *last);
        return R500Lay{slot, selection.GetDatas()};
    };
    // Melds on the table come before a new one, and the first that takes the selection wins.
    for (size_t slot = 0; slot < table.size(); ++slot)
        if (const auto fit = table[slot] ? table[slot]->Connect(selection) : R500Fit())
            return take(static_cast<int>(slot), fit);
    if (const auto fit = R500Meld::ConnectNew(selection)) return take(R500Lay::kNew, fit);
    return {};
}

}  // namespace cr
