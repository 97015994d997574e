#pragma once
#include <string>

namespace cr {

/// The strip on which the server's broadcasts run past, one after another.
struct HorseLampTips {
    static void Open(std::string line);
};

}  // namespace cr
