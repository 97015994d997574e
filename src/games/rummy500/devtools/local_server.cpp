/*
 * Plays the server's part for one player against a rival who does nothing. Enter shuffles a deck
 * and starts a script that sends the seat, the rival, the deal and then turns that change by the
 * clock alone. The deal and later picks draw from the same mCards_, and mScript holds whatever is
 * timed next, so killing it on quit stops the game. Requests other than enter, quit and pick get
 * no answer.
 */
#include "games/rummy500/devtools/local_server.h"

#include "cards/pack.h"
#include "contracts/common.pb.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "lobby/game_lobby.h"

namespace cr {
namespace {

using enum eMsgId;
using namespace gin::game;

constexpr CardValue kOwnJoker = 1;  // always dealt, so not in the deck
constexpr int kDrawn = 11, kTurnSeconds = 15;

template <class M>
M MakeOwnSeat() {
    M m;
    auto& self = *m.add_players();
    *self.mutable_info() = GameLobby::Instance()->GetPlayer();
    self.set_pos(0);
    return m;
}

}  // namespace

void Rummy500LocalServer::Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message&) {
    if (id == CMD_C2S_GAME_ENTER) return Enter(role);
    if (id == CMD_C2S_GAME_QUIT) return mScript.Kill();
    if (id != CMD_C2S_GAME_PICK || mCards_.empty()) return;
    PickCardRsp picked;
    picked.set_card(Draw());
    // Counted after the draw, so it is what is left.
    picked.set_oddcard(static_cast<int>(mCards_.size()));
    FakeServerUtil::BuildAndSendServerData(picked, CMD_S2C_GAME_PICK);
}

void Rummy500LocalServer::Enter(const std::string& role) {
    mCards_ = ShuffledPacks(mRandom, 1, 2);
    std::erase(mCards_, kOwnJoker);
    mScript.Kill();
    Sequence s;
    s.CallAt(.5f, [] { FakeServerUtil::BuildAndSendServerData(MakeOwnSeat<EnterGameRsp>(), CMD_S2C_GAME_ENTER); });
    s.CallAt(1, [] {
        auto notice = MakeOwnSeat<NotifyBegin>();
        notice.set_gameid(0);
        notice.set_countdown(0);
        notice.set_round(0);
        auto& rival = *notice.add_players();
        rival.set_pos(1);
        rival.mutable_info()->set_roleid(kRival);
        rival.mutable_info()->set_gold(0);
        rival.mutable_info()->mutable_headinfo()->set_name(kRival);
        rival.mutable_info()->mutable_headinfo()->set_icon(3);
        FakeServerUtil::BuildAndSendServerData(notice, CMD_S2C_GAME_NOTIFY_BEGIN);
    });
    s.CallAt(2, {this, &Rummy500LocalServer::Deal});
    s.CallAt(5, [this, role] { GiveTurn(role, kRival); });
    mScript = s;
}

void Rummy500LocalServer::Deal() {
    Begin begin;
    begin.set_gameid(0);
    while (begin.cards_size() < kDrawn && !mCards_.empty()) begin.add_cards(Draw());
    // Makes twelve cards with the eleven drawn, fewer if the deck runs out.
    begin.add_cards(kOwnJoker);
    begin.set_joker(0);
    begin.set_bankerid("");
    begin.set_firstcardid(0);
    begin.set_turn(kTurnSeconds);
    FakeServerUtil::BuildAndSendServerData(begin, CMD_S2C_GAME_BEGIN);
}

void Rummy500LocalServer::GiveTurn(std::string role, std::string next) {
    // The names are copied, as they are needed 15 s later, and swap places with each call. The
    // script's last step leads here, so its handle can be taken over by the turn timer.
    mScript = After(kTurnSeconds, [=, this] { GiveTurn(next, role); });
    Turn turn;
    turn.set_id(role);
    turn.set_turn(kTurnSeconds);
    turn.set_upcard(0);
    turn.set_pilecard(0);
    turn.set_pilenum(0);
    FakeServerUtil::BuildAndSendServerData(turn, CMD_S2C_GAME_TURN);
}

// The deck must not be empty; both callers check that first.
CardValue Rummy500LocalServer::Draw() {
    const CardValue card = mCards_.back();
    mCards_.pop_back();
    return card;
}

}  // namespace cr
