#pragma once
#include <string>

#include "contracts/common.pb.h"
#include "standin/kit.h"
#include "standin/manners.h"

namespace cr::standin {

/// A place at a table, and who sits there.
struct Seat {
    gin::common::PlayerInfo player;  ///< no role id: free. Its gold is the money that this table plays for
    LinkPtr link;                    ///< none: a simple player, or one whose link is gone
    bool isSimple = false;           ///< played by the table itself
    bool hasEntered = false;         ///< a simple player, or the client has been here
    bool isDone = false;             ///< through with this game, and free to play elsewhere
    int missed = 0;                  ///< turns in a row
    uint64_t reserved = 0;           ///< until then the player may come
    uint64_t clock = 0;              ///< runs while the player is asked
    double time = 0;                 ///< what the clock was set to
    double lost = 0;                 ///< when the link broke
    Patience patience;               ///< with what they say
    const std::string& Role() const { return player.roleid(); }
    bool IsFree() const { return Role().empty(); }
};

}  // namespace cr::standin
