#include "table/rank_rise.h"

#include "core/room_hooks.h"
#include "core/ui_manager.h"

namespace cr {

Tween ShowRankRise(float seconds) {
    return After(seconds, [] {
        // Over another page it would be one too many: the lobby shows it then.
        auto* ui = UIManager::Instance();
        if (RoomHooks::Get().profile.isRankUpdateDue() && !ui->HasWindow()) ui->OpenView("rankUpdate_view");
    });
}

}  // namespace cr
