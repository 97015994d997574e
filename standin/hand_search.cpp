/*
 * Splits a hand into melds and loose cards at the least cost. The constructor prices each card as
 * loose and collects the melds that the hand can form, each as a mask in which bit i is mHand[i].
 * Search finds the least loose cost of a set of cards for each state and remembers it by mask.
 * Find picks the discard with it, then walks the remembered costs again to read the groups off.
 */
#include "standin/hand_search.h"

#include <bit>

namespace cr::standin {
namespace {

/// Whether the two may grow into a meld.
bool AreFriends(const GinVodiData& a, const GinVodiData& b) {
    // In one suit a 5 and a 7 count, since a 6 would join them, but twins of equal rank don't.
    // Queen and ace are 12 - 1 = 11 apart, king and ace 12.
    if (a.mSuit != b.mSuit) return a.mRank == b.mRank;
    const int apart = std::abs(a.mRank - b.mRank);
    return apart == 1 || apart == 2 || apart >= 11;  // the ace is high as well
}

}  // namespace

HandSearch::HandSearch(std::span<const CardValue> hand, int wild) : mWild(wild) {
    for (CardValue value : hand) mHand.emplace_back(value, wild);
    for (const GinVodiData& card : mHand) {
        const bool isLonely = std::ranges::none_of(mHand, [&](auto& c) { return !c.IsJoker() && AreFriends(card, c); });
        // The 1 makes even a card without points cost something when loose. A card of 10 points
        // costs 11 with a friend in the hand and 17 without; a joker costs just 1, as it fits in
        // later.
        mLoose.push_back(card.IsJoker() ? 1 : 1 + card.GetPoint() + 6 * isLonely);
    }
    FindMelds();
}

void HandSearch::FindMelds() {
    CardGroup wanted, cards;
    for (int suit = 1; suit <= 4; ++suit)
        for (int first = 1; first <= 12; ++first)
            for (int size = 3; size <= 5 && first + size <= 15; ++size) {
                // The rank wraps once: from 12 with size 3 come 12, 13 and 1, so the ace ends the
                // run. Five is long enough, because a run of six is two runs of three.
                wanted.clear();
                for (int i = 0; i < size; ++i)
                    wanted.push_back(GinVodiUtil::SuitRank2Value(suit, (first + i - 1) % 13 + 1));
                Lay(wanted, cards, 0, -1);
            }
    for (int rank = 1; rank <= 13; ++rank)
        for (int without = 0; without <= 4; ++without) {
            // With 0 no suit is left out, which gives the set of four; 1 to 4 give the sets of
            // three.
            wanted.clear();
            for (int suit = 1; suit <= 4; ++suit)
                if (suit != without) wanted.push_back(GinVodiUtil::SuitRank2Value(suit, rank));
            Lay(wanted, cards, 0, -1);
        }
    // Of several readings the purest counts.
    std::ranges::stable_sort(mMelds,
                             [](auto& a, auto& b) { return a.mask != b.mask ? a.mask < b.mask : a.state > b.state; });
    // Keeps the first of each mask, which the sort made the one with the highest state.
    const auto same = std::ranges::unique(mMelds, {}, &Meld::mask);
    mMelds.erase(same.begin(), same.end());
}

/// Every wanted card is there, or a joker stands for it. Jokers come in one order only.
void HandSearch::Lay(std::span<const CardValue> wanted, CardGroup& cards, uint32_t mask, int lastJoker) {
    if (wanted.size() == cards.size()) {
        CardList group;
        for (CardValue card : cards) group.emplace_back(card, mWild);
        if (const int type = NGroup::GetSeqType(group))
            mMelds.push_back({mask, eNGroupType::isRun(type) + 3 * eNGroupType::isPure(type), cards});
        return;
    }
    for (int i = 0; i < static_cast<int>(mHand.size()); ++i) {
        const bool isIt = mHand[i].mValueNoStack == wanted[cards.size()];
        // A card serves once. A joker is taken only behind the last one used, so two jokers aren't
        // tried in both orders; a wild card in its natural place counts as itself and leaves
        // lastJoker alone.
        if (mask >> i & 1 || (!isIt && (!mHand[i].IsJoker() || i < lastJoker))) continue;
        cards.push_back(mHand[i].mValue);
        Lay(wanted, cards, mask | 1u << i, isIt ? lastJoker : i);
        cards.pop_back();
    }
}

/// The least that these cards can cost, for each state that their melds can reach.
const HandSearch::Costs& HandSearch::Search(uint32_t mask) {
    if (const auto known = mKnown.find(mask); known != mKnown.end()) return known->second;
    Costs best;
    // 9999 marks a state that these cards can't reach.
    best.fill(9999);
    if (!mask) {
        best[0] = 0;
    } else {
        const int first = std::countr_zero(mask);
        // The lowest card is either loose or in a meld that begins with it, so each split is tried
        // once. The references stay good while deeper calls add entries, since an unordered_map
        // doesn't move its elements.
        const Costs& rest = Search(mask & (mask - 1));
        for (int s = 0; s < kStates; ++s) best[s] = static_cast<uint16_t>(rest[s] + mLoose[first]);
        for (const Meld& meld : mMelds) {
            if ((meld.mask & ~mask) || std::countr_zero(meld.mask) != first) continue;
            const Costs& others = Search(mask & ~meld.mask);
            for (int s = 0; s < kStates; ++s) {
                uint16_t& cost = best[Join(s, meld.state)];
                cost = std::min(cost, others[s]);
            }
        }
    }
    return mKnown.emplace(mask, best).first->second;
}

/// Without a pure sequence, and a second one, melds are worth little.
std::pair<int, int> HandSearch::Best(const Costs& costs) {
    std::pair<int, int> best{9999, 0};
    // State 0 pays 25 + 2 * 15 = 55, state 4 only 15 for the second sequence, and state 5 nothing.
    for (int s = 0; s < kStates; ++s) best = std::min(best, {costs[s] + 25 * (s < 3) + 15 * (2 - s % 3), s});
    return best;
}

HandSearch::Result HandSearch::Find() {
    Result result;
    uint32_t mask = (1u << mHand.size()) - 1;
    if (mHand.size() == kMaxGinHand) {
        std::pair<int, int> least{9999, 0};
        for (int i = 0; i < kMaxGinHand; ++i)  // of equals the dearest card goes
            least = std::min(least, {Best(Search(mask & ~(1u << i))).first * 32 - mHand[i].GetPoint(), i});
        result.discard = mHand[least.second].mValue;
        mask &= ~(1u << least.second);
    }
    auto [cost, state] = Best(Search(mask));
    result.cost = cost;
    CardGroup loose;
    while (mask) {  // the same way again
        const int first = std::countr_zero(mask);
        const int left = Search(mask)[state];
        const Meld* next = nullptr;
        int before = state;
        for (const Meld& meld : mMelds) {
            if ((meld.mask & ~mask) || std::countr_zero(meld.mask) != first) continue;
            // Looks for the state before this meld from which the cost is still the one wanted. If
            // no meld fits, the lowest card was loose and the state stays the same.
            for (int s = 0; s < kStates && !next; ++s)
                if (Join(s, meld.state) == state && Search(mask & ~meld.mask)[s] == left) next = &meld, before = s;
            if (next) break;
        }
        if (next) {
            result.groups.push_back(next->cards);
            mask &= ~next->mask;
            state = before;
        } else {
            loose.push_back(mHand[first].mValue);
            mask &= mask - 1;
        }
    }
    if (!loose.empty()) result.groups.push_back(loose);
    return result;
}

}  // namespace cr::standin
