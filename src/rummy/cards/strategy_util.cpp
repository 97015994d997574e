/*
 * Gives cards bit masks that identify lists, and searches arrays indexed by rank for runs, gaps
 * and places where jokers fit. The searches draw their inner lists from the RankLists pool, so a
 * caller that is done with its runs hands them back through ReleaseListListInnerList. Insert2Empty
 * does this itself for the static result it keeps between calls.
 */
#include "rummy/cards/strategy_util.h"

#include <limits>

#include "engine/list_pool.h"
#include "engine/log.h"

namespace cr::strategyUtil {
namespace {

using RankLists = ListPool<int>;

void AppendCopy(IntLists& lists, std::span<const int> values) {
    auto copy = RankLists::Get();
    copy.assign(values.begin(), values.end());
    lists.push_back(std::move(copy));
}

}  // namespace

std::vector<CardValue>& RemoveExtensionDatas(std::vector<CardValue>& values) {
    for (CardValue& value : values) value = RemoveExtensionData(value);
    return values;
}

// Bits 0 and 1 are the printed jokers, then come 13 bits for each suit from Club to Heart. Card 77
// has suit 4 and rank 13, which gives bit 2 + 3 * 13 + 12 = 53. A card with a stack number other
// than 0 gets no bit.
uint64_t GetCardMoveMask(CardValue value) {
    const CardValue card = RemoveExtensionData(value);
    const int suit = GinVodiUtil::GetSuit(card), rank = GinVodiUtil::GetRank(card);
    if (GinVodiUtil::GetStack(card) == 0 && rank >= 1) {
        if (suit == GinVodiData::Joker && rank <= 2) return uint64_t{1} << (rank - 1);
        if (suit >= GinVodiData::Club && suit <= GinVodiData::Heart && rank <= 13)
            return uint64_t{1} << (2 + (suit - 1) * 13 + rank - 1);
    }
    LogError("不存在这样的卡牌:{}", value);
    return 0;
}

uint64_t GetListId(std::span<const CardValue> values) {
    uint64_t id = 0;
    // A card without a bit adds nothing, so a list of such cards has the same id as an empty list.
    for (CardValue value : values) id |= GetCardMoveMask(value);
    return id;
}

void GetLinked(std::span<const int> ranks, IntLists& runs, int minLength) {
    const int size = static_cast<int>(ranks.size());
    // The loop goes one step past the last rank, so that a run reaching the end of the array is
    // closed too. The test i > begin keeps out empty runs even when minLength is 0.
    for (int begin = 1, i = 1; i <= size; ++i) {
        if (i < size && ranks[i] >= 0) continue;
        if (i > begin && i - begin >= minLength) AppendCopy(runs, ranks.subspan(begin, i - begin));
        begin = i + 1;
    }
}

const IntLists& Insert2Empty(std::span<const int> ranks, int count) {
    static IntLists mLinkEmpty_;
    // The lists of the last call go back to the pool before new ones are drawn, which ends the
    // life of the result the caller held.
    RankLists::ReleaseInner(mLinkEmpty_);
    if (count < 1) return mLinkEmpty_;

    auto empties = RankLists::Get();
    const auto add = [&](int latest) {  // the latest empties, latest first
        mLinkEmpty_.push_back(RankLists::Get());
        mLinkEmpty_.back().assign(empties.rbegin(), empties.rbegin() + latest);
    };
    // With 3, 4, 5, 7 and 8 filled and a count of 1, the edges at 3, 6 and 9 give {2}, {6} and
    // {9}. The edge at 7 would give 6 again and is skipped through lastUsed.
    int lastUsed = -1;
    for (int i = 1; i < static_cast<int>(ranks.size()); ++i) {
        const bool isEmpty = ranks[i] < 0;
        if (isEmpty) empties.push_back(i);
        if (i == 1 || isEmpty == (ranks[i - 1] < 0)) continue;
        // An edge of a run: the right one takes the empty rank just met, the left one must not take it again.
        if (static_cast<int>(empties.size()) < count || empties.back() == lastUsed) continue;
        add(count);
        lastUsed = empties.back();
    }
    RankLists::Release(std::move(empties));
    return mLinkEmpty_;
}

std::vector<int>& CheckInnerEmpty(std::span<const int> ranks, std::vector<int>& list) {
    // Zero means that no filled rank has been met, so empties below the first card are not added.
    // Those above the last card are not reached, as adding happens only on arrival at a filled
    // rank. With 1 and 4 filled, 2 and 3 are added.
    int filled = 0;
    for (int i = 1; i < static_cast<int>(ranks.size()); ++i) {
        if (ranks[i] < 0) continue;
        for (int empty = filled + 1; filled && empty < i; ++empty) list.push_back(empty);
        filled = i;
    }
    return list;
}

bool SetRankArray(std::span<int> ranks, std::span<const int> linked, std::span<const CardValue> cards, int& min,
                  int& max) {
    // The extremes let the first card set both bounds; with nothing laid they stay as they are.
    // After a false return, the array and the bounds keep what was laid up to that point.
    min = std::numeric_limits<int>::max();
    max = std::numeric_limits<int>::min();
    const auto count = [&](int rank) {
        min = std::min(min, rank);
        max = std::max(max, rank);
    };
    for (size_t i = 1; i < std::min(linked.size(), ranks.size()); ++i) {
        ranks[i] = linked[i];
        if (linked[i] >= 0) count(static_cast<int>(i));
    }
    for (CardValue card : cards) {
        const int rank = GinVodiUtil::GetRank(card);
        if (rank >= static_cast<int>(ranks.size())) {
            LogError("the card {} has no place in a run", card);
            return false;
        }
        // The place may be held by the meld or by an earlier one of the cards, so two cards of the
        // same rank also fail.
        if (ranks[rank] >= 0) return false;
        count(rank);
        ranks[rank] = card;
    }
    return true;
}

void ReleaseListListInnerList(IntLists& lists) {
    RankLists::ReleaseInner(lists);
}

}  // namespace cr::strategyUtil
