/*
 * Checks hand recognition, the odds and the reading of scores against hands written as short
 * strings. Cards turns such a string into card values, for the input and for the expected cards
 * alike. Most tests walk a table of cases, while one goes through all hands of five cards and
 * compares totals per type. That one runs FindTexasHand and standin::RateFive side by side; the
 * last table feeds TexasScore with what standin::FindBest returns.
 */
#include <gmock/gmock.h>

#include <ctime>

#include "games/texas/hand_score.h"
#include "standin/texas_hand.h"

namespace cr {
namespace {

/// "As Td": clubs, diamonds, spades and hearts are c, d, s and h.
std::vector<CardValue> Cards(std::string_view words) {
    std::vector<CardValue> cards;
    // A card takes two characters and a space, hence the step of 3; an empty string gives no
    // cards. The ? in front of both lookup strings makes positions start at 1, so "Td" becomes
    // suit 2, rank 10.
    for (size_t i = 0; i + 1 < words.size(); i += 3)
        cards.push_back(
            GinVodiUtil::SuitRank2Value(static_cast<int>(std::string_view("?cdsh").find(words[i + 1])),
                                        static_cast<int>(std::string_view("?A23456789TJQK").find(words[i]))));
    return cards;
}

TEST(TexasHand, IsNamedAndLit) {
    struct Case {
        const char* cards;
        eTexasType type;
        const char* lit;
    };
    // Many rows hold more than one hand, and the best must win: 2c 3c 4c 5c 9c is a flush although
    // 6d also completes a straight. An empty lit means that no card may be lit.
    for (const Case& c : {
             Case{"As Ks Qs Js Ts 2c 3c", ROYAL_FLUSH, "As Ks Qs Js Ts"},
             {"9c Tc Jc Qc Kc 8c Ad", STRAIGHT_FLUSH, "Kc Qc Jc Tc 9c"},
             {"Ad 2d 3d 4d 5d Kd Ks", STRAIGHT_FLUSH, "5d 4d 3d 2d Ad"},
             {"Ac 2d 3h 4s 5d Kd Ks", STRAIGHT, "5d 4s 3h 2d Ac"},
             {"Ac Kd Qh Js Td 9d 2s", STRAIGHT, "Ac Kd Qh Js Td"},
             {"Kc Ad 2h 3s 4d 9d 8s", HIGH_CARD, ""},  // no way round the ace
             {"9c 9d 9h 9s 5d 5h 5s", FOUR_KIND, "9c 9d 9h 9s"},
             {"Kc Kd Kh 7s 7d 7h 2s", FULL_HOUSE, "Kc Kd Kh 7s 7d"},
             {"Ac Ad 9h 9s 4d 4h Ks", TWO_PAIRS, "Ac Ad 9h 9s"},
             {"Ah Th 8h 5h 3h 2h Ac", FLUSH, "Ah Th 8h 5h 3h"},
             {"2c 3c 4c 5c 6d 9c Ks", FLUSH, "9c 5c 4c 3c 2c"},
             {"Ac Ad", ONE_PAIRS, "Ac Ad"},
             {"Ac Kd", HIGH_CARD, ""},
         }) {
        const TexasHand hand = FindTexasHand(Cards(c.cards));
        EXPECT_EQ(hand.type, c.type) << c.cards;
        EXPECT_THAT(hand.cards, testing::UnorderedElementsAreArray(Cards(c.lit))) << c.cards;
    }
}

/// Both evaluators, the client's and the one that the stand-in's table pays by, over all hands of five cards.
TEST(TexasHand, AllFiveCardHandsFallIntoTheirClasses) {
    std::vector<CardValue> deck;
    for (int suit = 1; suit <= 4; ++suit)
        for (int rank = 1; rank <= 13; ++rank) deck.push_back(GinVodiUtil::SuitRank2Value(suit, rank));
    std::array<int, 11> client{}, server{};
    std::array<CardValue, 5> hand{};
    // The lambda cannot name itself, so it is handed to itself as next. Each level starts after
    // the card just chosen, which gives each combination once, 2,598,960 in all.
    auto choose = [&](auto& next, size_t count, size_t from) -> void {
        if (count == 5) {
            ++client[FindTexasHand(hand).type];
            // What is left above bit 56 is the type, with the same numbers as eTexasType, so both
            // arrays can be held against one set of totals.
            ++server[standin::RateFive(hand) >> 56];
            return;
        }
        for (size_t i = from; i < deck.size(); ++i) {
            hand[count] = deck[i];
            next(next, count + 1, i + 1);
        }
    };
    choose(choose, 0, 0);
    // Indexed by type; nothing may land in 0. A hand counts only in its highest class: 5148 hands
    // of one suit less 40 straight flushes leave 5108 flushes.
    const std::array<int, 11> known{0, 1302540, 1098240, 123552, 54912, 10200, 5108, 3744, 624, 36, 4};
    EXPECT_EQ(client, known);
    EXPECT_EQ(server, known);
}

TEST(TexasHand, OddsAreThoseOfAllBoards) {
    struct Case {
        const char* known;
        std::array<float, 6> from;  ///< three of a kind to straight flush
    };
    // Five known cards leave 47 and so 1081 pairs to come; six leave 46 single cards. In the third
    // row Ts goes with any of 46 others: 46 / 1081 is 4.26 percent. Two known cards must give
    // zeros.
    for (const Case& c : {
             Case{"9h Js Kc 2c 7d", {1.39f, 2.96f, 0, 0, 0, 0}},
             {"9h Js Kc 3s 2c 7d", {0, 0, 0, 0, 0, 0}},
             {"Qs Js 2d As Ks", {1.20f, 9.99f, 30.71f, 0, 0, 4.26f}},
             {"Ad Kd 5c Ah Kh", {0, 0, 0, 16.56f, .19f, 0}},
             {"Tc Jc 2d 3h 8c 9c", {0, 13.04f, 15.22f, 0, 0, 4.35f}},
             {"8c 9c", {}},
         }) {
        const auto odds = GetTexasOdds(Cards(c.known));
        // The expected figures are rounded to two decimals and may be .005 off by that alone.
        for (size_t i = 0; i < c.from.size(); ++i) EXPECT_NEAR(odds[i + THREE_KIND], c.from[i], .006) << c.known << i;
    }
    const auto flop = Cards("Qs Js 2d As Ks");
    // Processor time, and far above what it takes: a busy machine must not fail it.
    const std::clock_t begin = std::clock();
    // Five known cards are the costly case, with 1081 boards a call against 46 for six.
    for (int i = 0; i < 20; ++i) GetTexasOdds(flop);
    const double each = static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC / 20;
    RecordProperty("odds_us", std::to_string(each * 1e6));
    EXPECT_LT(each, .02);
}

/// Of seven cards the best five win, and the score tells the client what to show of them.
TEST(TexasHand, ScoresTellWhatDecided) {
    struct Case {
        const char *winner, *loser;
        const char *main, *kickers;
    };
    // An empty main marks the row in which the hand called winner must lose. The last row sets a
    // straight up to the ten against ace to five, where the ace has to count low.
    for (const Case& c : {
             Case{"8c Ks 8d 2h 2s 5c 3d", "8h Js 8d 2h 2s 5c 3d", "8c 8d 2h 2s", "Ks"},
             {"Ac Qd Kh 7s 5d 3h 2c", "Ac Jd Kh 9s 8d 3h 2c", "Ac", "Kh Qd"},
             {"Ac Ad Kh 7s 5d 3h 2c", "Kc Kd Kh 7s 5d 3h 2c", "", ""},
             {"Tc Td Th 7s 5d Ah 2c", "9c 9d 9h 7s 5d Ah 2c", "Tc Td Th", ""},
             {"6c 7d 8h 9s Td Ah 2c", "5c 7d 8h 9s 6d Ah 2c", "6c 7d 8h 9s Td", ""},
             {"6c 7d 8h 9s Td Ah 2c", "Ac 2d 3h 4s 5d Ah Ks", "6c 7d 8h 9s Td", ""},
         }) {
        const auto best = standin::FindBest(Cards(c.winner)), other = standin::FindBest(Cards(c.loser));
        const TexasScore score(best.score), lost[] = {TexasScore(other.score)};
        if (!*c.main) {
            EXPECT_LT(best.score, other.score) << "three kings beat two aces";
            continue;
        }
        EXPECT_GT(best.score, other.score) << c.winner;
        EXPECT_TRUE(score.IsValid());
        EXPECT_THAT(score.GetMainCards(best.five), testing::UnorderedElementsAreArray(Cards(c.main)));
        // Order matters for the kickers, highest first, but not for the main cards above.
        EXPECT_EQ(score.GetDecidingKickers(best.five, lost), Cards(c.kickers)) << c.winner;
    }
    EXPECT_FALSE(TexasScore(0).IsValid());
    EXPECT_FALSE(TexasScore(uint64_t{15} << 56).IsValid());
}

}  // namespace
}  // namespace cr
