#pragma once
#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "core/number_show_ani.h"
#include "engine/routine.h"
#include "engine/text.h"
#include "rummy/table/game_data.h"
#include "rummy/table/scene.h"

namespace gin::common {
class PlayerInfo;
}

namespace cr {

/// One player at the table: picture, name, the ring of the turn's time, and where that player's cards and chips lie.
/// The nodes belong to the view.
class GameViewHeadInfo {
public:
    explicit GameViewHeadInfo(Node* root);
    virtual ~GameViewHeadInfo() = default;

    virtual void SetHead(WarpPlayer* player);  ///< none: an empty seat
    void ShowTime(float seconds);
    void DisableTime();
    void SetDecState(const gin::common::PlayerInfo* player);
    void CloseDecState();
    void SetRobotState(bool on);
    void InitChipAndCardPos(Vec3 chip, const Scene3dPosWarpItem& card, std::function<bool()> isMyTurn);

    Ref<Node> mRoot;
    Ref<Image> mHead, mTime;
    Ref<Text> name;
    Ref<Node> mTimePos, mBar, mEmojiPos, mPopPos, mDec, mBtnDec, mRobot;
    std::string mPlayerId;
    Vec3 mChipPos{0};
    Scene3dPosWarpItem mCardPos;
    bool mIsDeclare = false;  ///< its chips lie on the table
    std::function<bool()> mIsMyTurn;

    // Only some games' heads have these.
    Ref<Node> mStateRoot, mCoinRoot;
    Ref<Image> mState;
    Ref<Text> mCoinTex;

private:
    RoutineRef mTimeCor;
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
