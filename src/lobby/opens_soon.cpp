#include "lobby/opens_soon.h"

#include <algorithm>

#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"

namespace cr {

static constexpr std::string_view kAskedFor[] = {"store_view", "gold2gem_view", "rank_view", "tutorial_view"};

void OpensSoon::Tell() {
    TipsMessage::Open(Localization::GetStr("OPENS_SOON"));
}

void OpensSoon::WatchViews() {
    if (Action& store = RoomHooks::Get().shop.openAtTable; !store) store = Tell;
    UIManager::sNotRegistered = [](std::string_view name) {
        const bool isKnown = std::find(std::begin(kAskedFor), std::end(kAskedFor), name) != std::end(kAskedFor);
        const bool wasQueued = StackUIManager::Instance()->GetUI(name);  // nobody tapped
        if (isKnown && !wasQueued) Tell();
        return isKnown;
    };
}

}  // namespace cr
