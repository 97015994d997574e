#pragma once
#include "standin/tables.h"

namespace cr::standin {

/// 13-card rummy by the type that clients ask for: 2 for points, private tables too, 5 a pool of 101 points, 100 the
/// daily tournament.
Game MakeRummy13(int gameType);

}  // namespace cr::standin
