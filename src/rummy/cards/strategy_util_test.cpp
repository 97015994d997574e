/*
 * Checks the joker encoding, the card masks, the run searches and the laying of cards into a meld.
 * Ranks builds the arrays for the last two, with values that differ from the ranks, so a mix-up of
 * the two shows up.
 */
#include "rummy/cards/strategy_util.h"

#include <gtest/gtest.h>

#include "engine/testing.h"

namespace cr {
namespace {

TEST(StrategyUtil, AJokerCarriesTheCardItStandsFor) {
    using namespace strategyUtil;
    // The card stood for is shifted by 9 bits: 76 * 512 + 1 = 38913.
    const CardValue queen = AddExtensionData(1, 76);
    EXPECT_EQ(queen, 38913);
    // A bare joker has real rank and suit 0. A suited card such as 17 ignores the extension, and
    // 145 reads like 17 because the two differ only in the stack.
    struct {
        CardValue value;
        int rank, suit;
    } cases[] = {{queen, 12, 4}, {1, 0, 0}, {2, 0, 0}, {AddExtensionData(17, 76), 1, 1}, {145, 1, 1}};
    for (auto& c : cases) {
        EXPECT_EQ(GetRealRank(c.value), c.rank) << c.value;
        EXPECT_EQ(GetRealSuit(c.value), c.suit) << c.value;
        EXPECT_EQ(GetRealRank(GinVodiData(c.value)), c.rank) << c.value;
    }
    std::vector<CardValue> cards{queen, 145};
    EXPECT_EQ(RemoveExtensionDatas(cards), (std::vector<CardValue>{1, 145}));
}

TEST(StrategyUtil, AListIsKnownByItsCards) {
    using namespace strategyUtil;
    EXPECT_EQ(GetListId({}), 0u);
    // Card 17 has suit 1 and rank 1 and sets bit 2; the joker 2 sets bit 1. The second 17 changes
    // nothing.
    EXPECT_EQ(GetListId(std::vector{17, 17, 2}), 0b110u);
    EXPECT_EQ(GetListId(std::vector{AddExtensionData(2, 76), 17}), 0b110u);
    EXPECT_EQ(GetCardMoveMask(77), uint64_t{1} << 53);
    LogLines log;
    // Each value fails for its own reason: a second stack, rank 0, a third suitless card, rank 14
    // and suit 5.
    for (CardValue wrong : {145, 0, 3, 30, 81}) EXPECT_EQ(GetCardMoveMask(wrong), 0u) << wrong;
    EXPECT_TRUE(log.All().starts_with("不存在这样的卡牌:145\n"));
}

/// 14 slots, the given ranks filled with ten times the rank.
strategyUtil::RankArray Ranks(std::initializer_list<int> filled) {
    strategyUtil::RankArray ranks;
    ranks.fill(-1);
    for (int rank : filled) ranks[rank] = rank * 10;
    return ranks;
}

TEST(StrategyUtil, RunSearches) {
    using namespace strategyUtil;
    struct {
        RankArray ranks;
        IntLists runs, oneJoker, twoJokers;
        std::vector<int> inner;
    } cases[] = {
        {Ranks({3, 4, 5, 7, 8}), {{30, 40, 50}}, {{2}, {6}, {9}}, {{2, 1}, {6, 2}, {9, 6}}, {6}},
        {Ranks({11, 12, 13}), {{110, 120, 130}}, {{10}}, {{10, 9}}, {}},
        {Ranks({1, 4}), {}, {{2}, {3}, {5}}, {{3, 2}, {5, 3}}, {2, 3}},
        {Ranks({}), {}, {}, {}, {}},
    };
    for (auto& c : cases) {
        IntLists runs;
        std::vector<int> inner;
        // GetLinked yields the values stored in the array, while the other two searches yield
        // ranks, hence 30 and 40 in one column but 2 and 6 in the others.
        GetLinked(c.ranks, runs, 3);
        EXPECT_EQ(runs, c.runs);
        // This result has to be compared before the next call, which reuses the same static list.
        EXPECT_EQ(Insert2Empty(c.ranks, 1), c.oneJoker);
        EXPECT_EQ(Insert2Empty(c.ranks, 2), c.twoJokers);
        EXPECT_EQ(CheckInnerEmpty(c.ranks, inner), c.inner);
        ReleaseListListInnerList(runs);
        EXPECT_TRUE(runs.empty());
    }
}

TEST(StrategyUtil, CardsAreLaidIntoAMeld) {
    using namespace strategyUtil;
    int min, max;
    // Cards 22 and 25 have ranks 6 and 9, so together with 4 and 5 the bounds become 4 and 9.
    // Earlier contents of mRankArr don't matter, since slots 1 to 13 are overwritten first.
    EXPECT_TRUE(SetRankArray(mRankArr, Ranks({4, 5}), std::vector{22, 25}, min, max));
    EXPECT_EQ(min, 4);
    EXPECT_EQ(max, 9);
    EXPECT_EQ(mRankArr[6], 22);
    // Card 21 has rank 5, which the meld already holds.
    EXPECT_FALSE(SetRankArray(mRankArr, Ranks({4, 5}), std::vector{21}, min, max));
    LogLines log;
    EXPECT_FALSE(SetRankArray(mRankArr, Ranks({4, 5}), std::vector{31}, min, max));  // would lie behind the array
    EXPECT_NE(log.All(), "");
}

}  // namespace
}  // namespace cr
