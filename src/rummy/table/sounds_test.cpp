/*
 * Tries the two sound parts by themselves, with a changing value in place of the hand.
 */
#include "rummy/table/sounds.h"

#include <gtest/gtest.h>

namespace cr {
namespace {

constexpr eMsg kGrouped = eMsg::eCalcedGin13Groups, kDiscarded = eMsg::eDiscardCardFreshEnd;

TEST(CardSounds, ADiscardIsPraisedForThePointsItSaves) {
    int points = 65;
    GinPointSounds sounds([&] { return points; });
    // OnInit never runs for it, so it has no audio source and Play does nothing.
    const HandleCardSound silent({});
    sounds.HandleMsg(kGrouped, silent);
    // From the base of 65 the rows save 25, -5, 13, 2, 20 and 9 points, which covers both borders:
    // 20 earns the greater sound, and 9 is still too few for the lesser.
    struct {
        int now, sound;
    } const discards[] = {{40, 48}, {45, 0}, {32, 43}, {30, 0}, {10, 48}, {1, 0}};
    for (auto& d : discards) {
        points = d.now + 7;  // what lies between the discards doesn't count
        sounds.HandleMsg(kGrouped, silent);
        points = d.now;
        EXPECT_FALSE(sounds.HandleMsg(kDiscarded, silent));
        EXPECT_EQ(sounds.GetSoundsKey(), d.sound) << d.now;
    }
}

TEST(CardSounds, AHandThatCanBeDeclaredSilencesTheOthers) {
    bool canDeclare = false;
    GinGenSounds sounds([&] { return canDeclare; });
    const HandleCardSound silent({});
    EXPECT_FALSE(sounds.HandleMsg(kGrouped, silent));
    canDeclare = true;
    EXPECT_TRUE(sounds.HandleMsg(kGrouped, silent));
    EXPECT_TRUE(sounds.HandleMsg(kDiscarded, silent));
}

}  // namespace
}  // namespace cr
