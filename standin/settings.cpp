/*
 * Answers three lobby requests about notices: one flips a flag of the player, one gives back a
 * list of friends, one sets that list. The flag is part of the player's record and is saved with
 * it, while the list is kept apart, by role. The constructor ties each request to a lambda that
 * fills the answer.
 */
#include "contracts/common.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// What of a player's settings lives here: whether they want notices, and of whom.
class Settings : public LobbyService {
public:
    explicit Settings(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::common::EmptyMessage, gin::common::RetBoolMsg>(
            CMD_C2S_ROLE_RECEIVE_FORWARD_NEWS, CMD_S2C_ROLE_RECHARGE_FORWARD_NEWS_RET,
            [this](auto& role, auto&, auto& answer) {
                // The request carries no wanted value, so two in a row cancel out. For an unknown
                // role the answer already says false when the lambda returns, and nothing is
                // saved.
                auto player = mLobby.GetPlayers().Find(role);
                answer.set_success(player.has_value());
                if (!player) return;
                player->mutable_annexs()->set_ispush(!player->annexs().ispush());
                mLobby.GetPlayers().Save(*player);
            });
        On<gin::common::EmptyMessage, gin::role::RetFirebaseFriend>(
            CMD_C2S_ROLE_GET_ONLINE_PUSH_FRIEND_LIST, CMD_S2C_ROLE_RET_ONLINE_PUSH_FRIEND_LIST,
            [this](auto& role, auto&, auto& answer) { answer = mFriends.Get(role); });
        On<gin::role::GetNeedPushFriens, gin::common::RetBoolMsg>(CMD_C2S_ROLE_TELL_NEED_FORWARD_NEWS,
                                                                  CMD_S2C_ROLE_RET_NEED_FORWARD_NEWS,
                                                                  [this](auto& role, auto& request, auto& answer) {
                                                                      // Built afresh, so nothing of an earlier choice is
                                                                      // merged in.
                                                                      gin::role::RetFirebaseFriend chosen;
                                                                      *chosen.mutable_frole() = request.frole();
                                                                      mFriends.Set(role, chosen);
                                                                      answer.set_success(true);
                                                                  });
    }

private:
    // Can use mLobby because the base class is constructed first.
    Kept<gin::role::RetFirebaseFriend> mFriends{mLobby, "hears of"};
};

const AddLobbyService<Settings> kSettings;

}  // namespace
}  // namespace cr::standin
