/*
 * Makes the views of these rewards known to UIManager and sets up the online rewards and the
 * wheel, so it has to run before any of these views is opened.
 */
#include "rewards/rewards.h"

#include "core/ui_manager.h"
#include "rewards/all_active.h"
#include "rewards/award_view.h"
#include "rewards/broke_help_view.h"
#include "rewards/dial_view.h"
#include "rewards/fbreward_view.h"
#include "rewards/lucky_spin.h"
#include "rewards/online_reward.h"
#include "rewards/rewards_from_ads_view.h"
#include "rewards/seven_day.h"
#include "rewards/share_view.h"
#include "rewards/wheel_door.h"

namespace cr {

void RegistRewards() {
    UIManager::RegistView<award_view>();
    UIManager::RegistView<broke_help_view>();
    UIManager::RegistView<sevenDayDaily_view>();
    UIManager::RegistView<rewardsFromAds_view>();
    UIManager::RegistView<luckSpin_view>();
    UIManager::RegistView<dial_view>();
    UIManager::RegistView<allActive_view>();
    UIManager::RegistView<share_view>();
    UIManager::RegistView<fbreward_view>();
    // Not a view to register: it fills RoomHooks, through which a table gets its panel.
    WatchOnlineRewards();
    WatchWheel();
}

}  // namespace cr
