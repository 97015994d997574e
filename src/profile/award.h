#pragma once
#include <cstdint>

namespace cr {

/// What a player has just been given.
void ShowAward(bool isGems, int64_t amount);

}  // namespace cr
