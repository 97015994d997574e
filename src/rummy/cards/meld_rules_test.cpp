/*
 * Runs the rules for melds over tables of cards and expected results, both written as short text.
 * Hand() turns the cards into a list for a given wild rank, and helpers turn verdicts and groups
 * back into text for the comparison. The tables cover judging a meld, laying out a selection,
 * cutting a hand in place and regrouping a whole hand, with a last one for the stricter rules.
 * Some tests also hand in cards that are refused and look for a trace in the log.
 */
#include "rummy/cards/meld_rules.h"

#include <gtest/gtest.h>

#include "cards/cards_in_text.h"

namespace cr {
namespace {

/// "pure run, Qh": the kind, and what it can give up.
std::string KindInText(const MeldKind& kind) {
    std::string text = kind.mIsRun ? (kind.mIsPure ? "pure run" : "run") : kind.mIsSet ? "set" : "nothing";
    return kind.mInvalidCard < 0 ? text : text + ", " + InText(kind.mInvalidCard);
}

struct Case {
    const char *cards, *expected;
};

TEST(MeldRules, WhatAGroupIs) {  // sevens are wild
    const Case cases[] = {
        {"", "nothing"},
        {"4h 5h", "nothing"},
        {"4h 5h 6h", "pure run"},
        {"4h 6h 7s", "run"},
        {"4h 6h 7h", "run"},  // the seven would have to be the five
        {"4h 5h 6h 7h", "pure run, 7h"},
        {"6h 7h 8h", "pure run"},
        {"5h 6h 7h 7s", "run, 6h"},
        {"4h 5s 6h", "nothing"},
        {"4h 5h 9h * *", "nothing"},
        {"Qh Kh Ah", "pure run"},
        {"Ah 2h 3h", "pure run"},
        {"Kh Ah 2h", "nothing"},
        {"Ah 3h *", "run"},
        {"Ah Qh *", "run"},
        {"Ah * *", "set"},
        {"Ah Ah 2h", "nothing"},
        {"Ah 2h 3h 4h 5h 6h 7h 8h 9h 10h Jh Qh Kh Ah", "pure run"},
        {"Ah 2h 3h 4h 5h 6h * 8h 9h 10h Jh Qh Kh Ah", "run"},
        {"5h 5h 5h", "pure run"},
        {"Ah Ah Ah Ah", "pure run, Ah"},
        {"5h 5h 6h", "nothing"},
        {"* * *", "pure run"},
        {"* * * *", "pure run, *"},
        {"7s 7d *", "set"},
        {"7s 7d 7c 7h", "set, 7s"},
        {"7s 7d 7c *", "set, *"},
        {"7s 7s *", "nothing"},
        {"7s 7s 7s", "pure run"},
        {"9s 9d 9c", "set"},
        {"9s 9d 9d", "nothing"},
        {"9s 9d 9c 9h", "set, 9s"},
        {"9s 9d 9c 9h * *", "set, *"},
        {"9h 10h Jh Qh", "pure run, Qh"},
        {"Qh Jh 10h 9h", "pure run"},     // the top card stands first, so none is named
        {"10h Jh Qh Kh Ah", "pure run"},  // no card has the rank above the king
        {"9h * * *", "run, *"},
        {"5h * * 7h", "run, *"},
    };
    // The 7 makes every seven a joker. The cards go in as written, because their order decides
    // which one can be given up.
    for (auto& c : cases) EXPECT_EQ(KindInText(GinJokerInfinite().Calc(Hand(c.cards, 7))), c.expected) << c.cards;
}

TEST(MeldRules, AnAceAsTheWildRankGoesToEitherEnd) {
    // The ace is a joker here, yet the run is pure when its own place fits: 14 after Qh Kh, 1
    // before 2h 3h. Beside Jh Qh its own place leaves the king open, so that run is not pure.
    const Case cases[] = {{"2h 3h Ah", "pure run"}, {"Qh Kh Ah", "pure run"}, {"Jh Qh Ah", "run"}, {"3h 4h Ah", "run"}};
    for (auto& c : cases) EXPECT_EQ(KindInText(GinJokerInfinite().Calc(Hand(c.cards, 1))), c.expected) << c.cards;
}

TEST(MeldRules, ASelectionIsLaidOut) {
    const Case cases[] = {
        {"Jh Kh *", "Jh * Kh"},
        {"Kh Jh * *", "Jh * Kh *"},      // behind the king there is room for the ace,
        {"Kh Jh * * *", "* Jh * Kh *"},  // then in front
        {"Qh Ah *", "Qh * Ah"},
        {"Ah Kh * *", "* * Kh Ah"},
        {"Ah 3h *", "Ah * 3h"},
        {"6h 4h 5h", "4h 5h 6h"},
        {"9h 7h 8h", "7h 8h 9h"},        // the seven is at its own place:
        {"7s 8h 7h 6h", "6h 7h 8h 7s"},  // another one must not push it out
        {"7h 6h 4h", "4h 7h 6h"},        // here it has to be the five
        {"5h * *", "5h * *"},
        {"* 9s 9d", "9s * 9d"},
        {"* 9s * 9d", "* 9s * 9d"},
        {"Kh Ah 2h 3h 4h 5h 6h 7s 8h 9h 10h Jh Qh Ah", "Ah 2h 3h 4h 5h 6h 7s 8h 9h 10h Jh Qh Kh Ah"},
        {"5h 9s 2d", "invalid"},
    };
    for (auto& c : cases) {
        bool isInvalid;
        // given has to be declared first, because GroupCalc() reads it in the same statement. The
        // call also sets isInvalid before the next line looks at it.
        const CardList given = Hand(c.cards, 7), laid = GinJokerInfinite().GroupCalc(given, isInvalid);
        EXPECT_EQ(isInvalid ? "invalid" : InText(laid), c.expected) << c.cards;
        if (isInvalid) {
            EXPECT_EQ(laid, given);
        }
    }
}

TEST(MeldRules, TheHandGoesToTheServerInGroups) {
    GinJokerInfinite rules;
    EXPECT_EQ(GroupsInText(rules.GetCardsGroups(Hand("5h 6h 7h 9s 9d 9c Kd"))), "5h 6h 7h | 9s 9d 9c | Kd");
    // Both ends of the range count: the nines lie at 3, 4 and 5.
    EXPECT_EQ(rules.GetGroupInfo()[1], (NGroupData{eNGroupType::eSet, 3, 5}));

    LogLines log;
    // The three groups of the call before must not stay behind when a hand is refused.
    EXPECT_TRUE(rules.GetCardsGroups(CardList{GinVodiData(17), GinVodiData(31)}).empty());
    EXPECT_NE(log.All(), "");
}

TEST(MeldRules, TheHandIsCutWhereNeighboursFormNoMeld) {
    // Two neighbours that go together stay in one piece, as Ah 2h does, but a jack and a king fall
    // apart without a joker between them. In 9s 9d * 2h 3h 4h the joker goes with the hearts,
    // although that leaves both nines alone.
    const Case cases[] = {
        {"5h 6h 7h 9s 9d 9c Kd", "5h 6h 7h | 9s 9d 9c | Kd"},
        {"Qh Kh Ah 2h", "Qh Kh Ah | 2h"},
        {"Jh Kh Ah", "Jh | Kh | Ah"},
        {"Kh Ah 2h", "Kh | Ah 2h"},
        {"* 5h 6h", "* 5h 6h"},
        {"* Ah 2h", "* | Ah 2h"},
        {"* * 5h", "* * 5h"},
        {"5h * * 9s", "5h * * | 9s"},
        {"5h * 7h", "5h * 7h"},
        {"5h * 9s", "5h | * | 9s"},
        {"9s 5h * 7h 8h", "9s | 5h * 7h 8h"},
        {"8c 8c 8c 9c", "8c 8c 8c | 9c"},
        {"8c 8c 8c * *", "8c 8c 8c | * *"},
        {"9s 9d * 5c", "9s 9d * | 5c"},
        {"9s 9d * 2h 3h 4h", "9s | 9d | * 2h 3h 4h"},
        {"Qh Kh *", "Qh Kh *"},
        {"Qh Kh * 5c", "Qh Kh * | 5c"},
        {"Qh * Ah 5c", "Qh * Ah | 5c"},
        {"5h 9s Kd", "5h | 9s | Kd"},
        {"Kd", "Kd"},
        {"* * *", "* * *"},
        {"", ""},
    };
    for (auto& c : cases) {
        EXPECT_EQ(GroupsInText(GinJokerInfinite().NewRuleCombine(Hand(c.cards))), c.expected) << c.cards;
    }
    LogLines log;
    // GetCardsGroups() answers these cards with no groups at all; here they come back uncut as one
    // group.
    const CardList refused{GinVodiData(17), GinVodiData(31)};
    EXPECT_EQ(GinJokerInfinite().NewRuleCombine(refused), std::vector<CardList>{refused});
    EXPECT_NE(log.All(), "");
}

TEST(MeldRules, AWholeHandIsCombined) {
    const Case cases[] = {
        {"9h 5s 8h 2c 7h 5d Kd 3c Ac 5c", "Ac 2c 3c | 7h 8h 9h | 5c 5d 5s | Kd"},
        {"6h 4h * 9s 9d * Kc", "4h * 6h | 9d * 9s | Kc"},
        {"4h 5h 6h 7h Kc 2d * *", "4h 5h 6h 7h | Kc * * | 2d"},
    };
    for (auto& c : cases) {
        const CardList hand = Hand(c.cards);
        // The hand itself serves as the previous groups, so a failed search would show up as one
        // single group.
        EXPECT_EQ(GroupsInText(GinJokerInfinite().CombineCards(hand, {hand})), c.expected) << c.cards;
    }
    LogLines log;
    // The previous groups hold one card and the hand has two. The search gives up, the previous
    // groups come back, and the log begins with both counts.
    const std::vector<CardList> shorter{Hand("5h")};
    EXPECT_EQ(GinJokerInfinite().CombineCards(Hand("5h 6h"), shorter), shorter);
    EXPECT_EQ(log.All(), "2 1\n数据数量错误错误\n");
}

TEST(StrictRules, AMeldReliesOnOneJoker) {
    // With sevens wild, 5h 7h 7s 8h holds two jokers but relies on one: 7h stands at its own place
    // and 7s is the six. A set of three can already name its joker here, as in 9s 9d *, where the
    // other rules name nothing below four cards.
    const Case cases[] = {
        {"4h 5h 6h", "pure run"},       {"Qh Kh Ah", "pure run"},   {"4h 6h 7s", "run"},
        {"4h 7s 7d 7c", "nothing"},     {"4h 5h 6h 7s", "run, 7s"}, {"4h 5h 6h 7h", "pure run"},
        {"5h 6h 7h 8h 9h", "pure run"}, {"4h 6h 7h 8h", "nothing"}, {"5h 7h 7s 8h", "run"},
        {"9s 9d 9c *", "set, *"},       {"9s 9d * *", "nothing"},   {"9s 9d *", "set, *"},
        {"9s 9d 9c 9h *", "nothing"},   {"7s 7d 7c *", "set, *"},   {"7s 7d *", "set"},
        {"7s * *", "nothing"},          {"* * *", "pure run"},      {"5h 5h 5h", "pure run"},
        {"5h 5h 6h", "nothing"},
    };
    for (auto& c : cases) EXPECT_EQ(KindInText(GinVodiRules().Calc(Hand(c.cards, 7))), c.expected) << c.cards;
}

}  // namespace
}  // namespace cr
