#pragma once
#include <string>

namespace cr {

struct ginJiesuanData;

/// The end of a round in words.
struct GinVerdict {
    std::string reason;  ///< who has won it, and by what
    std::string worth;   ///< points and gold

    static GinVerdict Of(const ginJiesuanData& round, const std::string& rival);
    static std::string OfGame();  ///< what the finished game has brought or cost
};

}  // namespace cr
