/*
 * Tests both strategies and the helpers for offline play and tags. Hands are written as text, and
 * the expected melds as a string with one digit for each card, 0 for a loose one. Most checks run
 * through tables of cases, taking a strategy through Begin and Sort and then comparing the tags
 * and order of the caller's list.
 */
#include "rummy/cards/gin_strategy.h"

#include <gtest/gtest.h>

#include "cards/cards_in_text.h"

namespace cr {
namespace {

VodiList Cards(const std::string& text) {
    VodiList cards;
    for (CardValue value : Row(text)) cards.emplace_back(value);
    return cards;
}

// Joined by single spaces, so the result can be compared with the text of a case.
std::string Values(const VodiList& cards) {
    std::string text;
    for (const VodiData& card : cards) text += (text.empty() ? "" : " ") + InText(card.mValue);
    return text;
}

/// One digit a card: its meld.
std::string Tags(const VodiList& cards) {
    std::string tags;
    for (const VodiData& card : cards) tags += std::to_string(card.mTag);
    return tags;
}

TEST(GinStrategy, MeldsAreReadFromTheRow) {
    // Only neighbours count, so 5h 2c 6h 9s 7h gives nothing, and neither does Q K A, as the ace
    // is low. In 7 8 9 4 5 6 the end of the first run does not lead into the second, so the two
    // keep separate tags.
    const struct {
        const char *row, *tags;
    } cases[] = {
        {"5h 2c 6h 9s 7h", "00000"},
        {"Ah 2h 3h Qh Kh", "11100"},
        {"Qh Kh Ah", "000"},
        {"9h 8h 7h", "111"},
        {"Qs Qd Qh Qc", "1111"},
        {"4h 5h 6h 7h 8h", "11111"},
        {"4h 5h 6h 7h 8h 9h", "111111"},
        {"7h 8h 9h 4h 5h 6h", "111222"},
        {"9h 2d 3d 4d", "0111"},
        {"5h 6h 7h 7s 7d", "00111"},      // the set leaves less
        {"Jh Qh Kh Ks Kd", "11100"},      // both leave 20: the first try wins
        {"6d 6s 6h 5h 4h 3h", "222111"},  // found from the other end
        {"", ""},
    };
    for (auto& c : cases) {
        VodiList hand = Cards(c.row);
        PosVodiStrategy strategy(10);
        strategy.Begin(hand);
        strategy.Sort(false);
        EXPECT_EQ(Tags(hand), c.tags) << c.row;
        // Without moving to the left, only the tags may change.
        EXPECT_EQ(Values(hand), c.row);
    }
}

TEST(GinStrategy, GinKnockAndTheirDiscard) {
    // The points are what is left after the discard if a knock is possible, else the whole
    // deadwood. For Ac Kc loose that is 11 - 10 = 1. The fourth case has ten cards and no
    // deadwood, yet is no gin, since a discard is still needed.
    const struct {
        const char* row;
        int limit;
        bool isGen, isKike;
        int points, highest;
        const char* discard;
    } cases[] = {
        {"4h 5h 6h 7h 8c 9c 10c Qs Qd Qh 2d", 10, true, false, 2, 2, "2d"},
        {"4h 5h 6h 7h 8c 9c 10c Qs Qd Qh Qc", 10, true, false, 0, 0, "7h"},
        {"4h 5h 6h 8c 9c 10c Jc Qs Qd Qh Qc", 0, true, false, 0, 0, "Jc"},
        {"4h 5h 6h 8c 9c 10c Qs Qd Qh Qc", 10, false, false, 0, 0, nullptr},
        {"4h 5h 6h 7h Js Jd Jh Jc 4d 3s 9c", 10, false, true, 7, 9, "9c"},
        {"4h 5h 6h 7h Js Jd Jh Jc 4d 3s 9c", 6, false, false, 16, 9, "9c"},
        {"4h 5h 6h 7h Js Jd Jh Jc 4d 3s 9c", 0, false, false, 16, 9, "9c"},
        {"4h 5h 6h 8c 9c 10c 2s 2d 2h Ac Kc", 10, false, true, 1, 10, "Kc"},
        {"4h 5h 6h 7h 2s 2d 2h 2c Js Kc Qd", 10, false, false, 30, 10, "Kc"},  // all cost 10, the king goes
    };
    for (auto& c : cases) {
        VodiList hand = Cards(c.row);
        PosVodiStrategy strategy(c.limit);
        strategy.Begin(hand);
        strategy.Sort(false);
        // Left unset on purpose of the call below: isKike writes both before it returns.
        int points, highest;
        EXPECT_EQ(strategy.isGen(), c.isGen) << c.row;
        EXPECT_EQ(strategy.isKike(points, highest), c.isKike) << c.row;
        EXPECT_EQ(points, c.points) << c.row;
        EXPECT_EQ(highest, c.highest) << c.row;
        // A null discard means that the case does not check it.
        if (c.discard) {
            EXPECT_EQ(InText(strategy.GetGinOrKikeDiscardCard().mValue), c.discard) << c.row;
        }
        strategy.End();
        // End drops the binding, so even a gin hand is no longer judged.
        EXPECT_FALSE(strategy.isGen());
    }
}

TEST(GinStrategy, WithoutAHandThereIsNoDiscard) {
    LogLines log;
    PosVodiStrategy strategy(10);
    VodiList hand = Cards("4h 5h 6h");
    // This value makes Begin refuse the whole list, so even 4h 5h 6h stays untagged, and the
    // request for a discard logs an error and gives an empty record.
    hand.emplace_back(CardValue{31});
    strategy.Begin(hand);
    strategy.Sort(false);
    EXPECT_EQ(Tags(hand), "0000");
    EXPECT_EQ(strategy.GetGinOrKikeDiscardCard().mValue, 0);
    EXPECT_TRUE(log.All().ends_with("当前没有最有解！\n"));
}

TEST(GinStrategy, MeldedCardsMoveToTheLeft) {
    VodiList hand = Cards("2d Kc 4h 5h 6h 3s 9s 9d 9c");
    PosVodiStrategy reader(10);
    reader.Begin(hand);
    reader.Sort(true);
    // The loose 2d Kc 3s keep the order they had in the hand.
    EXPECT_EQ(Values(hand), "4h 5h 6h 9s 9d 9c 2d Kc 3s");
    EXPECT_EQ(Tags(hand), "111222000");

    // In the second case the 7h goes to the sequence, because the three other sevens already make
    // a set. In the third the set wins with 11 points left against 14.
    const struct {
        const char *hand, *sorted, *tags;
    } cases[] = {
        {"6h Qs 4h 2d Qd 5h Qh", "4h 5h 6h Qd Qs Qh 2d", "1112220"},
        {"7h 4h 7s 5h 7d 6h 7c 8h", "4h 5h 6h 7h 8h 7c 7d 7s", "11111222"},
        {"5h 7s 6h 7d 7h", "7s 7d 7h 5h 6h", "11100"},
    };
    for (auto& c : cases) {
        hand = Cards(c.hand);
        AutoVodiStrategy arranger(10);
        arranger.Begin(hand);
        // Melds move to the front although false is passed.
        arranger.Sort(false);
        EXPECT_EQ(Values(hand), c.sorted);
        EXPECT_EQ(Tags(hand), c.tags);
    }
}

TEST(GinStrategy, LooseCardsAreLaidOffOnSequencesFirst) {
    std::vector<VodiInnerData> melds{{Row("9s 9d 9c"), 1}, {Row("6h 5h 4h"), 2}};
    VodiList cards = Cards("9h 8h Kc 7h 3h");
    AutoVodiStrategy::UnionNoConnectVodi(cards, melds);
    // The 9h also fits the nines, but sequences choose first: 7h, 8h and 9h join on the left one
    // after another, 3h on the right.
    EXPECT_EQ(Tags(cards), "22022");
    EXPECT_EQ(InText(melds[1].mPokes), "9h 8h 7h 6h 5h 4h 3h");
    // The sequence now starts with a nine and cannot take another, so the set gets it.
    cards = Cards("9h");
    AutoVodiStrategy::UnionNoConnectVodi(cards, melds);
    EXPECT_EQ(InText(melds[0].mPokes), "9s 9d 9c 9h");
}

TEST(GinStrategy, TheOfflineTableDiscardsTheHighestCard) {
    VodiList cards = Cards("4h 5h 6h 7h 8c 9c 10c Qs Qd Qh Qc");
    std::vector<VodiInnerData> melds{{Row("4h 5h 6h 7h"), 1}, {Row("8c 9c 10c"), 2}, {Row("Qs Qd Qh Qc"), 3}};
    CardValue discard = 0;
    // One tag for all is enough here, since these checks only ask whether a card is loose.
    for (VodiData& card : cards) card.mTag = 1;
    EXPECT_TRUE(CalcResult::isGen(cards));
    EXPECT_TRUE(CalcResult::ThrowCard(melds, cards, discard, true));
    EXPECT_EQ(InText(discard), "Qs");
    EXPECT_EQ(InText(melds[2].mPokes), "Qd Qh Qc");

    // Frees the 8c and the 5h: 13 points together, with the discard still included.
    cards[4].mTag = cards[1].mTag = 0;
    int points, highest;
    EXPECT_TRUE(CalcResult::isKike(cards, points, highest));
    EXPECT_EQ(points, 13);
    EXPECT_EQ(highest, 8);
    EXPECT_TRUE(CalcResult::ThrowCard(melds, cards, discard, true));
    EXPECT_EQ(InText(discard), "8c");
    // Ten cards are too few for a discard.
    cards.pop_back();
    EXPECT_FALSE(CalcResult::ThrowCard(melds, cards, discard, true));
}

TEST(GinStrategy, ATagTravelsWithEveryCard) {
    // Tags 0 to 3 must come back unchanged, and removing the tag must restore the plain value.
    for (CardValue card : Row("Ac Kd 7s Ah Kh"))
        for (int tag = 0; tag < 4; ++tag) {
            CardValue sent = VodiUtil::EncodeTag(card, tag);
            EXPECT_EQ(VodiUtil::DecodeTag(sent, true), tag);
            EXPECT_EQ(sent, card);
        }
}

}  // namespace
}  // namespace cr
