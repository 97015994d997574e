/*
 * Scripts the server's side of a 13-card round, so that a test can deal, answer a pick, show or
 * settle with one call. The Make functions build messages with fixed contents, and Deal and
 * MakeReplay send or store them in the same order: notice, hand, turn. The tests assert many of
 * these fixed numbers, so changing one here changes what they must expect.
 */
#pragma once
#include "contracts/game_rummy.pb.h"
#include "rummy/rummy13/entries.h"
#include "rummy/rummy13/gin13_rummy.h"
#include "table/talk_rig.h"

namespace cr {

// A card's value is suit plus rank, ranks running from 1 to 13: kDiamond + 3 is 35. Clubs end at
// 29 and diamonds begin at 33, so suits don't overlap.
inline constexpr CardValue kClub = 16, kDiamond = 32, kSpade = 48, kHeart = 64;

/// A 13-card table whose server says only what a test wants, and writes down what it is asked.
class FlowRig : public TalkRig {
protected:
    // GoogleTest builds a new fixture for each test, so the registration runs again each time.
    explicit FlowRig(EngineConfig c = {}) : TalkRig(std::move(c)) { RegistRummy13(); }
    void EnterTable(PlayMethodType game = PlayMethodType::Play_13, int stake = 0) { TalkRig::EnterTable(game, stake); }

    static std::vector<CardValue> Hand() {
        std::vector<CardValue> cards;
        for (int rank = 1; rank <= 13; ++rank) cards.push_back(kClub + rank);
        return cards;
    }
    static gin::game::Begin MakeBegin() {
        gin::game::Begin begin;
        const auto hand = Hand();
        begin.mutable_cards()->Add(hand.begin(), hand.end());
        // Rank 5 is wild in the round, which includes the five of clubs in the dealt hand.
        begin.set_joker(5);
        begin.set_turn(20);
        begin.set_declareturn(10);
        begin.set_bankerid(kOther);
        begin.set_firstcardid(kDiamond + 2);
        begin.set_round(3);
        return begin;
    }
    static gin::game::Turn MakeTurn(const char* role) {
        gin::game::Turn turn;
        turn.set_id(role);
        // The discard pile offers the two of diamonds and the closed pile the three. Tests pass
        // these same values as the card they expect to pick.
        turn.set_upcard(kDiamond + 2);
        turn.set_pilecard(kDiamond + 3);
        turn.set_pilenum(60);
        return turn;
    }
    /// Of a round that has just begun.
    static standin::Replay MakeReplay() {
        standin::Replay replay;
        const auto all = standin::Replay::All();
        replay.Keep(CMD_S2C_GAME_NOTIFY_BEGIN, *Encode(MakePlayers<gin::game::NotifyBegin>()), all);
        replay.Keep(CMD_S2C_GAME_BEGIN, *Encode(MakeBegin()), all);
        replay.Keep(CMD_S2C_GAME_TURN, *Encode(MakeTurn(kSelf)), all);
        return replay;
    }
    void Deal(const char* first = kSelf) {
        auto notice = MakePlayers<gin::game::NotifyBegin>();
        notice.set_point2gold(10);
        Say(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
        Say(CMD_S2C_GAME_BEGIN, MakeBegin());
        Say(CMD_S2C_GAME_TURN, MakeTurn(first));
        // What the deal itself told is dropped, so mTold starts empty for the step under test.
        mTold.clear();
    }
    static void SayCard(eMsgId id, CardValue card) {
        gin::game::PickCardRsp m;  // like all answers with one card
        m.set_card(card);
        // One less than the 60 that MakeTurn puts in the pile.
        m.set_oddcard(59);
        Say(id, m);
    }
    /// Somebody shows, and throws this card.
    static void SayShow(const char* role, CardValue card = kDiamond + 9) {
        gin::game::RivalDeclareShowTime show;
        show.set_id(role);
        show.set_declarecard(card);
        Say(CMD_S2C_GAME_RIVAL_SHOWTIME, show);
    }
    /// Another has shown a valid hand, and the own player pays for his.
    static void SayLost(int points) {
        gin::game::DeclareRsp declared;
        declared.set_succeed(true);
        declared.set_winner(kOther);
        auto& mine = *declared.add_declares();
        mine.set_id(kSelf);
        mine.set_misc(points);
        Say(CMD_S2C_GAME_DECLARE, declared);
    }

    // Keeps the order of the hand; tests that don't care about order must compare with an
    // unordered matcher.
    static std::vector<CardValue> Cards() {
        std::vector<CardValue> cards;
        for (auto& card : Flow().mCards()) cards.push_back(card.mValue);
        return cards;
    }
    static Gin13Rummy& Flow() { return *Gin13Rummy::Instance(); }
};

}  // namespace cr
