/*
 * Proves that grouping a hand, storing the groups and computing the result stops allocating once
 * warmed up, by counting allocations of one lambda before and after repeated passes over three
 * hands.
 */
#include "engine/count_new.h"

#include <gtest/gtest.h>
#include "cards/cards_in_text.h"
#include "rummy/cards/hand_groups.h"

namespace cr {
namespace {

TEST(SteadyState, GroupingAHandAllocatesNothing) {
    WildRank seven(7);
    const CardList hands[] = {Hand("4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s 2h"),
                              Hand("4h * 6h 7h 8h 9s 9d 2c 5c Kd 3s 3d *"),
                              Hand("Ah Kh Jd 9c 8s 6d 4c 2s Qc 10d 5s 3h Kd 3c")};
    GinJokerInfinite rules;
    GinVodiGroups groups(true, 0);
    const auto groupAll = [&] {
        for (const CardList& hand : hands) {
            rules.GetCardsGroups(hand);
            groups.SetGroupData(hand, rules.GetGroupInfo(), false);
            groups.CalcResult();
        }
    };
    EXPECT_GT(CountNew(groupAll), 0);  // the count works
    // The warm-up lets buffers that outlive a call grow to what these hands need; without it the
    // count below would still include first-time growth.
    for (int i = 0; i < 20; ++i) groupAll();
    EXPECT_EQ(CountNew(groupAll), 0);
}

}  // namespace
}  // namespace cr
