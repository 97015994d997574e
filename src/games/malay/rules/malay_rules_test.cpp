/*
 * Tests the melds, the hints and the laying of cards in Malay rummy, with cards written as short
 * text. Cards and Table turn text into values and the Text functions turn results back, so a case
 * is a row of strings. Judge works out in a simpler way which selections fit where, and the brute
 * search compares its answers with MalayRummyCalcator and MalayRyHints on random hands. Melds that
 * the calculator finds there are also laid in a copy of the game, through MalayStick. The last
 * test gives the game moves that it must refuse.
 */
#include <gmock/gmock.h>

#include "cards/cards_in_text.h"
#include "cards/pack.h"
#include "games/malay/rules/malay_game.h"

namespace cr {
namespace {

using namespace strategyUtil;

/// "5h *=6h 7h 7h2": the joker stands for 6h, the last card is the second pack's.
MalayCards Cards(const std::string& text) {
    MalayCards cards;
    std::istringstream words(text);
    int jokers = 0;
    for (std::string word; words >> word;) {
        const bool isJoker = word[0] == '*', isSecond = word.size() > 2 && word.back() == '2' && !isJoker;
        if (isSecond) word.pop_back();
        // The card of a joker begins after "*=". A bare "*" has only one character, and the
        // minimum keeps the start within the word, so the rest is empty and the joker stands for
        // nothing yet.
        const std::string card = isJoker ? word.substr(std::min<size_t>(2, word.size())) : word;
        const CardValue value = card.empty() ? 0 : Row(card)[0] + 128 * isSecond;
        // Jokers are numbered from 1 within one text, so two of them in a hand are different
        // cards.
        cards.push_back(isJoker ? AddExtensionData(++jokers, value) : value);
    }
    return cards;
}

// The pack is not printed: "9c 9h 9h2" comes back as "9c 9h 9h". An expected text therefore cannot
// tell which of two equal cards was used.
std::string Text(const MalayCards& cards) {
    std::string text;
    for (CardValue card : cards) {
        const CardValue as = GetExtensionData(card);
        text += (text.empty() ? "" : " ") + InText(RemoveExtensionData(card)) + (as ? "=" + InText(as) : "");
    }
    return text;
}

/// "0: 5h 6h 7h | 1: ..."
template <class Melds>
std::string Text(const Melds& melds) {
    std::string text;
    for (auto& meld : melds)
        text += fmt::format("{}{}: {}", text.empty() ? "" : " | ", meld.GetGroupIndex(), Text(meld.GetDatas()));
    return text;
}

MalayTable Table(const std::string& text) {
    MalayTable table;
    std::istringstream melds(text);
    for (std::string meld; std::getline(melds, meld, '|');) {
        // The size before the insertion is the next place, so the melds lie at 0, 1, 2 and so on,
        // in the order of the text.
        const int index = static_cast<int>(table.size());
        MalayCards cards = Cards(meld);
        for (CardValue& card : cards) card += GinVodiUtil::GetSuit(card) ? 0 : 128;  // not the hand's jokers
        table[index] = MalayRyTableItem(cards, index, "someone");
    }
    return table;
}

TEST(MalayMelds, WhatBecomesOfASelection) {
    // A row holds the melds on the table, the selected cards and the melds expected from them,
    // each with its place. An empty third text means that nothing can be made. Rows that leave out
    // isFirst are for a player who has already begun.
    struct Case {
        const char *table, *selection, *melds;
        bool isFirst = false;
    };
    for (auto [table, selection, melds, isFirst] : std::initializer_list<Case>{
             {"", "", ""},
             {"", "5h 6h", ""},
             {"", "Qh Kh *", "0: *=Jh Qh Kh | 0: Qh Kh *=Ah"},
             {"", "Kh Ah *", "0: *=Qh Kh Ah"},
             {"", "Ah 2h *", "0: Ah 2h *=3h"},
             {"", "Ah 5h *", ""},
             {"", "5h 9h * * *", "0: 5h *=6h *=7h *=8h 9h"},
             {"", "Ah 2h 3h 4h 5h 6h 7h 8h 9h 10h Jh Qh *", "0: Ah 2h 3h 4h 5h 6h 7h 8h 9h 10h Jh Qh *=Kh"},
             {"", "9c 9h *", "0: 9c 9h *=9c"},
             {"", "9c 9h 9h2", "0: 9c 9h 9h"},
             {"", "9c 9h 9h2", "", true},
             {"", "7h * *", "0: 7h *=7h *=7h"},
             {"", "* * *", ""},
             {"", "Kh Ah 2h", ""},
             {"", "5h 6h 7s", ""},
             {"5h 6h 7h", "*", "0: *=4h 5h 6h 7h | 0: 5h 6h 7h *=8h"},
             {"5h 6h 7h", "*", "", true},
             {"5h 6h 7h", "9h *", "0: 5h 6h 7h *=8h 9h"},
             {"5h 6h 7h", "3h 9h", ""},
             {"5h 6h 7h", "4h 8h", ""},
             {"5h 6h 7h", "6h2", ""},
             {"5h 6h 7h", "8h 9h 10h", "0: 5h 6h 7h 8h 9h 10h | 1: 8h 9h 10h"},
             {"2h 3h 4h 5h 6h 7h 8h 9h 10h Jh Qh Kh", "Ah",
              "0: Ah 2h 3h 4h 5h 6h 7h 8h 9h 10h Jh Qh Kh | 0: 2h 3h 4h 5h 6h 7h 8h 9h 10h Jh Qh Kh Ah"},
             {"Ah 2h 3h 4h 5h 6h 7h 8h 9h 10h Jh Qh Kh", "*", ""},
             {"Qh Kh Ah", "2h", ""},
             {"9c 9h 9s", "9c2 *", "0: 9c 9h 9s 9c *=9c"},
             {"9c 9h 9s", "8c", ""},
             {"5h *=6h 7h | 9c 9d 9s", "8h", "0: 5h *=6h 7h 8h"},
         }) {
        MalayRummyCalcator calc;
        calc.PossibleCalc(Cards(selection), Table(table), isFirst);
        std::vector<MalayRyTableItem> all;
        // The map is sorted by place, so the expected text lists lower places first. For 8h 9h 10h
        // beside 5h 6h 7h, the longer sequence at 0 comes before the new one at 1.
        for (auto& [index, found] : calc.mCalcResults) all.insert(all.end(), found.begin(), found.end());
        EXPECT_EQ(Text(all), melds) << table << " + " << selection;
    }
}

// The order of the results is part of what is compared here. The machine also offers less than the
// calculator: for 8h 9h 10h beside 5h 6h 7h it gives just the new meld, and for 4d and a joker
// beside three nines it gives nothing.
TEST(MalayHints, LikelyMeldsInTheirOrder) {
    struct Case {
        const char *table, *hand, *melds;
        bool isFirst = false;
    };
    for (auto [table, hand, melds, isFirst] : std::initializer_list<Case>{
             {"", "5h 6h 7h 8h", "0: 5h 6h 7h 8h"},
             {"", "5h 6h 6h2 7h", "0: 5h 6h 7h"},
             {"", "5h 6h 6h2 7h *",
              "0: 5h 6h 7h | 0: *=4h 5h 6h | 0: 5h 6h *=7h | 0: *=5h 6h 7h | 0: 6h 7h *=8h | 0: 6h 6h *=6h"},
             {"", "5h 6h 6h2 7h *", "0: 5h 6h 7h", true},
             {"", "9c 9d 9s", "", true},
             {"", "5h 7h *", "0: 5h *=6h 7h"},
             {"", "10h Jh Qh Ah *", "0: 10h Jh Qh | 0: 10h Jh Qh *=Kh Ah"},
             {"", "Ah Qh Kh", "0: Qh Kh Ah"},
             {"", "Ah 2h 3h Qh Kh", "0: Ah 2h 3h | 0: Qh Kh Ah"},
             {"5h 6h 7h", "3h 4h 8h 9h", "0: 3h 4h 5h 6h 7h | 0: 5h 6h 7h 8h 9h"},
             {"5h 6h 7h", "8h 9h 10h", "1: 8h 9h 10h"},
             {"5h 6h 7h", "9h *", "0: 5h 6h 7h *=8h 9h"},
             {"5h 6h 7h", "9h 10h *", "1: *=8h 9h 10h | 1: 9h 10h *=Jh"},
             {"4h 5h 6h", "7c 7s 7h", "1: 7c 7s 7h"},
             {"", "9c 9d *", "0: 9c 9d *=9c"},
             {"", "9c 4d * *", "0: 9c *=9c *=9c | 0: 4d *=4d *=4d"},
             {"9c 9d 9s", "9h 4d 4h *", "0: 9c 9d 9s 9h"},
             {"9c 9d 9s", "4d *", ""},
         }) {
        MalayRySupposeMachine machine;
        machine.PossibleCalc(Cards(hand), Table(table), isFirst);
        EXPECT_EQ(Text(machine.mSupposeResults), melds) << table << " + " << hand;
    }
}

TEST(MalayHints, OneHintForTheSameCards) {
    // 5h fits two sequences and the set, while Kc fits nothing. That makes one hint with three
    // melds, not three hints, because the same card leaves the hand each time.
    auto hints = MalayRyHints(Cards("5h Kc"), Table("5c 5d 5s | 6h 7h 8h | 2h 3h 4h"), false);
    ASSERT_EQ(hints.mPossibles.size(), 1u);
    EXPECT_EQ(Text(hints.mPossibles[0]), "1: 5h 6h 7h 8h | 2: 2h 3h 4h 5h | 0: 5c 5d 5s 5h");
    EXPECT_EQ(Text(hints.GetJokerSelPossibles(0, 2)), "2: 2h 3h 4h 5h");
    EXPECT_TRUE(hints.GetJokerSelPossibles(0, 3).empty());
    // There is one hint, so number 1 is past the end, and the answer is an empty list.
    EXPECT_TRUE(hints.GetJokerSelPossibles(1, 0).empty());

    hints = MalayRyHints(Cards("5h 6h *"), {}, true);
    ASSERT_EQ(hints.mPossibles.size(), 1u);
    // The joker can go to either end. Both melds use the same cards at the same place, so they are
    // one hint from which the player chooses.
    EXPECT_EQ(Text(hints.GetJokerSelPossibles(0, 0)), "0: *=4h 5h 6h | 0: 5h 6h *=7h");
    // Nothing likely is left but the joker itself.
    hints = MalayRyHints(Cards("4d *"), Table("9c 9d 9s"), false);
    ASSERT_EQ(hints.mPossibles.size(), 1u);
    EXPECT_EQ(Text(hints.mPossibles[0]), "0: 9c 9d 9s *=9c");
}

/// The rules once more, told by places: which selections can be laid, and where.
class Judge {
public:
    // Only a reference is kept, so the table must outlive the judge, and changes to it show in
    // later answers.
    explicit Judge(const MalayTable& table) : mTable(table) {}

