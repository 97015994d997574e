#include "standin/rummy13.h"

#include "contracts/game_rummy.pb.h"
#include "rummy/cards/hand_groups.h"
#include "standin/hand_search.h"
#include "standin/stand_in_test.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// A client of the 13-card table that believes what it is told, and does what a test wants.
struct Player : Guest {
    using Guest::Guest;

    void SitDown(int64_t table = 0) {
        ASSERT_EQ(Match(0, table), eDone);
        ASSERT_EQ(Sit().error, eDone);
    }
    /// Reads all that the server has sent so far.
    void Listen() {
        gin::common::KeepAlive beat;
        beat.set_client_utc_time(1);
        game->Send(CMD_C2S_GAME_KEEPALIVE, beat);
        for (Frame f = game->Next(); f.id != CMD_S2C_GAME_KEEPALIVE && !game->error; f = game->Next()) Hear(f);
    }
    void Hear(const Frame& f) {
        ++heard[f.id];
        if (f.error) {
            ++refused;
            return;
        }
        switch (f.id) {
            case CMD_S2C_GAME_PLAY: {
                const auto play = Read<gin::game::GamePlay>(f);
                for (auto& item : play.list()) Hear({static_cast<eMsgId>(item.pack().cmd()), 0, 0, item.pack().msg()});
                break;
            }
            case CMD_S2C_GAME_BEGIN: {
                begin = Read<gin::game::Begin>(f);
                cards.assign(begin.cards().begin(), begin.cards().end());
                isOver = isShown = false;
                dropState = 0;
                turn.Clear();
                break;
            }
            case CMD_S2C_GAME_TURN:
                turn = Read<gin::game::Turn>(f);
                break;
            case CMD_S2C_GAME_PICK:
                cards.push_back(Read<gin::game::PickCardRsp>(f).card());
                break;
            case CMD_S2C_GAME_DISCARD:
                std::erase(cards, Read<gin::game::DiscardCardRsp>(f).card());
                turn.Clear();
                break;
            case CMD_S2C_GAME_FORCE_DISCARD:
                std::erase(cards, Read<gin::game::ForceDiscard>(f).card());
                turn.Clear();
                break;
            case CMD_S2C_GAME_RIVAL_SHOWTIME: {
                const auto show = Read<gin::game::RivalDeclareShowTime>(f);
                if (show.id() == role) std::erase(cards, show.declarecard());
                isShown = true;
                break;
            }
            case CMD_S2C_GAME_DROP_CUR_ROUND:
                dropState = Read<gin::game::DropCurRoundRsp>(f).dropstate();
                break;
            case CMD_S2C_GAME_OVER:
                over = Read<gin::game::Over>(f);
                isOver = true;
                break;
            case CMD_S2C_GAME_POOL_UPDATE:
                pool = Read<gin::game::PoolUpdate>(f);
                break;
            default:
                break;
        }
    }
    template <class M>
    static M Read(const Frame& f) {
        M message;
        EXPECT_TRUE(f.Read(message)) << static_cast<int>(f.id);
        return message;
    }

    bool IsMyTurn() const { return turn.id() == role && !isShown && !isOver && dropState != 1; }
    void Pick(int type) {
        gin::game::PickCard pick;
        pick.set_picktype(type);
        game->Send(CMD_C2S_GAME_PICK, pick);
        Listen();
    }
    void Discard(CardValue card) {
        gin::game::DiscardCard discard;
        discard.set_discard(card);
        game->Send(CMD_C2S_GAME_DISCARD, discard);
        Listen();
    }
    void Declare(CardValue card, const std::vector<CardGroup>& groups) {
        gin::game::Declare declare;
        declare.set_declare(card);
        WriteGroups(groups, declare.mutable_groups());
        game->Send(CMD_C2S_GAME_DECLARE, declare);
        Listen();
    }
    void Drop() {
        gin::game::DropCurRound drop;
        drop.set_id(role);
        game->Send(CMD_C2S_GAME_DROP_CUR_ROUND, drop);
        Listen();
    }
    HandSearch::Result Think() const { return HandSearch(cards, begin.joker()).Find(); }
    const gin::game::PlayerSettle& GetSettle() const {
        return *std::ranges::find(over.settles(), role, [](auto& s) { return s.id(); });
    }

    std::vector<CardValue> cards;
    gin::game::Begin begin;
    gin::game::Turn turn;
    gin::game::Over over;
    gin::game::PoolUpdate pool;
    bool isOver = false, isShown = false;
    int dropState = 0, refused = 0;
    std::map<eMsgId, int> heard;
};

