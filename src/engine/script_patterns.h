#pragma once
#include <string_view>

namespace cr {

/// What a script asks of a text with a pattern. Its cost can grow beyond all bounds with the text's length, and nothing
/// interrupts Lua there. So the pattern is followed through the text here first, at the price of its steps.
struct PatternUse {
    std::string_view text, pattern;  ///< with a 0 behind them
    bool plain = false;              ///< the pattern is a text too
    double most = 1;                 ///< matches that are wanted
    bool anchors = true;             ///< "^" holds the pattern at the start
};

/// False: the script has not so many steps left.
bool SpendOnPattern(const PatternUse& use);

}  // namespace cr
