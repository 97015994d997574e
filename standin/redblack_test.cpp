/*
 * Plays the game from the client's side: which bets are taken, who is ranked, and what becomes of
 * a stake when its owner leaves, loses the connection or sees the table closed. Better keeps the
 * latest message of each kind, the tests use Until to reach a certain point of the round, and
 * accounts are then compared with what was staked and settled.
 */
#include "contracts/game_redblack.pb.h"
#include "contracts/game_table.pb.h"
#include "standin/table_test.h"

#include <set>

namespace cr::standin {
namespace {

using gin::game::onceRaise;
using gin::game::Statenotify;

struct Better : TableClient {
    Better(StandInTest& t, const char* name) : TableClient(t, name, 7) {}

    // Matches and connects anew each time, so a test calls it again to bring the player back.
    void SitDown() {
        ASSERT_EQ(Match(), eDone);
        game = std::make_unique<Client>(port, "/game");
        gin::game::EnterGame enter;
        enter.set_token(token);
        enter.set_gameid(match.gameid());
        enter.set_gameinfo("");
        Do(CMD_C2S_GAME_ENTER, enter);
    }
    void Bet(onceRaise::RaiseType area, onceRaise::BetIndex chip) {
        onceRaise bet;
        bet.set_type(area);
        bet.set_index(chip);
        Do(CMD_C2S_GAME_BLACKRED_BET, bet);
    }
    std::vector<int> GetBets() const {
        // Slot 6 is the player's own. Its ten figures are five chip counts for the side taken,
        // then five for luck; before the first totals arrive there are none.
        if (bets.richmanlist_size() < 7) return {};
        const auto& own = bets.richmanlist(6).goldlist();
        return {own.begin(), own.end()};
    }
    void Hear(const Frame& f) override {
        if (f.id == CMD_S2C_GAME_BLACKRED_SHOW) show = Read<gin::game::BeginGameShow>(f);
        if (f.id == CMD_S2C_GAME_BLACKRED_TURN) turn = Read<Statenotify>(f);
        if (f.id == CMD_S2C_GAME_BLACKRED_RAISE) bets = Read<gin::game::TotalInfoPerSecond>(f);
        if (f.id == CMD_S2C_GAME_BLACKRED_SETTLE) settle = Read<gin::game::BlackRedSettle>(f);
    }
    // Stays true after the bets have closed, until the next turn arrives, as Result sends no turn
    // of its own.
    bool IsBetting() const { return turn.status() == Statenotify::GamePlayerBet; }