class Rummy13Test : public StandInTest {
protected:
    void Crowd(int n) {
        all->GetHost().Do([&] { all->GetTables().mCrowd = n; });
    }
    void Luck(const Player& p) {
        all->GetHost().Do([&] { all->GetTables().SetLuck(p.role, 1); });
    }
    int64_t GetGold(const Player& p) {
        int64_t gold = 0;
        all->GetHost().Do([&] { gold = all->GetPlayers().Find(p.role)->gold(); });
        return gold;
    }
    /// Lets time pass until it holds.
    template <class F>
    void Until(std::initializer_list<Player*> players, F holds, double step = 0.5) {
        for (int i = 0; i < 4000; ++i) {
            for (Player* p : players) p->Listen();
            if (holds()) return;
            all->GetHost().Advance(step);
        }
        FAIL() << "it never happened";
    }
    /// Every card once, all money somewhere, and players know their hand.
    void Compare(std::initializer_list<Player*> players) {
        std::vector<Table::Truth> truths;
        all->GetHost().Do([&] { truths = all->GetTables().GetTruth(); });
        for (const Table::Truth& t : truths) {
            ASSERT_EQ(t.moved + t.pot + t.kept, 0);
            if (t.cards.empty()) continue;
            std::vector<int> cards = t.stock;
            cards.insert(cards.end(), t.pile.begin(), t.pile.end());
            for (auto& [role, hand] : t.cards) cards.insert(cards.end(), hand.begin(), hand.end());
            std::ranges::sort(cards);
            ASSERT_EQ(cards.size(), 107u) << "two packs, and the wild card beside them";
            ASSERT_EQ(std::ranges::adjacent_find(cards), cards.end());
            for (const Player* p : players) {
                // A player's hand at a table that they have left stays there; they may be back to watch.
                const auto hand = t.cards.find(p->role);
                if (hand == t.cards.end() || p->begin.gameid() != t.table || !p->begin.cards_size()) continue;
                ASSERT_THAT(p->cards, testing::UnorderedElementsAreArray(hand->second));
            }
        }
    }
};

TEST_F(Rummy13Test, PointsAWholeRound) {
    Crowd(0);
    Player a(*this, "a"), b(*this, "b"), c(*this, "c");
    a.SitDown(), b.SitDown(), c.SitDown();
    Luck(b);
    Until({&a, &b, &c}, [&] { return a.begin.cards_size() == 13; });
    Compare({&a, &b, &c});

    // Whoever is on turn before b: one drops at once, all others as b declares.
    const int64_t gold = GetGold(b), point = a.match.game_detail().point2glod();
    const int64_t all3 = GetGold(a) + gold + GetGold(c);
    Until({&a, &b, &c}, [&] { return a.IsMyTurn() || b.IsMyTurn() || c.IsMyTurn(); });
    a.Discard(a.cards[0]);
    a.Declare(a.cards[0], {});
    EXPECT_EQ(a.refused, 2) << "without a picked card";
    a.Drop();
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
    std::swap(wrong[0][0], wrong[1][0]);
    b.Declare(hand.discard, wrong);
    EXPECT_EQ(b.refused, 1);
    EXPECT_FALSE(b.isShown);
    b.Declare(hand.discard, hand.groups);
    ASSERT_TRUE(b.isShown);
    Compare({&a, &b, &c});

    Until({&a, &b, &c}, [&] { return c.heard[CMD_S2C_GAME_DECLARE_TURN]; });
    c.Declare(-1, c.Think().groups);
    EXPECT_EQ(c.heard[CMD_S2C_GAME_DECLARE], 1);
    Until({&a, &b, &c}, [&] { return b.isOver; });
    EXPECT_EQ(b.over.winerid(), b.role);
    EXPECT_EQ(a.GetSettle().misc(), 20);
    EXPECT_EQ(a.GetSettle().gold(), -20 * point);
    EXPECT_EQ(b.over.totalwin() + b.over.commistion(), (20 + c.GetSettle().misc()) * point);
    EXPECT_EQ(GetGold(b) - gold, b.over.totalwin());
    EXPECT_EQ(GetGold(a) + GetGold(b) + GetGold(c), all3 - b.over.commistion());
    EXPECT_EQ(b.GetSettle().totalmoney(), GetGold(b));

    a.game->Send(CMD_C2S_GAME_PRE_ROUND_HISTORY, gin::game::PreRoundHistory());
    Until({&a, &b, &c}, [&] { return a.heard[CMD_S2C_GAME_PREPARE_NEXT_ROUND] && a.begin.round() == 2; });
    EXPECT_EQ(a.heard[CMD_S2C_GAME_PRE_ROUND_HISTORY], 1);
}

