#pragma once
#include <cstdint>
#include <string>

namespace cr {

/// The one way to write an amount: 1,002,003, or cut to one decimal with B, M and K: 1.2M.
struct NumberShow {
    static std::string GetShowNumber(int64_t num, bool showBM, bool showK);  ///< K only together with B and M
};

}  // namespace cr
