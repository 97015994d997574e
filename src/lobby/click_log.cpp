/*
 * Sends a click to the lobby's server as the enum's number, so WatchAds goes out as 2.
 */
#include "lobby/click_log.h"

#include "contracts/role_lobby.pb.h"
#include "lobby/game_lobby.h"

namespace cr {

void LogClick(GeneralDataPoint what) {
    gin::role::HallOnclick click;
    click.set_onclicktype(static_cast<int>(what));
    GameLobby::Instance()->SendNetMsg(eMsgId::CMD_C2S_ROLE_HALL_ONCLICK_LOG, click);
}

}  // namespace cr