    gin::game::BeginGameShow show;
    Statenotify turn;
    gin::game::TotalInfoPerSecond bets;
    gin::game::BlackRedSettle settle;
};

using RedBlackTable = TableTest;

TEST_F(RedBlackTable, TakesFairBetsAndPaysThem) {
    Crowd(10);
    Better p(*this, "p");
    Luck(p);
    const int64_t gold = GetGold(p);
    p.SitDown();
    EXPECT_EQ(p.show.jettonpos_size(), 5);
    EXPECT_EQ(p.show.richmanlist_size() + p.show.winmanlist_size(), 6);
    EXPECT_GE(p.show.richmanlist(0).headinfo().gold(), p.show.richmanlist(1).headinfo().gold());
    Until({&p}, [&] { return p.IsBetting(); });
    p.Bet(onceRaise::Red, onceRaise::Bet_1);
    p.Bet(onceRaise::Black, onceRaise::Bet_1);  // the other side
    p.Bet(onceRaise::Luck, onceRaise::Bet_0);
    for (int i = 0; i < 50; ++i) p.Bet(onceRaise::Red, onceRaise::Bet_4);  // more than there is
    Until({&p}, [&] { return !p.GetBets().empty() && p.GetBets()[1]; });
    // 150 is the 100 on red and the 50 on luck. With 20,000 there is room for 19,850 / 5000 = 3
    // more chips. This holds as long as the account, not the limit of 50,000, is what stops the
    // bets.
    const int most = static_cast<int>((gold - 150) / 5000);
    EXPECT_EQ(p.GetBets(), (std::vector{0, 1, 0, 0, most, 1, 0, 0, 0, 0}));
    EXPECT_EQ(p.bets.richmanlist(6).betflag(), 1);
    EXPECT_EQ(GetGold(p), gold);  // until the result is there

    Until({&p}, [&] { return p.heard[CMD_S2C_GAME_BLACKRED_SETTLE] == 1; });
    EXPECT_TRUE(p.settle.winstate());
    const int staked = 150 + most * 5000;
    // Red pays double on all but the 50 on luck, which may add more.
    EXPECT_GE(p.settle.goldchange(6), 2 * (staked - 50));
    EXPECT_EQ(GetGold(p), gold - staked + p.settle.goldchange(6));
    p.Bet(onceRaise::Red, onceRaise::Bet_0);  // too late
    Until({&p}, [&] { return p.turn.status() == Statenotify::GameNextRound; });
    // The bets on red win at least 100, more than the 50 that luck can lose.
    EXPECT_GT(GetGold(p), gold);
    GetTruth();
}

TEST_F(RedBlackTable, NoTwoOfTheRankedLookAlike) {
    Crowd(40);  // there are twelve faces
    Better p(*this, "p");
    p.SitDown();
    for (int round = 1; round < 4; ++round) {
        Until({&p}, [&] { return p.heard[CMD_S2C_GAME_BLACKRED_SETTLE] == round; });
        std::set<int> faces;
        for (auto* list : {&p.show.richmanlist(), &p.show.winmanlist()})
            for (auto& player : *list) faces.insert(player.headinfo().icon());
        EXPECT_EQ(faces.size(), 6u) << p.show.ShortDebugString();
    }
}

TEST_F(RedBlackTable, WhoLeavesIsPaidAndWhoComesBackFindsTheBets) {
    Crowd(1);
    Better p(*this, "p"), other(*this, "other");
    Luck(p);
    const int64_t gold = GetGold(p);
    p.SitDown();
    other.SitDown();
    Until({&p, &other}, [&] { return p.IsBetting(); });
    p.Bet(onceRaise::Black, onceRaise::Bet_2);
    p.Do(CMD_C2S_GAME_QUIT, gin::game::Quit());
    EXPECT_EQ(GetGold(p), gold - 500);
    p.SitDown();
    // The stake is on the account again, though held.
    EXPECT_EQ(GetGold(p), gold);
    EXPECT_EQ(p.GetBets(), (std::vector{0, 0, 1, 0, 0, 0, 0, 0, 0, 0}));
    p.Do(CMD_C2S_GAME_QUIT, gin::game::Quit());
    Until({&other}, [&] { return other.heard[CMD_S2C_GAME_BLACKRED_SETTLE] > 0; });
    // Deal looks only at seated players, so the luck promised to p does not steer this round and
    // both ends are possible: the 500 on black are lost, or come back as 1000.
    EXPECT_EQ(GetGold(p), gold + (other.settle.winstate() ? -500 : 500));
    GetTruth();
}

TEST_F(RedBlackTable, WhoIsBackAfterTheResultIsToldItAgain) {
    Crowd(1);
    Better p(*this, "p"), other(*this, "other"), late(*this, "late");
    Luck(p);
    p.SitDown(), other.SitDown();
    Until({&p, &other}, [&] { return p.IsBetting(); });
    p.Bet(onceRaise::Black, onceRaise::Bet_2);
    p.game.reset();
    // Emptied, so that the bets read below must have arrived after the return.
    p.bets.Clear();
    Until({&other}, [&] { return other.heard[CMD_S2C_GAME_BLACKRED_SETTLE] > 0; });
    const int64_t gold = GetGold(p);
    p.SitDown(), late.SitDown();
    EXPECT_EQ(p.GetBets(), (std::vector{0, 0, 1, 0, 0, 0, 0, 0, 0, 0}));
    EXPECT_EQ(p.heard[CMD_S2C_GAME_BLACKRED_SETTLE], 1);
    // Luck lets black win, so the 500 come back doubled.
    EXPECT_EQ(p.settle.goldchange(6), 1000);
    EXPECT_EQ(GetGold(p), gold) << "it is paid once";
    EXPECT_EQ(late.heard[CMD_S2C_GAME_BLACKRED_SETTLE], 0) << "a newcomer has missed nothing";
    GetTruth();
}

TEST_F(RedBlackTable, ClosedTooSoonGivesBackWhatTheAbsentHaveStaked) {
    Crowd(1);
    Better p(*this, "p"), other(*this, "other");
    const int64_t gold = GetGold(p);
    p.SitDown();
    other.SitDown();
    Until({&p, &other}, [&] { return p.IsBetting(); });
    p.Bet(onceRaise::Black, onceRaise::Bet_2);
    p.Do(CMD_C2S_GAME_QUIT, gin::game::Quit());
    EXPECT_EQ(GetGold(p), gold - 500);
    // There is no result yet, and the stake is in the pot while its owner has no seat; closing
    // must still find the account it came from.
    all->GetHost().Do([&] { all->GetTables().CloseForMaintenance("Back soon"); });
    EXPECT_EQ(GetGold(p), gold);
}

}  // namespace
}  // namespace cr::standin
