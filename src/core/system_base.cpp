/*
 * Ties a system's bus subscriptions to its game: eGameOver leads to EndGame and never to
 * HandleMsgSub, and UnRegistMsg walks the same Hears list as RegistMsg, so that list must stay the
 * same.
 */
#include "core/system_base.h"

namespace cr {

bool SystemBase::HandleMsg(int sender, eMsg id, const Extra& extra) {
    if (id != eMsg::eGameOver) return HandleMsgSub(sender, id, extra);
    EndGame();
    return false;
}

void SystemBase::RegistMsg() {
    MsgMgr::Instance()->Regist(eMsg::eGameOver, this);
    for (eMsg id : Hears()) MsgMgr::Instance()->Regist(id, this);
}

void SystemBase::UnRegistMsg() {
    MsgMgr::Instance()->UnRegist(eMsg::eGameOver, this);
    for (eMsg id : Hears()) MsgMgr::Instance()->UnRegist(id, this);
}

IUIFre* FuncUiBase::GetUiModule(int id) const {
    auto i = Uis.find(id);
    return i == Uis.end() ? nullptr : i->second.get();
}

}  // namespace cr
