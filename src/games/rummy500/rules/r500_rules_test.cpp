/*
 * Checks the rules of melds, jokers and hints with cards written as text, and then with random
 * deals. Cards and Table turn text into cards and melds, and Text turns results back, so that a
 * failed case can be read at once. The first tests compare fixed cases with their full answers.
 * The last one plays hints back through FindLay, which ties the search and the fitting rules
 * together, and measures the steps of the pile search.
 */
#include <gmock/gmock.h>

#include <chrono>

#include "cards/cards_in_text.h"
#include "cards/pack.h"
#include "games/rummy500/rules/r500_hints.h"

namespace cr {
namespace {

/// "5h *=6h 7h": the joker stands for 6h.
R500Cards Cards(const std::string& text) {
    R500Cards cards;
    std::istringstream words(text);
    int jokers = 0;
    for (std::string word; words >> word;) {
        const bool isJoker = word[0] == '*';
        // Skips the star and the equals sign. A star alone leaves nothing to read, so that joker
        // stands for no card.
        const std::string card = isJoker ? word.substr(std::min<size_t>(2, word.size())) : word;
        const CardValue value = card.empty() ? 0 : Row(card)[0];
        // Jokers are numbered in the order they appear, from 1, so a text can hold two of them
        // before the values stop being cards.
        cards.push_back(isJoker ? strategyUtil::AddExtensionData(++jokers, value) : value);
    }
    return cards;
}

std::string Text(const R500Cards& cards) {
    std::string text;
    for (CardValue card : cards) {
        const CardValue as = strategyUtil::GetExtensionData(card);
        text +=
            (text.empty() ? "" : " ") + InText(strategyUtil::RemoveExtensionData(card)) + (as ? "=" + InText(as) : "");
    }
    return text;
}

std::string Text(const std::vector<R500Cards>& lists) {
    std::string text;
    for (auto& list : lists) text += (text.empty() ? "" : " | ") + Text(list);
    return text;
}

R500Melds Table(std::initializer_list<const char*> melds) {
    R500Melds table;
    // A text that is no meld would leave an empty place, as on a real table.
    for (auto* meld : melds) table.push_back(R500Meld::Read(Cards(meld)));
    return table;
}

TEST(Rummy500Melds, WhatGoesTogetherAndWhereJokersMayStand) {
    struct Case {
        const char *meld, *cards, *places;  // "-": it does not go together
    };
    // The places read from low to high, with a bar between the choices. For 6h 7h and two jokers
    // these are both below, one on each side, and both above.
    for (auto [meld, text, expected] : std::initializer_list<Case>{
             {"", "7h *", "-"},
             {"", "7h * *", "5h 6h | 6h 8h | 8h 9h"},
             {"", "6h 7h * *", "4h 5h | 5h 8h | 8h 9h"},
             {"", "2h 3h * *", "Ah 4h | 4h 5h"},
             {"", "Qh Kh *", "Jh"},
             {"", "Ah 2h *", "3h"},
             {"", "5h 7h *", ""},
             {"", "5h 8h *", "-"},
             {"", "5h 5s *", ""},
             {"", "Qh Kh Ah", "-"},
             {"", "2h 3h 4h 5h 6h 7h 8h 9h 10h Jh Qh Kh *", "Ah"},
             {"", "2h 3h 4h 5h 6h 7h 8h 9h 10h Jh Qh Kh * *", ""},
             {"5h 6h 7h", "4h 8h", ""},
             {"5h 6h 7h", "3h", "-"},
             {"5h 6h 7h", "3h *", ""},
             {"5h 6h 7h", "*", "4h | 8h"},
             {"5h 6h 7h", "4s", "-"},
             {"5h *=6h 7h", "6h", "-"},
             {"9d 9s 9h", "9c", ""},
             {"9d 9s 9h", "*", ""},
             {"9d 9s 9h", "9c 10c", "-"},
             {"9d 9s 9h", "", "-"},
         }) {
        const RummySeleData cards(Cards(text));
        // A case without a meld asks for a new one; the others are fitted to the meld named first.
        const auto fit = *meld ? R500Meld::Read(Cards(meld))->Connect(cards) : R500Meld::ConnectNew(cards);
        std::vector<R500Cards> places;
        for (auto& place : fit.GetPlaces(cards))
            if (!place.empty()) places.push_back(place);
        // The dash keeps a selection that does not fit apart from one that fits but leaves no
        // choice.
        EXPECT_EQ(fit ? Text(places) : "-", expected) << meld << " + " << text;
    }
}

TEST(Rummy500Melds, TheCardsOfJokers) {
    struct Case {
        const char *cards, *laid;
        int slot;
    };
    const auto table = Table({"9h 10h Jh", "4c 4d 4s"});
    // With 8h 7h and a joker, the run on the table grows to 7h up to Jh; the joker could be 6h or
    // Qh and takes the higher. With 7h alone the joker has to fill 8h, as the gap comes before any
    // choice.
    for (auto [cards, laid, slot] : std::initializer_list<Case>{
             {"8h 7h *", "8h 7h *=Qh", 0},
             {"7h *", "7h *=8h", 0},
             {"7s 8s *", "7s 8s *=9s", R500Lay::kNew},
             {"5s 8s * *", "5s 8s *=6s *=7s", R500Lay::kNew},
             {"Kc Kd *", "Kc Kd *=Kc", R500Lay::kNew},
             {"4h", "4h", 1},
             {"2d Ks", "", -1},
         }) {
        const auto lay = FindLay(Cards(cards), table);
        EXPECT_EQ(Text(lay.cards), laid) << cards;
        EXPECT_EQ(lay.slot, slot) << cards;
    }
}

TEST(Rummy500Melds, OnlyMeldsAreRead) {
    // In turn: too few cards, a gap, a second suit, an ace above the king, a joker that stands for
    // nothing, neither run nor set, and a rank held twice.
    for (auto* text : {"5h 6h", "5h 6h 8h", "5h 6h 7s", "Qh Kh Ah", "5h 6h *", "5h 5s 6s", "5h 6h *=6h"})
        EXPECT_FALSE(R500Meld::Read(Cards(text))) << text;
    // The cards come in out of order, and the joker is sorted by the card it stands for.
    EXPECT_EQ(Text(R500Meld::Read(Cards("7h *=6h 5h"))->GetInfo()), "5h *=6h 7h");
    for (CardValue odd : {0, -1, 14, 15, 3, 80, 128 + 17, 17 + (18 << 9), 1 + (3 << 9), 1 << 30})
        EXPECT_FALSE(IsR500Card(odd)) << odd;
}

TEST(Rummy500Hints, WithoutJokersFirst) {
    // The limit is 5, yet six hints come back. The round without jokers finds four, so the runs
    // with one joker are still tried, and that step adds two at once.
    const auto table = Table({"10s Js Qs"});
    EXPECT_EQ(Text(FindHints(Cards("4c 5c 6c 8d 9d 9s 9h Ks *"), table, 5)),
              "4c 5c 6c | 9d 9s 9h | 9s | Ks | * 4c 5c 6c | * 8d 9d");
    EXPECT_EQ(Text(FindHints(Cards("5h 6h 7h 8h"), {})), "5h 6h 7h 8h");
    EXPECT_EQ(Text(FindHints(Cards("Ks 2d"), {})), "");
    EXPECT_EQ(Text(FindHints(Cards("4h 2h *"), Table({"5h 6h 7h"}), 2)), "4h | 2h * 4h");
}

TEST(Rummy500Hints, WhatIsWorthTakingFromThePile) {
    struct Case {
        const char *hand, *pile, *worth;
    };
    // Some of the cases are worth taking only because of these melds: Ks joins the kings, and 3h
    // reaches 5h with a joker as 4h.
    const auto table = Table({"5h 6h 7h", "Kc Kd Kh"});
    for (auto [hand, pile, worth] : std::initializer_list<Case>{
             {"3c", "4c 9d 5c", "4c"},
             {"2s", "4h 8h 3h", "4h 8h"},  // 3h alone leaves a gap
             {"2s", "Ks 9d", "Ks"},
             {"2s *", "3h 9d", "3h"},
             {"2s 9c", "Qd Jd 10s", ""},
             {"2s *", "Ac 9d", ""},
             {"9c * *", "Ac", "Ac"},
         }) {
        std::string found;
        const auto hints = FindPileHints(Cards(hand), Cards(pile), table);
        // Goes by the pile and not by the map, whose order is that of the card values.
        for (CardValue card : Cards(pile))
            if (hints.contains(card)) found += (found.empty() ? "" : " ") + InText(card);
        EXPECT_EQ(found, worth) << hand;
    }
}

/// Whatever is offered can be laid down, and with the card that it is offered for.
TEST(Rummy500Hints, AllCanBeLaid) {
    // A fixed seed, so that a failure can be met again.
    std::mt19937_64 random(5);
    double worst = 0;
    for (int round = 0; round < 300; ++round) {
        auto pack = ShuffledPacks(random, 1, 2);
        // One hand of 13; the other cards first give the melds on the table, and what is left
        // serves as a long pile.
        R500Cards hand(pack.begin(), pack.begin() + 13), rest(pack.begin() + 13, pack.end());
        R500Melds table;
        for (auto& hint : FindHints(rest, {}, 8)) {
            const auto lay = FindLay(hint, {});
            ASSERT_EQ(lay.slot, R500Lay::kNew) << Text(hint);
            // The hints were found before any of their cards were laid, so a later one may name
            // cards that are gone. Such hints are left out, and so are those after the fifth meld.
            bool isFree = true;
            for (CardValue card : hint) isFree &= std::ranges::count(rest, card) > 0;
            if (!isFree || table.size() == 5) continue;
            table.push_back(R500Meld::Read(lay.cards));
            ASSERT_TRUE(table.back()) << Text(lay.cards);
            for (CardValue card : hint) std::erase(rest, card);
        }
        // Each hint must find a place, be it a new meld or one on the table.
        for (auto& hint : FindHints(hand, table)) ASSERT_GE(FindLay(hint, table).slot, 0) << Text(hint);
        R500PileSearch search(hand, rest, table);
        for (bool goesOn = true; goesOn;) {
            // Each step is timed alone, since a caller can spread the steps over frames; the sum
            // would say nothing about a single one.
            const auto begin = std::chrono::steady_clock::now();
            goesOn = search.Step();
            worst = std::max(worst, std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
        }
        for (auto& [card, hints] : search.mFound)
            for (auto& hint : hints) {
                // A hint for a pile card is of use only if it lays that very card.
                ASSERT_TRUE(std::ranges::count(hint, card));
                ASSERT_GE(FindLay(hint, table).slot, 0) << Text(hint);
            }
    }
    // The time is reported but not tested, so a slow machine does not fail.
    RecordProperty("slowestStepMs", std::to_string(worst * 1000));
    fmt::print("the slowest frame of a pile's search: {:.2f} ms\n", worst * 1000);
}

}  // namespace
}  // namespace cr
