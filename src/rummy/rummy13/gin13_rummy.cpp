/*
 * Runs a 13-card table from entering to release, and prices what leaving it would cost. The prices
 * build on each other: GetDropLostPoint feeds GetExitLostPoint, and GetLeavingPrice turns those
 * points into gold or chips, or into the entry of a pool. Pool points are kept apart in
 * PoolPointData, which lasts over the rounds until ReleaseIns empties it.
 */
#include "rummy/rummy13/gin13_rummy.h"

#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/xlua_mgr.h"
#include "lobby/entry_util.h"
#include "lobby/game_choice.h"
#include "table/table_web.h"

namespace cr {

// --- The table, from entering to leaving

Gin13Rummy::Gin13Rummy() : RummyGame("gin13", 13, 30) {}

bool Gin13Rummy::mIsInGame() {
    return Exists() && Instance()->mInGame_;
}

// The result of the pool isn't touched here, as it has to outlast the round.
void Gin13Rummy::ClearGameData() {
    RummyGame::ClearGameData();
    mNotifyBeginData_ = nullptr;
    mDropData_ = nullptr;
    mAllDropCard_ = nullptr;
    mGameOverData_ = nullptr;
    mGroups_ = GinVodiGroups{true, 0};
}

void Gin13Rummy::Recovery() {
    mEnterNewGameAction = false;
    ClearGameData();
    EnterGameAction();
}

void Gin13Rummy::QuitGame() {
    // A table that is already released isn't left a second time.
    if (!IsRelease()) TableWeb::Leave(false);
}

PlayMethodType Gin13Rummy::GetLobbyPage() const {
    const bool isPool = GameChoice::Get().mCurChooseGameType == PlayMethodType::Play_Pool;
    return isPool ? PlayMethodType::Play_Pool : PlayMethodType::Play_13;
}

void Gin13Rummy::ReleaseIns() {
    // The joker and the pool points live outside the table and would reach the next one. The
    // singleton is released last, since the object may not be used after that.
    GinVodiData::mDefalutJokerV = -1;
    PoolPointData::Get()->ResetData();
    EndTable();
    Singleton::ReleaseIns();
}

int Gin13Rummy::GetRound() const {
    return mBeginInfo_ ? mBeginInfo_->round() : 0;
}

// --- The own hand

void Gin13Rummy::CalcStrategy() {
    mHand.SetServerGroups(mRules_.GetCardsGroups(mHand.GetCards()));
    mGroups_.SetGroupData(mHand.GetCards(), mRules_.GetGroupInfo(), false);
    mGroups_.CalcResult();
}

bool Gin13Rummy::isDroped() const {
    return mDropData_ && mDropData_->dropstate() == 1;
}

int Gin13Rummy::GetDropLostPoint() const {
    return XLuaMgr::Instance()->mViewEffect.GetDropNumber(mHand.GetPickCardCound() > 0);
}

int Gin13Rummy::GetExitLostPoint() const {
    const auto self = mSelfPlayer();
    // Who has nothing at stake pays nothing: no round announced, only watching, or the result
    // already there.
    if (!mNotifyBeginData_ || !self || isWatcher() || mGameOverData_) return 0;
    if (self->mActionState() == ePlayerActionState::eDroped || self->mActionState() == ePlayerActionState::eDeclared)
        return 0;
    if (mHand.GetCards().empty() && GetPlayerCount() < 2) return 0;  // the round that was announced won't come
    return mDeclareShowData_ ? mGroups_.InvalidNum() : GetDropLostPoint();
}

/// Of a pool it is the entry, also for who has dropped, and between the rounds.
LeavingPrice Gin13Rummy::GetLeavingPrice() const {
    const PlayMethodType type = GameChoice::Get().mCurChooseGameType;
    // With a point worth 5 gold, leaving at 40 points costs 200.
    if (type != PlayMethodType::Play_Pool)
        return {GetGoldFromPoint(GetExitLostPoint()),
                type == PlayMethodType::Play_13PRIX ? LeavingPrice::eChips : LeavingPrice::eGold};
    // The round number covers those whose exit points are 0 because they have dropped: they have
    // paid their entry all the same.
    const bool hasPaid = GetRound() > 0 || GetExitLostPoint() > 0;
    const bool isOver = mCurPoolCoreResultData && mCurPoolCoreResultData->big_settle();
    const auto match = GinEntryUtil::mMatchInfo();
    return {.sum = hasPaid && !isOver && !isWatcher() && match ? match->game_detail().point2glod() : 0, .isPaid = true};
}

// --- Pool points

void PoolPointData::SetPoint(const gin::game::Over& over) {
    // The server sends totals, so they replace the old ones, and the same message twice changes
    // nothing. Players it doesn't list keep their points.
    for (auto& settle : over.settles()) mCurrentPoint_[settle.id()] = settle.poolpoint();
}

void PoolPointData::SetPoint(const gin::game::AllPoolPoint& points) {
    for (auto& item : points.list()) mCurrentPoint_[item.role_id()] = item.pool_point();
}

int PoolPointData::GetPoint(const std::string& roleId) const {
    const auto i = mCurrentPoint_.find(roleId);
    return i == mCurrentPoint_.end() ? 0 : i->second;
}

}  // namespace cr
