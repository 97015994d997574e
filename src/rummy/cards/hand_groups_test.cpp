/*
 * Checks what GinVodiGroups makes of a hand, mostly through tables of hands written as text.
 * AsHeld finds the groups from the card order, while the shown-hand constructor, AsSent and
 * SetGroupData take them as given. After that constructor or SetGroupData, CalcResult has to run
 * before points are read; AsHeld and AsSent need no such call here. The last test changes a single
 * GinVodiGroup card by card.
 */
#include "rummy/cards/hand_groups.h"

#include <gtest/gtest.h>

#include "cards/cards_in_text.h"

namespace cr {
namespace {

TEST(HandGroups, WhatALiveHandCostsAndWhetherItIsDeclared) {
    const struct {
        const char* hand;
        // The first hand adds up to 97 and is cut to 80. A joker costs nothing, so the third comes
        // to 4 + 6 + 8 + 10 + 30 + 8 = 66.
        int invalid;
        bool canGin;
        const char* discard;
    } cases[] = {
        // without a pure sequence and a second one every card counts, 80 at most
        {"Ah Kh Jd 9c 8s 6d 4c 2s Qc 10d 5s 3h Kd", 80, false, "-"},
        {"4h 5h 6h 9s 9d 9c 2c 3s 8d 2s 4d 5c 2h", 68, false, "-"},
        {"4h * 6h 8c * 10c Qs Qd Qh 2d 2c 2s 2h", 66, false, "-"},
        // with them, only what lies outside melds
        {"4h 5h 6h 8c 9c 10c Kd Ks 3d 9h 2s Jc 5d", 49, false, "-"},
        {"4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s 2h", 0, true, "-"},
        {"4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s Kd", 10, false, "-"},  // no meld of four
        // 14 cards: the stray one goes, else one of the last long meld
        {"4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s 2h Kd", 0, true, "Kd"},
        {"* 4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s 2h", 0, true, "*"},
        {"4h 5h 6h 8c 9c 10c Jc Qs Qd Qh 2d 2c 2s 2h", 0, true, "2d"},
        {"4h 5h 6h Qs Qd Qh 2d 2c 2s 8c * 10c Jc Qc", 0, true, "8c"},
        {"4h 5h 6h Qs Qd Qh 2d 2c 2s 8c * 10c Jc *", 0, true, "*"},
        {"4h 5h 6h 7h 8c 9c 10c Qs Qd Qh 2d Kd 2s 5c", 19, false, "-"},
        // identical cards and printed jokers are pure sequences
        {"* * * 4h 4h 4h Qs Qd Qh 2d 2c 2s 2h", 0, true, "-"},
    };
    for (auto& c : cases) {
        const GinVodiGroups groups = GinVodiGroups::AsHeld(Hand(c.hand));
        EXPECT_EQ(groups.InvalidNum(), c.invalid) << c.hand;
        EXPECT_EQ(groups.CanGin(), c.canGin) << c.hand;
        // Giving up the stray Kd still allows a declaration, but CanKike stays false there; in the
        // other rows both flags agree.
        EXPECT_EQ(groups.CanKike(), c.canGin && c.discard != std::string_view("Kd")) << c.hand;
        EXPECT_EQ(InText(groups.DeclareDiscardCard()), c.discard) << c.hand;
    }
    // After escape even finished melds cost: 15 + 27 + 30 + 6 = 78, with the joker at 0.
    GinVodiGroups left(std::vector<CardGroup>{Row("4h 5h 6h"), Row("8c 9c 10c"), Row("Qs Qd Qh"), Row("2d 2c 2s *")}, 0,
                       true);
    left.CalcResult();
    EXPECT_EQ(left.InvalidNum(), 78);
    EXPECT_FALSE(left.CanGin());
}

TEST(HandGroups, ANewHandIsEmptyAndARefusedOneStaysSo) {
    GinVodiGroups groups(true, 0);
    EXPECT_EQ(groups.InvalidNum(), 0);
    EXPECT_EQ(groups.DeclareDiscardCard(), -1);
    EXPECT_FALSE(groups.CanGin() || groups.CanKike());

    LogLines log;
    const CardList hand = Hand("4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s 2h Kd");
    // A grouping that doesn't match its hand must leave no groups at all, not a part of the cards.
    const std::vector<NGroupData> ofAnotherHand{{eNGroupType::ePureRun, 0, 12}};
    groups.SetGroupData(hand, ofAnotherHand, false);
    EXPECT_TRUE(groups.GetGroups().empty());
    groups.SetGroupData(std::vector<CardGroup>{{17, 18, 19}, {20, 31}}, 0, false);
    groups.CalcResult();
    EXPECT_TRUE(groups.GetGroups().empty());
    EXPECT_FALSE(groups.CanGin());
    EXPECT_GE(log.Count(), 2);
}

TEST(HandGroups, WithoutTheLiveRuleAKnockNeedsNoFullHand) {
    const std::vector<CardGroup> groups{Row("4h 5h 6h"), Row("8c 9c 10c"), Row("Qs Qd Qh"), Row("2d Kd Ks 3c 4s")};
    // The last group costs 2 + 10 + 10 + 3 + 4 = 29, and the limit is held against that full sum.
    // At 29 the Kd drops out and leaves 19; at 28 all 29 stay.
    const struct {
        int limit, invalid;
        bool canKike;
    } cases[] = {{29, 19, true}, {28, 29, false}};
    for (auto& c : cases) {
        GinVodiGroups hand(false, c.limit);
        hand.SetGroupData(groups, 0, false);
        hand.CalcResult();
        EXPECT_EQ(hand.CanKike(), c.canKike);
        EXPECT_EQ(hand.InvalidNum(), c.invalid);
        EXPECT_FALSE(hand.CanGin());
        EXPECT_EQ(InText(hand.DeclareDiscardCard()), "Kd");  // the first of equals
        EXPECT_EQ(InText(hand.GetWillThrowCard()), "4s");
    }
}

/// Neither a joker, nor a card that only lies in the wrong place: it was just picked.
TEST(HandGroups, WhatFitsIsNotAdvisedAsADiscard) {
    // Sevens are wild here, so the 7d of the second hand is spared like the printed joker of the
    // first, and both give up the 3s.
    const WildRank wild(7);
    for (auto [hand, advice] : {std::pair{"4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 9s Kc 3s *", "3s"},
                                {"4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 9s Kc 3s 7d", "3s"},
                                {"2d 9s 4h 5h 6h 8c 9c 10c Qs Qd Qh Qc * 7d", "9s"},
                                {"6h 4h 8c 9c 10c Qs Qd Qh 2d 9s Kc 3s 10s 5h", "10s"},
                                {"4h 6h 8c 9c 10c Jc Qs Qd Qh 2d 2c 2s 2h 5h", "2d"}})
        EXPECT_EQ(InText(GinVodiGroups::AsHeld(Hand(hand)).GetWillThrowCard()), advice) << hand;
}

TEST(HandGroups, AShownHandIsJudgedAsItLies) {
    // With 7 wild, the 7s stands for the 5h: 4h 7s 6h is a sequence, but not a pure one.
    const GinVodiGroups hand(std::vector<CardGroup>{Row("Ks Kd Kc"), Row("2c 9d"), Row("4h 7s 6h"), Row("8c 9c 10c")},
                             7, true);
    EXPECT_TRUE(hand.IsEscape() && hand.HasPure() && hand.Has2Runs());
    EXPECT_EQ(hand.GetWillThrowCard(), -1);
    std::string sorted;
    // Kind goes before points: the kings cost 30, yet come behind both sequences.
    for (const GinVodiGroup& group : hand.GetSortGroups()) sorted += InText(group.mPokes) + ", ";
    EXPECT_EQ(sorted, "8c 9c 10c, 4h 7s 6h, Ks Kd Kc, 2c 9d, ");
    // These follow the order of GetGroups, not the sorted one. Addresses are compared, so
    // GetCircleColor must return a reference into these tables, not to an equal colour.
    const GroupColor* colors[] = {&GinVodiGroups::mCircleColors[1], &GinVodiGroups::mCanNotCalcCol,
                                  &GinVodiGroups::mCircleColors[0], &GinVodiGroups::mCircleColors[2]};
    for (int i = 0; i < 4; ++i) EXPECT_EQ(&hand.GetGroups()[i].GetCircleColor(), colors[i]);
}

TEST(HandGroups, ASentHandIsJudgedAsItLies) {
    // Zero points alone don't let a hand be shown: the last three rows cost 0 and are turned down.
    // An empty group does no harm, as in the first row. In the second the wild 7c is free: 15 + 9
    // + 10 + 27 + 8 = 69.
    const struct {
        std::vector<CardGroup> groups;
        bool canShow;
        int points;
    } cases[] = {
        {{Row("4h 5h 6h"), Row("Ah * *"), Row("9s 9d 9c"), {}, Row("2d 2c 2s 2h")}, true, 0},
        {{Row("6h 5h 4h"), Row("9c Jc 7c"), Row("9s 9d 9c"), Row("2d 2c 2s 2h")}, false, 69},  // the joker lies wrong
        {{Row("4h 5h 6h"), Row("8c 7s 10c"), Row("9s 9d 9c"), Row("2d 2c 2s 2h")}, true, 0},
        {{Row("4h 5h 6h"), Row("8c 9c 10c"), Row("9s 9d 9c"), Row("2d 2c 2s"), Row("*")}, false, 0},  // a card over
        {{Row("4h 5h 6h"), Row("8c 9c 10c"), Row("9s 9d 9c"), Row("2d 2c 2s")}, false, 0},
        {{{17, 18, 19, 95}}, false, 0},
    };
    for (auto& c : cases) {
        const GinVodiGroups hand = GinVodiGroups::AsSent(c.groups, 7);
        EXPECT_EQ(hand.CanShow(), c.canShow) << GroupsInText(c.groups);
        EXPECT_EQ(hand.InvalidNum(), c.points) << GroupsInText(c.groups);
    }
}

TEST(HandGroups, AGroupIsJudgedAnewWhenItsCardsChange) {
    // Two nines are no set; the third makes one of 3 x 9 = 27 points. Removing the middle card
    // keeps the order of the others and undoes the verdict.
    GinVodiGroup group(Hand("9s 9d"));
    EXPECT_FALSE(group.isValid());
    group.AddCard(Hand("9c")[0]);
    EXPECT_TRUE(group.mIsSet);
    EXPECT_EQ(group.GetRankNumber(), 27);
    EXPECT_EQ(group.ToString(), "isRun:false====isPure:false====isSet:true====isJoker:false");
    group.RemoveCard(Hand("9d")[0]);
    EXPECT_EQ(InText(group.mPokes), "9s 9c");
    EXPECT_FALSE(group.isValid());
}

}  // namespace
}  // namespace cr
