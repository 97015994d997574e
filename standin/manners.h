#pragma once
#include <algorithm>
#include <string_view>

/// What players may say: every client at the table has to lay it out.
namespace cr::standin {

/// In letters, with room for vowel signs and accents, which count as such here.
inline constexpr int kLongestLine = 240, kLongestName = 60;

/// At most so many letters on one line.
inline bool IsFit(std::string_view text, int most) {
    auto begins = [](char c) { return (c & 0xC0) != 0x80; };
    return text.size() <= 4u * most && std::ranges::count_if(text, begins) <= most &&
           std::ranges::none_of(text, [](char c) { return static_cast<unsigned char>(c) < ' ' || c == 0x7F; });
}

/// What a moving face costs, as clients show it: gold for each time, or gems for ever. 0: there is no such face.
inline constexpr int GetMovingFacePrice(int face) {
    constexpr int kPrices[] = {100, 100, 200, 200};
    return face >= 1 && face <= 4 ? kPrices[face - 1] : 0;
}

/// Several lines in a row are lively talk; many more are a flood.
class Patience {
public:
    bool Allows(double now) {
        constexpr int kInARow = 8;
        constexpr double kPause = 1;  // seconds that each costs
        if (mUsed - now > (kInARow - 1) * kPause) return false;
        mUsed = std::max(mUsed, now) + kPause;
        return true;
    }

private:
    double mUsed = 0;
};

}  // namespace cr::standin
