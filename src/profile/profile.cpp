/*
 * Connects the player's own screens to the rest of the program at startup: it registers the views
 * by type, starts the watchers for levels and seasons, and fills the hooks through which a game
 * room reports a change of rank. Such a change is stored in the season manager, and the rank view
 * is put on the stack when the lobby next shows.
 */
#include "profile/profile.h"

#include "contracts/game_table.pb.h"
#include "core/room_hooks.h"
#include "core/ui_manager.h"
#include "lobby/game_lobby.h"
#include "profile/bet_tip.h"
#include "profile/club_view.h"
#include "profile/daily_prix.h"
#include "profile/level_up.h"
#include "profile/rank_update.h"
#include "profile/role_view.h"
#include "profile/season.h"
#include "profile/season_tip.h"
#include "profile/setting_view.h"
#include "profile/winning_goals_view.h"

namespace cr {

void RegistProfile() {
    UIManager::RegistView<setting_view>();
    UIManager::RegistView<roleinfo_view_v2>();
    UIManager::RegistView<rankUpdate_view>();
    UIManager::RegistView<lvup_view>();
    UIManager::RegistView<newseasontip_view>();
    UIManager::RegistView<dailyPrix_view1>();
    UIManager::RegistView<winning_goals_view>();
    UIManager::RegistView<winningBetTip_view>();
    UIManager::RegistView<winningclub_view>();
    WatchLevels();
    WatchSeasons();
    RoomHooks::Get().profile = {
        .updateRank =
            [](const gin::game::SeasonInfoUpdateData& change) {
                const auto &last = change.lastitem(), &now = change.nowitem();
                // Without a change the stored update stays: a round from 6 to 6 with equal points
                // does not displace an unseen 5 to 6.
                if (last.index() == now.index() && last.inttergralscore() == now.inttergralscore()) return;
                // Copied, because the view reads it long after this call. A newer change replaces
                // one not yet seen.
                SeasonManager::Instance()->mRankUpdateInfo = std::make_shared<gin::game::SeasonInfoUpdateData>(change);
                // The table shows it after the result; here it waits for who has left by then.
                GameLobby::Instance()->AddShowLobbyViewAction("rankUpdate", [] {
                    // Checked when the lobby shows, not when the message comes, so what was seen
                    // in between is not shown twice.
                    if (rankUpdate_view::IsOpenRankUpdateView()) StackUIManager::Instance()->AddUi("rankUpdate_view");
                });
            },
        .isRankUpdateDue = &rankUpdate_view::IsOpenRankUpdateView,
    };
}

}  // namespace cr
