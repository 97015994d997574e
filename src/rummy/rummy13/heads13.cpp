#include "rummy/rummy13/heads13.h"

#include "contracts/game_table.pb.h"
#include "engine/image.h"
#include "engine/template.h"
#include "lobby/role_info.h"

namespace cr {
namespace {

const ViewPaths kPaths[] = {
    {"prefab/ui/gin13_head",
     {"headImg", "name", "timeImg", "shadow", "bar", "emoji", "pop", "dec", "btn_dec", "robot", "state_root/state",
      "coinControl/coinRoot/coinNum", "observer"}},
    {"prefab/ui/ginpool13_head", {"pointRoot/pointNum", "state", "lostPoint"}},
};

const gin::common::PlayerInfo* InfoOf(const WarpPlayer* player) {
    return player && player->mGamePlayer && player->mGamePlayer->has_info() ? &player->mGamePlayer->info() : nullptr;
}

void SetScale(const Ref<Node>& n, bool on) {
    if (n) n->SetLocalScale(on ? 1.f : 0.f);
}

}  // namespace

// --- Points and tournament

GameView13HeadInfo::GameView13HeadInfo(Node* root) : GameViewHeadInfo(root), mObserver(root->Find("observer")) {
    mStateRoot = root->Find("state_root");
    mState = root->Find<Image>("state_root/state");
    mCoinRoot = root->Find("coinControl/coinRoot");
    mCoinTex = root->Find<Text>("coinControl/coinRoot/coinNum");
}

void GameView13HeadInfo::SetHead(WarpPlayer* player) {
    GameViewHeadInfo::SetHead(player);
    const auto* info = InfoOf(player);
    SetScale(mStateRoot, info);
    SetScale(mCoinRoot, info);
    const bool isWatcher = info && info->iswatcher();
    SetScale(mObserver, isWatcher);
    if (mHead) mHead->SetColor(isWatcher ? Color{.4f, .4f, .4f} : Color::White());
    if (!info || !mCoinTex) return;
    auto* money = NumberShowAni::Get(mCoinTex->GetNode());
    if (player->mInitGold)
        money->InitFromNum(info->gold());
    else
        money->SetToNum(info->gold());
    player->mInitGold = false;
}

// --- Pool

GameViewPool13HeadInfo::GameViewPool13HeadInfo(Node* root)
    : GameViewHeadInfo(root),
      pointRoot(root->Find("pointRoot")),
      pointTxt(root->Find<Text>("pointRoot/pointNum")),
      mLostPointTxt(root->Find<Text>("lostPoint")) {
    mState = root->Find<Image>("state");
}

void GameViewPool13HeadInfo::SetHead(WarpPlayer* player) {
    GameViewHeadInfo::SetHead(player);
    const auto* info = InfoOf(player);
    if (pointRoot) {
        pointRoot->SetActive(player);
        if (info && RoleInfo::Instance()->isSelfId(info->roleid()))
            pointRoot->SetLocalPosition({pointRoot->GetLocalPosition().x, -55.3f, 0});
    }
    if (mState) mState->GetNode()->SetActive(player);
    if (mLostPointTxt) mLostPointTxt->GetNode()->SetActive(player);
}

}  // namespace cr
