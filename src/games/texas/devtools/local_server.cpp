/*
 * Answers the request to enter with one scripted hand, so the table can be tried without a
 * network. Client2Server starts a Sequence that sends the entry, the two guests, the beginning,
 * the cards, the three streets and the result at fixed seconds. Deal fills mDeck, from which
 * ShowStreet reads, so it has to come first.
 */
#include "games/texas/devtools/local_server.h"

#include <sstream>

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/game_texas.pb.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/store.h"
#include "lobby/try_out.h"

namespace cr {
namespace {

using enum eMsgId;

constexpr int kBlind = 100, kTurn = 15, kSeats = 3;
constexpr size_t kBoard = 2 * kSeats;  // where it begins in the deck
struct Guest {
    const char* role;  ///< none: the own player
    int icon, gold;
};
// The guest without a role is replaced by the entering player in MakePlayer. Deal names the last
// one as banker, so that one needs a role.
constexpr Guest kGuests[kSeats] = {{nullptr, 3, 505'020}, {"37", 5, 36'040}, {"216", 8, 5'600}};

std::string ReadResource(const char* name) {
    const std::string file = Engine::Get().GetConfig().assetFolder + "/resources/" + name + ".txt";
    if (auto text = ReadFileWhole(file)) return *text;
    LogError("no \"{}\"", file);
    return "";
}

gin::game::GamePlayer MakePlayer(int seat, const std::string& self) {
    const Guest& guest = kGuests[seat];
    gin::game::GamePlayer player;
    player.set_pos(seat);
    auto& info = *player.mutable_info();
    info.set_roleid(guest.role ? guest.role : self);
    info.set_gold(guest.gold);
    info.mutable_headinfo()->set_gold(guest.gold);
    info.mutable_headinfo()->set_name(info.roleid());
    info.mutable_headinfo()->set_icon(guest.icon);
    info.mutable_headinfo()->set_avator("");
    return player;
}

void Say(eMsgId id, const google::protobuf::Message& message) {
    FakeServerUtil::BuildAndSendServerData(message, id);
}

// Nothing here uses it by name; constructing it is what makes this server known to TryOut.
const TryOut kTexas(PlayMethodType::Play_Texas, [] { return std::make_shared<TexasLocalServer>(); });

}  // namespace

void TexasLocalServer::Client2Server(const std::string& role, eMsgId id, const google::protobuf::Message&) {
    LogWarning("texas get msg:{}", MsgName(id));
    // Bets and folds end here: they are logged and get no answer.
    if (id != CMD_C2S_GAME_ENTER) return;
    mSelf = role;
    // Entering again stops the running hand before a new one is scripted.
    mScript.Kill();
    Sequence s;
    s.CallAt(.2f, [this] {
        gin::game::EnterGameRsp answer;
        *answer.add_players() = MakePlayer(0, mSelf);
        Say(CMD_S2C_GAME_ENTER, answer);
    });
    for (int seat : {1, 2})
        s.CallAt(seat == 1 ? .5f : .6f, [this, seat] {
            gin::game::RivalEnter rival;
            *rival.mutable_player() = MakePlayer(seat, mSelf);
            Say(CMD_S2C_GAME_RIVAL_ENTER, rival);
        });
    s.CallAt(1, {this, &TexasLocalServer::Begin});
    s.CallAt(2, {this, &TexasLocalServer::Deal});
    // The streets come without turns between them: cards 0 to 2, then 3, then 4 of the board.
    s.CallAt(2.1f, [this] { ShowStreet(0, 3); });
    s.CallAt(2.2f, [this] { ShowStreet(3, 4); });
    s.CallAt(2.3f, [this] { ShowStreet(4, 5); });
    s.CallAt(8, {this, &TexasLocalServer::End});
    mScript = s;
}

void TexasLocalServer::Begin() {
    gin::game::NotifyBegin notice;
    notice.set_gameid(1);
    notice.set_countdown(kTurn);
    notice.set_point2gold(kBlind);
    notice.set_round(1);
    for (int seat = 0; seat < kSeats; ++seat) *notice.add_players() = MakePlayer(seat, mSelf);
    Say(CMD_S2C_GAME_NOTIFY_BEGIN, notice);
}

void TexasLocalServer::Deal() {
    mDeck.clear();
    std::istringstream values(ReadResource("TexasCards"));
    for (std::string value; std::getline(values, value, ',');) mDeck.push_back(std::atoi(value.c_str()));
    // Pads a short or missing list with zeros, so later indexes stay inside the deck.
    mDeck.resize(52);
    gin::game::Begin begin;
    begin.set_gameid(1);
    begin.set_joker(0);
    begin.set_turn(kTurn);
    begin.set_bankerid(kGuests[2].role);
    begin.set_round(1);
    // The first two cards are the own ones; the next four are skipped, two for each guest.
    begin.mutable_cards()->Assign(mDeck.begin(), mDeck.begin() + 2);
    Say(CMD_S2C_GAME_BEGIN, begin);
}

void TexasLocalServer::ShowStreet(size_t from, size_t to) {
    gin::game::DrawCard street;
    // The range is half open: from 3 to 4 sends one card, the one at 6 + 3 = 9 in the deck.
    for (; from < to; ++from) street.add_cards(mDeck[kBoard + from]);
    Say(CMD_S2C_GAME_DRAW_CARD, street);
}

/// The result is written down in the bytes of its message; the own player's id is left out there.
void TexasLocalServer::End() {
    const std::string hex = ReadResource("TexasEndData");
    std::string bytes;
    // Two hex digits make a byte, so "0a1f" becomes 10 and 31; a single digit at the end is
    // dropped.
    for (size_t i = 0; i + 1 < hex.size(); i += 2)
        bytes += static_cast<char>(std::strtol(hex.substr(i, 2).c_str(), nullptr, 16));
    gin::game::TexasOver over;
    if (!Decode(bytes, over)) return LogError("the written result is damaged");
    for (auto& pot : *over.mutable_poolsettles())
        for (auto& settle : *pot.mutable_settles())
            if (settle.id().empty()) settle.set_id(mSelf);
    Say(CMD_S2C_GAME_OVER, over);
}

}  // namespace cr
