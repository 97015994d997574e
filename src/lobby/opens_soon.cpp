#include "lobby/opens_soon.h"

#include <algorithm>

#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"

namespace cr {

static constexpr std::string_view kAskedFor[] = {
    "store_view", "gold2gem_view", "allActive_view",  "rewardsFromAds_view",
    "share_view", "rank_view",     "broke_help_view",
};
// These come by themselves: nobody misses them.
static constexpr std::string_view kComing[] = {"award_view", "luckSpin_view", "sevenDayDaily_view"};

void OpensSoon::Tell() {
    TipsMessage::Open(Localization::GetStr("OPENS_SOON"));
}

void OpensSoon::WatchViews() {
    if (Action& store = RoomHooks::Get().shop.openAtTable; !store) store = Tell;
    UIManager::sNotRegistered = [](std::string_view name) {
        auto isIn = [name](auto& list) { return std::find(std::begin(list), std::end(list), name) != std::end(list); };
        const bool wasQueued = StackUIManager::Instance()->GetUI(name);  // nobody tapped
        if (isIn(kAskedFor) && !wasQueued) Tell();
        return isIn(kAskedFor) || isIn(kComing);
    };
}

}  // namespace cr
