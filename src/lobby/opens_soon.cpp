#include "lobby/opens_soon.h"

#include <algorithm>

#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "core/localization.h"
#include "core/room_hooks.h"
#include "core/tips_message.h"
#include "core/ui_manager.h"
#include "lobby/entry_util.h"
#include "lobby/game_lobby.h"
#include "net/net_mgr.h"

namespace cr {

static constexpr std::string_view kAskedFor[] = {
    "store_view",          "gold2gem_view",    "friends_view",     "privat_friends_view",
    "mail_view",           "globalChat_view",  "gamechat_view_v1", "allActive_view",
    "rewardsFromAds_view", "setting_view",     "rank_view",        "winning_goals_view",
    "winningclub_view",    "roleinfo_view_v2", "help_view",        "broke_help_view",
};
// These come by themselves: nobody misses them.
static constexpr std::string_view kComing[] = {"award_view", "luckSpin_view", "sevenDayDaily_view", "rankUpdate_view"};

void OpensSoon::Tell() {
    TipsMessage::Open(Localization::GetStr("OPENS_SOON"));
}

/// The tournament's tables are open before its own view is.
static void OfferTournament() {
    UIManager::Instance()->OpenMessageBox(
        Localization::GetStr("LOBBY_PRIX"), Localization::GetStr("PRIX_OFFER"), [] { GinEntryUtil::enter13PRIX(); },
        Localization::GetStr("SHARED_26"));
}

static void InviteAll(const S2CMsgData& data) {
    gin::role::PrivateGamePlayerResp free;
    const auto* table = GinEntryUtil::GetNowGameDetail();
    if (!table || !data.Read(free)) return;
    if (free.list().empty()) return TipsMessage::Open(Localization::GetStr("INVITE_NOBODY"), 5);
    auto* lobby = GameLobby::Instance();
    gin::role::PrivateGameInvite invite;
    invite.set_role_id(lobby->GetPlayer().roleid());
    invite.set_game_id(GinEntryUtil::GetNowGameId());
    *invite.mutable_game_detail() = *table;
    for (auto& person : free.list()) invite.add_friend_role_id(person.baseinfo().role());
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_PRIVATE_GAME_INVTIE, invite);
    TipsMessage::Open(Localization::GetStr("FRIEND_16"), 5);
}

/// A host's table fills before friends can be chosen: all who are free are invited.
static bool InviteFriends() {
    auto* lobby = GameLobby::Instance();
    if (lobby->ePrivateGameState != ePrivateGameState::PrivateMaster) return false;
    NetMgr::Instance()->RegistHandle(eMsgId::CMD_S2C_ROLE_PRIVATE_GAME_PLAYER, InviteAll);
    gin::role::PrivateGamePlayerReq ask;
    ask.set_role_id(lobby->GetPlayer().roleid());
    ask.set_game_id(GinEntryUtil::GetNowGameId());
    lobby->SendNetMsg(eMsgId::CMD_C2S_ROLE_PRIVATE_GAME_PLAYER, ask);
    return true;
}

void OpensSoon::WatchViews() {
    if (Action& store = RoomHooks::Get().shop.openAtTable; !store) store = Tell;
    UIManager::sNotRegistered = [](std::string_view name) {
        auto isIn = [name](auto& list) { return std::find(std::begin(list), std::end(list), name) != std::end(list); };
        const bool wasQueued = StackUIManager::Instance()->GetUI(name);  // nobody tapped
        const bool isTournament = name == "dailyPrix_view1";
        if (isTournament && !wasQueued) OfferTournament();
        if (isIn(kAskedFor) && !wasQueued && !(name == "privat_friends_view" && InviteFriends())) Tell();
        return isTournament || isIn(kAskedFor) || isIn(kComing);
    };
}

}  // namespace cr
