#pragma once
#include <string>
#include <string_view>

#include "engine/delegate.h"

struct lua_State;

namespace gin::common {
class PlayerInfo;
}
namespace gin::game {
class SeasonInfoUpdateData;
}
namespace gin::role {
class PushAddFriendQuery;
}
namespace google::protobuf {
class Message;
}

namespace cr {

class ILobby;
class Image;
class Node;
enum class eMsgId : int32_t;
struct RoleDisplayInfo;

/// What rooms do for those below them. A room fills its part once, at the start; what nobody fills does nothing.
///
///     RoomHooks::Get().shop = {.openAtTable = …, .buy = …};
struct RoomHooks {
    struct Net {
        Delegate<std::string(int)> messageName, errorText;  ///< numbers stand in for them
    } net;
    struct Lobby {
        Delegate<ILobby*()> find;
        Delegate<void(eMsgId, const google::protobuf::Message&)> send;  ///< to its server
        Delegate<const gin::common::PlayerInfo*()> getPlayer;           ///< none before the log-in
        Delegate<bool()> isAtTable;                                     ///< or on the way to one
        Delegate<void(int button)> countClick;
        Delegate<void(const RoleDisplayInfo&)> choosePlayer;  ///< whom the profile shows
    } lobby;
    struct People {
        Delegate<void(const Action& then)> showChatRules;  ///< runs it once the player knows them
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
        enum ePage { eGold, eGems, eGemsToGold, ePlayedFor };  ///< the last: of what the table plays for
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
    struct Lessons {
        Delegate<bool(int game)> isOfferDue;  ///< "firstGuide_view" is to come before the game (a PlayMethodType)
        Delegate<bool()> areAllDone;          ///< none brings gold any more
        Delegate<void(int lesson)> start;     ///< from the lobby
        Delegate<int()> getLesson;            ///< that a server is to lead
        Action awaitTable;                    ///< of that lesson
        Delegate<bool()> isRunning;
        Delegate<bool()> isClickDue;  ///< the lesson waits for one
        Action goOn;                  ///< the player has done what was asked
        Action leave;                 ///< ends the lesson, and leaves its table
        Action scriptFailed;          ///< its server's: the table would wait for ever
    } lessons;
    struct Scripts {
        using Body = Delegate<void(std::string_view)>;
        Action prepare;  ///< runs before each view of theirs is made
        Delegate<void(int id, Body handler, bool singleRegist)> RegistNet;
        Delegate<void(int id)> UnRegistNet;
        Delegate<void(int id, std::string_view body)> SendNetMsg;  ///< on the lobby's connection
        Delegate<void(Image* head, const std::string& icon, const std::string& url, bool save)> SetAvatorImage;
        Delegate<void(lua_State*)> Install;  ///< services of their own, for each new interpreter
    } scripts;

    static RoomHooks& Get();
};

}  // namespace cr
