#pragma once
#include <string>

namespace cr {

/// In place of an advertising network: a short clip of this house, with a way out that pays nothing. Whether there is
/// one to be had, the server at this address says each time; none: always.
void ShowOwnVideos(const std::string& address);

}  // namespace cr
