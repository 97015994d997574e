/*
 * Answers two client requests about private tables. Invite lets a player who has a place at a
 * table call others to it, and BuyTime sells the time for which such tables may be opened. Both
 * work through the lobby, which finds players and tables, takes the gold and adds the time. A
 * refused purchase is answered; a refused invitation is dropped silently.
 */
#include "contracts/role_lobby.pb.h"
#include "contracts/role_shop.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// Who is called to them, and for how long they may be opened.
class PrivateTables : public LobbyService {
public:
    explicit PrivateTables(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::PrivateGameInvite>(CMD_C2S_ROLE_PRIVATE_GAME_INVTIE,
                                         [this](auto& role, auto& request) { Invite(role, request); });
        On<gin::role::BuyPrivateRoomTime, gin::role::BuyPrivateRoomTimeRet>(
            CMD_C2S_ROLE_BUY_PRIVATE_ROOM_TIME, CMD_S2C_ROLE_BUY_PRIVATE_ROOM_TIME,
            [this](auto& role, auto& request, auto& answer) { BuyTime(role, request.id() - 1, answer); });
    }

private:
    void Invite(const std::string& role, const gin::role::PrivateGameInvite& ask) {
        const auto host = mLobby.GetPlayers().Find(role);
        const auto place = mLobby.GetTables().FindPlace(role);
        const std::string& owner = place ? place->detail.host() : role;
        // The table asked for must be the one the player is at. If it has a host, only the host
        // may invite; with an empty host, anyone at it may.
        if (!host || !place || place->id != ask.game_id() || (!owner.empty() && owner != role)) return;
        gin::role::PrivateGameInviteNotify invitation;
        invitation.set_game_id(place->id);
        *invitation.mutable_host_info() = *host;
        *invitation.mutable_game_detail() = mLobby.GetIndexed(*place);
        // A regular who is not here falls through to the second branch and is sent the
        // notification like a player.
        for (auto& guest : ask.friend_role_id()) {
            if (Company::IsRegular(guest) && mLobby.GetCompany().IsHere(guest))
                mLobby.GetTables().Invite(place->id, *mLobby.GetCompany().Find(guest));
            else if (guest != role)
                mLobby.Send(guest, CMD_S2C_ROLE_RRIVATE_GAME_NOTIFY, invitation);
        }
    }

    /// By the packages of the clients' table: prices in gold.
    void BuyTime(const std::string& role, int i, gin::role::BuyPrivateRoomTimeRet& answer) {
        struct Package {
            int price, seconds;
        };
        static constexpr Package kPackages[] = {
            {3'000, 259'200}, {6'000, 604'800}, {15'000, 2'592'000}, {25'000, 7'776'000}};
        // The index is checked before it is used, and Pay comes last because it takes the gold.
        // Client ids start at 1: id 1 costs 3,000 for 3 days, and id 0 arrives as -1 and is
        // refused.
        if (i < 0 || i >= static_cast<int>(std::size(kPackages)) ||
            !mLobby.GetPlayers().Pay(role, -kPackages[i].price)) {
            answer.set_result(eTooPoor);
            answer.set_msg("Purchase failed");
            return;
        }
        answer.set_result(eDone);
        answer.set_endtime(mLobby.AddTableTime(role, kPackages[i].seconds));
    }
};

const AddLobbyService<PrivateTables> kPrivateTables;

}  // namespace
}  // namespace cr::standin
