#pragma once
#include <random>
#include <vector>

#include "standin/game.h"
#include "standin/seat.h"

namespace cr::standin {

/// A simple player for this table: somebody with a name, a face, a past and money that fit the others there. Without a
/// role id, since nobody has an account for them. The time is in seconds since 1970.
Players::Info MakeRival(const std::vector<Seat>& seats, const Game::Stake& stake, int64_t now, std::mt19937_64& random);

}  // namespace cr::standin
