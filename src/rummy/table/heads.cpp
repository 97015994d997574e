/*
 * Adapts the common seat head to this table: it picks the player data to show, decides who sees
 * mDec, and keeps the chip and card positions that the head control hands in.
 */
#include "rummy/table/heads.h"

#include "contracts/game_table.pb.h"
#include "lobby/game_choice.h"
#include "lobby/role_info.h"
#include "lobby/view_parts.h"

namespace cr {

GameViewHeadInfo::GameViewHeadInfo(Node* root) : SeatHead(root) {
    mWarnsBySeconds = true;
    if (mBar) mBar->SetLocalScale(0);
}

// A player without info counts as absent, and null empties the head.
void GameViewHeadInfo::SetHead(WarpPlayer* player) {
    const bool isHere = player && player->mGamePlayer && player->mGamePlayer->has_info();
    SetPlayer(isHere ? &player->mGamePlayer->info() : nullptr);
}

// Needs all three: a player, the own role as master of a private game, and a seat that is not the
// own one.
void GameViewHeadInfo::SetDecState(const gin::common::PlayerInfo* player) {
    ShowNode(mDec, player && GameChoice::Get().ePrivateGameState == ePrivateGameState::PrivateMaster &&
                       !RoleInfo::Instance()->isSelfId(player->roleid()));
}

void GameViewHeadInfo::CloseDecState() {
    ShowNode(mDec, false);
}

void GameViewHeadInfo::InitChipAndCardPos(Vec3 chip, const Scene3dPosWarpItem& card, std::function<bool()> isMyTurn) {
    mChipPos = chip;
    mCardPos = card;
    mIsMyTurn = std::move(isMyTurn);
}

}  // namespace cr
