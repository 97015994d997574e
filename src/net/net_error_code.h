#pragma once
#include <string>
#include <string_view>

#include "contracts/msg_id.h"

namespace cr {

/// What the servers' error codes mean.
class NetErrorCode {
public:
    /// Whether errors under this id reach its handlers, which then tell the player. Others are shown and dropped.
    static bool NeedHandleError(eMsgId id);
    /// For developers; empty for an unknown code.
    static std::string_view GetErrorText(int code);
    /// For players.
    static std::string GetNetErrorStr(int code);
};

}  // namespace cr
