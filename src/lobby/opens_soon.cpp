#include "lobby/opens_soon.h"

#include <algorithm>

#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"

namespace cr {

static constexpr std::string_view kAskedFor[] = {"rank_view", "tutorial_view"};

void OpensSoon::Tell() {
    TipsMessage::Open(Localization::GetStr("OPENS_SOON"));
}

void OpensSoon::WatchViews() {
    UIManager::sNotRegistered = [](std::string_view name) {
        const bool isKnown = std::find(std::begin(kAskedFor), std::end(kAskedFor), name) != std::end(kAskedFor);
        const bool wasQueued = StackUIManager::Instance()->GetUI(name);  // nobody tapped
        if (isKnown && !wasQueued) Tell();
        return isKnown;
    };
}

}  // namespace cr
