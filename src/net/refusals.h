#pragma once
#include "engine/delegate.h"
#include "net/frame.h"

namespace cr {

/// Under this id comes an answer that was refused, once the player has been told. It is its own inverse.
constexpr eMsgId RefusalOf(eMsgId id) {
    return static_cast<eMsgId>(-static_cast<int32_t>(id));
}

// What GlobalGameUtil tells the player, for an answer as it came.

/// True, with a toast, when the server refused.
bool SwitchTableErrorHandle(const S2CMsgData& answer);
/// Runs the action, then opens the maintenance dialog with the server's words, or shows any other error.
void ServerMaintainHandle(const S2CMsgData& answer, const Action& handle = {});

}  // namespace cr
