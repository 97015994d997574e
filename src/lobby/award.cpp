/*
 * Opens the award page, or a plain tip when that page does not open. The short form words the
 * amount for gems or gold and hands it to the full one, which waits while the rank page is there.
 */
#include "lobby/award.h"

#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "engine/tween.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"

namespace cr {

/// The page of the season's ranks goes by itself, and is seen only once.
static bool IsRankRising() {
    return Node::FindInScene("UGUI/Root/rankUpdate_view");
}

void ShowAward(eRewardType type, const std::string& describe, const std::string& amount) {
    constexpr float kAgain = .2f;
    if (IsRankRising()) {
        // The strings are captured as copies, since the caller's may be gone when the timer fires.
        After(kAgain, [=] { ShowAward(type, describe, amount); });
        return;
    }
    AwardData::Get() = {type, describe, amount};
    if (!UIManager::Instance()->OpenView("award_view")) TipsMessage::Open(describe, 5);
}

void ShowAward(bool isGems, int64_t amount, bool showK) {
    const std::string text = NumberShow::GetShowNumber(amount, true, showK);
    ShowAward(isGems ? eRewardType::Gem : eRewardType::Gold,
              Localization::Format(isGems ? "WATCH_tips_2" : "LOBBY_REWARD_4", text), text);
}

}  // namespace cr
