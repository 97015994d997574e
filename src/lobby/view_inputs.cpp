/*
 * Copies a player message into a flat record for display, and holds the single shared AwardData,
 * selected player and flag, which callers change through the references they get.
 */
#include "lobby/view_inputs.h"

#include "contracts/common.pb.h"

namespace cr {

AwardData& AwardData::Get() {
    static AwardData d;
    return d;
}

RoleDisplayInfo RoleDisplayInfo::Of(const gin::common::PlayerInfo& player) {
    const auto& head = player.headinfo();
    RoleDisplayInfo shown;
    shown.roleId = player.roleid();
    shown.name = head.name();
    shown.avator = head.avator();
    shown.icon = head.icon();
    shown.exp = player.exp();
    shown.gold = player.gold();
    shown.gem = player.gem();
    shown.winMax = player.winmax();
    shown.win = player.win();
    shown.lost = player.lost();
    shown.chat = player.chat();
    shown.root_time = player.room_time();
    // One number holds both: the low six bits are the area, the next two the gender. 133 is 2 * 64
    // + 5, so area 5 and gender 2; higher bits are ignored.
    shown.area = player.area() & 0x3f;
    shown.gender = player.area() >> 6 & 3;
    return shown;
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
