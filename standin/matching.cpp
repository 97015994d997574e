/*
 * Finds a seat for a player, or opens a table where none fits. A seat still held wins over a new
 * wish; otherwise Choose picks a joined private table, a public one from FindPublic or a new one
 * from Open. Match reserves the seat it gets, which Cancel frees while the player hasn't entered,
 * and Switch sits the player down at once. The tables live in the map of Tables, and Choice
 * carries bare pointers into it.
 */
#include "standin/matching.h"

#include <algorithm>
#include <random>

#include "contracts/game_table.pb.h"
#include "standin/tables.h"

namespace cr::standin {

using enum eMsgId;

// A seat marked isDone doesn't count, so its player can be matched anew.
std::optional<Matching::Place> Matching::FindPlace(const std::string& role) const {
    for (auto& [id, table] : mTables.mTables)
        for (auto& seat : table->mSeats)
            if (seat.Role() == role && !seat.isDone) return Place{id, table->mDetail};
    return {};
}

eServerError Matching::Match(const std::string& role, const Wish& wish, Place& found) {
    if (auto place = FindPlace(role)) {
        found = std::move(*place);
        return eDone;
    }
    const auto player = mPlayers.Find(role);
    if (!player) return eNotAllowed;
    Choice choice;
    if (const eServerError error = Choose(*player, wish, nullptr, choice)) return error;
    choice.table->Reserve(choice.seat, *player);
    found = {choice.table->mId, choice.table->mDetail};
    return eDone;
}

void Matching::Cancel(const std::string& role) {
    for (auto& [id, table] : mTables.mTables)
        for (int i = 0; i < std::ssize(table->mSeats); ++i)
            if (table->mSeats[i].Role() == role && !table->mSeats[i].hasEntered) table->Leave(i);
}

eServerError Matching::Choose(const Players::Info& player, const Wish& wish, const Table* from, Choice& choice) {
    const Game* game = mTables.Find(wish.detail.game_type());
    if (!game) return eNoSuchGame;
    // The numbers 0 and 1 lead to a new private table.
    const bool isJoining = wish.isPrivate && wish.privateId > 1;
    Table* table = isJoining ? mTables.FindTable(wish.privateId) : nullptr;
    if (isJoining && (!table || table->mGame != game)) return eTableClosed;
    if (!isJoining && (wish.stake < 0 || wish.stake >= std::ssize(game->stakes))) return eNoSuchGame;
    // At a joined table its own stake counts, and wish.stake isn't looked at.
    const Game::Stake& stake = table ? *table->mStake : game->stakes[wish.stake];
    const int64_t money = GetMoney(player, game->money);
    if (money < stake.least) return eTooPoor;
    // Friends play with friends, and who has grown rich at a table may go on at its like.
    if (money > stake.most && !wish.isPrivate && !from) return eNoSuchGame;

    if (table)
        choice = {table, table->FindFreeSeat()};
    else if (!wish.isPrivate)
        choice = FindPublic(*game, stake, wish, from);
    // No table means that a new private one was wished for, or that FindPublic found none.
    if (!choice.table) {
        table = &Open(*game, stake, wish, player.roleid());
        choice = {table, table->FindFreeSeat()};
    }
    return choice.seat < 0 ? eTableFull : eDone;
}

Matching::Choice Matching::FindPublic(const Game& game, const Game::Stake& stake, const Wish& wish,
                                      const Table* from) const {
    for (auto& [id, table] : mTables.mTables) {
        const auto &has = table->mDetail, &wants = wish.detail;
        const bool fits = has.knock_gin() == wants.knock_gin() && has.score() == wants.score();
        // Stakes are compared by address: the same element of the same game's list, which settles
        // the game too.
        if (table.get() == from || table->mStake != &stake || !fits || table->IsPrivate()) continue;
        if (table->IsRunning() && game.newcomers == Game::eWaits) continue;
        if (const int seat = table->FindFreeSeat(); seat >= 0) return {table.get(), seat};
    }
    return {};
}

/// Whoever knows a private table's number may come: it can't be guessed, nor reckoned from others. Public tables keep
/// to small numbers.
static int64_t MakeSecretNumber() {
    std::random_device dice;
    // Bit 52 is set and the 52 bits below are random, so the number lies from 2^52 to 2^53 - 1:
    // far from the counted public ones, and still exact in a double.
    return int64_t{1} << 52 | int64_t{dice() & 0xFFFFF} << 32 | dice();
}

Table& Matching::Open(const Game& game, const Game::Stake& stake, const Wish& wish, const std::string& host) {
    const int64_t id = wish.isPrivate ? MakeSecretNumber() : ++mLastNumber;
    gin::common::GameDetail detail = wish.detail;
    detail.set_point2glod(stake.bet);
    if (wish.isPrivate) detail.set_host(host);
    // The same mSeed and the same order of opening give a table the same seed again.
    std::seed_seq seed{mSeed, static_cast<uint64_t>(++mOpened)};
    Table& table = *(mTables.mTables[id] = game.make());
    table.Open(mTables, game, stake, id, std::move(detail), seed);
    return table;
}

void Matching::Switch(Table& from, int seat, const Frame& ask) {
    // Copies, since the seat is given up before their last use.
    const LinkPtr link = from.mSeats[seat].link;
    const std::string role = from.mSeats[seat].Role();
    const Game& game = *from.mGame;
    // The stake's index is reckoned from its address: the third in the list gives 2. isPrivate
    // stays false.
    const Wish wish{.detail = from.mDetail, .stake = static_cast<int>(from.mStake - game.stakes.data())};
    auto refuse = [&](eServerError error) {
        link->Answer(ask, CMD_S2C_GAME_SWITCH_TABLE, gin::game::SwitchTableRsp(), error);
    };
    if (from.IsPrivate()) return refuse(eNotUnderstood);
    if (!from.IsJoinable()) return refuse(eHasBegun);
    const int64_t money = game.buyIn ? from.mSeats[seat].player.headinfo().gold() : from.GetMoney(seat);
    // With 1000 in hand, a price of 300 and a least of 800, the 700 left are too little.
    if (money - from.GetLeavingPrice(seat) < from.mStake->least) {
        gin::game::SwitchTableMoneystat poor;
        poor.set_moneystat(0);
        return link->Answer(ask, CMD_S2C_GAME_SWITCH_TABLE_NO_MONEY, poor);
    }
    // The old seat is gone from here on, so whatever can be refused had to be refused above.
    from.Leave(seat);
    const auto account = mPlayers.Find(role);
    Choice choice;
    if (!account || Choose(*account, wish, &from, choice))
        return link->Send(CMD_S2C_GAME_NO_ENOUGH_MONEY, gin::common::EmptyMessage());
    Table& to = *choice.table;
    to.Sit(choice.seat, *account);
    to.Welcome(choice.seat, link);
    gin::game::SwitchTableRsp answer;
    answer.set_gameid(to.mId);
    to.AddPlayers(*answer.mutable_game_data());
    link->Answer(ask, CMD_S2C_GAME_SWITCH_TABLE, answer);
    to.Arrive(choice.seat, false);
}

void Matching::Invite(int64_t id, const Players::Info& guest) {
    Table* table = mTables.FindTable(id);
    if (!table) return;
    // The checks run when the time has come, as others may have sat down meanwhile; guest is
    // copied because the caller's may be gone by then.
    table->After(table->Pace(2 + table->Below(4)), [table, guest] {
        // At a table of two, a lone player still gets company; with three of four seats taken, the
        // guest stays away.
        const bool isHere = std::ranges::count(table->mSeats, guest.roleid(), &Seat::Role);
        // The last seat is for people, who take longer to come.
        const bool hasRoom = table->Count() == 1 || std::ranges::count_if(table->mSeats, &Seat::IsFree) > 1;
        if (isHere || !hasRoom || table->mPhase != Table::eOpen) return;
        table->AddSimplePlayer(guest);
    });
}

}  // namespace cr::standin
