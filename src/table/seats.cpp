/*
 * Holds the parts of SeatedPlayer that need the full message types, which the header only
 * declares. Take has to come first, since the other members that ask about the player read what it
 * stores.
 */
#include "table/seats.h"

#include "contracts/common.pb.h"
#include "contracts/game_table.pb.h"
#include "lobby/role_info.h"
#include "table/table_messages.h"

namespace cr {

const gin::common::PlayerInfo& SeatedPlayer::Info() const {
    return mPlayer->info();
}
const std::string& SeatedPlayer::RoleId() const {
    return mPlayer->info().roleid();
}

bool SeatedPlayer::IsWatcher() const {
    return mPlayer->info().iswatcher();
}

void SeatedPlayer::Take(const gin::game::GamePlayer& player) {
    // A copy of its own, so that cutting the name leaves the caller's message as it was.
    mPlayer = std::make_shared<gin::game::GamePlayer>(player);
    TableMessages::CutName(mPlayer->mutable_info()->mutable_headinfo());
}

void SeatedPlayer::CountFrom(const SeatedPlayer* self, int seats) {
    // With 5 seats and the own one at 3, seat 1 gets (1 - 3 + 5) % 5 = 3, and the own gets 0.
    // Without an own player the count starts at seat 0; a place outside the seats gives -1.
    const int own = self ? self->mPlayer->pos() % seats : 0, pos = mPlayer->pos();
    mPos = pos < 0 || pos >= seats ? -1 : (pos - own + seats) % seats;
}

bool SeatedPlayer::IsAtPlaceOf(const SeatedPlayer& other) const {
    return mPlayer->pos() == other.mPlayer->pos();
}

std::string SeatedPlayer::OwnRole() {
    return RoleInfo::Instance()->mSelfId();
}

}  // namespace cr
