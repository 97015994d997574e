/*
 * Plays the server's side of a round: each step builds the protobuf message for one event and
 * hands it to Hear, as if it had arrived from the network. A test seats players with Sit, calls
 * Enter and Begin, then strings together turns, bets and comparisons up to End. No rules are
 * applied on the way, so winners, card types and amounts are whatever the test passes. The pot
 * alone is carried along, from Begin through Raise and Compare.
 */
#pragma once
// A Teen Patti table whose server is the test.
#include <gtest/gtest.h>

#include "contracts/game_table.pb.h"
#include "contracts/game_teenpatti.pb.h"
#include "contracts/role_lobby.pb.h"
#include "games/teenpatti/entries.h"
#include "games/teenpatti/stages.h"
#include "games/teenpatti/table_data.h"
#include "games/teenpatti/teenpatti_view.h"
#include "lobby/game_lobby.h"
#include "lobby/visit.h"
#include "table/scripted_client.h"

namespace cr {

using enum eMsgId;

class ScriptedPatti : public ScriptedSeats {
public:
    explicit ScriptedPatti(int width = 1280, int height = 720, const char* language = "eng", bool draws = false)
        : ScriptedSeats(width, height, language, draws) {
        // Done on construction, so that the game is registered before a test can call Enter.
        RegistTeenPatti();
    }

    // Entry chooses the way in, gold unless told otherwise. Seat and connection must be in place
    // before EnterGame runs, and the server's answer with the players comes only after it.
    template <class Entry = TeenPattiGoldEntry>
    void Enter() {
        const auto seat = std::make_shared<gin::role::MatchRsp>();
        seat->mutable_game_detail()->set_point2glod(50);
        Visit::Get().SetSeat(seat, false);
        EnterGameConfigData::Get()->mConnection = std::make_shared<TeenpattiWeb>();  // leads nowhere
        Entry().EnterGame();
        Hear(CMD_S2C_GAME_ENTER, MakePlayers<gin::game::EnterGameRsp>());
    }
    // Only fills the list, sending nothing. The amount is set as gems too, so the same seats serve
    // a table for gems.
    void Sit(int pos, const char* name, int icon, int money) {
        players.push_back(MakePlayer(pos, name, icon, money));
        players.back().mutable_info()->set_gem(money);
    }

