/*
 * A client that plays the Malay game for the tests, and tests that hold what it learned against
 * the table's own truth. MalayGuest builds its hand, the melds and the multiplier solely from the
 * messages that reach Hear, and Play answers a turn with the first hint that picture allows.
 * Compare then checks the picture, and that no card is lost or doubled. The tests seat a guest
 * among a crowd and repeat Compare and Play until a settlement is heard.
 */
#include "contracts/game_malay.pb.h"
#include "games/malay/rules/malay_game.h"
#include "standin/table_test.h"

namespace cr::standin {
namespace {

using namespace gin::game;

constexpr int kThree = 9, kFour = 10;

/// Knows the table from what it hears, and lays what is hinted first.
struct MalayGuest : TableClient {
    MalayGuest(StandInTest& t, const char* name, int game) : TableClient(t, name, game) {}

    void Hear(const Frame& f) override {
        if (f.id == CMD_S2C_GAME_BEGIN) {
            const auto begin = Read<Begin>(f);
            // The whole hand is replaced, not just its cards, so isFirst doesn't carry over from
            // the round before.
            hand = {{begin.cards().begin(), begin.cards().end()}};
            table.clear();
            boom = 1;
            isTurn = isOut = false;
        } else if (f.id == CMD_S2C_GAME_TURN) {
            isTurn = Read<Turn>(f).id() == role;
        } else if (f.id == CMD_S2C_GAME_STICK) {
            const auto m = Read<S2CStickCard>(f);
            // A refusal leaves hand, table and isTurn as they were, so the guest may try again in
            // the same turn.
            if (!m.status()) return void(++refusals);
            const MalayCards meld(m.pickcards().begin(), m.pickcards().end());
            // Cards in a meld may carry extension data, those in the hand don't; without stripping
            // it, erase would find nothing. Cards of the meld that weren't in this hand are simply
            // not found.
            for (CardValue card : meld) std::erase(hand.cards, strategyUtil::RemoveExtensionData(card));
            EXPECT_EQ(m.oddcards(), std::ssize(hand.cards));
            hand.isFirst = isTurn = false;
            // The message is taken as the whole meld at that index, so an extended meld replaces
            // the old entry.
            table[m.index()] = MalayRyTableItem(meld, m.index(), role);
            boom += m.boom();
        } else if (f.id == CMD_S2C_GAME_RIVAL_STICK) {
            const auto m = Read<BroadcastRivalDiscard>(f);
            // If the guest's own lay came back as a rival's, its boom would be added twice.
            EXPECT_NE(m.role(), role);
            table[m.index()] = MalayRyTableItem({m.pickcards().begin(), m.pickcards().end()}, m.index(), m.role());
            boom += m.boom();
        } else if (f.id == CMD_S2C_GAME_FOLD) {
            const auto m = Read<S2CFold>(f);
            if (m.status() == S2CFold::Faild) return void(++refusals);
            if (m.role() != role) return;
            // Out is the fold of a player who has laid nothing yet, which is when isFirst still
            // holds.
            EXPECT_EQ(m.status() == S2CFold::Out, hand.isFirst);
            isTurn = false;
            isOut = true;
        } else if (f.id == CMD_S2C_GAME_SETTLE) {
            settle = Read<S2CGameSettle>(f);
            isTurn = false;
        }
    }
    void Lay(int index, const MalayCards& cards, bool isLeft = false) {
        C2SStickCard stick;
        stick.set_index(index);
        stick.mutable_pickcards()->Assign(cards.begin(), cards.end());
        stick.set_role(role);
        stick.set_leftorright(isLeft);
        Do(CMD_C2S_GAME_STICK, stick);
    }
    // Expects refusals to be 0 after a lay, so a test that provokes refusals has to reset the
    // count before calling this.
    void Play() {
        if (!isTurn) return;
        const MalayRyHints hints(hand.cards, table, hand.isFirst);
        if (!hints.IsPossible()) return Do(CMD_C2S_GAME_FOLD, C2SFold());
        const MalayRyTableItem& meld = hints.mPossibles[0][0];
        // The hint is a meld as it would lie on the table; what is sent is the cards MalayStick
        // names and the side they go to.
        const MalayStick stick(table, meld);
        Lay(meld.GetGroupIndex(), stick.cards, stick.isLeft);
        EXPECT_EQ(refusals, 0);
    }

