#pragma once
#include <cstdint>

namespace cr {

/// Why a server refuses, as its answer's header says it, and some answers within. The player reads the text
/// SERVER_ERROR_<code>; that alone is enough for a code that no program asks for.
struct ServerError {
    enum Code : uint16_t {
        eDone = 0,
        eNotAllowed = 1,
        eNotUnderstood = 2,
        eInternal = 5,
        eNoSuchGame = 128,
        eNoSuchTable = 130,
        eNoSeat = 131,
        eNotYourTurn = 135,
        eLoggedInElsewhere = 163,
        eNoPrivateTable = 165,
        eTooPoor = 166,
        eMaintenance = 169,
        eHasBegun = 170,
        eTableFull = 171,
        eTableClosed = 172,
        eSignedUp = 177,
        eSignUpClosed = 178,
        eBetsClosed = 185,
        eAbsent = 187,     ///< the seat has gone to who plays
        eOldClient = 188,  ///< it must update first
    };
};

}  // namespace cr
