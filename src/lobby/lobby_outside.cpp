/*
 * Hands out the values that lobby and rooms share, each made at its first use and kept until exit.
 */
#include "lobby/lobby_outside.h"

namespace cr {

LobbyOutside& LobbyOutside::Get() {
    static LobbyOutside o;
    return o;
}

AwardData& AwardData::Get() {
    static AwardData d;
    return d;
}

RoleDisplayInfo& RoleDisplayInfo::GetSelected() {
    static RoleDisplayInfo i;
    return i;
}

bool& RoleDisplayInfo::CanBeAsked() {
    static bool can = true;
    return can;
}

}  // namespace cr
