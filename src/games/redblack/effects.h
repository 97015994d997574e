#pragma once
#include <array>

#include "games/redblack/red_black_data.h"

namespace cr {

/// A star flies to where the best winner bets: once to a colour, once to luck.
class RBMostWinBetEffectSystem : public SystemBase {
public:
    explicit RBMostWinBetEffectSystem(RedBlackFightData& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void FlyStar(size_t area);
    RedBlackFightData& mData;
    std::array<bool, 2> mHasFlown{};
};

}  // namespace cr
