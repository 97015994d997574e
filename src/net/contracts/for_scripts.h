#pragma once

struct lua_State;

namespace cr {

/// What scripts speak with as servers do:
///     encode("gin.game.Turn", { turn = 20, id = who })    the body of a frame; enumerations by the names of their
///     values eMsgId.CMD_S2C_GAME_TURN                            the number that it is sent under
void AddContracts(lua_State* l);

}  // namespace cr
