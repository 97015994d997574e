#pragma once
#include <ctime>
#include <string>

namespace cr {

/// Whether an address of HTTP names this very machine: what is sent there crosses no network.
bool IsThisMachine(const std::string& url);

/// What one of the system's clocks shows.
inline double GetSeconds(clockid_t clock) {
    timespec t{};
    clock_gettime(clock, &t);
    return static_cast<double>(t.tv_sec) + static_cast<double>(t.tv_nsec) * 1e-9;
}

}  // namespace cr