    // The places come in rising order, with the new meld last, so that the list can be compared
    // directly with the keys of mCalcResults. The number for a new meld is the size of the table,
    // which is right as long as the places are filled without gaps.
    std::vector<int> GetPlaces(const MalayCards& cards, bool isFirst) const {
        std::vector<int> places;
        const int n = static_cast<int>(cards.size());
        const auto normals = std::ranges::count_if(cards, [](CardValue c) { return GinVodiUtil::GetSuit(c) != 0; });
        if (!isFirst)
            for (auto& [index, meld] : mTable) {
                const MalayCards& laid = meld.GetDatas();
                const bool isSet = GetRealRank(laid[0]) == GetRealRank(laid[1]);
                // The selection must fill the places just before the meld or just after it, never
                // both. With 5h 6h 7h laid and two cards selected, the rows tried begin at 3 and
                // at 8. After Qh Kh Ah the row would begin at 15, which AreIn refuses.
                const int first = GetRealRank(laid[0]), after = first + static_cast<int>(laid.size());
                if (isSet ? AreOfRank(cards, first)
                          : std::ssize(laid) + n <= 13 && (AreIn(cards, GetRealSuit(laid[0]), first - n) ||
                                                           AreIn(cards, GetRealSuit(laid[0]), after)))
                    places.push_back(index);
            }
        bool isNew = false;
        // A new sequence needs two normal cards, so 7h with two jokers is none, though it can be a
        // set. An ace may be at either end, which is why the rows reach up to 14.
        for (int suit = 1; suit <= 4 && n >= 3 && n <= 13 && normals >= 2; ++suit)
            for (int first = 1; first + n - 1 <= 14; ++first) isNew |= AreIn(cards, suit, first);
        // One normal card is enough to give a set its rank, but a player without a meld may not
        // begin with a set.
        for (int rank = 1; rank <= 13 && n >= 3 && normals && !isFirst; ++rank) isNew |= AreOfRank(cards, rank);
        if (isNew && mTable.size() < 24) places.push_back(static_cast<int>(mTable.size()));
        return places;
    }
    bool CanLay(const MalayCards& hand, bool isFirst) const {
        // Each bit of the number stands for one card of the hand. Counting from 1 leaves out the
        // empty selection, and eight cards give 255 selections to try.
        for (unsigned some = 1; some < 1u << hand.size(); ++some)
            if (!GetPlaces(Pick(hand, some), isFirst).empty()) return true;
        return false;
    }
    static MalayCards Pick(const MalayCards& hand, unsigned some) {
        MalayCards cards;
        // Bit i takes card i, so 5, which is binary 101, picks the first and the third card.
        for (size_t i = 0; i < hand.size(); ++i)
            if (some >> i & 1) cards.push_back(hand[i]);
        return cards;
    }

private:
    /// Each card has its own place in a row that begins there; jokers take what is left.
    static bool AreIn(const MalayCards& cards, int suit, int first) {
        // The row is exactly as long as the selection. Once the normal cards have different places
        // in it, the free places are as many as the jokers, so jokers need no check of their own.
        const int last = first + static_cast<int>(cards.size()) - 1;
        if (first < 1 || last > 14) return false;
        std::set<int> taken;
        for (CardValue card : cards) {
            if (!GinVodiUtil::GetSuit(card)) continue;
            int rank = GinVodiUtil::GetRank(card);
            // An ace counts as 1 only in a row that begins there, and as 14 in any other. A row
            // beginning at 12 thus takes Qh Kh Ah.
            if (rank == 1 && first > 1) rank = 14;
            // The insertion fails when the rank is already taken, which turns down the same card
            // from both packs.
            if (GinVodiUtil::GetSuit(card) != suit || rank < first || rank > last || !taken.insert(rank).second)
                return false;
        }
        return true;
    }
    static bool AreOfRank(const MalayCards& cards, int rank) {
        return std::ranges::all_of(
            cards, [&](CardValue c) { return !GinVodiUtil::GetSuit(c) || GinVodiUtil::GetRank(c) == rank; });
    }