    MalayHand hand;
    MalayTable table;
    int boom = 1, refusals = 0;
    bool isTurn = false, isOut = false;
    S2CGameSettle settle;
};

class MalayTableTest : public TableTest {
protected:
    /// Every card is there once, and the client knows its hand, the melds and the multiplier.
    void Compare(const MalayGuest& p) {
        for (const auto& t : GetTruth()) {
            if (t.cards.empty()) continue;
            // Stock, hands and melds are poured together: 108 cards, and once they are sorted a
            // double would show as two equal neighbours.
            std::vector<int> all = t.stock;
            for (auto& [role, hand] : t.cards) all.insert(all.end(), hand.begin(), hand.end());
            for (auto& meld : t.melds)
                for (int card : meld) all.push_back(strategyUtil::RemoveExtensionData(card));
            std::ranges::sort(all);
            EXPECT_EQ(all.size(), 108u);
            EXPECT_EQ(std::ranges::adjacent_find(all), all.end());
            if (!t.isPlaying || !t.cards.contains(p.role)) continue;
            std::vector<int> cards = t.cards.at(p.role), known = p.hand.cards;
            std::ranges::sort(cards);
            std::ranges::sort(known);
            // ASSERT in here leaves just Compare, not the test that called it; long loops must
            // look at HasFailure themselves.
            ASSERT_EQ(known, cards);
            ASSERT_EQ(p.table.size(), t.melds.size());
            // The index a client hears is also the position in the table's list of melds.
            for (auto& [index, meld] : p.table) ASSERT_EQ(meld.GetDatas(), t.melds[static_cast<size_t>(index)]);
            ASSERT_EQ(p.boom, t.more.at("boom"));
        }
    }
};

TEST_F(MalayTableTest, TheLuckyGoOutAndArePaid) {
    Crowd(3);
    MalayGuest p(*this, "p", kFour);
    Luck(p);
    const int64_t gold = GetGold(p);
    p.SitDown();
    Until(
        {&p}, [&] { return p.isTurn; }, 0.2);
    const MalayCards run = {17, 18, 19, 20, 21};
    p.Lay(5, run);               // leaves places free
    p.Lay(0, {17, 18, 20});      // no meld
    p.Lay(0, {17, 18, 19, 22});  // a card that is elsewhere
    // Refused as the fourth, though it is the guest's turn: the run laid below shows that the hand
    // has a meld.
    p.Do(CMD_C2S_GAME_FOLD, C2SFold());
    EXPECT_EQ(p.refusals, 4);
    const int index = GetNewGroupIndex(p.table);
    p.Lay(index, run);
    EXPECT_EQ(p.table[index].GetDatas(), run);
    p.Lay(index + 1, {38, 39, 40, 41, 42});  // one move a turn
    EXPECT_EQ(p.refusals, 5);
    // Play expects no refusals, and the five above were wanted.
    p.refusals = 0;
    Until({&p}, [&] {
        Compare(p);
        p.Play();
        return p.settle.players_size() > 0;
    });
    const auto& winner = p.settle.players(0);
    EXPECT_EQ(winner.role(), p.role);
    EXPECT_EQ(winner.winflag(), S2CPlayerSettleInfo::Winner);
    EXPECT_EQ(winner.cards_size(), 0);
    EXPECT_GE(p.settle.boom(), 5);
    // In spite of its name, lostgold is signed: what the winner gained is positive.
    EXPECT_EQ(GetGold(p), gold + winner.lostgold());
    EXPECT_GT(winner.lostgold(), 0);
}

/// With links that break, and people who ask for what can't be.
TEST_F(MalayTableTest, ManyRoundsKeepEveryCardAndCoin) {
    Crowd(3);
    // A fixed seed, so that a failure comes again in the next run.
    std::mt19937 random(3);
    int guests = 0, rounds = 0, won = 0, out = 0, draws = 0;
    std::unique_ptr<MalayGuest> p;
    // Seats a guest under a new name, or under the last one to return to its place. False means
    // that the old name wasn't matched, and the caller then takes a new one.
    auto come = [&](bool isNew) {
        const int game = rounds < 150 ? kThree : kFour;
        guests += isNew;
        p = std::make_unique<MalayGuest>(*this, fmt::format("p{}", guests).c_str(), game);
        if (!isNew && p->Match(0, 0) != eDone) return false;  // poor or rich by now
        p->SitDown();
        p->Do(CMD_C2S_GAME_CHANGE_TRUSTEESHIP, C2SChangeTrusteeShip());
        // A result heard while joining mustn't count as a round.
        p->settle.Clear();
        return true;
    };
    come(true);
    // Stops at the first failure; the limit on steps ends a run in which rounds no longer finish.
    for (int steps = 0; rounds < 300 && !HasFailure(); ++steps) {
        ASSERT_LT(steps, 100'000);
        p->Listen();
        Compare(*p);
        if (p->settle.players_size()) {
            ++rounds;
            const auto& best = p->settle.players(0);
            draws += best.winflag() != S2CPlayerSettleInfo::Winner;
            won += best.winflag() == S2CPlayerSettleInfo::Winner && best.role() == p->role;
            out += p->isOut && p->hand.isFirst;
            int64_t sum = 0;
            for (auto& row : p->settle.players()) sum += row.lostgold();
            // The rows may add up to less than nothing, but a round must never create gold.
            EXPECT_LE(sum, 0);
            p->settle.Clear();
            if (rounds == 150) come(true);
        }
        if (p->heard[CMD_S2C_GAME_TRUSTEESHIP_QUIT] || p->heard[CMD_S2C_GAME_NO_ENOUGH_MONEY]) come(true);
        if (p->isTurn && random() % 20 == 0) {
            // One card at an index from -2 to 27 is mostly nonsense. The table may refuse it,
            // hence the reset before Play.
            p->Lay(static_cast<int>(random() % 30) - 2, {p->hand.cards.front()}, random() % 2);
            p->refusals = 0;
        }
        // In about one step of a hundred the link is dropped for 0 to 29 seconds, then the same
        // name returns.
        if (random() % 100 == 0) {
            p->game.reset();
            all->GetHost().Advance(random() % 30);
            if (!come(false)) come(true);
        }
        if (random() % 30) p->Play();
        all->GetHost().Advance(1);
    }
    fmt::print("{} rounds: {} won, {} without a meld, {} drawn\n", rounds, won, out, draws);
    // With 300 rounds this asks for 91 to 199 wins.
    EXPECT_GT(won, rounds * 3 / 10) << "simple players can be beaten";
    EXPECT_LT(won, rounds * 2 / 3);
}

TEST_F(MalayTableTest, WhoLeavesPaysAndTheOthersPlayOn) {
    Crowd(1);
    MalayGuest p(*this, "p", kThree), other(*this, "other", kThree);
    const int64_t gold = GetGold(p);
    p.SitDown();
    other.SitDown();
    Until(
        {&p, &other}, [&] { return p.isTurn; }, 0.2);
    // Read before quitting, since the price is these points times the multiplier times the gold
    // per point.
    const int points = MalayGame::GetPoints(p.hand.cards);
    p.Do(CMD_C2S_GAME_QUIT, Quit());
    EXPECT_EQ(GetGold(p), gold - int64_t{points} * p.boom * p.match.game_detail().point2glod());
    Until({&other}, [&] {
        Compare(other);
        other.Play();
        return other.settle.players_size() > 0;
    });
    // The one who left still has a row in the settlement, the last of the three.
    EXPECT_EQ(other.settle.players(2).role(), p.role);
    EXPECT_EQ(other.settle.players(0).winflag(), S2CPlayerSettleInfo::Winner);
}

TEST_F(MalayTableTest, WhoIsAwayIsPlayedForAndMayComeBack) {
    Crowd(3);
    MalayGuest p(*this, "p", kThree);
    Luck(p);
    p.SitDown();
    Until(
        {&p}, [&] { return p.isTurn; }, 0.2);
    p.game.reset();
    all->GetHost().Advance(70);
    // The same name, but a guest that knows nothing: what Compare checks must have been told to it
    // on its return.
    MalayGuest again(*this, "p", kThree);
    again.SitDown();
    again.Listen();
    EXPECT_LE(again.hand.cards.size(), 15u);
    Compare(again);
}

}  // namespace
}  // namespace cr::standin
