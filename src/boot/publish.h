#pragma once
#include <string>

namespace cr {

/// Makes the packs of an asset tree and counts what changed since the last time. OUT/packaged goes with the
/// application, OUT/release is what a content server shows.
bool Publish(const std::string& assets, const std::string& out);

}  // namespace cr
