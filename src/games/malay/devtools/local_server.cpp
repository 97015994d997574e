/*
 * Plays the far side of a table by itself, so that the game can run without a network.
 * Client2Server turns a request into a timed sequence, and each step builds a contract message and
 * hands it to Say. Entering brings the players, the notice, the deal and the first turn; a laid
 * meld brings the answer, one meld from each rival and the turn back to the player. The sequences
 * are kept in mScripts, so that they end with the server.
 */
#include "games/malay/devtools/local_server.h"

#include "contracts/common.pb.h"
#include "contracts/game_malay.pb.h"
#include "contracts/game_table.pb.h"
#include "games/malay/malay_data.h"
#include "lobby/game_lobby.h"
#include "lobby/try_out.h"

namespace cr {
namespace {

using enum eMsgId;
using namespace gin::game;

constexpr int kGameId = 6147;
constexpr const char* kRivals[] = {"100", "101", "102"};
const MalayCards kHand{0, 1, 52, 53, 54, 55, 56, 57, 58, 59, 60, 61};
const MalayCards kOwnMeld{40, 41, 170, 171, 172, 173};
/// The jokers carry what they stand for.
const MalayCards kMelds[] = {{202, 203, 38912}, {331, 38913, 333}, {294, 326, 35842}};

void Say(eMsgId id, const google::protobuf::Message& message) {
    FakeServerUtil::BuildAndSendServerData(message, id);
}

/// One seat is the player's.
int CountRivals() {
    // Without table data this counts as a table for four, which gives three rivals.
    const auto table = MalayRyData::Get();
    return table && !table->mIsFourTable ? 2 : 3;
}

template <class M>
M MakePlayers() {
    // Works for any message with a list of players. Rivals take seats 1 and up, and the player
    // takes seat 0.
    M m;
    for (int i = 0; i < CountRivals(); ++i) {
        auto& rival = *m.add_players();
        rival.set_pos(i + 1);
        auto& info = *rival.mutable_info();
        info.set_roleid(kRivals[i]);
        info.set_gold(5'505'883);
        info.mutable_headinfo()->set_name(fmt::format("Guest_{}", i));
        info.mutable_headinfo()->set_icon(i + 2);
        info.mutable_headinfo()->set_avator("");
    }
    auto& self = *m.add_players();
    *self.mutable_info() = GameLobby::Instance()->GetPlayer();
    self.set_pos(0);
    return m;
}

void SayTurn(const std::string& role, int number) {
    Turn turn;
    turn.set_id(role);
    turn.set_turn(number);
    turn.set_upcard(0);
    turn.set_pilecard(0);
    turn.set_pilenum(0);
    Say(CMD_S2C_GAME_TURN, turn);
}

std::shared_ptr<ILocalServer> MakeServer() {
    return std::make_shared<MalayRyLocalServer>();
}
const TryOut kForThree(PlayMethodType::Play_MalayRy_3, MakeServer),
    kForFour(PlayMethodType::Play_MalayRy_4, MakeServer);

}  // namespace

// Stops what is still under way, so that no late message reaches a table after its server is gone.
MalayRyLocalServer::~MalayRyLocalServer() {
    for (auto& script : mScripts) script.Kill();
}

void MalayRyLocalServer::Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message&) {
    Sequence s;
    if (id == CMD_C2S_GAME_ENTER) {
        s.CallAt(.2f, [] { Say(CMD_S2C_GAME_ENTER, MakePlayers<EnterGameRsp>()); });
        s.CallAt(1, [] {
            auto notice = MakePlayers<NotifyBegin>();
            notice.set_gameid(kGameId);
            notice.set_countdown(0);
            notice.set_round(0);
            Say(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
        });
        s.CallAt(2, [] {
            Begin begin;
            begin.set_gameid(kGameId);
            begin.set_joker(0);
            begin.set_turn(15);
            // The last rival is the banker: "101" at a table for three, "102" at one for four.
            begin.set_bankerid(kRivals[CountRivals() - 1]);
            begin.set_round(1);
            begin.mutable_cards()->Assign(kHand.begin(), kHand.end());
            Say(CMD_S2C_GAME_BEGIN, begin);
        });
        // The role is copied into the step, since the reference would no longer be good five
        // seconds later.
        s.CallAt(5, [role] { SayTurn(role, 0); });
    } else if (id == CMD_C2S_GAME_STICK) {
        s.CallAt(5, [] {
            S2CStickCard stick;
            stick.set_index(0);
            stick.set_status(true);
            stick.set_oddcards(0);
            stick.set_boom(0);
            stick.mutable_pickcards()->Assign(kOwnMeld.begin(), kOwnMeld.end());
            Say(CMD_S2C_GAME_STICK, stick);
        });
        // Each rival's turn comes just before its meld. With two rivals the last time in each list
        // stays unused, and the player's turn still waits until 6.7.
        constexpr float kTurns[] = {6, 6.2f, 6.5f}, kSticks[] = {6.1f, 6.3f, 6.6f};
        for (int i = 0; i < CountRivals(); ++i) {
            s.CallAt(kTurns[i], [i] { SayTurn(kRivals[i], i + 2); });
            s.CallAt(kSticks[i], [i] {
                BroadcastRivalDiscard stick;
                // Place 0 holds the player's meld, so the rivals lay theirs at 1, 2 and 3 and
                // replace nothing.
                stick.set_index(i + 1);
                stick.set_role(kRivals[i]);
                stick.set_oddcards(0);
                stick.set_boom(0);
                stick.mutable_pickcards()->Assign(kMelds[i].begin(), kMelds[i].end());
                Say(CMD_S2C_GAME_RIVAL_STICK, stick);
            });
        }
        s.CallAt(6.7f, [role] { SayTurn(role, 5); });
    } else {
        // Other requests get no answer: the empty sequence is dropped and not kept.
        return s.Kill();
    }
    mScripts.push_back(s);
}

}  // namespace cr
