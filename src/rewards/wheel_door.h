#pragma once

namespace cr {

/// The lobby's door to the wheel of fortune, there while its activity is open. From now on.
void WatchWheel();
void AskForWheel();  ///< how far the tasks are, and what it brought; eRefreshLobbyActivity tells of the answer

}  // namespace cr
