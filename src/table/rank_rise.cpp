#include "table/rank_rise.h"

#include "core/room_hooks.h"
#include "core/ui_manager.h"

namespace cr {

Tween ShowRankRise(float seconds) {
    return After(seconds, [] {
        if (RoomHooks::Get().profile.isRankUpdateDue()) UIManager::Instance()->OpenView("rankUpdate_view");
    });
}

}  // namespace cr
