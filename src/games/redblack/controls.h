#pragma once
#include "engine/tween.h"
#include "games/redblack/red_black_data.h"

namespace cr {

/// What the player does: chooses a chip, bets, leaves, looks at the others and at past rounds.
class RedBlackFightBtnListenerSystem : public SystemBase {
public:
    explicit RedBlackFightBtnListenerSystem(RedBlackFightData& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void RegistBtnClick();
    void ChipNumberOnClick(int chip);
    void AreaOnClick(int area);
    void GameCloseOnClick();
    void ShowInitData();
    void ShowChoice();
    void ShowAffordable();

    RedBlackFightData& mData;
    Tween mTurn;  ///< of the frame around the chosen chip
};

}  // namespace cr