    // Players must be seated first, as the opening pot is boot times their number: five players at
    // 50 make 250. The pot is assigned, not added to, so nothing is left from an earlier round.
    void Begin(int boot = 50, int banker = 3) {
        Announce(boot);
        gin::game::GemeBegin begin;
        begin.set_gameid(1);
        begin.set_double_(false);
        begin.set_turn(18);
        begin.set_basic(boot);
        begin.set_showtime(3);
        begin.set_next_round(6);
        begin.set_banker_id(Id(banker));
        begin.set_player_num(static_cast<int>(players.size()));
        begin.set_prizepool(boot * static_cast<int>(players.size()));
        Hear(CMD_S2C_GAME_BEGIN_TEENPATTI, begin);
        pot = begin.prizepool();
    }
    void Turn(int pos) {
        gin::game::RoundTeenPatti turn;
        turn.set_role(Id(pos));
        turn.set_round(1);
        Hear(CMD_S2C_GAME_ROUND_TEENPATTI, turn);
    }
    // The first message says only that the player has looked. The second brings the cards and
    // names no role, so it suits the own seat; for others, leave the cards out.
    void See(int pos, std::vector<int> cards = {}, int type = 0) {
        gin::game::RetWatchPocker seen;
        seen.set_role(Id(pos));
        Hear(CMD_S2C_GMAE_IS_WATCH, seen);
        if (cards.empty()) return;
        gin::game::RetMingCard own;
        own.mutable_pocker()->Assign(cards.begin(), cards.end());
        own.set_cardtype(type);
        Hear(CMD_S2C_GAME_MING_CARD_POCKER, own);
    }
    // The money is what this bet adds, while the message carries the new total: 100 on a pot of
    // 250 sends 350.
    void Raise(int pos, int money, bool hasSeen) {
        gin::game::RetRaise raise;
        raise.set_role(Id(pos));
        raise.set_types(1);
        raise.set_mingbrand(hasSeen);
        raise.set_gold(money);
        raise.set_prizepool(pot += money);
        Hear(CMD_S2C_GAME_RAISE, raise);
    }
    void Pack(int pos) {
        gin::game::DropCardTeenPatti pack;
        pack.set_role(Id(pos));
        Hear(CMD_S2C_GAME_DROP_CARD_TEENPATTI, pack);
    }
    // When position 0 is asked, a second message names the asker; for any other position the first
    // one is all.
    void Ask(int from, int to) {
        gin::game::RatioCardInfo info;
        info.set_roleid(Id(from));
        info.set_otherrole(Id(to));
        Hear(CMD_S2C_GAME_RATIO_CARD_INFO, info);
        if (to) return;
        gin::game::AskName ask;
        ask.set_role_id(Id(from));
        Hear(CMD_S2C_GAME_SHOWASK, ask);
    }
    // The position is that of the player who was asked, not of the asker.
    void Answer(int pos, bool isYes) {
        gin::game::OthervalAttitude answer;
        answer.set_othervalid(Id(pos));
        answer.set_agreestat(isYes);
        Hear(CMD_S2C_GAME_RATIO_CARD_ATTITUDE, answer);
    }
    void ShowHand(int pos, std::vector<int> cards, int type) {
        gin::game::RetPoker hand;
        hand.set_role(Id(pos));
        hand.mutable_poker()->Assign(cards.begin(), cards.end());
        hand.set_cardtype(type);
        Hear(CMD_S2C_GAME_GET_POKER, hand);
    }
    // The price of the comparison goes into the pot just as a raise does. The winner is taken as
    // given and not worked out from hands.
    void Compare(int asker, int other, int winner, int money, bool hasSeen) {
        gin::game::RetRatioCard result;
        result.set_ratiorole(Id(asker));
        result.set_otherrole(Id(other));
        result.set_winer(Id(winner));
        result.set_money(money);
        result.set_prizepool(pot += money);
        result.set_mingbrand(hasSeen);
        Hear(CMD_S2C_GAME_RATIO_CARD, result);
    }
    // Nothing checks that the type fits the cards, so the test must keep them in step.
    struct Hand {
        int pos;
        std::vector<int> cards;
        int type;
    };
    // Only the hands listed are sent, each marked as seen. No money message goes with it and the
    // pot stays as it is; a change of gold needs SetMoney.
    void End(int winner, const std::vector<Hand>& hands, bool isForced = false) {
        gin::game::AllRolePockers end;
        end.set_winer(Id(winner));
        end.set_force(isForced);
        for (auto& hand : hands) {
            auto& shown = *end.add_packers();
            shown.set_role(Id(hand.pos));
            shown.set_mingbrand(true);
            shown.mutable_cards()->Assign(hand.cards.begin(), hand.cards.end());
            shown.set_cardtype(hand.type);
        }
        Hear(CMD_S2C_GAME_TEENPATTI_END, end);
    }
    void SetMoney(int pos, int money) {
        gin::game::GoldCoinChange change;
        change.set_role(Id(pos));
        change.set_gold(money);
        Hear(CMD_S2C_GAME_GOLD_COIN_CHANGE, change);
    }
    // Sends the players again but leaves the pot, which Begin sets anew.
    void NextRound() { Hear(CMD_S2C_GAME_PREPARE_NEXT_ROUND, MakePlayers<gin::game::PrepareNextRound>()); }

    // Looked up on each call. A new round may bring a new table object, so don't keep the
    // reference across rounds.
    static TeenPattiData& Table() { return *TeenPattiData::Get(); }
    static teenPatti_view::Nodes& Nodes() { return Table().mView->mNodes; }

    // Running total of the round, kept here because the messages carry totals and not just
    // additions.
    int pot = 0;
};

}  // namespace cr
