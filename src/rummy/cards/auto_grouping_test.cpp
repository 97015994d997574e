/*
 * Checks groupings as text, so that a case shows the row and its expected cut side by side. The
 * tables go through the full grouping, the cut of ready hands and the single pass; further tests
 * compare the search over frames with the whole one and try refused rows. RangesInText is the link
 * between the ranges and the expected strings.
 */
#include "rummy/cards/auto_grouping.h"

#include <gtest/gtest.h>

#include "cards/cards_in_text.h"

namespace cr {
namespace {

/// "pure! 5h 6h 7h | - Kd": each range with its type, the anchor with an exclamation mark.
std::string RangesInText(CardSpan row, const std::vector<NGroupData>& groups) {
    using Type = eNGroupType;
    std::string text;
    for (const NGroupData& group : groups) {
        // The anchor's flag is taken off to find the name of the kind, and the comparison below
        // notices that it was there and adds the mark.
        const int type = Type::rmSth(group.mSeqType, Type::ePureStay);
        text += text.empty() ? "" : " | ";
        text += type & Type::ePureRun     ? "pure"
                : type & Type::ePureJoker ? "jokers"
                : type & Type::ePureSame  ? "same"
                : type & Type::eRun       ? "run"
                : type & Type::eSet       ? "set"
                                          : "-";
        text += type != group.mSeqType ? "! " : " ";
        // The ranges hold positions only, so the cards come from the row, which must be the one
        // that was grouped.
        text += InText(row.subspan(group.lIdx, group.Count()));
    }
    return text;
}

TEST(AutoGrouping, MeldsAreFoundInTheRowAsItLies) {
    // Sevens are wild here besides the printed jokers, written as *. That is why 4h 7s 6h is a
    // run, while 5h 6h 7h 8h stays pure.
    WildRank seven(7);
    // In Kh * 2h the joker could be the ace at 14, but 2h would then have to be 15, and downwards
    // it would have to be a jack; so all three stay loose.
    const struct {
        const char *row, *expected;
    } cases[] = {
        {"", ""},
        {"5h 9s", "- 5h 9s"},
        {"4h 5h 6h 9s 9d 9c Kd 2c", "pure! 4h 5h 6h | set 9s 9d 9c | - Kd 2c"},
        {"Kd 9h 8h 7h", "- Kd | pure! 9h 8h 7h"},
        {"Qh Kh Ah 2h", "pure! Qh Kh Ah | - 2h"},
        {"Ah 2h 3h", "pure! Ah 2h 3h"},
        {"Kh Ah 2h", "- Kh Ah 2h"},
        {"Kh * 2h", "- Kh * 2h"},
        {"8c 8c 8c 9c", "same! 8c 8c 8c | - 9c"},
        {"7c 7c 7c", "same! 7c 7c 7c"},
        {"* * * 9c", "jokers! * * * | - 9c"},
        {"7s 7d * 9c", "run 7s 7d * 9c"},
        // a wild card that reads as itself stands in for nothing
        {"5h 6h 7h 8h", "pure! 5h 6h 7h 8h"},
        {"5h 7s 7h 8h", "run 5h 7s 7h 8h"},
        {"4h 7s 6h", "run 4h 7s 6h"},
        // jokers never start a meld, and beside an ace they form a sequence wherever they lie
        {"7s 7d * Kc 2c", "run 7s 7d * Kc | - 2c"},
        {"Ah * *", "run Ah * *"},
        {"* Ah *", "run * Ah *"},
        {"9s * 9d 9c 9s", "set 9s * 9d 9c | - 9s"},
        // long melds
        {"3h 4h 5h 6h 7h 8h 9h", "pure! 3h 4h 5h | pure! 6h 7h 8h 9h"},
        {"2h * 4h * 6h 8s", "run 2h * 4h * 6h | - 8s"},
        {"2h * 4h * 6h *", "run 2h * 4h * 6h *"},
        // borrowing: an anchor of three yields nothing, a longer one keeps three
        {"4h 5h 6h 6s 6d", "pure! 4h 5h 6h | - 6s 6d"},
        {"3h 4h 5h 6h 6s 6d", "pure 3h 4h 5h | set 6h 6s 6d"},
        {"4h * 6h 7h 8h *", "- 4h * | pure! 6h 7h 8h | - *"},
        // an anchor that gave a card can be eaten whole
        {"9c 9d 9h 10h Jh Qh * Ah", "set 9c 9d 9h | run 10h Jh Qh * Ah"},
        // with 14 cards one card over is good enough; with 13 the next anchor leaves none
        {"* 4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s 2h",
         "- * | pure! 4h 5h 6h | pure 8c 9c 10c | set Qs Qd Qh | set 2d 2c 2s 2h"},
        {"* 4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s", "run * 4h 5h 6h | pure! 8c 9c 10c | set Qs Qd Qh | set 2d 2c 2s"},
    };
    // One object serves all the cases, so nothing of an earlier row may show in a later result.
    NGroup grouping;
    std::vector<NGroupData> groups;
    for (auto& c : cases) {
        const auto row = Hand(c.row);
        grouping.NewSrategyWithSplit(row, groups);
        EXPECT_EQ(RangesInText(row, groups), c.expected);
    }
}

TEST(AutoGrouping, AHandThatLiesReadyIsCutToBeDeclared) {
    // The expected texts have no exclamation mark, because the cut takes its types from MeldType,
    // which never sets ePureStay. The first hand has 13 cards and leaves none over; the second has
    // 14, so 3s may remain.
    const struct {
        int wild;
        const char *row, *expected;
    } cases[] = {
        {4, "7s 6s 5s 4s 10c 9c 8c 8h * 8c 4h 5h 6h",
         "pure 7s 6s 5s 4s | pure 10c 9c 8c | set 8h * 8c | pure 4h 5h 6h"},
        {6, "2h 2d 2c 5h 6h 7h 8c 9c 10c Jc Jh Jd Jc 3s",
         "set 2h 2d 2c | pure 5h 6h 7h | pure 8c 9c 10c Jc | set Jh Jd Jc | - 3s"},
    };
    for (auto& c : cases) {
        const CardList row = Hand(c.row, c.wild);
        std::vector<NGroupData> groups;
        NGroup().NewSrategyWithSplit(row, groups);
        EXPECT_EQ(RangesInText(row, groups), c.expected);
    }
}

TEST(AutoGrouping, TheSearchCanRunOverFrames) {
    const auto row = Hand("* 4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s");
    NGroup grouping;
    std::vector<NGroupData> whole, framed;
    grouping.NewStrategy(row, whole);
    // Starts at 1 because the call that answers true ends the loop without being counted. The row
    // has two anchors, and the first trial leaves the leading joker over, so the second is needed
    // too.
    int frames = 1;
    while (!grouping.FramecalNewStrategy(row, framed)) ++frames;
    EXPECT_EQ(frames, 3);  // the anchors, then a trial each
    EXPECT_EQ(framed, whole);
}

// In the first case 6h stays in the pure sequence and 6s 6d are left loose, where the full
// grouping would borrow from a longer neighbour. In the last, the joker after the ace would need
// rank 15.
TEST(AutoGrouping, OnePassTakesTheFirstMeldOfEachCard) {
    const struct {
        const char *row, *expected;
    } cases[] = {
        {"Kd 4h 5h 6h 6s 6d 2c", "- Kd | pure 4h 5h 6h | - 6s 6d 2c"},
        {"4h * 6h 9s 9d * 5c", "run 4h * 6h | set 9s 9d * | - 5c"},
        {"Qh Kh Ah *", "pure Qh Kh Ah | - *"},
    };
    for (auto& c : cases) {
        const auto row = Hand(c.row);
        std::vector<NGroupData> groups;
        NGroup().PreStrategy(row, groups);
        EXPECT_EQ(RangesInText(row, groups), c.expected);
    }
}

TEST(AutoGrouping, ARefusedRowHasNoGroups) {
    LogLines log;
    // Starts with one group, so that an empty result proves that the old content was cleared; the
    // resize below does the same for PreStrategy.
    std::vector<NGroupData> groups(1);
    NGroup().NewSrategyWithSplit(CardList(15, GinVodiData(17)), groups);
    EXPECT_TRUE(groups.empty());
    groups.resize(1);
    NGroup().PreStrategy(CardList{GinVodiData(17), GinVodiData(18), GinVodiData(95)}, groups);
    EXPECT_TRUE(groups.empty());
}

}  // namespace
}  // namespace cr
