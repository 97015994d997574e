#include "table/stage_system.h"

namespace cr {

void StageSystem::RegistMsg() {
    SystemBase::RegistMsg();
    for (eMsg id : {eMsg::ePlayStage, eMsg::eQuitGame}) MsgMgr::Instance()->Regist(id, this);
}

void StageSystem::UnRegistMsg() {
    SystemBase::UnRegistMsg();
    for (eMsg id : {eMsg::ePlayStage, eMsg::eQuitGame}) MsgMgr::Instance()->UnRegist(id, this);
}

bool StageSystem::HandleMsgSub(int, eMsg id, const Extra& extra) {
    if (id == eMsg::ePlayStage) PlayStage(extra.Int());
    if (id == eMsg::eQuitGame) EndStage();
    return false;
}

void StageSystem::EndGame() {
    SystemBase::EndGame();
    if (sGoesOn) return EndStage();
    PlayStage(mLastStage);
}

}  // namespace cr
