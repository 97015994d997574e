#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/delegate.h"
#include "lobby/visit.h"

namespace cr {

class WebLink;

/// A seat that the server keeps while the player is not at its table. It would play on without him.
struct LostSeat {
    /// One that he no longer wants. A table hears only who has entered: he enters and leaves at once, unseen.
    template <class Match>
    static void GiveBack(const Match& match) {
        if (match.gameid()) GiveBack(match.ip(), match.port(), match.gameid(), match.gameinfo());
    }
    /// unwanted: as the visit knows it.
    template <class Match>
    static bool IsUnwanted(const Match& match, int64_t unwanted) {
        return match.gameid() && (unwanted == Visit::kAny || unwanted == match.gameid());
    }

    /// Leads him to the seat that he has. Only the answer to a log-in names it, so the lobby's link is made anew.
    /// none: he has no seat, or nobody can be asked.
    static void Find(Action none);

private:
    static void EnterAndQuit(const std::shared_ptr<WebLink>& link, const std::string& enter, int looks,
                             uint32_t request);
    static void GiveBack(const std::string& ip, int port, int64_t gameId, const std::string& gameInfo);
};

}  // namespace cr