    const MalayTable& mTable;
};

/// Who is said to have nothing loses the turn, and who is said to have something waits for it.
TEST(MalayHints, AgreeWithABruteSearchOnSmallHands) {
    std::mt19937_64 random(7);
    std::array<std::array<int, 3>, 2> counts{};
    for (int round = 0; round < 12'000; ++round) {
        // The rounds take 0, 1 and 2 jokers in turn, so each number gets 4,000 of them.
        const size_t jokers = round % 3;
        const bool isFirst = random() % 4 == 0;
        MalayCards pack = ShuffledPacks(random);
        // With the jokers in front, the hand can take an exact number of them from the beginning
        // and its normal cards from the end.
        std::ranges::stable_partition(pack, [](CardValue c) { return GinVodiUtil::GetSuit(c) == 0; });
        MalayCards hand(pack.begin(), pack.begin() + static_cast<int>(jokers));
        const size_t normals = 1 + random() % 6;
        hand.insert(hand.end(), pack.end() - static_cast<int>(normals), pack.end());

        // Melds as players would have laid them.
        MalayGame game;
        // The first two cards are left out even when the hand took fewer, and so are the normal
        // cards at the end. No card can then be both in the hand and on the table.
        MalayHand other{{pack.begin() + 2, pack.end() - static_cast<int>(normals)}};
        // Without this the cut to 20 would take the front of the pack, where the jokers were
        // gathered.
        std::ranges::shuffle(other.cards, random);
        other.cards.resize(20);
        for (size_t melds = random() % 5; melds--;) {
            const MalayRyHints hints(other.cards, game.table, other.isFirst);
            if (!hints.IsPossible()) break;
            // Every way of one random hint is tried on copies of the game and of the hand, so no
            // try changes what the next one finds.
            for (const MalayRyTableItem& meld : hints.mPossibles[random() % hints.mPossibles.size()]) {
                const MalayStick stick(game.table, meld);
                MalayGame after = game;
                MalayHand left = other;
                ASSERT_TRUE(after.Lay(left, "o", meld.GetGroupIndex(), stick.cards, stick.isLeft))
                    << Text(other.cards) << " lays " << Text(meld.GetDatas());
                // The table must now hold the meld card by card as the hint showed it, with its
                // jokers standing for the same cards. This checks the cards and the side that
                // MalayStick chose.
                ASSERT_EQ(after.table[meld.GetGroupIndex()].GetDatas(), meld.GetDatas());
            }
            const MalayRyTableItem& meld = hints.mPossibles[random() % hints.mPossibles.size()][0];
            const MalayStick stick(game.table, meld);
            // This one is laid in the real game, so the next hints see a changed table and a
            // smaller hand.
            game.Lay(other, "o", meld.GetGroupIndex(), stick.cards, stick.isLeft);
        }

        // From here on melds are laid in copies only, so the judge's table stays the same for the
        // rest of the round.
        const Judge judge(game.table);
        std::vector<MalayRyTableItem> table;
        for (auto& [index, meld] : game.table) table.push_back(meld);
        const bool isPossible = judge.CanLay(hand, isFirst);
        ASSERT_EQ(MalayRyHints(hand, game.table, isFirst).IsPossible(), isPossible)
            << Text(hand) << " with " << Text(table) << (isFirst ? " at first" : "");
        ++counts[isPossible][jokers];

        for (int i = 0; i < 5; ++i) {
            // The remainder plus 1 lies between 1 and the number of all selections, so at least
            // one card is picked. A hand of two cards gives 1 to 3.
            const MalayCards some = Judge::Pick(hand, 1 + random() % ((1u << hand.size()) - 1));
            MalayRummyCalcator calc;
            calc.PossibleCalc(some, game.table, isFirst);
            std::vector<int> places;
            for (auto& [index, melds] : calc.mCalcResults) {
                places.push_back(index);
                for (const MalayRyTableItem& meld : melds) {
                    MalayGame after = game;
                    MalayHand left{hand, isFirst};
                    const MalayStick stick(game.table, meld);
                    ASSERT_TRUE(after.Lay(left, "p", index, stick.cards, stick.isLeft)) << Text(meld.GetDatas());
                    // Exactly the selected cards have left the hand: three laid from eight must
                    // leave five.
                    ASSERT_EQ(left.cards.size() + some.size(), hand.size());
                }
            }
            ASSERT_EQ(places, judge.GetPlaces(some, isFirst)) << Text(some) << " with " << Text(table);
        }
    }
    // Hands that can lay and hands that cannot must both be common for each number of jokers, or
    // the comparison above would prove little.
    for (auto& count : counts)
        for (size_t jokers = 0; jokers < 3; ++jokers) EXPECT_GT(count[jokers], 300) << jokers;
}

TEST(MalayGame, RefusesWhatIsNoMeld) {
    struct Case {
        const char* cards;
        int index;
        bool isLeft = false, isFirst = false;
    };
    MalayGame game;
    game.table = Table("5h 6h 7h | 9c 9d 9s");
    const MalayHand hand{Cards("4h 8h 9h 10h Jh Qh 9h2 2c * *"), false};
    for (auto [cards, index, isLeft, isFirst] : std::initializer_list<Case>{
             {"8h", 0, false, true},  // the first meld is a new one
             {"8h", 0, true},         // the wrong end
             {"9h", 0},               // a gap
             {"8h 8h", 0},            // one card twice
             {"3h", 0, true},         // not in the hand
             {"*", 0},                // stands for nothing
             {"*=9h", 0},             // stands for another card
             {"8h 9h 10h", 1},        // no set
             {"8h 9h 10h", 3},        // leaves a place free
             {"8h 9h 10h", -1},
             {"9h 10h", 2},
             {"10h 9h 8h", 2},
             {"2c *=3c *=4c", 2},  // one card is no sequence
             {"9h 9h2 *=9h", 2, false, true},
             {"", 2},
         }) {
        MalayHand own = hand;
        own.isFirst = isFirst;
        EXPECT_FALSE(game.Lay(own, "p", index, Cards(cards), isLeft)) << cards << " at " << index;
        // A refused move must leave the hand as it was, including the cards that were named in it.
        EXPECT_EQ(own.cards, hand.cards);
    }
    for (CardValue odd : {-1, 14, 15, 3, 80, 512 + 17, 1 + (14 << 9), 1 << 30}) EXPECT_FALSE(IsMalayCard(odd)) << odd;
    EXPECT_EQ(game.boom, 1);
    MalayHand own = hand;
    // Place 2 is the first free one after the two melds. A move that is accepted may also return
    // 0, as the next call does, so 0 alone is no refusal.
    EXPECT_EQ(game.Lay(own, "p", 2, Cards("8h 9h 10h Jh Qh"), false), 1);
    EXPECT_EQ(game.Lay(own, "p", 0, Cards("4h"), true), 0);
    EXPECT_EQ(game.boom, 2);
    // The 9h that is left is the second pack's: the move named the first pack's card, and just
    // that one was taken.
    EXPECT_EQ(Text(own.cards), "9h 2c * *");
}

}  // namespace
}  // namespace cr
