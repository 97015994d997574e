/*
 * Plays whole matches of the game over connected players and checks messages, hands and gold at
 * each stage. One match is won by a fixed hand, one is broken off by a player who quits, and forty
 * go against simple players. Gold is read before and after, so the checks rest on differences, not
 * on what an account starts with.
 */
#include "standin/rummy_test.h"

namespace cr::standin {
namespace {

using Gin10Test = RummyTest;

TEST_F(Gin10Test, GinsUntilTheGameIsWon) {
    Crowd(0);
    Player a(*this, "a", 3), b(*this, "b", 3);
    a.SitDown(), b.SitDown();
    const int64_t gold = GetGold(a), all2 = gold + GetGold(b);
    for (int round = 1; !a.gameOver.has_game(); ++round) {
        // The match has to end within three rounds, or the test stops here instead of looping on.
        ASSERT_LT(round, 4);
        Luck(a);
        Until({&a, &b}, [&] { return a.begin.round() == round; });
        Until({&a, &b}, [&] { return a.IsMyTurn() || b.IsMyTurn(); });
        // Either player may have the first turn. When it is b, a declaration without melds must be
        // refused and leave b able to discard, so that the turn reaches a.
        if (b.IsMyTurn()) {
            b.Pick(1);
            b.Declare(b.cards[0], {CardGroup(b.cards.begin() + 1, b.cards.end())});
            EXPECT_EQ(b.refused, round) << "nothing melded";
            b.Discard(b.cards[0]);
            Until({&a, &b}, [&] { return a.IsMyTurn(); });
        }
        a.Pick(0);
        Compare({&a, &b});
        // The card at index 10 is the eleventh and closes the hand; the groups hold the other 4 +
        // 3 + 3 = 10.
        a.Declare(a.cards[10], {{17, 18, 19, 20}, {39, 38, 37}, {72, 73, 74}});
        b.Listen();
        EXPECT_TRUE(a.settle.is_gin() && a.settle.is_own_win() && a.settle.is_own_jiesuan());
        EXPECT_FALSE(b.settle.is_own_win() || b.settle.is_own_jiesuan());
        EXPECT_EQ(a.settle.fixed_group_size(), 0);
        // Both sides get the same settlement seen from their own seat, so b's own points are a's
        // opponent's points.
        EXPECT_EQ(b.settle.own_round_point(), a.settle.op_round_point());
        Compare({&a, &b});
    }
    EXPECT_TRUE(a.settle.is_game_over());
    EXPECT_GE(a.gameOver.own_total_point(), 60);
    EXPECT_EQ(a.gameOver.jackpot(), 2) << "the other has no point";
    EXPECT_EQ(GetGold(a) - gold, a.gameOver.total_win());
    EXPECT_EQ(all2 - GetGold(a) - GetGold(b), 1) << "the house's share";
    EXPECT_EQ(a.Match(), eDone);
}

TEST_F(Gin10Test, WhoLeavesLosesTheGame) {
    Crowd(0);
    Player a(*this, "a", 3), b(*this, "b", 3);
    a.SitDown(), b.SitDown();
    const int64_t gold = GetGold(b), other = GetGold(a);
    Until({&a, &b}, [&] { return a.begin.round() == 1; });
    b.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
    Until({&a}, [&] { return a.gameOver.quit(); });
    EXPECT_EQ(GetGold(a), other + 9) << "the house has its share of the two stakes, not of a jackpot that isn't won";
    EXPECT_TRUE(a.gameOver.is_own_win());
    EXPECT_EQ(a.gameOver.op().roleid(), b.role);
    EXPECT_EQ(a.gameOver.op().gold(), GetGold(b)) << "with the jackpot's part, which came back";
    // The one who quits loses 10 and the other gains 9, so 1 stays with the house.
    EXPECT_EQ(GetGold(b), gold - 10);
}

/// Against simple players: hands and money stay whole, what is laid off was there, and somebody wins.
TEST_F(Gin10Test, WholeGamesAgainstASimplePlayer) {
    std::mt19937 chance(3);
    Player a(*this, "a", 3);
    int layoffs = 0;
    for (int game = 0; game < 40; ++game) {
        a.gameOver.Clear();
        a.SitDown();
        while (!a.gameOver.has_game()) {
            // Both are cleared before each wait, so that an earlier round neither ends it nor has
            // its layoffs counted twice.
            a.isOver = false;
            a.settle.Clear();
            Until(
                {&a}, [&] { return a.IsMyTurn() || a.isOver || a.gameOver.has_game(); }, 1);
            Compare({&a});
            // A fatal failure inside a helper returns only from that helper, so the test has to
            // stop itself.
            if (HasFatalFailure()) return;
            if (a.isOver) {
                layoffs += a.settle.fixed_group_size();
                const auto& dead = a.settle.is_own_jiesuan() ? a.settle.op_dead() : a.settle.own_dead();
                for (auto& layoff : a.settle.fixed_group()) EXPECT_THAT(dead.cards(), testing::Contains(layoff.data()));
                continue;
            }
            if (!a.IsMyTurn()) continue;
            a.Pick(chance() % 2);
            if (a.cards.size() == 11) a.Discard(a.cards[chance() % 11]);
        }
        all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(a.role, 100)); });
    }
    // Without some layoffs in the forty games the check of the dead cards above would prove
    // nothing.
    EXPECT_GT(layoffs, 5);
}

}  // namespace
}  // namespace cr::standin
