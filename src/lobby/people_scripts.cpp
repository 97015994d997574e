/*
 * Puts the friends list, the block list, some reward lists and a few lobby actions within reach of
 * Lua scripts. InstallPeopleScripts binds names to small functions that pass on to People,
 * Rewards, GameLobby and RoomHooks; nothing is kept here. Those objects are looked up at the time
 * of a call, so a script gets the lists as they stand then.
 */
#include "contracts/codec.h"
#include "contracts/role_social.pb.h"
#include "core/lua_bind.h"
#include "core/lua_helper.h"
#include "core/room_hooks.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/people.h"
#include "lobby/rewards.h"

namespace cr {
namespace {

using FriendPtr = std::shared_ptr<gin::role::FriendList>;

/// As a handler's message reads; empty for nobody.
std::string Tell(const FriendPtr& info) {
    // A failed Encode gives the same empty text as a missing friend, so a script can't tell the
    // two apart.
    return info ? LuaHelper::BytesText(Encode(*info).value_or("")) : "";
}
std::vector<std::string> GetFriends() {
    std::vector<std::string> all;
    // A friend who can't be encoded still takes a place, as an empty text: positions stay those of
    // friendsList.
    for (auto& info : People::Get().friendsList) all.push_back(Tell(info));
    return all;
}

/// Without a value it only reads.
bool BlessRedPoint(Arg on) {
    // The pointer form of any_cast gives null instead of throwing when no int64_t is held, and the
    // call then just reads. 0 clears the flag, another number sets it.
    if (auto* flag = std::any_cast<int64_t>(&on.Get())) People::Get().SetBlessRedPoint(*flag);
    return People::Get().blessRedPoint();
}
bool SpinFinish(Arg on) {
    if (auto* flag = std::any_cast<int64_t>(&on.Get())) Rewards::Get().spinFinish = *flag;
    return Rewards::Get().spinFinish;
}

// With the member as a template argument each list gets a plain function of its own, which Add can
// take as a template argument in turn.
template <std::vector<int> Rewards::*List>
std::vector<int> Get() {
    return Rewards::Get().*List;
}
template <std::vector<int> Rewards::*List>
void Set(std::vector<int> rows) {
    Rewards::Get().*List = std::move(rows);
}

}  // namespace

void InstallPeopleScripts(lua_State* l) {
    LuaServices(l, "GameLobby")
        .Add("IsContainInBlackList", [](std::string role) { return People::Get().IsContainInBlackList(role); })
        .Add("IsEmptyBlackList", [] { return People::Get().IsEmptyBlackList(); })
        .Add("AddBlackList", [](std::string role) { People::Get().AddBlackList(role); })
        .Add("RemoveBlackList", [](std::string role) { People::Get().RemoveBlackList(role); })
        .Add("IsContainFriend", [](std::string role) { return People::Get().IsContainFriend(role); })
        .Add("GetFriendItemData", [](std::string role) { return Tell(People::Get().GetFriendItemData(role)); })
        .Add("UpdateFriendsSendGoldState",
             [](std::string role, bool isSend) { People::Get().UpdateFriendsSendGoldState(role, isSend); })
        .Add<GetFriends>("friendsList")
        .Add("facebookFriendsList", [] { return People::Get().facebookFriendsList; })
        .Add<BlessRedPoint>("blessRedPoint")
        .Add<SpinFinish>("spinFinish")
        .Add<Get<&Rewards::spinTaskStateList>>("GetSpinTaskStateList")
        .Add<Set<&Rewards::spinTaskStateList>>("SetSpinTaskStateList")
        .Add<Get<&Rewards::lastRewardIndexList>>("GetLastRewardIndexList")
        .Add<Set<&Rewards::lastRewardIndexList>>("SetLastRewardIndexList")
        .Add("AddBrokeHelp", [] { Rewards::Get().AddBrokeHelp(); })
        .Add("EnterTutorialGame", [] { GameLobby::Instance()->EnterTutorialGame(); });
    LuaServices(l, "OnlineReward").Add("GetRewardsScheduleByInt", [] {
        return RoomHooks::Get().onlineRewards.getReached();
    });
}

}  // namespace cr
