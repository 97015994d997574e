/*
 * Plays the server's part of a hold'em hand for a test: each step builds a protobuf message and
 * hands it to Hear with its message id. Seats are filled with Sit before Enter, then a hand goes
 * from Begin through Turn, Bet, Fold and Board to End, with NextHand before another deal. Board
 * gathers the community cards and End reads them again to work out the shown hands, so the streets
 * have to be sent before the result.
 */
#pragma once
// A hold'em table whose server is the test.
#include <gtest/gtest.h>

#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/game_texas.pb.h"
#include "games/texas/entries.h"
#include "games/texas/poker_view.h"
#include "games/texas/table_data.h"
#include "lobby/game_lobby.h"
#include "standin/texas_hand.h"
#include "table/scripted_client.h"

namespace cr {

using enum eMsgId;

class ScriptedTexas : public ScriptedSeats {
public:
    explicit ScriptedTexas(int width = 1280, int height = 720, const char* language = "eng", bool draws = false)
        : ScriptedSeats(width, height, language, draws, true) {
        RegistTexas();
    }

    void Sit(int pos, const char* name, int icon, int chips) {
        players.push_back(MakePlayer(pos, name, icon, chips));
        // The gold in the head info is 20,000 above the chips at the table: 5,000 chips give
        // 25,000, so the two amounts never coincide.
        players.back().mutable_info()->mutable_headinfo()->set_gold(chips + 20'000);
    }
    void Enter() {
        EnterGameConfigData::Get()->mConnection = std::make_shared<TexasWeb>();  // leads nowhere
        TexasEntry().EnterGame();
        Hear(CMD_S2C_GAME_ENTER, MakePlayers<gin::game::EnterGameRsp>());
        gin::game::S2CTexasAutoBuyGold buyIn;
        buyIn.set_changedstate(true);
        buyIn.set_minbetchip(100);
        Hear(CMD_S2C_GAME_TEXAS_AUTO_BUY_GOLD, buyIn);
    }

    static gin::game::Begin MakeBegin(int dealer, const std::vector<CardValue>& cards) {
        gin::game::Begin begin;
        begin.set_gameid(1);
        begin.set_joker(0);
        begin.set_turn(15);
        begin.set_bankerid(Id(dealer));
        begin.mutable_cards()->Assign(cards.begin(), cards.end());
        return begin;
    }
    static gin::game::Turn MakeTurn(int pos) {
        gin::game::Turn turn;
        turn.set_turn(15);
        turn.set_id(Id(pos));
        turn.set_upcard(0);
        turn.set_pilecard(0);
        turn.set_pilenum(0);
        return turn;
    }
    static gin::game::RetRaise MakeBet(int pos, int chips) {
        gin::game::RetRaise bet;
        bet.set_role(Id(pos));
        bet.set_types(1);
        bet.set_mingbrand(false);
        bet.set_gold(chips);
        return bet;
    }
    void Begin(int dealer, const std::vector<CardValue>& cards, int blind = 100) {
        // The blind goes out with the announcement, ahead of the deal; the begin message itself
        // has no field set for it.
        Announce(blind);
        Hear(CMD_S2C_GAME_BEGIN, MakeBegin(dealer, cards));
    }
    void Turn(int pos) { Hear(CMD_S2C_GAME_TURN, MakeTurn(pos)); }
    void Bet(int pos, int chips) { Hear(CMD_S2C_GAME_RAISE, MakeBet(pos, chips)); }
    void Fold(int pos) {
        // Position 0 is the client's own seat. Its fold is the answer to its own request and names
        // no player, while a rival's fold has to carry an id.
        if (pos == 0) {
            gin::game::DropCurRoundRsp fold;
            fold.set_dropstate(0);
            fold.set_lostmoney(0);
            return Hear(CMD_S2C_GAME_DROP_CUR_ROUND, fold);
        }
        gin::game::RivalDroped fold;
        fold.set_id(Id(pos));
        fold.set_lostmoney(0);
        Hear(CMD_S2C_GAME_RIVAL_DROPED, fold);
    }
    void Board(const std::vector<CardValue>& cards) {
        gin::game::DrawCard street;
        street.mutable_cards()->Assign(cards.begin(), cards.end());
        // Pass only the new cards of a street, as in three, then one, then one. The message
        // carries just these while board grows to 3, 4 and 5; a card passed twice would be counted
        // twice in End.
        board.insert(board.end(), cards.begin(), cards.end());
        Hear(CMD_S2C_GAME_DRAW_CARD, street);
    }
    struct Share {
        int pos, gold;
        bool hasWon;
        std::vector<CardValue> cards;  ///< none: not shown
    };
    void End(const std::vector<std::vector<Share>>& pots) {
        gin::game::TexasOver over;
        // The first pot is the main one: the settlement shows them from the last to the first and
        // names index 0 the main pot.
        for (auto& pot : pots) {
            auto& shown = *over.add_poolsettles();
            shown.set_gameid(1);
            for (auto& share : pot) {
                auto& settle = *shown.add_settles();
                settle.set_id(Id(share.pos));
                settle.set_gold(share.gold);
                settle.set_winstate(share.hasWon ? 0 : 1);
                // Without cards no group is added, and the settlement then neither turns up a hand
                // for this player nor takes it as the one that names the pot.
                if (share.cards.empty()) continue;
                auto all = share.cards;
                all.insert(all.end(), board.begin(), board.end());
                const auto best = standin::FindBest(all);
                // The order of the groups matters: the settlement expects two own cards in group 0
                // and the best five in group 1, and drops a group of another size.
                settle.add_groups()->mutable_cards()->Assign(share.cards.begin(), share.cards.end());
                settle.add_groups()->mutable_cards()->Assign(best.five.begin(), best.five.end());
                settle.set_texasscore(best.score);
            }
        }
        Hear(CMD_S2C_GAME_OVER, over);
    }
    void NextHand() {
        // Otherwise End would mix the last hand's community cards into the next one.
        board.clear();
        Hear(CMD_S2C_GAME_PREPARE_NEXT_ROUND, MakePlayers<gin::game::PrepareNextRound>());
    }

    static TexasData& Table() { return *TexasData::Get(); }
    // The table view must exist by now, as mView is followed without a test.
    static poker_view::Nodes& Nodes() { return Table().mView->mNodes; }

    std::vector<CardValue> board;
};

}  // namespace cr
