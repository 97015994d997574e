#pragma once

namespace cr {

/// A round may have moved the player on the season's ladder: that is shown so long after its result, whatever is open
/// by then. Who has left the table sees it in the lobby.
void ShowRankRise(float seconds = 3);

}  // namespace cr
