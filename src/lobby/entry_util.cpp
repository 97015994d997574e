#include "lobby/entry_util.h"

#include "lobby/opens_soon.h"

namespace cr {

std::map<PlayMethodType, GinEntryUtil::Door>& GinEntryUtil::Doors() {
    static std::map<PlayMethodType, Door> doors;
    return doors;
}

bool GinEntryUtil::Enter(PlayMethodType game) {
    auto door = Doors().find(game);
    if (door == Doors().end()) {
        OpensSoon::Tell();
        return false;
    }
    const auto entry = door->second.entry();
    if (door->second.connection)
        WarpEntry::EnterGame(*entry, door->second.connection());
    else
        entry->EnterGame();
    return true;
}

}  // namespace cr
