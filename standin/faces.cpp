/*
 * Changes what others see of a player: the area and the picture. Both requests look up the player,
 * write the new value and save the player, and both answer eNotAllowed without saving if there is
 * no such player. For pictures, a check of the text decides as well whether anything is saved.
 */
#include <charconv>

#include "contracts/role_lobby.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// How players look to others.
class Faces : public LobbyService {
public:
    explicit Faces(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::AreaChangeC2S, gin::role::AreaChangeS2C>(CMD_C2S_ROLE_COMFIRM_AREA_CHANGE,
                                                               CMD_S2C_ROLE_COMFIRM_AREA_CHANGE,
                                                               [this](auto& role, auto& ask, auto& answer) {
                                                                   auto player = mLobby.GetPlayers().Find(role);
                                                                   if (!player) return eNotAllowed;
                                                                   player->set_area(ask.area());
                                                                   mLobby.GetPlayers().Save(*player);
                                                                   answer.set_area(ask.area());
                                                                   return eDone;
                                                               });
        On<gin::role::SetPlayerInfo, gin::common::EmptyMessage>(
            CMD_C2S_ROLE_SET_PLAYER_INFO, CMD_S2C_ROLE_SET_PLAYER_INFO, [this](auto& role, auto& ask, auto&) {
                auto player = mLobby.GetPlayers().Find(role);
                // Wear may already have written to the head info when it refuses, so Save must
                // stay behind this check.
                if (!player || !Wear(ask.avator(), *player->mutable_headinfo())) return eNotAllowed;
                mLobby.GetPlayers().Save(*player);
                return eDone;
            });
    }

private:
    /// The number of a picture that clients have, or the address of an account's own, if it has one.
    static bool Wear(const std::string& head, gin::common::PlayerHeadInfo& info) {
        constexpr int kGuest = 101, kApple = 100;
        constexpr size_t kLongest = 500;
        // An empty text is accepted too: it removes the address and leaves the number of the
        // picture as it was.
        if (head.empty() || head.starts_with("http://") || head.starts_with("https://")) {
            info.set_avator(head);
            return head.size() < kLongest;
        }
        int number = -1;
        // The text must be a number to its end: "12" is read whole, while "12a" stops at the "a"
        // and is refused. With too many digits for an int, number stays -1 and fails the range
        // check below.
        const auto end = std::from_chars(head.data(), head.data() + head.size(), number).ptr;
        if (end != head.data() + head.size()) return false;
        info.set_icon(number);
        // The address is emptied, so that a picture chosen by number doesn't leave an old address
        // behind.
        info.set_avator("");
        return (number >= 0 && number < Players::kHeads) || number == kGuest || number == kApple;
    }
};

const AddLobbyService<Faces> kFaces;

}  // namespace
}  // namespace cr::standin
