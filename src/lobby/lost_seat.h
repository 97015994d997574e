#pragma once
#include <cstdint>
#include <memory>
#include <string>

#include "engine/delegate.h"

namespace cr {

class WebLink;

/// A seat that the server keeps while the player is not at its table. It would play on without him.
struct LostSeat {
    /// One that he no longer wants. A table hears only who has entered: he enters and leaves at once, unseen.
    template <class Match>
    static void GiveBack(const Match& match) {
        if (match.gameid()) GiveBack(match.ip(), match.port(), match.gameid(), match.gameinfo());
    }
    /// The table that the next log-in must not lead to: he has left it, and its server may not have heard that. Or
    /// kAny: the wait for a table was given up, and its answer has not come.
    static inline int64_t sUnwanted = 0;
    static constexpr int64_t kAny = -1;
    template <class Match>
    static bool IsUnwanted(const Match& match, int64_t unwanted) {
        return match.gameid() && (unwanted == kAny || unwanted == match.gameid());
    }

    /// He asks for a table, and may be given the very seat that is on its way back.
    static void Ask() {
        sUnwanted = 0;
        ++sAsked;
    }

    /// Leads him to the seat that he has. Only the answer to a log-in names it, so the lobby's link is made anew.
    /// none: he has no seat, or nobody can be asked.
    static void Find(Action none);
    static inline Action sNone;  ///< until that answer

private:
    static inline int sAsked = 0;
    static void EnterAndQuit(const std::shared_ptr<WebLink>& link, const std::string& enter, int looks, int asked);
    static void GiveBack(const std::string& ip, int port, int64_t gameId, const std::string& gameInfo);
};

}  // namespace cr
