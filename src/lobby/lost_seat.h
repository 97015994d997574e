#pragma once
#include <memory>

#include "engine/delegate.h"
#include "lobby/visit.h"

namespace cr {

class WebLink;

/// A seat that the server keeps while the player is not at its table. It would play on without him.
struct LostSeat {
    /// He has left it. Its table hears a goodbye, unseen, until it has answered; or he logs out, or sits there again.
    /// One that may not be left yet leads him back.
    /// link: the table's own, over which he has said so. Else, and when it breaks, there is one for this alone.
    static void GiveBack(const gin::role::MatchRsp& seat, bool isForGin, std::shared_ptr<WebLink> link);

    /// Leads him to the seat that he has. Only the answer to a log-in names it, so the lobby's link is made anew.
    /// none: he has no seat, or nobody can be asked.
    static void Find(Action none);
};

}  // namespace cr
