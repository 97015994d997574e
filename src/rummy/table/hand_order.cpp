/*
 * Stages of a replay decide when the saved order is listened to: the order message is registered
 * only at ePlayCardStage, so one that comes earlier is not heard.
 */
#include "rummy/table/hand_order.h"

namespace cr {

// Dropping old registrations first makes a repeated replay wait for its stage again.
void ReBuildCardSequence::BeginRebuild() {
    UnregistEvent();
    MsgMgr::Instance()->Regist(eMsg::ePlayCardStage, this);
    MsgMgr::Instance()->Regist(eMsg::eJiesuanViewOpen, this);
}

void ReBuildCardSequence::UnregistEvent() {
    for (eMsg id : {eMsg::ePlayCardStage, eMsg::eUpdateCardSequence, eMsg::eJiesuanViewOpen})
        MsgMgr::Instance()->UnRegist(id, this);
}

void ReBuildCardSequence::ReleaseIns() {
    UnregistEvent();
    Singleton::ReleaseIns();
}

bool ReBuildCardSequence::HandleMsg(int, eMsg id, const Extra& extra) {
    if (id == eMsg::ePlayCardStage) MsgMgr::Instance()->Regist(eMsg::eUpdateCardSequence, this);
    if (id == eMsg::eJiesuanViewOpen) UnregistEvent();
    if (const auto* cards = Read<eMsg::eUpdateCardSequence>(extra); cards && mAc_) mAc_(*cards);
    return false;
}

}  // namespace cr
