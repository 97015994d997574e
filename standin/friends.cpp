#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// Everybody here is everybody's friend.
class Friends : public LobbyService {
public:
    explicit Friends(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::GetRoleInfo, gin::role::RetRoleInfo>(
            CMD_C2S_ROLE_GET_ROLE_INFO, CMD_S2C_ROLE_RET_ROLE_INFO, [this](auto&, auto& request, auto& answer) {
                const auto player = mLobby.GetCompany().Find(request.role());
                if (!player) return eNotAllowed;
                auto& info = *answer.mutable_baseinfo();
                info.set_role(player->roleid());
                *info.mutable_headinfo() = player->headinfo();
                info.set_hig_win(player->winmax());
                info.set_win(player->win());
                info.set_lost(player->lost());
                info.set_exp(static_cast<int32_t>(player->exp()));
                info.set_gold(player->gold());
                info.set_gems(player->gem());
                info.set_area(player->area());
                return eDone;
            });
    }

    void Welcome(const std::string& role) override {
        gin::role::RetFriendList friends;
        for (auto& other : mLobby.GetCompany().GetOthers(role)) *friends.add_data() = MakeFriend(other);
        mLobby.Send(role, CMD_S2C_ROLE_RET_FRIEND_LIST, friends);
        TellOthers(role, true);
    }
    void Farewell(const std::string& role) override { TellOthers(role, false); }

private:
    gin::role::FriendList MakeFriend(const Players::Info& info) const {
        gin::role::FriendList f;
        f.set_role(info.roleid());
        *f.mutable_headinfo() = info.headinfo();
        f.set_exp(static_cast<int32_t>(info.exp()));
        f.set_gold(info.gold());
        f.set_isonline(mLobby.GetCompany().IsHere(info.roleid()) ? 0 : 1);
        if (auto place = mLobby.GetTables().FindPlace(info.roleid())) f.set_roomnum(static_cast<int32_t>(place->id));
        return f;
    }
    void TellOthers(const std::string& role, bool isHere) {
        gin::role::RetFriendOnLine news;
        news.set_role(role);
        news.set_success(isHere);
        mLobby.SendAll(CMD_S2C_ROLE_RET_FRIEND_ONLINE, news, role);
    }
};

const AddLobbyService<Friends> kFriends;

}  // namespace
}  // namespace cr::standin
