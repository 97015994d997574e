#pragma once
#include <cstdint>
#include <string>

namespace cr {

enum class eMsgId : int32_t {
#define CR_MSG(name, value) name = value,
#include "contracts/msg_id.inc"
#undef CR_MSG
    /// No message. Shares its number with CMD_C2S_REQ_PLAYER.
    None = 24637,
};

/// The name for log lines, or the number in decimal when the id has no name.
std::string MsgName(eMsgId id);

}  // namespace cr
