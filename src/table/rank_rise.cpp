/*
 * Opens the rank view after a delay, if the player is still at the table and an update is due by
 * then; a newer call cancels the wait before it.
 */
#include "table/rank_rise.h"

#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "table/table_web.h"

namespace cr {

void ShowRankRise(float seconds) {
    static Tween sWait;  // for the last result
    sWait.Kill();
    sWait = After(seconds, [] {
        if (TableWeb::IsHere() && RoomHooks::Get().profile.isRankUpdateDue())
            UIManager::Instance()->OpenView("rankUpdate_view");
    });
}

}  // namespace cr
