#pragma once
#include <optional>

#include "engine/image.h"
#include "engine/tween.h"
#include "games/redblack/red_black_data.h"

namespace cr {

struct PointerEvent;

/// What the player does: chooses a chip, bets, leaves, looks at the others and at past rounds.
class RedBlackFightBtnListenerSystem : public SystemBase {
public:
    explicit RedBlackFightBtnListenerSystem(RedBlackFightData& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void RegistBtnClick();
    void ChipNumberOnClick(int chip);
    void AreaOnClick(int area, std::optional<Vec3> from = {});
    void DragChip(int chip, const PointerEvent& e);
    void DropChip(const PointerEvent& e);
    void GameCloseOnClick();
    void ShowInitData();
    void ShowChoice();
    void ShowAffordable();

    RedBlackFightData& mData;
    Tween mTurn;          ///< of the frame around the chosen chip
    Ref<Image> mDragged;  ///< a chip under the finger
};

}  // namespace cr
