#include "standin/tables.h"

#include <algorithm>
#include <ctime>

#include "contracts/game_table.pb.h"

namespace cr::standin {

// --- Table

void Table::OnEnter(int seat, const Frame& ask, bool isBack) {
    gin::game::EnterGameRsp all;
    for (int i = 0; i < static_cast<int>(mSeats.size()); ++i) {
        if (mSeats[i].IsFree()) continue;
        auto& player = *all.add_players();
        *player.mutable_info() = mSeats[i].player;
        player.set_pos(i);
    }
    all.set_reconnect(isBack);
    Answer(seat, ask, eMsgId::CMD_S2C_GAME_ENTER, all);
    if (isBack) return;
    gin::game::RivalEnter newcomer;
    *newcomer.mutable_player()->mutable_info() = mSeats[seat].player;
    newcomer.mutable_player()->set_pos(seat);
    SendAll(eMsgId::CMD_S2C_GAME_RIVAL_ENTER, newcomer, seat);
}

int Table::AddSimplePlayer(const std::string& name, int gold) {
    for (size_t i = 0; i < mSeats.size(); ++i) {
        if (!mSeats[i].IsFree()) continue;
        Seat& seat = mSeats[i];
        seat.isSimple = true;
        seat.player.set_roleid(fmt::format("{}.{}", mId, i));  // like nobody's who has an account
        seat.player.set_gold(gold);
        auto& head = *seat.player.mutable_headinfo();
        head.set_name(name);
        head.set_icon(static_cast<int>(mRandom() % Players::kHeads));
        head.set_avator("");
        return static_cast<int>(i);
    }
    return -1;
}

void Table::Leave(int seat) {
    if (mSeats[seat].link) mSeats[seat].link->mUser.reset();
    mSeats[seat] = {};
}

void Table::Close() {
    if (std::exchange(mIsClosed, true)) return;
    for (size_t i = 0; i < mSeats.size(); ++i) Leave(static_cast<int>(i));
    mTables->mHost.Post([self = std::weak_ptr(mSelf)] {
        if (auto table = self.lock()) (*table)->mTables->mTables.erase((*table)->mId);
    });
}

void Table::Send(int seat, eMsgId id, const google::protobuf::Message& message) {
    if (mSeats[seat].link) mSeats[seat].link->Send(id, message);
}

void Table::SendAll(eMsgId id, const google::protobuf::Message& message, int except) {
    for (int i = 0; i < static_cast<int>(mSeats.size()); ++i)
        if (i != except) Send(i, id, message);
}

void Table::Answer(int seat, const Frame& ask, eMsgId id, const google::protobuf::Message& message,
                   eServerError error) {
    if (mSeats[seat].link) mSeats[seat].link->Answer(ask, id, message, error);
}

uint64_t Table::After(double seconds, std::function<void()> f) {
    return mTables->mHost.After(seconds, [self = std::weak_ptr(mSelf), f = std::move(f)] {
        if (auto table = self.lock(); table && !(*table)->mIsClosed) f();
    });
}

void Table::Cancel(uint64_t timer) {
    mTables->mHost.Cancel(timer);
}

bool Table::Pay(int seat, int64_t gold, int64_t gem) {
    auto& player = mSeats[seat].player;
    if (!mSeats[seat].isSimple) {
        if (!mTables->mPlayers.Pay(player.roleid(), gold, gem)) return false;
        player = *mTables->mPlayers.Find(player.roleid());
        return true;
    }
    if (player.gold() + gold < 0 || player.gem() + gem < 0) return false;
    player.set_gold(static_cast<int32_t>(player.gold() + gold));
    player.set_gem(static_cast<int32_t>(player.gem() + gem));
    return true;
}

// --- Tables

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
    return FindTable(chair->table);
}

std::optional<Tables::Place> Tables::FindPlace(const std::string& role) const {
    for (auto& [id, table] : mTables)
        for (auto& seat : table->mSeats)
            if (seat.player.roleid() == role) return Place{id, table->mDetail};
    return {};
}

