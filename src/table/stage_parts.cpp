#include "table/stage_parts.h"

#include <algorithm>

namespace cr {

void ListeningStage::Listen(std::vector<eMsg> ids) {
    StopListening();
    mMs = std::move(ids);
    for (eMsg id : mMs) MsgMgr::Instance()->Regist(id, this);
}

void ListeningStage::StopListening() {
    for (eMsg id : std::exchange(mMs, {})) MsgMgr::Instance()->UnRegist(id, this);
}

bool ListeningStage::HandleMsg(int, eMsg id, const Extra& extra) {
    if (std::ranges::count(mMs, id)) OnMsg(id, extra);  // else it ended while this message was on its way
    return false;
}

}  // namespace cr
