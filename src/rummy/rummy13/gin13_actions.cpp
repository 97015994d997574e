/*
 * Works out how the own hand is grouped and what giving up costs: CalcStrategy fills mGroups_, and
 * GetExitLostPoint reads the invalid points from it once a declaration is shown.
 */
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "rummy/rummy13/gin13_rummy.h"

namespace cr {

void Gin13Rummy::CalcStrategy() {
    mHand.SetServerGroups(mRules_.GetCardsGroups(mHand.GetCards()));
    mGroups_.SetGroupData(mHand.GetCards(), mRules_.GetGroupInfo(), false);
    mGroups_.CalcResult();
}

bool Gin13Rummy::isDroped() const {
    return mDropData_ && mDropData_->dropstate() == 1;
}

// 20 points while no card has been picked, 40 from the first pick on.
int Gin13Rummy::GetDropLostPoint() const {
    return mHand.GetPickCardCound() < 1 ? 20 : 40;
}

int Gin13Rummy::GetExitLostPoint() const {
    const auto self = mSelfPlayer();
    if (!mNotifyBeginData_ || !self || isWatcher()) return 0;
    if (self->mActionState() == ePlayerActionState::eDroped || self->mActionState() == ePlayerActionState::eDeclared)
        return 0;
    return mDeclareShowData_ ? mGroups_.InvalidNum() : GetDropLostPoint();
}

}  // namespace cr
