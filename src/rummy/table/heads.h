#pragma once
#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "core/number_show_ani.h"
#include "rummy/table/game_data.h"
#include "table/scene.h"
#include "table/seat_head.h"

namespace gin::common {
class PlayerInfo;
}

namespace cr {

/// One player at a rummy table, and where that player's cards and chips lie.
class GameViewHeadInfo : public SeatHead {
public:
    explicit GameViewHeadInfo(Node* root);

    virtual void SetHead(WarpPlayer* player);  ///< none: an empty seat
    void SetDecState(const gin::common::PlayerInfo* player);
    void CloseDecState();
    void InitChipAndCardPos(Vec3 chip, const Scene3dPosWarpItem& card, std::function<bool()> isMyTurn);

    Vec3 mChipPos{0};
    Scene3dPosWarpItem mCardPos;
    bool mIsDeclare = false;  ///< its chips lie on the table

    // Only some games' heads have these.
    Ref<Node> mStateRoot, mCoinRoot;
    Ref<Image> mState;
    Ref<Text> mCoinTex;
};

/// Knows whose head is where: the own seat is always at place 0.
struct IGameViewHead {
    virtual ~IGameViewHead() = default;
    virtual void FreshHead() = 0;
    virtual void HiddenRemoveBtn() = 0;
    virtual std::string GetRoleId(const Node* node) const = 0;  ///< empty: no head has it
    virtual GameViewHeadInfo* GetHeadInfoByPos(int pos) const = 0;
    virtual GameViewHeadInfo* GetHeadInfoById(std::string_view roleId) const = 0;
    virtual void DisableAllHeadTimerAndOverTimeAudio() = 0;
};

struct IHeadStateFresh {
    virtual ~IHeadStateFresh() = default;
    virtual void FreshHeadState() = 0;
};

}  // namespace cr
