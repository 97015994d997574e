#pragma once
#include <string>

#include "core/msg_mgr.h"
#include "engine/delegate.h"

namespace gin::game {
class SeasonInfoUpdateData;
}
namespace gin::role {
class PushAddFriendQuery;
}

namespace cr {

class Node;

/// What the rooms above do for the lobby and for every table. A room fills its part once, at the start; what nobody
/// fills does nothing.
///
///     RoomHooks::Get().shop = {.openAtTable = …, .buy = …};
struct RoomHooks {
    struct People {
        Delegate<void(const Action& then)> showChatRules;  ///< runs it once the player knows them
        Action countLobbyLine, countTableLine;             ///< one more unread line of chat
        Delegate<void(Node* place, const gin::role::PushAddFriendQuery&)> askFriend;  ///< shows the prompt there
        Action hideFaces;                                                             ///< the panel above all views

        /// At once where there are no rules.
        void OpenChat(const Action& open) const { showChatRules ? showChatRules(open) : open(); }
    } people;
    struct Profile {
        Delegate<void(const gin::game::SeasonInfoUpdateData&)> updateRank;
        Delegate<bool()> isRankUpdateDue;  ///< the player has not seen it yet
    } profile;
    struct Shop {
        enum ePage { eGold, eGems };
        Delegate<void(ePage)> openAtTable;
        Action loggedIn;  ///< time to choose the way to pay
        Action offered;   ///< a special offer has come or gone
        Delegate<void(const std::string& account, const std::string& goods)> buy;
        Delegate<void(const std::string& order)> consume;
    } shop;
    struct OnlineRewards {
        Delegate<void(Node* table)> add;  ///< the panel's widget
        Delegate<void(Node* table, bool)> show;
        Delegate<std::string()> getSchedule;
        Delegate<int()> getCount;    ///< how many the player has
        Delegate<int()> getReached;  ///< or could have
        static constexpr int kMost = 5;

        bool IsOpen() const { return show && getCount() < kMost; }
    } onlineRewards;

    /// The games by their numbers (PlayMethodType).
    struct Lessons {
        Delegate<bool(int game)> isOfferDue;  ///< "firstGuide_view" is to come before the game
    } lessons;

    Delegate<void(const Extra& player)> choosePlayer;  ///< whom the profile shows; the lobby keeps it

    static RoomHooks& Get();
};

}  // namespace cr
