/*
 * Plays whole rounds of 13-card rummy through simulated clients and a host whose clock the tests
 * move on, and compares what the clients heard with the gold that moved. A typical test seats its
 * players, lets Until pass the time up to the turn it wants, makes the moves and then checks the
 * settlement or the balances. Think gives a test the groups and the discard for a hand, and Luck
 * gives a player a hand that can soon be shown.
 */
#include "contracts/role_compete.pb.h"
#include "standin/rummy_test.h"

namespace cr::standin {
namespace {

using Rummy13Test = RummyTest;

// Three players cover three ways through a round: a drops, b shows a hand and c declares after it.
// The deal doesn't settle in advance whose turn comes first, so the test allows for each order.
TEST_F(Rummy13Test, PointsAWholeRound) {
    Crowd(0);
    Player a(*this, "a"), b(*this, "b"), c(*this, "c");
    a.SitDown(), b.SitDown(), c.SitDown();
    Luck(b);
    Until({&a, &b, &c}, [&] { return a.begin.cards_size() == 13; });
    Compare({&a, &b, &c});

    // Whoever is on turn before b: one drops at once, all others as b declares.
    const int64_t gold = GetGold(b), point = a.match.game_detail().point2glod();
    // The sum over all three shows later that only the commission left the table.
    const int64_t all3 = GetGold(a) + gold + GetGold(c);
    Until({&a, &b, &c}, [&] { return a.IsMyTurn() || b.IsMyTurn() || c.IsMyTurn(); });
    // Neither a discard nor a show is allowed before a card is picked, so both count as refusals
    // whoever is on turn.
    a.Discard(a.cards[0]);
    a.Declare(a.cards[0], {});
    EXPECT_EQ(a.refused, 2) << "without a picked card";
    a.Drop();
    // State 1 is dropped, state 2 only marked to drop when the turn comes.
    EXPECT_EQ(a.dropState, a.turn.id() == a.role ? 1 : 2);
    Until({&a, &b, &c}, [&] { return b.IsMyTurn() || c.IsMyTurn(); });
    if (c.IsMyTurn()) {
        c.Pick(0);
        EXPECT_EQ(c.cards.back(), c.turn.pilecard());
        EXPECT_EQ(b.turn.pilecard(), -1) << "nobody else knows";
        c.Pick(0);
        EXPECT_EQ(c.refused, 1) << "one card a turn";
        c.Discard(c.cards.back());
    }
    Until({&a, &b, &c}, [&] { return b.IsMyTurn() && a.dropState == 1; });
    b.Pick(0);
    auto hand = b.Think();
    auto wrong = hand.groups;
    // Same cards, but two groups spoiled by one exchange, so the hand is complete yet can't be
    // shown.
    std::swap(wrong[0][0], wrong[1][0]);
    b.Declare(hand.discard, wrong);
    EXPECT_EQ(b.refused, 1);
    EXPECT_FALSE(b.isShown);
    b.Declare(hand.discard, hand.groups);
    ASSERT_TRUE(b.isShown);
    // Sent after the show, this order must not replace the declared one; the settlement is
    // compared with it below.
    gin::game::UploadCard late;
    WriteGroups(wrong, late.mutable_groups());
    b.game->Send(CMD_C2S_GAME_UPLOAD_CARD, late);
    Compare({&a, &b, &c});

    Until({&a, &b, &c}, [&] { return c.heard[CMD_S2C_GAME_DECLARE_TURN]; });
    // A losing declaration throws no card, so the first argument is -1.
    c.Declare(-1, c.Think().groups);
    EXPECT_EQ(c.heard[CMD_S2C_GAME_DECLARE], 1);
    Until({&a, &b, &c}, [&] { return b.isOver; });
    EXPECT_EQ(b.over.winerid(), b.role);
    EXPECT_EQ(ReadGroups(b.GetSettle().groups()), hand.groups) << "as they were declared";
    EXPECT_EQ(a.GetSettle().misc(), 20);
    EXPECT_EQ(a.GetSettle().gold(), -20 * point);
    // Prize and commission together are all that was paid in: with 20 and, say, 30 points, 50
    // times the point value.
    EXPECT_EQ(b.over.totalwin() + b.over.commistion(), (20 + c.GetSettle().misc()) * point);
    EXPECT_EQ(GetGold(b) - gold, b.over.totalwin());
    EXPECT_EQ(GetGold(a) + GetGold(b) + GetGold(c), all3 - b.over.commistion());
    EXPECT_EQ(b.GetSettle().totalmoney(), GetGold(b));

    a.game->Send(CMD_C2S_GAME_PRE_ROUND_HISTORY, gin::game::PreRoundHistory());
    Until({&a, &b, &c}, [&] { return a.heard[CMD_S2C_GAME_PREPARE_NEXT_ROUND] && a.begin.round() == 2; });
    EXPECT_EQ(a.heard[CMD_S2C_GAME_PRE_ROUND_HISTORY], 1);
}

// Here b never moves: the clock picks and throws for it in each turn. The throw must be the
// surplus card, so a finished hand still costs nothing after three turns.
TEST_F(Rummy13Test, WhoseTimeRunsOutKeepsAReadyHand) {
    Crowd(0);
    Player a(*this, "a"), b(*this, "b");
    a.SitDown(), b.SitDown();
    Luck(b);
    Until({&a, &b}, [&] { return b.begin.cards_size() == 13; });
    for (int turn = 0; turn < 3; ++turn) {
        Until({&a, &b}, [&] { return b.IsMyTurn(); });
        Until({&a, &b}, [&] { return a.IsMyTurn(); });
        EXPECT_EQ(b.Think().cost, 0);
        a.Pick(0);
        a.Discard(a.cards.back());
    }
}

/// Slow, but there: who arranges the hand, or takes a card, and lets the time run out before the discard.
TEST_F(Rummy13Test, AnyMoveShowsThatOneIsThere) {
    Crowd(0);
    Player a(*this, "a"), b(*this, "b");
    a.SitDown(), b.SitDown();
    for (int turn = 0; turn < 10; ++turn) {
        Until({&a, &b}, [&] { return a.IsMyTurn(); });
        // Five turns with only a new order of cards, then five with only a pick; each time the
        // discard is left to the clock.
        turn < 5 ? a.Arrange() : a.Pick(0);
        Until({&a, &b}, [&] { return b.IsMyTurn(); });
        b.Pick(0);
        b.Discard(b.cards.back());
    }
    EXPECT_EQ(a.heard[CMD_S2C_GAME_CHANGE_TRUSTEESHIP], 0);
}

// Here a makes no move at all. The loop stops once two discards have been forced on a, and b then
// shows, so that a's declaration runs out as well; that must not count as a further miss.
TEST_F(Rummy13Test, WhoLetsTheTableDeclareMissesNoTurn) {
    Crowd(0);
    Player a(*this, "a"), b(*this, "b");
    a.SitDown(), b.SitDown();
    Luck(b);
    for (;;) {
        Until({&a, &b}, [&] { return b.IsMyTurn(); });
        b.Pick(0);
        if (a.heard[CMD_S2C_GAME_FORCE_DISCARD] == 2) break;
        b.Discard(b.cards.back());
    }
    const auto hand = b.Think();
    b.Declare(hand.discard, hand.groups);
    Until({&a, &b}, [&] { return b.isOver; });
    EXPECT_EQ(a.heard[CMD_S2C_GAME_CHANGE_TRUSTEESHIP], 0);
}

// The table closes between the show and the other's declaration, before the timers that would
// settle the round have run, so the payment must come from the closing itself.
TEST_F(Rummy13Test, AShownHandHasWonAlsoWhenTheServersEnd) {
    Crowd(0);
    Player a(*this, "a"), b(*this, "b");
    a.SitDown(), b.SitDown();
    Luck(b);
    Until({&a, &b}, [&] { return a.IsMyTurn() || b.IsMyTurn(); });
    if (a.IsMyTurn()) {
        a.Pick(0);
        a.Discard(a.cards.back());
        Until({&a, &b}, [&] { return b.IsMyTurn(); });
    }
    const int64_t mine = GetGold(b), theirs = GetGold(a);
    b.Pick(0);
    const auto hand = b.Think();
    b.Declare(hand.discard, hand.groups);
    ASSERT_TRUE(b.isShown);
    all->GetHost().Do([&] { all->GetTables().CloseForMaintenance(""); });
    EXPECT_GT(GetGold(b), mine);
    EXPECT_LT(GetGold(a), theirs);
}

TEST_F(Rummy13Test, WhoLeavesPaysAndTheLastOneWins) {
    Crowd(0);
    Player a(*this, "a"), b(*this, "b");
    a.SitDown(), b.SitDown();
    Until({&a, &b}, [&] { return a.IsMyTurn() || b.IsMyTurn(); });
    Player& on = a.IsMyTurn() ? a : b;
    Player& other = a.IsMyTurn() ? b : a;
    // Having picked once raises the price of leaving from 20 points to 40.
    on.Pick(0);
    on.Arrange();
    // Gone for a moment: the hand is as it was, in the order last sent.
    on.game.reset();
    // Emptied so that the 14 cards found below can only come from the table.
    on.cards.clear();
    on.Sit();
    on.Listen();
    EXPECT_EQ(on.cards.size(), 14u);
    EXPECT_TRUE(on.IsMyTurn());
    EXPECT_EQ(on.heard[CMD_S2C_GAME_FORCE_UPDATE_CARD], 1);
    Compare({&a, &b});

    const int64_t gold = GetGold(on), point = a.match.game_detail().point2glod();
    on.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
    Until({&other}, [&] { return other.isOver; });
    EXPECT_EQ(GetGold(on), gold - 40 * point);
    EXPECT_EQ(other.over.winerid(), other.role);
    // The 40 points that the leaver paid, less 5 per cent: 38.
    EXPECT_EQ(other.over.totalwin(), 38 * point);
}

/// Nobody pays for a round that never comes; nor does a host whose time for private tables is used up, and whom his
/// client sends home.
TEST_F(Rummy13Test, WhoLeavesAfterTheAnnouncementPaysForTheRoundThatComes) {
    Crowd(0);
    struct Case {
        int game;
        // The flag comes tells whether the announced round is dealt. It is with two players left,
        // and isn't once the second leaves too.
        bool isPrivate, comes, isTimeUp = false;
    };
    for (const Case c : {Case{2, false, true},
                         {2, false, false},
                         {5, false, true},
                         {5, false, false},
                         {2, true, true},
                         {2, true, false},
                         {2, true, true, true}}) {
        SCOPED_TRACE(
            fmt::format("game {}, private: {}, comes: {}, time is up: {}", c.game, c.isPrivate, c.comes, c.isTimeUp));
        Player first(*this, "a", c.game), second(*this, "b", c.game), last(*this, "c", c.game);
        first.SitDown(c.isPrivate);
        const int64_t table = c.isPrivate ? first.match.gameid() : 0;
        second.SitDown(table), last.SitDown(table);
        if (c.isPrivate) first.game->Send(CMD_C2S_GAME_PRIVATE_GAME_BEGIN, gin::game::PrivateGameBegin());
        Until({&first, &second, &last}, [&] { return last.heard[CMD_S2C_GAME_NOTIFY_BEGIN]; });
        const int64_t gold = GetGold(first), others = GetGold(second), bet = first.match.game_detail().point2glod();
        // Nothing if the host's time is used up, the entry in a pool, and otherwise a first drop
        // of 20 points.
        const int64_t price = c.isTimeUp ? 0 : c.game == 5 ? bet : 20 * bet;
        all->GetHost().Do([&] {
            auto host = *all->GetPlayers().Find(first.role);
            if (c.isTimeUp) host.set_room_time(static_cast<int32_t>(all->GetHost().GetDate()));
            all->GetPlayers().Save(host);
        });
        first.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
        Until({&last}, [&] { return last.heard[CMD_S2C_GAME_RIVAL_LEAVE]; });
        EXPECT_EQ(GetGold(first), gold - price);
        // With only one player left the round can't begin, and what the first paid must come back.
        if (!c.comes) second.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
        Until({&last}, [&] { return last.heard[CMD_S2C_GAME_RIVAL_LEAVE] == (c.comes ? 1 : 2); });
        all->GetHost().Advance(5);
        last.Listen();
        EXPECT_EQ(last.heard[CMD_S2C_GAME_BEGIN], c.comes);
        EXPECT_EQ(last.heard[CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE], c.isPrivate && !c.comes);
        EXPECT_EQ(GetGold(first), c.comes ? gold - price : gold);
        if (!c.comes) EXPECT_EQ(GetGold(second), others);
        GetTruth();
        last.game.reset(), second.game.reset();
        all->GetHost().Do([&] { all->GetTables().CloseForMaintenance(""); });
    }
}

TEST_F(Rummy13Test, WhoLeavesWithThePilesOnlyCardLeavesAnother) {
    Crowd(0);
    Player a(*this, "a"), b(*this, "b"), c(*this, "c");
    a.SitDown(), b.SitDown(), c.SitDown();
    auto whose = [&]() -> Player* {
        for (Player* p : {&a, &b, &c})
            if (p->IsMyTurn()) return p;
        return nullptr;
    };
    Until({&a, &b, &c}, [&] { return whose() != nullptr; });
    Player& first = *whose();
    // The pile's first card is all it holds, so this pick empties it, and leaving takes that card
    // out of play.
    first.Pick(1);
    ASSERT_EQ(first.cards.size(), 14u) << "a joker, which nobody may take";
    first.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
    // Forgets the old turn, or the search could find the player who has left.
    first.turn.Clear();
    Until({&a, &b, &c}, [&] { return whose() != nullptr; });
    Player& next = *whose();
    next.Pick(1);
    ASSERT_EQ(next.cards.size(), 14u);
    // The table has put a card from the stock on the pile, and it is the one shown with the turn.
    EXPECT_EQ(next.cards.back(), next.turn.upcard());
}

TEST_F(Rummy13Test, APrivateTablesNumberTellsNothingOfTheNext) {
    Player a(*this, "a"), b(*this, "b");
    a.SitDown(1), b.SitDown(1);
    // Ids lie between 2 to the 52nd and 2 to the 53rd, up to which a double holds each whole
    // number exactly.
    for (const int64_t id : {a.match.gameid(), b.match.gameid()}) {
        EXPECT_GT(id, int64_t{1} << 52) << "public tables count up from 1";
        EXPECT_LT(id, int64_t{1} << 53) << "scripts keep it whole";
    }
    EXPECT_GT(std::abs(a.match.gameid() - b.match.gameid()), 1'000'000);
}

TEST_F(Rummy13Test, AHostWhoLeavesPaysBeforeTheTableEnds) {
    Player host(*this, "host"), guest(*this, "guest");
    host.SitDown(1), guest.SitDown(host.match.gameid());
    gin::game::PrivateGameBegin start;
    start.set_game_id(host.match.gameid());
    host.game->Send(CMD_C2S_GAME_PRIVATE_GAME_BEGIN, start);
    // Nobody has picked yet, so leaving costs 20 points, of which the guest gets 19 after the
    // share of 5 per cent.
    Until({&host, &guest}, [&] { return host.IsMyTurn() || guest.IsMyTurn(); });
    const int64_t lost = GetGold(host), gold = GetGold(guest), point = host.match.game_detail().point2glod();
    host.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
    Until({&guest}, [&] { return guest.isOver; });
    EXPECT_EQ(GetGold(host), lost - 20 * point);
    EXPECT_EQ(GetGold(guest), gold + 19 * point);
    EXPECT_EQ(guest.heard[CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE], 0) << "the result is being seen";
    Until({&guest}, [&] { return guest.heard[CMD_S2C_GAME_PRIVATE_GAME_HOST_LEAVE]; });
    EXPECT_EQ(GetGold(guest), gold + 19 * point);
}

TEST_F(Rummy13Test, PoolIsPlayedToItsEnd) {
    Crowd(0);
    Player a(*this, "a", 5), b(*this, "b", 5), late(*this, "late", 5);
    a.SitDown(), b.SitDown();
    const int64_t before = GetGold(a), bet = a.match.game_detail().point2glod();
    Until({&a, &b}, [&] { return a.begin.round() == 1; });
    EXPECT_EQ(GetGold(a), before - bet);
    EXPECT_EQ(a.begin.jackpot(), bet * 2 * 95 / 100);
    // A pool that has taken its entries admits nobody, so the third player lands at another table.
    late.Match();
    EXPECT_NE(late.match.gameid(), a.match.gameid());
    // The bound on rounds ends the loop if the pool should fail to finish.
    while (!b.pool.big_settle() && b.begin.round() < 9) {
        const int round = b.begin.round();
        Until({&a, &b}, [&] { return a.IsMyTurn() || b.IsMyTurn(); });
        // Dropping before any pick costs b 20 points a round. Five rounds make 100, one short of
        // the limit, and the sixth makes 120, which puts b out.
        b.Drop();
        Until({&a, &b}, [&] { return b.isOver && b.heard[CMD_S2C_GAME_POOL_UPDATE] == round; });
        EXPECT_EQ(b.pool.point(), 20 * round);
        if (!b.pool.big_settle()) Until({&a, &b}, [&] { return b.begin.round() > round; });
    }
    EXPECT_EQ(b.begin.round(), 6);
    EXPECT_EQ(a.pool.winer_id(), a.role);
    EXPECT_EQ(GetGold(a), before - bet + a.pool.winmoney());
    EXPECT_EQ(a.pool.winmoney(), a.begin.jackpot()) << "the page tells the prize that the table has named";
    EXPECT_EQ(b.Match(), eDone);
    EXPECT_NE(b.match.gameid(), a.match.gameid()) << "free for the next pool";
}

// With 20 points b is far from 101, but leaving while no round runs makes a the only one still in,
// and the whole jackpot goes to a.
TEST_F(Rummy13Test, WhoLeavesAPoolBetweenRoundsLosesIt) {
    Crowd(0);
    Player a(*this, "a", 5), b(*this, "b", 5);
    a.SitDown(), b.SitDown();
    Until({&a, &b}, [&] { return a.IsMyTurn() || b.IsMyTurn(); });
    b.Drop();
    Until({&a, &b}, [&] { return b.isOver; });
    b.game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
    Until({&a}, [&] { return a.pool.big_settle(); });
    EXPECT_EQ(a.pool.winmoney(), a.begin.jackpot());
}

TEST_F(Rummy13Test, TheTournamentIsForChipsAgainstOne) {
    Player a(*this, "a", 100);
    EXPECT_EQ(a.Match(), eNotAllowed) << "not signed up";
    gin::role::PrixSignUpC2S sign;
    sign.set_gametype(100);
    a.lobby.Ask(CMD_C2S_ROLE_PRIX_SIGNUP, sign, CMD_S2C_ROLE_PRIX_SIGNUP);
    all->Control("tournament game");
    a.SitDown();
    // The result is in chips, starting from 10,000, and the gold of the account must not move.
    const int64_t gold = GetGold(a), chips = 10'000;
    Luck(a);
    Until({&a}, [&] { return a.IsMyTurn() || a.isOver; });
    if (!a.isOver) {
        a.Pick(0);
        const auto hand = a.Think();
        a.Declare(hand.discard, hand.groups);
    }
    Until({&a}, [&] { return a.isOver; });
    EXPECT_EQ(a.over.settles_size(), 2);
    EXPECT_EQ(a.GetSettle().totalmoney(), chips + a.over.totalwin());
    EXPECT_EQ(GetGold(a), gold);
    // The rival takes part in the tournament too. With less than all others, there is no place among the best twenty.
    const auto& rival = a.over.settles(a.over.settles(0).id() == a.role ? 1 : 0);
    gin::role::PrixRankS2C ranking;
    ASSERT_TRUE(a.lobby.Ask(CMD_C2S_ROLE_PRIX_RANK, sign, CMD_S2C_ROLE_PRIX_RANK).Read(ranking));
    const auto place = std::ranges::find(ranking.toprank(), rival.id(), [](auto& r) { return r.role(); });
    EXPECT_TRUE(place == ranking.toprank().end());
    EXPECT_EQ(ranking.toprank_size(), 20);
    EXPECT_EQ(ranking.myrank().scores(), a.GetSettle().totalmoney());
    EXPECT_EQ(a.Match(), eDone);
}

TEST_F(Rummy13Test, TheTournamentWaitsForTablesThatBeganInTime) {
    Player a(*this, "a", 100);
    gin::role::PrixSignUpC2S sign;
    sign.set_gametype(100);
    a.lobby.Ask(CMD_C2S_ROLE_PRIX_SIGNUP, sign, CMD_S2C_ROLE_PRIX_SIGNUP);
    all->Control("tournament game");
    all->GetHost().Advance(1500 - 181);
    a.SitDown();
    for (int turn = 0; turn < 12; ++turn) {  // for longer than three minutes
        Until({&a}, [&] { return a.IsMyTurn() || a.isOver; });
        if (a.isOver) break;
        // One second short of the 20 that a turn lasts. Twelve of these are 228 seconds, more than
        // the 181 held back above.
        all->GetHost().Advance(19);
        a.Pick(0);
        a.Discard(a.cards.back());
    }
    EXPECT_EQ(a.Match(), eDone) << "the round still runs";
    a.Drop();
    Until({&a}, [&] { return a.isOver; });
    EXPECT_LT(a.GetSettle().totalmoney(), 10'000);
    all->GetHost().Advance(2);
    gin::role::PrixRankS2C ranking;
    ASSERT_TRUE(a.lobby.Ask(CMD_C2S_ROLE_PRIX_RANK, sign, CMD_S2C_ROLE_PRIX_RANK).Read(ranking));
    EXPECT_EQ(ranking.myrank().scores(), a.GetSettle().totalmoney());
}

TEST_F(Rummy13Test, SimplePlayersLetEverybodyPlay) {
    struct Watcher : Player {
        using Player::Player;
        // The base class reads the frame first, so the turn already names the new player when it
        // is counted.
        void Hear(const Frame& f) override {
            Player::Hear(f);
            if (f.id == CMD_S2C_GAME_BEGIN) turns.clear();
            if (f.id == CMD_S2C_GAME_TURN) ++turns[turn.id()];
        }
        std::map<std::string, int> turns;
    };
    Crowd(1);
    Watcher a(*this, "a");
    a.SitDown();
    for (int round = 1; round <= 40; ++round) {
        Until({&a}, [&] { return a.IsMyTurn() || a.isShown || a.isOver; });
        while (!a.isShown && !a.isOver) {
            if (a.IsMyTurn()) {
                a.Pick(0);
                a.Discard(a.cards.back());
            }
            all->GetHost().Advance(0.5);
            a.Listen();
        }
        // Here a only picks and throws, and still must get two turns in each round before a simple
        // player wins.
        EXPECT_GE(a.turns[a.role], 2) << round;
        Until({&a}, [&] { return !a.isOver && !a.isShown; });
    }
}

/// Players who do anything, among simple ones: nothing gets lost, and rounds end.
TEST_F(Rummy13Test, NoCardAndNoCoinIsEverLost) {
    Crowd(2);
    // The fixed seed gives the same sequence of numbers in every run, so a failure can be
    // repeated.
    std::mt19937 chance(7);
    auto below = [&](int n) { return static_cast<int>(chance() % n); };
    Player a(*this, "a"), b(*this, "b");
    a.SitDown(), b.SitDown();
    int rounds = 0, won = 0;
    auto isGone = [](Player& p) {
        return p.heard[CMD_S2C_GAME_QUIT] || p.heard[CMD_S2C_GAME_TRUSTEESHIP_QUIT] ||
               p.heard[CMD_S2C_GAME_NO_ENOUGH_MONEY] || p.heard[CMD_S2C_GAME_MATCH_TIMEOUT];
    };
    while (rounds < 200) {
        for (Player* p : {&a, &b}) {
            if (!below(300)) p->game->Send(CMD_C2S_GAME_QUIT, gin::game::Quit());
            if (!below(60)) p->game.reset();
            // Sit runs only without a connection; an error means that the table gave the seat up
            // in the meantime.
            const bool isRefused = !p->game && p->Sit().error;  // sent home meanwhile
            p->Listen();
            if (isRefused || isGone(*p)) {
                if (GetGold(*p) < 5000) all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(p->role, 5000)); });
                p->heard.clear();
                p->SitDown();
                p->Listen();
            }
            if (p->isOver) {
                // Counted for each player, so a round that both finish at one table counts twice.
                ++rounds;
                if (below(2)) Luck(*p);
                won += p->over.winerid() == p->role;
                p->isOver = false;
            }
            if (!below(40)) p->Drop();
            // A declaration without cards is sent at any moment, also out of turn, and must do no
            // harm. While hands are being declared it passes, and the groups the table knows are
            // used.
            if (!below(20)) p->Declare(-1, {});
            // In one step of ten the player stays idle even on turn, which can leave the move to
            // the clock.
            if (!p->IsMyTurn() || !below(10)) continue;
            if (p->cards.size() == 13) p->Pick(below(2));
            if (p->cards.size() != 14) continue;
            const auto hand = p->Think();
            if (!hand.cost || !below(10)) p->Declare(hand.discard, hand.groups);
            if (p->IsMyTurn()) p->Discard(below(3) ? hand.discard : p->cards[below(14)]);
        }
        for (Player* p : {&a, &b}) p->Listen();
        // Checked after each step, not only at the end, so a lost card shows up close to the move
        // that lost it.
        Compare({&a, &b});
        if (HasFatalFailure()) return;
        all->GetHost().Advance(0.5 + below(4));
    }
    EXPECT_GT(won, 10);
    EXPECT_LT(won, 190);
}

}  // namespace
}  // namespace cr::standin
