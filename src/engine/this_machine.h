#pragma once
#include <string>

namespace cr {

/// Whether an address of HTTP names this very machine: what is sent there crosses no network.
bool IsThisMachine(const std::string& url);

}  // namespace cr
