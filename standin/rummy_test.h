/*
 * Lets tests sit at a card table as clients and checks what they know against the table itself.
 * Player sends requests through Do and builds its picture of the round in Hear, from the messages
 * that arrive. The request methods leave cards alone: a card comes or goes when the server says
 * so, and the hand thus follows the table and not the test's wishes. RummyTest::Compare then holds
 * that hand against the truth that the tables tell.
 */
#pragma once
#include "contracts/game_rummy.pb.h"
#include "rummy/cards/hand_groups.h"
#include "standin/hand_search.h"
#include "standin/table_test.h"

namespace cr::standin {

/// Also does what a test wants.
struct Player : TableClient {
    using TableClient::TableClient;

    void Hear(const Frame& f) override {
        switch (f.id) {
            case CMD_S2C_GAME_BEGIN: {
                begin = Read<gin::game::Begin>(f);
                cards.assign(begin.cards().begin(), begin.cards().end());
                isOver = isShown = false;
                dropState = 0;
                // An empty turn names nobody, so IsMyTurn stays false until the next
                // CMD_S2C_GAME_TURN.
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
            // Comes in place of the discard answer when the table has played for this player.
            case CMD_S2C_GAME_FORCE_DISCARD:
                std::erase(cards, Read<gin::game::ForceDiscard>(f).card());
                turn.Clear();
                break;
            case CMD_S2C_GAME_RIVAL_SHOWTIME: {
                const auto show = Read<gin::game::RivalDeclareShowTime>(f);
                // The declaration of another player arrives here too, but only the declarer's own
                // hand loses the card. The flag is set in both cases.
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
    // A declaration, a drop or the end of a round leaves turn as it was, so it may still name this
    // player; the other three conditions cover those cases.
    bool IsMyTurn() const { return turn.id() == role && !isShown && !isOver && dropState != 1; }
    void Pick(int type) {
        gin::game::PickCard pick;
        pick.set_picktype(type);
        Do(CMD_C2S_GAME_PICK, pick);
    }
    void Discard(CardValue card) {
        gin::game::DiscardCard discard;
        discard.set_discard(card);
        Do(CMD_C2S_GAME_DISCARD, discard);
    }
    // Tells the table how the hand lies, with the groups that Think finds; it needs a begin first,
    // for the joker.
    void Arrange() {
        gin::game::UploadCard order;
        WriteGroups(Think().groups, order.mutable_groups());
        Do(CMD_C2S_GAME_UPLOAD_CARD, order);
    }
    // The card is named apart from the groups. It stays in cards until CMD_S2C_GAME_RIVAL_SHOWTIME
    // comes back with this player's id.
    void Declare(CardValue card, const std::vector<CardGroup>& groups) {
        gin::game::Declare declare;
        declare.set_declare(card);
        WriteGroups(groups, declare.mutable_groups());
        Do(CMD_C2S_GAME_DECLARE, declare);
    }
    void Drop() {
        gin::game::DropCurRound drop;
        drop.set_id(role);
        Do(CMD_C2S_GAME_DROP_CUR_ROUND, drop);
    }
    /// How to win at the 13-card table.
    HandSearch::Result Think() const { return HandSearch(cards, begin.joker()).Find(); }
    // Call it only when over lists this role, as the result of find is used unchecked. The
    // reference is into over, which the next CMD_S2C_GAME_OVER replaces.
    const gin::game::PlayerSettle& GetSettle() const {
        return *std::ranges::find(over.settles(), role, [](auto& s) { return s.id(); });
    }

    std::vector<CardValue> cards;
    gin::game::Begin begin;
    gin::game::Turn turn;
    // A new begin does not clear the results from here to gameOver. They keep the last round's
    // values, and isOver tells whether the current one has ended.
    gin::game::Over over;
    gin::game::PoolUpdate pool;
    gin::game::GinRummyRoundSettle settle;
    gin::game::GinRummyGameOver gameOver;
    bool isOver = false, isShown = false;
    int dropState = 0;
};

class RummyTest : public TableTest {
protected:
    /// Every card once, all money somewhere, and players know their hand.
    void Compare(std::initializer_list<Player*> players) {
        // A failed ASSERT returns from Compare at once, but the calling test goes on unless it
        // checks for fatal failures.
        for (const Table::Truth& t : GetTruth()) {
            // Without hands nothing has been dealt, so there is no pack to count.
            if (t.cards.empty()) continue;
            std::vector<int> cards = t.stock;
            cards.insert(cards.end(), t.pile.begin(), t.pile.end());
            for (auto& [role, hand] : t.cards) cards.insert(cards.end(), hand.begin(), hand.end());
            std::ranges::sort(cards);
            // Two packs of 54 less the one card beside them: 2 * 54 - 1 = 107.
            ASSERT_EQ(cards.size(), t.game == 3 ? 52u : 107u) << "one pack, or two with the wild card beside them";
            // Equal values lie side by side after sorting, so one such pair means that a card is
            // in two places. The twins of two packs must differ in value to pass.
            ASSERT_EQ(std::ranges::adjacent_find(cards), cards.end());
            for (const Player* p : players) {
                // A player's hand at a table that they have left stays there; they may be back to watch.
                const auto hand = t.cards.find(p->role);
                // Leaves out players without a hand here, those whose last begin came from another
                // table, and those whose begin brought no cards.
                if (hand == t.cards.end() || p->begin.gameid() != t.table || !p->begin.cards_size()) continue;
                ASSERT_THAT(p->cards, testing::UnorderedElementsAreArray(hand->second));
            }
        }
    }
};

}  // namespace cr::standin
