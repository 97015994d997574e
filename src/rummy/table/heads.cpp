#include "rummy/table/heads.h"

#include "boot/avator.h"
#include "contracts/game_table.pb.h"
#include "core/msg_mgr.h"
#include "core/transform_helper.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"
#include "rummy/table/tutorial.h"

namespace cr {
namespace {

constexpr Color kGreen{.21568628f, .8039216f, .078431375f, .7f}, kRed{.68235296f, .05882353f, .05882353f, .7f};

Routine ShowTimeLeft(Ref<Image> ring, float total, std::function<bool()> isMyTurn) {
    bool isWarned = false;
    for (float left = total; ring;) {
        left -= Engine::Get().GetDeltaTime();
        const bool isLate = static_cast<float>(std::max(0, static_cast<int>(left))) <= .2f * total;
        if (isLate && !isWarned && isMyTurn && isMyTurn()) {
            isWarned = true;
            MsgMgr::Instance()->SendMsg(0, eMsg::eTurnTimeWarn);
            if (!ring) co_return;
        }
        ring->SetFill(total > 0 ? left / total : 0);
        ring->SetColor(isLate ? kRed : kGreen);
        co_await NextFrame();
    }
}

}  // namespace

GameViewHeadInfo::GameViewHeadInfo(Node* root)
    : mRoot(root),
      mHead(root->Find<Image>("headImg")),
      mTime(root->Find<Image>("timeImg")),
      name(root->Find<Text>("name")),
      mTimePos(root->Find("shadow")),
      mBar(root->Find("bar")),
      mEmojiPos(root->Find("emoji")),
      mPopPos(root->Find("pop")),
      mDec(root->Find("dec")),
      mBtnDec(root->Find("btn_dec")),
      mRobot(root->Find("robot")) {
    if (mBar) mBar->SetLocalScale(0);
}

void GameViewHeadInfo::SetHead(WarpPlayer* player) {
    const bool isHere = player && player->mGamePlayer && player->mGamePlayer->has_info();
    if (!isHere) {
        mPlayerId.clear();
        HeadImgLoad::FreshHead({mHead.Get(), true});
        SetRobotState(false);
        if (name) name->SetText("");
        return;
    }
    const auto& info = player->mGamePlayer->info();
    HeadImgLoad::FreshHead({mHead.Get(), false, info.headinfo().avator(), info.headinfo().icon()});
    if (name && !RoleInfo::Instance()->isSelfId(info.roleid()))
        TextHelper::SetDetailToSimplify(name.Get(), info.headinfo().name(), -1, "");
}

void GameViewHeadInfo::ShowTime(float seconds) {
    DisableTime();
    if (!Tutorial::IsInTutorial() && mHead && mTime)
        mTimeCor = mHead->StartRoutine(ShowTimeLeft(mTime, seconds, mIsMyTurn));
}

void GameViewHeadInfo::DisableTime() {
    mTimeCor.Stop();
    mTimeCor = {};
    if (mTime) mTime->SetFill(0);
}

void GameViewHeadInfo::SetDecState(const gin::common::PlayerInfo* player) {
    ShowNode(mDec, player && GameLobby::Instance()->ePrivateGameState == ePrivateGameState::PrivateMaster &&
                       !RoleInfo::Instance()->isSelfId(player->roleid()));
}

void GameViewHeadInfo::CloseDecState() {
    ShowNode(mDec, false);
}

void GameViewHeadInfo::SetRobotState(bool on) {
    ShowNode(mRobot, on);
}

void GameViewHeadInfo::InitChipAndCardPos(Vec3 chip, const Scene3dPosWarpItem& card, std::function<bool()> isMyTurn) {
    mChipPos = chip;
    mCardPos = card;
    mIsMyTurn = std::move(isMyTurn);
}

}  // namespace cr
