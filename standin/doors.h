#pragma once
#include <cstdint>
#include <string>

namespace cr::standin {

/// The codes that answers carry in their header.
enum eServerError : uint16_t {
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
    eBetsClosed = 185,
};

/// Whether players are let in, and what they are told when not.
struct Doors {
    enum eState { eOpen, eRefusing, eInMaintenance, eCannotSave } state = eOpen;
    std::string textKey = "SERVER_ERROR_169";  ///< clients show one that they don't know as it is
    int wait = 30;                             ///< seconds before the next try
    std::string notice;                        ///< what the content server says of the maintenance
};

}  // namespace cr::standin
