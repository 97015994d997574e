#pragma once
#include "engine/delegate.h"
#include "net/frame.h"

namespace cr {

// What GlobalGameUtil tells the player, for an answer as it came.

/// True, with a toast, when the server refused.
bool SwitchTableErrorHandle(const S2CMsgData& answer);
/// Runs the action, then opens the maintenance dialog with the server's words, or shows any other error.
void ServerMaintainHandle(const S2CMsgData& answer, const Action& handle = {});

}  // namespace cr
