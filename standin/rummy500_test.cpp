/*
 * Plays Rummy 500 through the table's own frames and checks cards, scores and gold. A client keeps
 * its hand, the pile and the melds purely from what it hears, and picks its moves from the same
 * hints that the table's own players use, so a wrong or missing message soon shows as a refused
 * move. Beside it, the tests look at the table's true state and count the pack after many steps.
 * They cover refusals, payment, leaving, whole matches, the time limit and coming back.
 */
#include "contracts/game_rummy500.pb.h"
#include "games/rummy500/rules/r500_hints.h"
#include "standin/table_test.h"

namespace cr::standin {
namespace {

using namespace gin::game;

/// Knows the table from what it hears, and plays what it sees.
struct Layer : TableClient {
    Layer(StandInTest& t, const char* name, int game) : TableClient(t, name, game) {}

    // Answers with status false add to refusals and move no cards, apart from a refused lay, which
    // brings the true hand along.
    void Hear(const Frame& f) override {
        auto assign = [](auto& to, const auto& from) { to.assign(from.begin(), from.end()); };
        if (f.id == CMD_S2C_GAME_BEGIN) {
            const auto begin = Read<Begin>(f);
            assign(cards, begin.cards());
            melds.clear();
            pile = {begin.firstcardid()};
            isTurn = hasPicked = false;
        } else if (f.id == CMD_S2C_GAME_PERSIANRUMMY_TURN) {
            isTurn = Read<TurnPersianRummy>(f).id() == role;
            hasPicked = false;
        } else if (f.id == CMD_S2C_GAME_PERSIANRUMMY_PICK) {
            const auto m = Read<PickCardPersianRummyS2C>(f);
            if (!m.status()) return void(++refusals);
            // A card from the pile brings along those that lie on it, so as many go from the end
            // as were taken: 5 in the pile and 3 taken leave 2.
            if (m.picktype()) pile.resize(pile.size() - m.pickcards_size());
            if (m.role() != role) {
                EXPECT_TRUE(m.picktype() || m.pickcards(0) == 0) << "nobody else sees it";
                return;
            }
            cards.insert(cards.end(), m.pickcards().begin(), m.pickcards().end());
            hasPicked = true;
        } else if (f.id == CMD_S2C_GAME_PERSIANRUMMY_STICK) {
            const auto m = Read<StickCardPersianRummyS2C>(f);
            if (!m.status()) return assign(cards, m.handcards()), void(++refusals);
            // An index equal to the number of melds stands for a new one. Anything beyond that
            // makes at() throw, so a skipped meld does not go unseen.
            if (m.index() == std::ssize(melds)) melds.emplace_back();
            melds.at(m.index()) = R500Meld::Read({m.pickcards().begin(), m.pickcards().end()});
            // Done whoever laid them: cards are unique, so another player's meld takes nothing
            // from this hand. Melds carry extra data on their cards that has to come off before
            // they match those in hand.
            for (CardValue card : melds[m.index()]->GetInfo())
                std::erase(cards, strategyUtil::RemoveExtensionData(card));
        } else if (f.id == CMD_S2C_GAME_PERSIANRUMMY_DISCARD) {
            const auto m = Read<DisCardPersianRummyS2C>(f);
            if (!m.status()) return void(++refusals);
            Drop(m.role(), m.card());
        } else if (f.id == CMD_S2C_GAME_PERSIANRUMMY_TIMEOUT_DISCARD) {
            const auto m = Read<TimeOutCard>(f);
            Drop(m.role(), m.forcedisacards(0));
        } else if (f.id == CMD_S2C_GAME_PERSIANRUMMY_END) {
            end = Read<PersianRummyEnd>(f);
            isTurn = false;
        } else if (f.id == CMD_S2C_GAME_RUMMY500_BIGSETTLE) {
            match = Read<Rummy500BigSettle>(f);
        } else if (f.id == CMD_S2C_GAME_RUMMY500SCORE_SCORELIST) {
            scores = Read<Rummy500ScoreList>(f);
        }
    }
    // The card goes on the pile whoever dropped it, but comes out of this hand only if it was this
    // player's.
    void Drop(const std::string& who, CardValue card) {
        pile.push_back(card);
        if (who == role) std::erase(cards, card);
    }
    void Pick(CardValue fromPile = 0) {
        PickCardPersianRummyC2S pick;
        pick.set_picktype(fromPile ? 1 : 0);
        pick.set_poker(fromPile);
        Do(CMD_C2S_GAME_PERSIANRUMMY_PICK, pick);
    }
    void Lay(int slot, const R500Cards& laid) {
        StickCardPersianRummyC2S stick;
        stick.set_index(slot);
        stick.mutable_pickcards()->Assign(laid.begin(), laid.end());
        Do(CMD_C2S_GAME_PERSIANRUMMY_STICK, stick);
    }
    void Discard(CardValue card) {
        DisCardPersianRummyC2S discard;
        discard.set_card(card);
        Do(CMD_C2S_GAME_PERSIANRUMMY_DISCARD, discard);
    }
    /// A whole turn as a good player has it.
    void Play() {
        if (!isTurn) return;
        const auto worth = FindPileHints(cards, pile, melds);
        // If a card was already taken, in an earlier call say, no new one is chosen from the pile.
        CardValue must = worth.empty() || hasPicked ? 0 : worth.begin()->first;
        if (!hasPicked) Pick(must);
        // Lays one meld, then looks for hints afresh, since cards and melds have changed and the
        // old hints no longer fit. The first lay has to use the card taken from the pile; after it
        // must is 0 and any lay will do. Laying the last card ends the round and clears isTurn,
        // which stops the loop.
        for (bool isLaid = true; isLaid && isTurn;) {
            isLaid = false;
            for (auto& hint : must ? FindHintsWith(must, cards, melds) : FindHints(cards, melds)) {
                const auto lay = FindLay(hint, melds);
                must = 0;
                Lay(lay.slot, lay.cards);
                isLaid = true;
                break;
            }
        }
        // Checked again because the round may have ended with the last lay, and then there is
        // nothing to discard.
        if (isTurn && !cards.empty()) Discard(cards.front());
        EXPECT_EQ(refusals, 0);
    }

