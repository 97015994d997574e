#pragma once
#include <array>

namespace cr {

/// Red, green, blue and opacity, 0 to 1.
using GroupColor = std::array<float, 4>;

struct CardColors {
    static constexpr GroupColor mTranseColor{1, 1, 1, 0};
    static constexpr GroupColor mGray{0.7f, 0.7f, 0.7f, 1};
};

}  // namespace cr
