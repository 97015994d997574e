/*
 * Unpacks a refused answer into the numbers and words that GlobalGameUtil needs to tell the
 * player.
 */
#include "net/refusals.h"

#include "contracts/game_table.pb.h"
#include "contracts/server_error.h"
#include "core/global_game_util.h"
#include "engine/log.h"

namespace cr {

static_assert(GlobalGameUtil::kMaintenance == ServerError::eMaintenance);

bool SwitchTableErrorHandle(const S2CMsgData& answer) {
    return GlobalGameUtil::SwitchTableErrorHandle(static_cast<int>(answer.ms), answer.errorCode);
}

void ServerMaintainHandle(const S2CMsgData& answer, const Action& handle) {
    gin::game::MaintenanceInfo info;
    // Only for a maintenance refusal is the notice read; for any other error its text stays empty.
    if (answer.errorCode == GlobalGameUtil::kMaintenance && !answer.Read(info))
        LogError("the maintenance notice is damaged");  // the dialog opens all the same
    GlobalGameUtil::ServerMaintainHandle(static_cast<int>(answer.ms), answer.errorCode, info.maintenancemsg(), handle);
    answer.Release();
}

}  // namespace cr
