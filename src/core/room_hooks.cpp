/*
 * Holds the program's single set of hooks, made on first use.
 */
#include "core/room_hooks.h"

namespace cr {

RoomHooks& RoomHooks::Get() {
    static RoomHooks hooks;
    return hooks;
}

}  // namespace cr
