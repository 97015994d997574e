/*
 * Plays Teen Patti through clients at a real table object and checks how its hands rank. Patti
 * turns the frames it hears into fields; the tests send moves through it, then wait with Until or
 * Listen before they read those fields. The frame that begins a round clears what belongs to the
 * old one, so a wait often asks for !isOver first, to be sure the next round is there. The fixture
 * starts with no simple players, and one test brings in four to play against.
 */
#include "contracts/game_teenpatti.pb.h"
#include "standin/patti_hand.h"
#include "standin/table_test.h"

namespace cr::standin {
namespace {

TEST(PattiHandTest, EachHandBeatsTheNext) {
    constexpr int A = 1, J = 11, Q = 12, K = 13;
    auto card = [](int suit, int rank) { return GinVodiUtil::SuitRank2Value(suit, rank); };
    const std::vector<std::pair<std::array<int, 3>, int>> kHands[] = {
        // Ranks and in how many suits, best first.
        {{{A, A, A}, 3}, {{K, K, K}, 3}, {{2, 2, 2}, 3}},
        {{{Q, A, K}, 1}, {{2, A, 3}, 1}, {{K, J, Q}, 1}, {{2, 3, 4}, 1}},
        {{{Q, A, K}, 3}, {{2, A, 3}, 3}, {{K, J, Q}, 3}, {{2, 3, 4}, 3}},
        {{{A, K, J}, 1}, {{A, K, 2}, 1}, {{5, 3, 2}, 1}},
        {{{A, A, 2}, 3}, {{K, A, K}, 3}, {{Q, K, K}, 3}, {{2, 3, 2}, 3}},
        {{{A, K, J}, 3}, {{2, A, K}, 3}, {{K, Q, 10}, 3}, {{5, 3, 2}, 3}},
    };
    // Kept through both loops, so the first hand of a row is also compared with the last of the
    // row before: Q-A-K in one suit must lose to three twos. The type counts down from 5 to 0 over
    // the six rows.
    std::optional<PattiHand> last;
    int type = 5;
    for (auto& hands : kHands) {
        for (auto& [r, suits] : hands) {
            // With 3 suits the cards get suits 1, 2 and 3, so equal ranks are still different
            // cards; with 1 they share suit 1.
            const PattiHand hand(std::array{card(1, r[0]), card(suits > 1 ? 2 : 1, r[1]), card(suits, r[2])});
            SCOPED_TRACE(testing::PrintToString(r));
            EXPECT_EQ(hand.type, type);
            if (last) {
                EXPECT_TRUE(hand < *last && hand.GetRank() < last->GetRank());
            }
            last = hand;
        }
        --type;
    }
}

/// Hears the table, and plays at it.
struct Patti : TableClient {
    using TableClient::TableClient;
    void Hear(const Frame& f) override {
        if (f.id == CMD_S2C_GAME_BEGIN_TEENPATTI) {
            // raise, end and missed aren't cleared here and may still tell of an earlier round, so
            // wait for their frame before reading them. compared has to be cleared, as tests ask
            // whether it has a winner at all.
            begin = Read<gin::game::GemeBegin>(f);
            isOver = isAsked = false;
            hands.clear();
            turn.clear();
            compared.Clear();
        }
        if (f.id == CMD_S2C_GAME_ROUND_TEENPATTI) turn = Read<gin::game::RoundTeenPatti>(f).role();
        if (f.id == CMD_S2C_GAME_SHOWASK) isAsked = true;
        if (f.id == CMD_S2C_GAME_TIMEOUT) missed = Read<gin::game::RoundTimeOutRsp>(f).count();
        // Keyed by role, so hands.size() is the number of players whose cards this client was
        // shown: its own, and others once they are revealed.
        if (f.id == CMD_S2C_GAME_MING_CARD_POCKER) ++hands[role];
        if (f.id == CMD_S2C_GAME_GET_POKER) ++hands[Read<gin::game::RetPoker>(f).role()];
        if (f.id == CMD_S2C_GAME_RAISE) raise = Read<gin::game::RetRaise>(f);
        if (f.id == CMD_S2C_GAME_RATIO_CARD) compared = Read<gin::game::RetRatioCard>(f);
        if (f.id == CMD_S2C_GAME_TEENPATTI_END) {
            end = Read<gin::game::AllRolePockers>(f);
            isOver = true;
        }
    }
    // turn still holds the last role named when a round ends, hence the second condition.
    bool IsTurn() const { return turn == role && !isOver; }
    void See() { Do(CMD_C2S_GAME_IS_WATCH, gin::common::EmptyMessage()); }
    void Pack() { Do(CMD_C2S_GAME_DROP_CUR_ROUND, gin::common::EmptyMessage()); }
    void Bet(int multiple = 1) {
        gin::game::Raise bet;
        bet.set_role(role);
        bet.set_multiple(multiple);
        Do(CMD_C2S_GAME_RAISE, bet);
    }
    void Show(int multiple = 1) {
        gin::game::RatioCard show;
        show.set_multiple(multiple);
        Do(CMD_C2S_GAME_RATIO_CARD, show);
    }
    void Agree(bool isYes) {
        gin::game::AgreeStatua answer;
        answer.set_status(isYes);
        Do(CMD_C2S_GAME_SHOWASK, answer);
    }

