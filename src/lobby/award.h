#pragma once
#include <cstdint>
#include <string>

#include "lobby/view_inputs.h"

namespace cr {

/// Tells the player what has just been given, above all that is open; after the page of the season's ranks, though.
void ShowAward(eRewardType type, const std::string& describe, const std::string& amount);
void ShowAward(bool isGems, int64_t amount, bool showK = false);  ///< in the usual words

}  // namespace cr
