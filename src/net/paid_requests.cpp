#include "net/paid_requests.h"

#include <algorithm>

#include "engine/engine.h"

namespace cr {

using enum eMsgId;

/// Not among them: what a page knows to be on its way, as a bet on a match or the tournament's sign-up; and what is
/// asked for at a table, where the turn counts, and at red versus black each press is a chip.
static constexpr eMsgId kPaid[] = {
    CMD_C2S_ROLE_QUEST_BUY,
    CMD_C2S_ROLE_BUY_SPECIAL_OFFER,
    CMD_C2S_ROLE_GEM_TO_GOLD,
    CMD_C2S_GOLD_CHANGE_GEM,
    CMD_C2S_ROLE_BUY_ONE_EMOJI,
    CMD_C2S_ROLE_BUY_ALL_EMOJI,
    CMD_C2S_ROLE_BUY_PRIVATE_ROOM_TIME,
    CMD_C2S_ROLE_SEND_FRIEND_GIFT,
    CMD_C2S_GAME_SWITCH_TABLE,
};

bool PaidRequests::Add(eMsgId id, const std::string& body, uint32_t session) {
    if (!std::ranges::count(kPaid, id)) return true;
    const double now = Engine::Get().GetRealTime();
    std::erase_if(mWaiting, [now](auto& request) { return request.until < now; });
    if (std::ranges::any_of(mWaiting, [&](auto& request) { return request.id == id && request.body == body; }))
        return false;
    mWaiting.push_back({id, body, session, now + kRefusalPatience});
    return true;
}

void PaidRequests::Answer(uint32_t session) {
    std::erase_if(mWaiting, [session](auto& request) { return request.session == session; });
}

}  // namespace cr