eServerError Tables::Match(const std::string& role, const Wish& wish, Place& found) {
    if (auto place = FindPlace(role)) {
        found = std::move(*place);
        return eDone;
    }
    const Game* game = Find(wish.detail.game_type());
    const auto player = mPlayers.Find(role);
    if (!game || !player || wish.stake < 0 || wish.stake >= static_cast<int>(game->stakes.size())) return eNoSuchGame;
    const Game::Stake& stake = game->stakes[wish.stake];
    const int money = game->isForGems ? player->gem() : player->gold();
    if (money < stake.least || money > stake.most) return eTooPoor;

    const bool isNew = wish.isPrivate && wish.privateId <= 1;
    Table* table = nullptr;
    Table::Seat* seat = nullptr;
    for (auto& [id, t] : mTables) {
        if (isNew || seat) break;
        if (t->mIsClosed || t->mDetail.game_type() != wish.detail.game_type()) continue;
        const bool fits =
            wish.isPrivate ? id == wish.privateId : t->mDetail.host().empty() && t->mDetail.point2glod() == stake.bet;
        if (!fits) continue;
        table = t.get();
        auto free = std::find_if(t->mSeats.begin(), t->mSeats.end(), [](auto& s) { return s.IsFree(); });
        if (free != t->mSeats.end() && t->IsJoinable()) seat = &*free;
    }
    if (wish.isPrivate && !isNew && !seat) return table ? eTableFull : eTableClosed;
    if (!seat) {
        auto made = game->make();
        table = made.get();
        table->mTables = this;
        table->mId = ++mLastId;
        table->mDetail = wish.detail;
        table->mDetail.set_point2glod(stake.bet);
        if (wish.isPrivate) table->mDetail.set_host(role);
        table->mSeats.resize(game->seats);
        std::seed_seq seed{mSeed, static_cast<uint64_t>(mLastId)};
        table->mRandom.seed(seed);
        mTables[mLastId] = std::move(made);
        seat = &table->mSeats[0];
    }
    seat->player = *player;
    found = {table->mId, table->mDetail};
    return eDone;
}

void Tables::Handle(const LinkPtr& link, const Frame& frame) {
    if (frame.id == eMsgId::CMD_C2S_GAME_ENTER) return Enter(link, frame);
    int seat = 0;
    Table* table = FindTable(link, seat);
    if (frame.id == eMsgId::CMD_C2S_GAME_KEEPALIVE) {
        gin::common::KeepAlive beat;
        gin::common::KeepAliveRsp answer;
        if (frame.Read(beat)) answer.set_client_utc_time(beat.client_utc_time());
        link->Answer(frame, eMsgId::CMD_S2C_GAME_KEEPALIVE, answer);
    } else if (table) {
        table->OnFrame(seat, frame);
    }
}

void Tables::Enter(const LinkPtr& link, const Frame& ask) {
    gin::game::EnterGame enter;
    auto refuse = [&](eServerError error) {
        link->Answer(ask, eMsgId::CMD_S2C_GAME_ENTER, gin::game::EnterGameRsp(), error);
    };
    if (!ask.Read(enter)) return refuse(eNotUnderstood);
    const std::string role = mPlayers.FindToken(enter.token(), std::time(nullptr));
    if (role.empty()) return refuse(eNotAllowed);
    Table* table = FindTable(enter.gameid());
    if (!table) return refuse(eTableClosed);
    for (size_t i = 0; i < table->mSeats.size(); ++i) {
        Table::Seat& seat = table->mSeats[i];
        if (seat.player.roleid() != role) continue;
        const bool isBack = seat.hasEntered;
        if (seat.link && seat.link != link) {
            seat.link->mUser.reset();
            seat.link->Close();
        }
        seat.link = link;
        seat.hasEntered = true;
        link->mUser = std::make_shared<Chair>(Chair{table->mId, static_cast<int>(i)});
        if (auto player = mPlayers.Find(role)) seat.player = *player;
        return table->OnEnter(static_cast<int>(i), ask, isBack);
    }
    refuse(eNotAllowed);
}

void Tables::LinkClosed(const LinkPtr& link) {
    int seat = 0;
    Table* table = FindTable(link, seat);
    if (!table) return;
    table->mSeats[seat].link.reset();
    table->OnLinkLost(seat);
}

}  // namespace cr::standin
