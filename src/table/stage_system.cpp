#include "table/stage_system.h"

namespace cr {

void StageSystem::RegistMsg() {
    SystemBase::RegistMsg();
    MsgMgr::Instance()->Regist(eMsg::ePlayStage, this);
}

void StageSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    MsgMgr::Instance()->UnRegist(eMsg::ePlayStage, this);
}

bool StageSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    if (id == eMsg::ePlayStage) PlayStage(extra.Int());
    return false;
}

void StageSystem::EndGame() {
    SystemBase::EndGame();
    EndStage();
}

}  // namespace cr
