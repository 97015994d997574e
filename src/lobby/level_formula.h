#pragma once
#include <cstdint>

namespace cr {

/// How experience makes a level, 1 to 200.
struct LevelFormula {
    /// Where a level begins.
    static constexpr int64_t GetUpLevelExp(int level) { return level < 2 ? 0 : 10LL * level * (level + 1) - 20; }
    static constexpr int TranslateExp2Lv(int64_t exp) {
        int level = 1;
        while (level < 200 && exp >= GetUpLevelExp(level + 1)) ++level;
        return level;
    }
};

static_assert(LevelFormula::TranslateExp2Lv(39) == 1 && LevelFormula::TranslateExp2Lv(40) == 2);

}  // namespace cr
