/*
 * Carries each client's frame to the table where its player sits, and ends all tables together. A
 * link that has entered holds a Chair, with a table id and a seat, which Handle and LinkClosed
 * turn into a table through FindTable. Entering goes by token and table id instead, and ends in
 * the table's Welcome, Greet and Arrive. A closed table can still lie in mTables, so lookups by id
 * and GetTruth pass over it.
 */
#include "standin/tables.h"

#include <algorithm>

#include "contracts/game_table.pb.h"

namespace cr::standin {

using enum eMsgId;

Tables::Tables(Host& host, Players& players, uint64_t seed)
    : mHost(host), mPlayers(players), mGames(Game::Known()), mMatching(*this, players, seed) {}

Tables::~Tables() {
    // The body of a destructor runs before members are destroyed, so the tables close while games
    // and matching still exist.
    CloseAll();
}

void Tables::CloseAll() {
    for (auto& [id, table] : mTables) table->Close();
}

const Game* Tables::Find(int gameType) const {
    auto i = mGames.find(gameType);
    return i == mGames.end() ? nullptr : &i->second;
}

Table* Tables::FindTable(int64_t id) const {
    auto i = mTables.find(id);
    return i == mTables.end() || i->second->mIsClosed ? nullptr : i->second.get();
}

Table* Tables::FindTable(const LinkPtr& link, int& seat) const {
    auto* chair = static_cast<const Chair*>(link->mUser.get());
    if (!chair) return nullptr;
    seat = chair->seat;
    // The chair names its table by id, not by pointer, so a link that outlives its table gets null
    // here. The seat is set even then, and counts only with a table.
    return FindTable(chair->table);
}

void Tables::LookAtAccount(const std::string& role) {
    for (auto& [id, table] : mTables)
        for (int i = 0; i < std::ssize(table->mSeats); ++i)
            if (table->mSeats[i].Role() == role) table->FollowAccount(i);
}

void Tables::CloseForMaintenance(const std::string& text) {
    gin::game::MaintenanceInfo info;
    info.set_maintenancemsg(text);
    for (auto& [id, table] : mTables) {
        // Everyone connected is told before Close makes them leave.
        for (auto& seat : table->mSeats)
            if (seat.link) seat.link->Send(CMD_S2C_GAME_MAINTENANCE, info, 0, eMaintenance);
        table->Close();
    }
}

std::vector<Table::Truth> Tables::GetTruth() const {
    std::vector<Table::Truth> all;
    for (auto& [id, table] : mTables)
        if (!table->mIsClosed) all.push_back(table->GetTruth());
    return all;
}

void Tables::Handle(const LinkPtr& link, const Frame& frame) {
    if (frame.id == CMD_C2S_GAME_ENTER) return Enter(link, frame);
    int seat = 0;
    Table* table = FindTable(link, seat);
    if (frame.id == CMD_C2S_GAME_KEEPALIVE) {
        gin::common::KeepAlive beat;
        gin::common::KeepAliveRsp answer;
        // A beat that cannot be read is answered too, without a time.
        if (frame.Read(beat)) answer.set_client_utc_time(beat.client_utc_time());
        link->Answer(frame, CMD_S2C_GAME_KEEPALIVE, answer);
    } else if (table) {
        table->Handle(seat, frame);
    } else if (frame.id == CMD_C2S_GAME_QUIT) {  // their table has ended, and some clients wait for the answer
        link->Answer(frame, CMD_S2C_GAME_QUIT, gin::game::QuitRsp());
    }
}

void Tables::Enter(const LinkPtr& link, const Frame& ask) {
    gin::game::EnterGame enter;
    gin::game::EnterGameRsp answer;
    auto refuse = [&](eServerError error) { link->Answer(ask, CMD_S2C_GAME_ENTER, answer, error); };
    if (!ask.Read(enter)) return refuse(eNotUnderstood);
    const std::string role = mPlayers.FindToken(enter.token());
    if (role.empty()) return refuse(eNotAllowed);
    Table* table = FindTable(enter.gameid());
    if (!table) return refuse(eTableClosed);
    const auto found = std::ranges::find(table->mSeats, role, &Seat::Role);
    if (found == table->mSeats.end()) return refuse(eNoSeat);

    const int seat = static_cast<int>(found - table->mSeats.begin());
    // Whoever has entered before passes even in mid-game, and so can come back.
    if (!found->hasEntered && !table->IsJoinable()) {  // those who are here have paid for the whole game
        table->Leave(seat);
        return refuse(eHasBegun);
    }
    // This finds the old seat through the link's chair, so it comes before Welcome seats the link
    // here.
    LinkClosed(link);  // to where it led before
    const bool isBack = table->Welcome(seat, link);
    table->Greet(seat, ask, isBack);
    table->Arrive(seat, isBack);
}

void Tables::LinkClosed(const LinkPtr& link) {
    int seat = 0;
    if (Table* table = FindTable(link, seat)) table->LoseLink(seat);
}

}  // namespace cr::standin
