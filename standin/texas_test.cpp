/*
 * Checks how stakes are split into pots, then plays whole rounds at a table with one or two
 * clients of its own. Each Texan keeps what it last heard, and the tests wait in Until for that
 * state to show a turn or a result before they act or compare gold. The amounts rest on blinds of
 * 5 and 10 and on 1000 brought by each player, so a change to one of these shifts the numbers in
 * the tests.
 */
#include "contracts/game_teenpatti.pb.h"
#include "contracts/game_texas.pb.h"
#include "standin/table_test.h"
#include "standin/texas_hand.h"

namespace cr::standin {
namespace {

TEST(TexasPotsTest, NoChipGoesAstray) {
    struct Case {
        const char* what;
        std::vector<TexasStake> players;
        // A 0 stands for someone who stayed and lost; those who folded have no entry. So the first
        // case lists two amounts for three players.
        std::vector<std::vector<int64_t>> pots;  ///< what each of those who could win it gets
    };
    // In each case the pots add up to all that was paid. For "three pots", 50 from each of four
    // makes 200 for score 9, 50 more from three makes 150 for score 8, and the last 100 from each
    // of two is shared by the equal sevens.
    for (const Case& c : {
             Case{"the best takes all", {{100, 5}, {100, 7}, {40, 0}}, {{0, 240}}},
             {"all others folded", {{300, 3}, {100, 0}, {50, 0}}, {{450}}},
             {"odd chips go to the dealer's left", {{33, 7}, {33, 7}, {34, 0}, {33, 7}}, {{45, 44, 44}}},
             {"a short stack wins the main pot only", {{50, 9}, {200, 5}, {200, 7}}, {{150, 0, 0}, {0, 300}}},
             {"three pots", {{50, 9}, {100, 8}, {200, 7}, {200, 7}}, {{200, 0, 0, 0}, {150, 0, 0}, {100, 100}}},
             {"unmatched chips go back to who has lost", {{50, 9}, {200, 5}}, {{100, 150}}},
             {"and to who has won", {{50, 5}, {200, 9}}, {{0, 250}}},
             {"side pot of one who stays and one who folded", {{50, 9}, {200, 5}, {120, 0}}, {{150, 220}}},
             {"who left had paid most", {{50, 9}, {50, 5}, {120, 0}}, {{220, 0}}},
         }) {
        std::vector<std::vector<int64_t>> got;
        for (auto& pot : SplitPots(c.players)) {
            auto& shares = got.emplace_back();
            for (auto& share : pot.shares) shares.push_back(share.money);
        }
        EXPECT_EQ(got, c.pots) << c.what;
    }
}

struct Texan : TableClient {
    using TableClient::TableClient;
    // A new round wipes the result, turn and board of the one before, so that a wait for the next
    // result can't be met by the old one. What was heard about buying in stays.
    void Hear(const Frame& f) override {
        if (f.id == CMD_S2C_GAME_BEGIN) {
            begin = Read<gin::game::Begin>(f);
            over.Clear();
            turn.clear();
            board = 0;
        }
        if (f.id == CMD_S2C_GAME_TURN) turn = Read<gin::game::Turn>(f).id();
        if (f.id == CMD_S2C_GAME_DRAW_CARD) board += Read<gin::game::DrawCard>(f).cards_size();
        if (f.id == CMD_S2C_GAME_OVER) over = Read<gin::game::TexasOver>(f);
        if (f.id == CMD_S2C_GAME_TEXAS_AUTO_BUY_GOLD) buyIn = Read<gin::game::S2CTexasAutoBuyGold>(f);
    }
    // The last turn heard stays set when a round ends, so a result that is already there has to
    // rule it out.
    bool IsTurn() const { return turn == role && !over.poolsettles_size(); }
    void Bet(int chips) {
        gin::game::Raise bet;
        bet.set_role(role);
        bet.set_multiple(chips);
        // Cleared before the bet is sent, so that a turn heard from then on isn't wiped.
        turn.clear();
        Do(CMD_C2S_GAME_RAISE, bet);
    }
    void Fold() {
        turn.clear();
        gin::game::DropCurRound fold;
        fold.set_id(role);
        Do(CMD_C2S_GAME_DROP_CUR_ROUND, fold);
    }
    gin::game::Begin begin;
    gin::game::TexasOver over;
    gin::game::S2CTexasAutoBuyGold buyIn;
    std::string turn;
    int board = 0;
};

class TexasTest : public TableTest {
protected:
    TexasTest() { Crowd(0); }
};

/// Two players: the dealer has the big blind. Stakes of 10, so each brings 1000.
TEST_F(TexasTest, BetsFollowTheRulesAndAnAllInRunsToTheEnd) {
    Texan a(*this, "asha", 8), b(*this, "bimal", 8);
    a.SitDown();
    b.SitDown();
    Luck(a);
    Until({&a, &b}, [&] { return a.IsTurn() || b.IsTurn(); });
    Texan &small = a.IsTurn() ? a : b, &big = a.IsTurn() ? b : a;
    EXPECT_EQ(a.begin.bankerid(), big.role);
    EXPECT_EQ(a.begin.cards_size(), 2);
    big.Bet(10);
    EXPECT_EQ(big.refused, 1) << "out of turn";
    // The small blind has 5 in and 995 left. 4 doesn't reach the 10 to be matched, 14 would raise
    // to 19, by less than the big blind, and 996 is more than is left.
    for (int chips : {-1, 0, 4, 14, 996}) {
        small.Bet(chips);
        EXPECT_EQ(small.refused, 1) << chips;
        small.refused = 0;
    }
    small.Bet(25);  // to 30: a raise by 20
    big.Listen();
    ASSERT_TRUE(big.IsTurn());
    // With 10 in already, 39 makes 49, a raise by 19 after one by 20; 40 makes 50 and is enough.
    // The count of 2 includes the bet out of turn.
    big.Bet(39);
    EXPECT_EQ(big.refused, 2) << "at least as much again";
    big.Bet(40);
    small.Listen();
    ASSERT_TRUE(small.IsTurn());
    // 30 and 970 make 1000, and the other's 50 and 950 do too: both are all in, and the five cards
    // come without further bets.
    small.Bet(970);
    big.Listen();
    ASSERT_TRUE(big.IsTurn());
    big.Bet(950);
    Until({&a, &b}, [&] { return a.over.poolsettles_size() > 0; });
    EXPECT_EQ(a.board, 5);
    ASSERT_EQ(a.over.poolsettles_size(), 1);
    for (auto& settle : a.over.poolsettles(0).settles()) EXPECT_EQ(settle.gold(), settle.id() == a.role ? 2000 : 0);
    GetTruth();

    // Who has lost all buys in anew, and the winner keeps what is won.
    Until({&a, &b}, [&] { return !a.over.poolsettles_size() && (a.IsTurn() || b.IsTurn()); });
    for (auto& t : GetTruth()) {
        EXPECT_EQ(t.money.at(a.role) + (t.more.at(a.role)), 2000);
        EXPECT_EQ(t.money.at(b.role) + (t.more.at(b.role)), 1000);
    }
    (a.IsTurn() ? a : b).Fold();
    Until({&a, &b}, [&] { return a.over.poolsettles_size() > 0; });
    EXPECT_EQ(a.over.poolsettles(0).settles(0).groups_size(), 0) << "nobody sees the cards";
}

TEST_F(TexasTest, ClosedTooSoonGivesTheBetsBack) {
    Texan a(*this, "asha", 8), b(*this, "bimal", 8);
    const int64_t gold = GetGold(a);
    a.SitDown();
    b.SitDown();
    Until({&a, &b}, [&] { return a.IsTurn() || b.IsTurn(); });
    (a.IsTurn() ? a : b).Bet(25);
    // 40 is the big blind of 10 and the 30 of the other, 5 and then 25. Gold brought to the table
    // but not bet still counts as the player's.
    EXPECT_EQ(GetGold(a) + GetGold(b), 2 * gold - 40);
    all->GetHost().Do([&] { all->GetTables().CloseForMaintenance("Back soon"); });
    for (auto* player : {&a, &b}) EXPECT_EQ(GetGold(*player), gold);
}

TEST_F(TexasTest, AnAllInIsDecidedWhateverEnds) {
    Texan a(*this, "asha", 8), b(*this, "bimal", 8);
    const int64_t gold = GetGold(a);
    a.SitDown();
    b.SitDown();
    Luck(a);
    Until({&a, &b}, [&] { return a.IsTurn() || b.IsTurn(); });
    Texan &small = a.IsTurn() ? a : b, &big = a.IsTurn() ? b : a;
    small.Bet(995);
    big.Listen();
    big.Bet(990);
    // Waits for the first open cards, so that the tables close after both are all in but before
    // the result is told.
    Until(
        {&a, &b}, [&] { return a.board > 0; }, .1);
    all->GetHost().Do([&] { all->GetTables().CloseForMaintenance("Back soon"); });
    EXPECT_EQ(GetGold(a), gold + 1000);
    EXPECT_EQ(GetGold(b), gold - 1000);
}

/// Gold that the player didn't bring stays where it is.
TEST_F(TexasTest, NobodyBuysInAgainstTheirWish) {
    Texan a(*this, "asha", 8), b(*this, "bimal", 8);
    a.SitDown();
    b.SitDown();
    const int64_t gold = GetGold(b);
    gin::game::C2STexasAutoBuyGold off;
    off.set_changedstate(false);
    b.Do(CMD_C2S_GAME_TEXAS_AUTO_BUY_GOLD, off);
    EXPECT_FALSE(b.buyIn.changedstate());
    Luck(a);
    Until({&a, &b}, [&] {
        // Both bet all they have left at each turn, round after round, until the one without luck
        // has nothing to go on with.
        for (Texan* p : {&a, &b})
            if (p->IsTurn()) p->Bet(static_cast<int>(GetTruth().front().money.at(p->role)));
        return b.heard[CMD_S2C_GAME_NO_ENOUGH_MONEY] > 0;
    });
    EXPECT_EQ(GetGold(b), gold - 1000);
}

TEST_F(TexasTest, SimplePlayersPlayOnAndMoneyStaysTheSame) {
    Crowd(4);
    Texan a(*this, "asha", 8);
    a.SitDown();
    a.Listen();
    EXPECT_EQ(a.buyIn.minbetchip(), 10);
    for (int round = 0; round < 30; ++round) {
        Until({&a}, [&] {
            if (a.IsTurn()) round % 3 ? a.Fold() : a.Bet(0);
            return a.over.poolsettles_size() > 0;
        });
        GetTruth();
        // Begin clears the old result. Without this wait the next pass would end at once on the
        // result of this round.
        Until({&a}, [&] { return !a.over.poolsettles_size(); });
    }
}

}  // namespace
}  // namespace cr::standin
