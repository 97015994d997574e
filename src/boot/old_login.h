#pragma once
#include "engine/delegate.h"

namespace cr {

/// The log-in server's answer of some days ago, while the client tries it on the lobby.
struct OldLogin {
    static inline bool sIsUsed = false;  ///< by the last log-in
    /// What to do when the lobby no longer takes it, instead of troubling the player.
    static inline Action sAskAnew;
};

}  // namespace cr
