/*
 * Gives the search hands with a known solution and checks the cost, the groups and the discard.
 */
#include "standin/hand_search.h"

#include <gtest/gtest.h>

#include "cards/cards_in_text.h"
#include "rummy/cards/hand_groups.h"

namespace cr::standin {
namespace {

TEST(HandSearch, ArrangesWhatCanBeArranged) {
    struct {
        const char* hand;
        int wild;
    } shown[] = {
        {"5h Kc 4h 2s 3h 7s 8c 6s 9c 5s 10c 2d 2h Jc", 0},
        {"5h * 4h Qs 3h 7s 6s 9c 9d 9h 2c 3c 4c 5c", 12},
        {"7s 6s 5s 4s 10c 9c 8c 8h * 8c 4h 5h 6h Kd", 4},
        {"Ah Qh Kh Jc 10c * 2c 3c 4c 5d 5h 5s * 9d", 0},
    };
    for (auto& [text, wild] : shown) {
        const auto result = HandSearch(Row(text), wild).Find();
        // Cost 0 of 14 cards means that the 13 left after the discard are all melded, with two
        // sequences, one of them pure.
        EXPECT_EQ(result.cost, 0) << text << ": " << GroupsInText(result.groups);
        EXPECT_TRUE(GinVodiGroups::AsSent(result.groups, wild).CanShow()) << GroupsInText(result.groups);
    }
    // The other cards form 3 + 3 + 3 + 4 = 13, so only the king is spare.
    EXPECT_EQ(InText(HandSearch(Row("5h 4h 3h 7s 6s 5s 9c 9d 9h 2c 3c 4c 5c Kd"), 0).Find().discard), "Kd");
}

}  // namespace
}  // namespace cr::standin