    R500Cards cards, pile;
    R500Melds melds;
    bool isTurn = false, hasPicked = false;
    int refusals = 0;
    PersianRummyEnd end;
    Rummy500BigSettle match;
    Rummy500ScoreList scores;
};

class Rummy500Table : public TableTest {
protected:
    // Checks that no card is lost or doubled: stock, pile, hands and melds must make 54 different
    // cards, or none before the first deal. Needs exactly one table to be open.
    Table::Truth Look() {
        const auto truths = GetTruth();
        EXPECT_EQ(truths.size(), 1u);
        const auto& t = truths[0];
        std::vector<int> cards = t.stock;
        cards.insert(cards.end(), t.pile.begin(), t.pile.end());
        for (auto& [role, hand] : t.cards) cards.insert(cards.end(), hand.begin(), hand.end());
        for (auto& meld : t.melds)
            for (int card : meld) cards.push_back(strategyUtil::RemoveExtensionData(card));
        std::ranges::sort(cards);
        EXPECT_EQ(cards.size(), t.cards.empty() ? 0u : 54u);
        EXPECT_EQ(std::ranges::adjacent_find(cards), cards.end());
        return t;
    }
};

TEST_F(Rummy500Table, TheLuckyGoOutAndArePaid) {
    Crowd(3);
    // Crowd and p make four, so the lucky hand is the first seven of the list: 17, 18, 19, 20, 45,
    // 61 and 77.
    Layer p(*this, "p", 4);
    Luck(p);
    const int64_t gold = GetGold(p);
    p.SitDown();
    Until(
        {&p}, [&] { return p.isTurn; }, 0.2);
    p.Lay(R500Lay::kNew, {17, 18, 19});  // before a card was taken
    p.Discard(44);
    EXPECT_EQ(p.refusals, 2);
    p.Pick();
    // The second pick is refused, and so are the four moves after it: no meld, a slot that does
    // not exist, a card not in hand, and its discard. With the two from before that makes 7.
    p.Pick();
    p.Lay(R500Lay::kNew, {17, 18, 44});
    p.Lay(3, {17, 18, 19});
    p.Lay(R500Lay::kNew, {17, 18, 19, 20, 21});  // a card that is elsewhere
    p.Discard(21);
    EXPECT_EQ(p.refusals, 7);
    // Play expects no refusals, so those made on purpose are taken off the count.
    p.refusals = 0;
    const std::string other = Look().cards.begin()->first;
    Until({&p}, [&] {
        Look();
        p.Play();
        return p.end.items_size() > 0;
    });
    int64_t sum = 0;
    for (auto& item : p.end.items()) {
        sum += item.winlostgold();
        if (item.role() != p.role) continue;
        EXPECT_EQ(GetGold(p), gold + item.winlostgold());
        EXPECT_GT(item.winscore(), 0);
        // Holds because this is the first round, so the total started from 0.
        EXPECT_EQ(item.finalscore(), item.winscore() + item.lostscore());
    }
    EXPECT_LE(sum, 0);  // the house keeps its share
    p.Do(CMD_C2S_GAME_RUMMY500SCORE_SCORELIST, gin::common::EmptyMessage());
    EXPECT_GE(p.scores.perplayerscoreitems_size(), 2);
}

TEST_F(Rummy500Table, ManyRoundsForFourKeepEveryCardAndCoin) {
    Crowd(3);
    Layer p(*this, "p", 4);
    p.SitDown();
    int rounds = 0, won = 0;
    Until(
        {&p},
        [&] {
            Look();
            p.Play();
            if (p.end.items_size()) {
                ++rounds;
                // Result 0 covers wins and shared wins but not draws.
                for (auto& item : p.end.items()) won += item.role() == p.role && item.resulttype() == 0;
                // Without this the same result would be counted again at the next look.
                p.end.Clear();
            }
            return rounds == 20;
        },
        1);
    EXPECT_GT(won, 4) << "simple players can be beaten";
}

TEST_F(Rummy500Table, WhoLeavesIsInTheResultWithAllTheirPoints) {
    Crowd(2);
    Layer p(*this, "p", 4), leaver(*this, "leaver", 4);
    // Gives the leaver 17, 18 and 19, so there is a meld to lay as soon as their turn comes.
    Luck(leaver);
    p.SitDown();
    leaver.SitDown();
    Until(
        {&p, &leaver},
        [&] {
            p.Play();
            if (leaver.isTurn) leaver.Pick(), leaver.Lay(R500Lay::kNew, {17, 18, 19});
            // True as soon as the leaver has heard of any meld, also one laid by somebody else.
            return !leaver.melds.empty();
        },
        .2);
    leaver.Do(CMD_C2S_GAME_QUIT, Quit());
    Until({&p}, [&] {
        p.Play();
        return p.end.items_size() > 0;
    });
    int left = 0;
    for (auto& item : p.end.items()) {
        left += item.isescape();
        // Who left is still listed with the points of that round, not with a bare 0.
        EXPECT_TRUE(!item.isescape() || item.finalscore() != 0);
        EXPECT_EQ(item.finalscore(), item.winscore() + item.lostscore()) << item.name();
    }
    EXPECT_EQ(left, 1);
}

TEST_F(Rummy500Table, AMatchForTwoEndsAt500OrWhenOneLeaves) {
    Crowd(0);
    Layer p(*this, "p", 6), other(*this, "other", 6);
    const int64_t gold = GetGold(p);
    p.SitDown();
    other.SitDown();
    Until(
        {&p, &other},
        [&] {
            Look();
            p.Play();
            other.Play();
            return p.match.items_size() > 0;
        },
        1);
    int best = 0;
    // The last round's result comes before the match's, so it holds the final totals.
    for (auto& item : p.end.items()) best = std::max(best, item.finalscore());
    EXPECT_GE(best, 500);
    EXPECT_EQ(GetGold(p) > gold, p.match.items(0).winroleid() == p.role);
    // The winner gets more than the entry back and the loser nothing, so the gold differs in both
    // cases.
    EXPECT_NE(GetGold(p), gold);
    const int64_t both = GetGold(p) + GetGold(other);
    // Left alone, the rest would be over 24 seconds after the match, and 20 + 10 is past that.
    // Coming back at 20 sets it to 11 more, so it lasts until 31 and no entry is taken yet. This
    // takes the times as they stand, without Pace.
    all->GetHost().Advance(20);
    p.SitDown();
    all->GetHost().Advance(10);
    EXPECT_EQ(GetGold(p) + GetGold(other), both) << "who comes back to a result has his time for it";
    Until(
        {&p, &other}, [&] { return p.isTurn || other.isTurn; }, 1);
    EXPECT_LT(GetGold(p) + GetGold(other), both) << "the two play on, for new entries";

    // The first two are in a match again, which cannot be joined, so these two get a table of
    // their own.
    Layer third(*this, "third", 6), fourth(*this, "fourth", 6);
    third.SitDown();
    fourth.SitDown();
    Until(
        {&third, &fourth}, [&] { return third.isTurn || fourth.isTurn; }, 0.2);
    third.Do(CMD_C2S_GAME_QUIT, Quit());
    fourth.Listen();
    // Has to stop the test if it fails, as the next line reads the first item.
    ASSERT_EQ(fourth.match.items_size(), 1);
    EXPECT_EQ(fourth.match.items(0).winroleid(), fourth.role);
}

TEST_F(Rummy500Table, WhatWasTakenToLayIsLaidWhenTheTimeIsUp) {
    Crowd(3);
    Layer p(*this, "p", 4);
    Luck(p);
    p.SitDown();
    CardValue taken = 0;
    Until(
        {&p},
        [&] {
            if (!p.isTurn) return false;
            const auto worth = FindPileHints(p.cards, p.pile, p.melds);
            taken = worth.empty() ? 0 : worth.begin()->first;
            p.Pick(taken);
            // The card just taken is the last in the list, so giving it back keeps the lucky hand
            // whole until the pile offers something that fits it.
            if (!taken) p.Discard(p.cards.back());
            return taken != 0;
        },
        .2);
    // From here p does nothing more, so the time limit has to lay the card and discard.
    Until(
        {&p}, [&] { return p.heard[CMD_S2C_GAME_PERSIANRUMMY_TIMEOUT_DISCARD] == 1; }, .2);
    EXPECT_FALSE(std::ranges::count(p.cards, taken));
    EXPECT_TRUE(std::ranges::any_of(Look().melds, [&](auto& meld) {
        return std::ranges::count(meld, taken, strategyUtil::RemoveExtensionData) > 0;
    }));
}

TEST_F(Rummy500Table, WhoIsAwayIsPlayedForAndMayComeBack) {
    Crowd(1);
    Layer p(*this, "p", 4);
    p.SitDown();
    Until(
        {&p}, [&] { return p.isTurn; }, 0.2);
    const auto cards = p.cards.size();
    Until(
        {&p}, [&] { return p.heard[CMD_S2C_GAME_PERSIANRUMMY_TIMEOUT_DISCARD] == 1; }, 1);
    // One card was taken from the stock and one discarded for the player, so the number is the
    // same.
    EXPECT_EQ(p.cards.size(), cards);
    EXPECT_FALSE(p.isTurn);
    p.game.reset();
    // Same name, so the same player, but with an empty memory: hand and pile can come only from
    // what the table sends on the return.
    Layer again(*this, "p", 4);
    again.SitDown();
    again.Listen();
    auto sorted = [](auto cards) {
        std::ranges::sort(cards);
        return cards;
    };
    const auto truth = Look();
    // The order in hand may differ and is sorted away. The pile's order must match, as it decides
    // which cards come along with a pick.
    EXPECT_EQ(sorted(again.cards), sorted(truth.cards.at(p.role)));
    EXPECT_EQ(again.pile, truth.pile);
}

}  // namespace
}  // namespace cr::standin
