/*
 * Answers the client in the server's place: Client2Server takes what the client sends, and a
 * script of timed calls sends the rest of the round. Enter starts the script and builds the
 * players; bets open at second 2, are settled at 22, and at 37 Enter runs again for the next
 * round. Between opening and settling, LetCrowdBet adds chips once a second and Report sends the
 * sums. All of this works on players, where the index is the seat and kOwn is the local player.
 */
#include "games/redblack/devtools/local_server.h"

#include "contracts/game_redblack.pb.h"
#include "contracts/game_table.pb.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "lobby/game_lobby.h"
#include "lobby/try_out.h"

namespace cr {
namespace {

using enum eMsgId;
using gin::game::Statenotify;

constexpr size_t kOwn = RedBlackFightData::kSelf;
constexpr int kOpensAt = 2, kSettlesAt = 22, kEndsAt = 37;  // seconds of a round
constexpr int kClock = 16;                                  // of those for bets: the deal takes the others
constexpr int kLimit = 100'000;
constexpr auto Send = FakeServerUtil::BuildAndSendServerData;

int Between(int least, int most) {
    return std::uniform_int_distribution(least, most)(Engine::Get().GetRandom());
}

// Nothing here reads it: making it ties the game to a maker of this server, which rbWeb asks for
// with TryOut::MakeServer.
const TryOut kRedBlack(PlayMethodType::Play_RedBlackFight, [] { return std::make_shared<redBlackLocalServer>(); });

}  // namespace

void redBlackLocalServer::Client2Server(const std::string&, eMsgId id, const google::protobuf::Message& contract) {
    LogInfo("local server receive:{}............................", MsgName(id));
    if (id == CMD_C2S_GAME_ENTER) Enter();
    if (id == CMD_C2S_GAME_BLACKRED_BET) TakeBet(contract);
    if (id == CMD_C2S_GAME_QUIT) Stop();  // else its rounds would go on behind the lobby
}

void redBlackLocalServer::Stop() {
    mScript.Kill();
    mGoldDownTween.Kill();
}

void redBlackLocalServer::Enter() {
    // Needed when a player enters again before the script has ended, else two rounds would run
    // side by side.
    Stop();
    Sequence s;
    s.CallAt(kOpensAt, {this, &redBlackLocalServer::OpenBets});
    s.CallAt(kSettlesAt, {this, &redBlackLocalServer::Settle});
    s.CallAt(kEndsAt, [this] {
        Send(gin::common::EmptyMessage(), CMD_S2C_GAME_PREPARE_NEXT_ROUND);
        Enter();
    });
    mScript = s;

    // The chips of the last round go with their players. Three and three names come first, so the
    // own player is at index 6, which has to be kOwn.
    players.clear();
    auto add = [this](const char* kind, int count) {
        for (int i = 0; i < count; ++i) players.push_back({kind + std::to_string(i)});
    };
    add("rick", 3);
    add("winman", 3);
    players.push_back({LocalPlayer::GetSelfId()});
    add("other", 10);
    Send(gin::game::EnterGameRsp(), CMD_S2C_GAME_ENTER);
    Show();
}

void redBlackLocalServer::Show() {
    gin::game::BeginGameShow show;
    for (size_t seat = 0; seat < kOwn; ++seat) {
        auto& player = seat < RedBlackFightData::kBestWinner ? *show.add_richmanlist() : *show.add_winmanlist();
        player.set_roleid(players[seat].role);
        player.set_gem(0);
        auto& head = *player.mutable_headinfo();
        head.set_name(player.roleid());
        head.set_avator("");
        head.set_icon(Between(0, 11));
        head.set_gold(Between(10'000, 99'999));
    }
    for (int chip : {500, 1000, 3000, 5000, 10'000}) show.add_jettonpos(chip);
    show.set_bluewinrate(30);
    show.set_waitbettime(kClock);
    show.set_maxbetlimit(kLimit);
    Send(show, CMD_S2C_GAME_BLACKRED_SHOW);
}

// --- Bets

void redBlackLocalServer::OpenBets() {
    mGoldDownTween = After(1, {}).SetLoops(-1).OnStep({this, &redBlackLocalServer::LetCrowdBet});
    Statenotify turn;
    turn.set_status(Statenotify::GameWaitBegin);
    Send(turn, CMD_S2C_GAME_BLACKRED_TURN);
    turn.set_status(Statenotify::GamePlayerBet);
    // The server's time in seconds plus the 20 from opening to settling, made into milliseconds.
    turn.set_betendtime((GameLobby::Instance()->ServerTime() + kSettlesAt - kOpensAt) * 1000);
    Send(turn, CMD_S2C_GAME_BLACKRED_TURN);
}

/// One chip, as the table sends it, or so many of each kind.
void redBlackLocalServer::TakeBet(const google::protobuf::Message& contract) {
    if (players.empty()) return;
    RBChipCounts& own = players[kOwn].chips;
    // Counts lie area by area: with five kinds of chip, type 1 and index 2 make cell 7.
    if (auto* one = dynamic_cast<const gin::game::onceRaise*>(&contract)) ++own[one->type() * kRBChips + one->index()];
    auto* many = dynamic_cast<const gin::game::PerPlayerRaiseInfo*>(&contract);
    // A list that is too short to fill every cell is dropped whole.
    if (!many || many->goldlist_size() < std::ssize(own)) return;
    for (size_t cell = 0; cell < own.size(); ++cell) own[cell] += many->goldlist(static_cast<int>(cell));
}

void redBlackLocalServer::LetCrowdBet() {
    const int last = static_cast<int>(players.size()) - 1;
    // With 17 players, 1 to 16 draws a second. A draw that hits the own seat is lost, so the crowd
    // never adds to the player's chips.
    for (int bets = Between(1, last); bets > 0; --bets)
        if (const size_t who = Between(0, last); who != kOwn)
            players[who].chips[Between(0, kRBAreas * kRBChips - 1)] += Between(1, 4);
    Report();
}

// Counts grow from the start of the round and are sent whole, not as what the last second added.
void redBlackLocalServer::Report() const {
    auto addArea = [](auto* list, const RBChipCounts& chips, size_t area) {
        list->Add(chips.begin() + area * kRBChips, chips.begin() + (area + 1) * kRBChips);
    };
    gin::game::TotalInfoPerSecond report;
    RBChipCounts total{};
    for (size_t seat = 0; seat < players.size(); ++seat) {
        const RBChipCounts& chips = players[seat].chips;
        // Before the check for seats, since those without a seat count in the totals too.
        std::ranges::transform(total, chips, total.begin(), std::plus());
        if (seat > kOwn) continue;
        // A seat has one colour: what a rival has put on the other counts as the crowd's.
        auto has = [&](size_t area) {
            return std::ranges::any_of(std::span(chips).subspan(area * kRBChips, kRBChips), std::identity());
        };
        // Rivals keep to the colour of their seat number, even or odd; the own side is read from
        // the chips.
        const int side = seat != kOwn   ? static_cast<int>(seat % 2)
                         : has(eRBRed)  ? eRBRed
                         : has(eRBBlue) ? eRBBlue
                                        : eRBNone;
        auto& record = *report.add_richmanlist();
        record.set_roleid(players[seat].role);
        record.set_betflag(side);
        // With eRBNone this sends blue's counts, which are all zero then. Luck follows in the same
        // list, so a record holds two areas.
        addArea(record.mutable_goldlist(), chips, side == eRBRed ? eRBRed : eRBBlue);
        addArea(record.mutable_goldlist(), chips, eRBLuck);
    }
    // The contract says black where the table says blue.
    addArea(report.mutable_blackareadgoldlist(), total, eRBBlue);
    addArea(report.mutable_redareadgoldlist(), total, eRBRed);
    addArea(report.mutable_luckyareadgoldlist(), total, eRBLuck);
    Send(report, CMD_S2C_GAME_BLACKRED_RAISE);
}

void redBlackLocalServer::Settle() {
    // First, so that no bet of the crowd comes after the last report.
    mGoldDownTween.Kill();
    Report();  // the chips of the last second
    gin::game::BlackRedSettle result;
    for (auto [hand, kind] : {std::pair(result.mutable_bluecard(), 1), {result.mutable_redcard(), 2}}) {
        for (int card : {17, 18, 19}) hand->add_cards(card);
        hand->set_cardtype(kind);
    }
    result.set_winstate(true);
    for (int gold : {0, 0, 500, 1000, 50, 10, 20, 500}) result.add_goldchange(gold);
    Send(result, CMD_S2C_GAME_BLACKRED_SETTLE);
}

}  // namespace cr
