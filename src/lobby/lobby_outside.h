#pragma once
#include <functional>
#include <string>

#include "engine/delegate.h"
#include "lobby/lobby_types.h"

namespace gin::common {
class PlayerHeadInfo;
class PlayerInfo;
}  // namespace gin::common
namespace gin::game {
class SeasonInfoUpdateData;
}
namespace gin::role {
class PushAddFriendQuery;
}

namespace cr {

class Node;

/// What rooms above do for the lobby. They set it at the start; what is not set does nothing.
struct LobbyOutside {
    // The store
    std::function<void()> SetCurrentPurchase;
    std::function<void(const std::string& account, const std::string& goods)> Buy;
    std::function<void(const std::string& order)> Consume;
    // Chat and friends
    std::function<void()> AddWordChat;                     ///< one more unread line
    std::function<void()> AddGameChat;                     ///< the same at a table
    std::function<void(const Action& then)> ShowChatWarm;  ///< runs it once the player knows the rules of the chat
    std::function<void(Node* place, const gin::role::PushAddFriendQuery&)> AskFriend;  ///< shows the prompt there
    // Seasons
    std::function<void(const gin::game::SeasonInfoUpdateData&)> RankUpdate;
    std::function<bool()> IsRankUpdateDue;  ///< the player has not seen it yet

    static LobbyOutside& Get();
};

/// What "award_view" shows. Set it, then open the view.
enum class eRewardType { Gold, Gem };
struct AwardData {
    eRewardType mType = eRewardType::Gold;
    std::string mDescribe, mCoinTex;
    static AwardData& Get();
};

/// Whom "roleinfo_view_v2" shows.
struct RoleDisplayInfo {
    std::string roleId, name, avator;
    int64_t exp = 0, gold = 0;
    int winMax = 0, win = 0, lost = 0, gem = 0, chat = 0, root_time = 0, icon = 0, area = 0, gender = 0;

    static RoleDisplayInfo Of(const gin::common::PlayerInfo& player);
    static RoleDisplayInfo& GetSelected();
    static bool& CanBeAsked();  ///< no request for a profile is on its way
};

}  // namespace cr