TEST_F(Rummy13Test, WhoLeavesPaysAndTheLastOneWins) {
    Crowd(0);
    Player a(*this, "a"), b(*this, "b");
    a.SitDown(), b.SitDown();
    Until({&a, &b}, [&] { return a.IsMyTurn() || b.IsMyTurn(); });
    Player& on = a.IsMyTurn() ? a : b;
    Player& other = a.IsMyTurn() ? b : a;
    on.Pick(0);
    // Gone for a moment: the hand is as it was, in the order last sent.
    gin::game::UploadCard order;
    WriteGroups(on.Think().groups, order.mutable_groups());
    on.game->Send(CMD_C2S_GAME_UPLOAD_CARD, order);
    on.Listen();
    on.game.reset();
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
    EXPECT_EQ(other.over.totalwin(), 38 * point);
}

TEST_F(Rummy13Test, PoolIsPlayedToItsEnd) {
    Crowd(0);
    Player a(*this, "a", 5), b(*this, "b", 5), late(*this, "late", 5);
    a.SitDown(), b.SitDown();
    const int64_t before = GetGold(a), bet = a.match.game_detail().point2glod();
    Until({&a, &b}, [&] { return a.begin.round() == 1; });
    EXPECT_EQ(GetGold(a), before - bet);
    EXPECT_EQ(a.begin.jackpot(), bet * 2 * 95 / 100);
    late.Match();
    EXPECT_NE(late.match.gameid(), a.match.gameid());
    while (!b.pool.big_settle() && b.begin.round() < 9) {
        const int round = b.begin.round();
        Until({&a, &b}, [&] { return a.IsMyTurn() || b.IsMyTurn(); });
        b.Drop();
        Until({&a, &b}, [&] { return b.isOver && b.heard[CMD_S2C_GAME_POOL_UPDATE] == round; });
        EXPECT_EQ(b.pool.point(), 20 * round);
        if (!b.pool.big_settle()) Until({&a, &b}, [&] { return b.begin.round() > round; });
    }
    EXPECT_EQ(b.begin.round(), 6);
    EXPECT_EQ(a.pool.winer_id(), a.role);
    EXPECT_EQ(GetGold(a), before - bet + a.pool.winmoney());
    EXPECT_EQ(a.pool.winmoney(), a.begin.jackpot());
    EXPECT_EQ(b.Match(), eDone);
    EXPECT_NE(b.match.gameid(), a.match.gameid()) << "free for the next pool";
}

TEST_F(Rummy13Test, TheTournamentIsForChipsAgainstOne) {
    Player a(*this, "a", 100);
    a.SitDown();
    const int64_t gold = GetGold(a), chips = a.chips;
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
    EXPECT_EQ(a.Match(), eDone);
}

/// Players who do anything, among simple ones: nothing gets lost, and rounds end.
TEST_F(Rummy13Test, NoCardAndNoCoinIsEverLost) {
    Crowd(2);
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
            const bool isRefused = !p->game && p->Sit().error;  // sent home meanwhile
            p->Listen();
            if (isRefused || isGone(*p)) {
                all->GetHost().Do([&] { EXPECT_TRUE(all->GetPlayers().Pay(p->role, 5000)); });
                p->heard.clear();
                p->SitDown();
                p->Listen();
            }
            if (p->isOver) {
                ++rounds;
                if (below(2)) Luck(*p);
                won += p->over.winerid() == p->role;
                p->isOver = false;
            }
            if (!below(40)) p->Drop();
            if (!below(20)) p->Declare(-1, {});
            if (!p->IsMyTurn() || !below(10)) continue;
            if (p->cards.size() == 13) p->Pick(below(2));
            if (p->cards.size() != 14) continue;
            const auto hand = p->Think();
            if (!hand.cost || !below(10)) p->Declare(hand.discard, hand.groups);
            if (p->IsMyTurn()) p->Discard(below(3) ? hand.discard : p->cards[below(14)]);
        }
        for (Player* p : {&a, &b}) p->Listen();
        Compare({&a, &b});
        if (HasFatalFailure()) return;
        all->GetHost().Advance(0.5 + below(4));
    }
    EXPECT_GT(won, 10);
    EXPECT_LT(won, 190);
}

}  // namespace
}  // namespace cr::standin
