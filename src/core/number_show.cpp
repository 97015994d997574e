/*
 * Writes an integer with thousands commas and, if asked, cut to tenths of a unit.
 */
#include "core/number_show.h"

#include <fmt/format.h>

namespace cr {

std::string NumberShow::GetShowNumber(int64_t num, bool showBM, bool showK) {
    // Negated as unsigned, since the lowest int64_t has no positive twin.
    uint64_t m = num < 0 ? 0 - static_cast<uint64_t>(num) : static_cast<uint64_t>(num);
    std::string tail;
    if (showBM && m > 999) {
        // m becomes tenths, cut and not rounded: 1,290,000 gives 12, hence 1.2M.
        if (m > 999'999'999)
            tail = "B", m /= 100'000'000;
        else if (m > 999'999)
            tail = "M", m /= 100'000;
        else if (showK)
            tail = "K", m /= 100;
        if (!tail.empty()) {
            if (m % 10) tail = fmt::format(".{}{}", m % 10, tail);
            m /= 10;
        }
    }
    std::string digits = std::to_string(m);
    for (size_t i = digits.size(); i > 3; i -= 3) digits.insert(i - 3, ",");
    return (num < 0 ? "-" : "") + digits + tail;
}

}  // namespace cr
