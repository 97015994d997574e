#pragma once
#include <string>

#include "contracts/server_error.h"

namespace cr::standin {

using eServerError = ServerError::Code;
using enum ServerError::Code;

/// Whether players are let in, and what they are told when not.
struct Doors {
    enum eState { eOpen, eRefusing, eInMaintenance, eCannotSave } state = eOpen;
    std::string textKey = "SERVER_ERROR_169";  ///< clients show one that they don't know as it is
    int wait = 30;                             ///< seconds before the next try
    std::string notice;                        ///< what the content server says of the maintenance
};

}  // namespace cr::standin
