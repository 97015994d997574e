#pragma once
#include "engine/tween.h"

namespace cr {

/// A round may have moved the player on the season's ladder: that is shown once its result has been read. Its owner is
/// the result, so that it never lies over the next turn; what the result no longer shows, the lobby does.
Tween ShowRankRise(float seconds = 3);

}  // namespace cr
