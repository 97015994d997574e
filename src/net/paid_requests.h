#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "contracts/msg_id.h"

namespace cr {

/// Seconds until the player may ask again: a server that refuses may say nothing.
constexpr float kRefusalPatience = 10;

/// What costs gold, gems or money is asked for once: until its answer has come, the same request is not sent again,
/// however often the player presses.
class PaidRequests {
public:
    /// False: the same is still on its way.
    bool Add(eMsgId id, const std::string& body, uint32_t session);
    void Answer(uint32_t session);
    void Clear() { mWaiting.clear(); }  ///< the link is gone, and with it the answers

private:
    struct Request {
        eMsgId id;
        std::string body;
        uint32_t session;
        double until;
    };
    std::vector<Request> mWaiting;
};

}  // namespace cr
