/*
 * Checks the points, texts, pictures and hands that card values lead to, and when a record takes
 * the default wild rank. The values follow 128 * pack + 16 * suit + rank, with suit 0 for printed
 * jokers: 76 is 4 * 16 + 12, the queen of hearts, and 145 is 128 + 17, the second pack's ace of
 * clubs.
 */
#include "engine/engine.h"

#include <gtest/gtest.h>
#include "cards/cards_in_text.h"

namespace cr {
namespace {

TEST(CardValue, PointsFollowTheWildRankOfTheRecord) {
    // A wild rank of 0 makes no card wild: 55 keeps its 7 points there, but drops to 0 when sevens
    // are wild.
    struct {
        CardValue value;
        int wild, points;
        bool isJoker;
        const char* text;
    } cases[] = {{1, 7, 0, true, "Jokers:A"}, {2, 7, 0, true, "Jokers:2"}, {17, 7, 10, false, "♣:A"},
                 {17, 1, 0, true, "♣:A"},     {55, 7, 0, true, "♠:7"},     {55, 0, 7, false, "♠:7"},
                 {57, 7, 9, false, "♠:9"},    {76, 7, 10, false, "♥:Q"},   {145, 7, 10, false, "♣:A"},
                 {94, 7, 10, false, "5:14"}};  // other games count an ace as 14, and texts must not break on anything
    for (auto& c : cases) {
        GinVodiData card(c.value, c.wild);
        EXPECT_EQ(card.GetPoint(), c.points) << c.value;
        EXPECT_EQ(card.IsJoker(), c.isJoker) << c.value;
        EXPECT_EQ(card.ToString(), c.text);
    }
    EXPECT_TRUE(GinVodiData(55, 7) == GinVodiData(55, 3));
    EXPECT_FALSE(GinVodiData(17) == GinVodiData(145));
}

TEST(CardValue, TheDefaultWildRankIsTakenWhenARecordIsMade) {
    const GinVodiData before(21);
    // Fetched before the rank is set, since the shared record must neither change nor be made anew
    // afterwards.
    const GinVodiData& unique = GinVodiData::GetUniqueGinVodiData(21);
    WildRank five(5);
    EXPECT_FALSE(before.IsJoker());
    EXPECT_TRUE(GinVodiData(21).IsJoker());
    EXPECT_FALSE(GinVodiData::GetUniqueGinVodiData(21).IsJoker());
    EXPECT_EQ(&unique, &GinVodiData::GetUniqueGinVodiData(21));
}

TEST(CardValue, FacesAndNames) {
    Engine engine;
    LogLines log;
    for (int suit = 0; suit <= 4; ++suit)
        for (int rank = 1; rank <= (suit ? 14 : 2); ++rank)
            EXPECT_TRUE(GinVodiData::GetPokerSprite(suit, rank)) << suit << ":" << rank;
    EXPECT_EQ(GinVodiData::GetPokerPath(0, 2), "ui_atlas/cards/Jokers0");
    EXPECT_EQ(GinVodiData::GetPokerPath(1, 14), "ui_atlas/cards/Clubs14");
    // Must come before the two failing calls, which log one line each.
    EXPECT_EQ(log.All(), "");
    EXPECT_EQ(GinVodiData::GetPokerPath(5, 1), "");
    EXPECT_FALSE(GinVodiData::GetPokerSprite(1, 15));
    EXPECT_EQ(log.All(), "5:1没有对应的图片\n1:15没有对应的图片\n");

    EXPECT_EQ(GinVodiUtil::GetVodiData("Heart", 12, 1)->mValue, 128 + 76);
    EXPECT_EQ(GinVodiUtil::GetVodiData("2", 3, 0)->mValue, 35);
    EXPECT_FALSE(GinVodiUtil::GetVodiData("heart", 12, 1));
    EXPECT_FALSE(GinVodiUtil::GetVodiData("9", 12, 1));
}

TEST(CardValue, AHandRefusesWhatCannotBeInIt) {
    LogLines log;
    EXPECT_TRUE(IsGinHand(Row("* Ac Kh 2d 2d")));
    EXPECT_EQ(log.All(), "");
    // Wrong by rank or by suit: 16 is a club of rank 0, 30 a club of rank 14, 81 is 5 * 16 + 1 and
    // has no suit.
    for (CardValue wrong : {0, 14, 15, 16, 30, 81, 97, 113, -1}) {
        log.Clear();
        EXPECT_FALSE(IsGinHand(std::vector{CardValue{17}, wrong})) << wrong;
        EXPECT_NE(log.All(), "") << wrong;
    }
    // Copies of one value are allowed; only the fifteenth card is too many.
    EXPECT_TRUE(IsGinHand(std::vector<CardValue>(14, 17)));
    EXPECT_FALSE(IsGinHand(std::vector<CardValue>(15, 17)));
}

}  // namespace
}  // namespace cr
