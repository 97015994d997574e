/*
 * Writes the currency, amount and sentence into the shared AwardData before opening the award
 * view; if that does not open, the same sentence is shown as a tip.
 */
#include "profile/award.h"

#include "core/localization.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "lobby/view_inputs.h"
#include "lobby/view_parts.h"

namespace cr {

void ShowAward(bool isGems, int64_t amount) {
    AwardData& award = AwardData::Get();
    award.mType = isGems ? eRewardType::Gem : eRewardType::Gold;
    award.mCoinTex = Amount(amount);
    award.mDescribe = Localization::Format("LOBBY_REWARD_4", award.mCoinTex);
    if (!UIManager::Instance()->OpenView("award_view")) TipsMessage::Open(award.mDescribe, 5);
}

}  // namespace cr
