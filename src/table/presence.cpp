/*
 * Sends the trusteeship state false at the first press, or when the back key is released; mIsTold
 * keeps later input from sending it again, while a direct call of Tell leaves that flag alone.
 */
#include "table/presence.h"

#include "contracts/game_table.pb.h"
#include "engine/engine.h"
#include "engine/input.h"
#include "table/table_web.h"

namespace cr {

void Presence::Tell() {
    gin::game::C2SChangeTrusteeShip back;
    back.set_state(false);
    TableWeb::Send(eMsgId::CMD_C2S_GAME_CHANGE_TRUSTEESHIP, back);
}

void Presence::OnUpdate() {
    const Input& input = Engine::Get().GetInput();
    if (mIsTold || !(input.IsPressed() || input.IsKeyReleased(eKeyBack))) return;
    mIsTold = true;
    Tell();
}

}  // namespace cr