    gin::game::GemeBegin begin;
    gin::game::RetRaise raise;
    gin::game::RetRatioCard compared;
    gin::game::AllRolePockers end;
    std::string turn;
    std::map<std::string, int> hands;
    bool isOver = false, isAsked = false;
    int missed = 0;
};

class TeenPattiTest : public TableTest {
protected:
    TeenPattiTest() { Crowd(0); }
};

TEST_F(TeenPattiTest, WhoStaysInTakesThePotAndAShowDecides) {
    Patti a(*this, "a", 0), b(*this, "b", 0);
    a.SitDown(), b.SitDown();
    const int64_t gold = GetGold(a) + GetGold(b);
    Until({&a, &b}, [&] { return a.IsTurn() || b.IsTurn(); });
    EXPECT_EQ(a.begin.prizepool(), 20);
    Patti *first = a.IsTurn() ? &a : &b, *second = first == &a ? &b : &a;
    second->Bet();
    first->Bet(3);
    EXPECT_EQ(first->refused + second->refused, 2) << "not their turn, not a bet";
    first->Bet(2);
    EXPECT_EQ(first->raise.gold(), 20);
    second->See();
    EXPECT_EQ(first->hands.size(), 0u);
    second->Bet();
    EXPECT_EQ(second->raise.gold(), 40) << "twice what the other paid unseen";
    first->Pack();
    // The pack was sent through the other client, so this one must fetch its frames before its end
    // can be read.
    second->Listen();
    EXPECT_EQ(first->end.winer(), second->role);
    EXPECT_EQ(first->end.packers_size(), 0) << "nobody has paid to see it";
    EXPECT_EQ(second->end.packers_size(), 1);
    // The pot was 20 at the start, then 20 and 40 came in: 80, of which a twentieth is kept.
    EXPECT_EQ(gold - GetGold(a) - GetGold(b), 4) << "the house's share";

    // With the lucky cards a wins the show whichever of the two asks for it.
    Luck(a);
    Until({&a, &b}, [&] { return !a.isOver && (a.IsTurn() || b.IsTurn()); });
    (a.IsTurn() ? a : b).Show();
    Until({&a, &b}, [&] { return a.isOver; });
    EXPECT_EQ(a.hands.size(), 2u);
    EXPECT_EQ(a.compared.winer(), a.role);
    EXPECT_EQ(b.end.packers_size(), 2);
    GetTruth();
}

/// They bring just what the smallest table asks for.
TEST_F(TeenPattiTest, ALostRoundSendsNoNewcomerHomeFromAGemTable) {
    Patti a(*this, "a", 101), b(*this, "b", 101);
    a.SitDown(), b.SitDown();
    // Whoever has the turn packs at once, so no bets are added. With two players and three rounds,
    // one of them loses at least twice.
    for (int round = 0; round < 3; ++round) {
        Until({&a, &b}, [&] { return !a.isOver && (a.IsTurn() || b.IsTurn()); });
        (a.IsTurn() ? a : b).Pack();
        Until({&a, &b}, [&] { return a.isOver; });
    }
    EXPECT_EQ(a.heard[CMD_S2C_GAME_NO_ENOUGH_MONEY] + b.heard[CMD_S2C_GAME_NO_ENOUGH_MONEY], 0);
}

TEST_F(TeenPattiTest, WhoHasWonMayLeaveAtOnce) {
    Patti a(*this, "a", 0), b(*this, "b", 0);
    a.SitDown(), b.SitDown();
    Luck(a);
    const int64_t gold = GetGold(a);
    Until({&a, &b}, [&] { return a.IsTurn() || b.IsTurn(); });
    (a.IsTurn() ? a : b).Show();
    // The wait must stop after the comparison was told but before the round's end is, which the
    // check of isOver below confirms.
    Until(
        {&a, &b}, [&] { return a.compared.has_winer(); }, 0.1);
    EXPECT_FALSE(a.isOver);
    a.Do(CMD_C2S_GAME_QUIT, gin::game::Quit());
    // No further waiting: a's leaving must end the round for b at once, and the prize must reach a
    // although a has gone.
    b.Listen();
    EXPECT_TRUE(b.isOver);
    EXPECT_GT(GetGold(a), gold);
}

TEST_F(TeenPattiTest, APaidShowIsDecidedWhateverEnds) {
    for (const bool isCompared : {false, true}) {
        // Other names for each pass, so the second doesn't go on with players whose table was
        // closed under them.
        Patti a(*this, isCompared ? "a" : "c", 0), b(*this, isCompared ? "b" : "d", 0);
        a.SitDown(), b.SitDown();
        Luck(a);
        const int64_t gold = GetGold(a);
        Until({&a, &b}, [&] { return a.IsTurn() || b.IsTurn(); });
        (a.IsTurn() ? a : b).Show();
        // One pass closes the tables right after the show is paid, the other once its result has
        // been told. a holds the lucky cards and must be paid in both.
        if (isCompared)
            Until(
                {&a, &b}, [&] { return a.compared.has_winer(); }, 0.1);
        all->GetHost().Do([&] { all->GetTables().CloseForMaintenance("Back soon"); });
        EXPECT_GT(GetGold(a), gold);
    }
}

TEST_F(TeenPattiTest, ASideShowIsAskedAnsweredAndForgotten) {
    Patti all3[] = {{*this, "a", 0}, {*this, "b", 0}, {*this, "c", 0}};
    auto& [a, b, c] = all3;
    a.SitDown(), b.SitDown(), c.SitDown();
    // eAskedLeaves has to stay last: nobody sits down again within the loop, and later answers
    // would lack a player.
    enum { eYes, eNo, eSilence, eAskedLeaves, eEnd };
    for (int answer = eYes; answer != eEnd; ++answer) {
        SCOPED_TRACE(answer);
        Until({&a, &b, &c}, [&] { return !a.isOver && (a.IsTurn() || b.IsTurn() || c.IsTurn()); });
        Patti& asker = a.IsTurn() ? a : b.IsTurn() ? b : c;
        // Turns go a, b, c, so a asks c, b asks a and c asks b.
        Patti& other = &asker == &a ? c : &asker == &b ? a : b;  // who sits before
        asker.See();
        const int refused = asker.refused;
        asker.Show();
        EXPECT_EQ(asker.refused, refused + 1) << "the other plays blind";
        other.See();
        asker.Show();
        other.Listen();
        ASSERT_TRUE(other.isAsked);
        // Cleared so that the wait below ends with a newly told turn, not with the one that asker
        // already had.
        asker.turn.clear();
        asker.Bet();
        EXPECT_EQ(asker.refused, refused + 2) << "one thing at a time";
        if (answer < eSilence) other.Agree(answer == eYes);
        if (answer == eAskedLeaves) other.Do(CMD_C2S_GAME_QUIT, gin::game::Quit());
        Until({&a, &b, &c}, [&] { return !asker.turn.empty(); });
        // The asker has seen its own cards; a yes adds the other's, while no, silence and leaving
        // add none.
        EXPECT_EQ(asker.hands.size(), answer == eYes ? 2u : 1u);
        EXPECT_EQ(asker.compared.has_winer(), answer == eYes);
        for (Patti& p : all3) {
            // Here the other lets a real turn run out as well. A count of 1 shows that the
            // unanswered question wasn't counted.
            if (p.IsTurn() && &p == &other && answer == eSilence) {
                Until({&a, &b, &c}, [&] { return p.missed > 0; });
                EXPECT_EQ(p.missed, 1) << "who doesn't answer misses no turn";
            } else if (p.IsTurn()) {
                p.Pack();
            }
            Until({&a, &b, &c}, [&] { return asker.isOver || a.IsTurn() || b.IsTurn() || c.IsTurn(); });
        }
        // The turn may have started with b or c, so one pass in seat order can leave somebody who
        // hasn't packed yet.
        for (Patti& p : all3)
            if (p.IsTurn()) p.Pack();
        Until({&a, &b, &c}, [&] { return asker.isOver; });
        GetTruth();
    }
}

TEST_F(TeenPattiTest, SimplePlayersEndTheirRoundsAndCanBeBeaten) {
    Crowd(4);
    Patti a(*this, "a", 0);
    a.SitDown();
    all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(a.role, 90'000)); });
    int won = 0, lost = 0;
    for (int round = 0; round < 100; ++round) {
        Until({&a}, [&] { return a.IsTurn() || a.isOver; });
        if (a.IsTurn()) {
            // hands is emptied when a round begins, so a looks at its cards once per round.
            if (!a.hands.contains(a.role)) a.See();
            const Table::Truth truth = GetTruth().front();
            const double rank = PattiHand(truth.cards.at(a.role)).GetRank();
            if (rank < 0.5) {
                a.Pack();
            } else {
                // Tries a show, then a bet, then packs. If both are refused, the count goes from,
                // say, 4 to 6, which is more than 4 + 1.
                const int refused = a.refused;
                a.turn.clear();
                a.Show();
                if (a.refused != refused) a.Bet();
                if (a.refused > refused + 1) a.Pack();
            }
        }
        if (!a.isOver) {
            // Only finished rounds count towards the 100; a turn within a round takes its step
            // back.
            --round;
            continue;
        }
        ++(a.end.winer() == a.role ? won : lost);
        // Waits for the next beginning, or the same end would be counted twice.
        Until({&a}, [&] { return !a.isOver; });
    }
    EXPECT_GT(won, 15);
    EXPECT_GT(lost, 20);
    GetTruth();
}

}  // namespace
}  // namespace cr::standin
