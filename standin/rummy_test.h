#pragma once
#include "contracts/game_rummy.pb.h"
#include "rummy/cards/hand_groups.h"
#include "standin/hand_search.h"
#include "standin/stand_in_test.h"

namespace cr::standin {

using enum eMsgId;

/// A client of a rummy table that believes what it is told, and does what a test wants.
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
            case CMD_S2C_GAME_GIN_ROUND_SETTLE:
                settle = Read<gin::game::GinRummyRoundSettle>(f);
                isOver = true;
                break;
            case CMD_S2C_GAME_GIN_GAMEOVER:
                gameOver = Read<gin::game::GinRummyGameOver>(f);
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
    /// How to win at the 13-card table.
    HandSearch::Result Think() const { return HandSearch(cards, begin.joker()).Find(); }
    const gin::game::PlayerSettle& GetSettle() const {
        return *std::ranges::find(over.settles(), role, [](auto& s) { return s.id(); });
    }

    std::vector<CardValue> cards;
    gin::game::Begin begin;
    gin::game::Turn turn;
    gin::game::Over over;
    gin::game::PoolUpdate pool;
    gin::game::GinRummyRoundSettle settle;
    gin::game::GinRummyGameOver gameOver;
    bool isOver = false, isShown = false;
    int dropState = 0, refused = 0;
    std::map<eMsgId, int> heard;
};

class RummyTest : public StandInTest {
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
            ASSERT_EQ(cards.size(), t.game == 3 ? 52u : 107u) << "one pack, or two with the wild card beside them";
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

}  // namespace cr::standin
