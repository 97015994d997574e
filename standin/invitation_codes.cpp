#include "contracts/role_lobby.pb.h"
#include "contracts/role_social.pb.h"
#include "standin/kept.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// A player's code is the role. Both sides get something, once for each newcomer.
class InvitationCodes : public LobbyService {
public:
    explicit InvitationCodes(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::common::EmptyMessage, gin::role::InvitationCodeReward>(
            CMD_C2S_ROLE_GET_INVITATION_CODE, CMD_S2C_ROLE_RET_INVATATION_CODE,
            [](auto& role, auto&, auto& own) { own.set_code(role); });
        On<gin::role::InvitationCodeReward, gin::role::InvitationCodeRewardRet>(
            CMD_C2S_ROLE_INVITATION_CODE_REWARD, CMD_S2C_ROLE_INVITATION_CODE_RETURN,
            [this](auto& role, auto& request, auto& answer) {
                enum { eAccepted = 1, eNoSuchCode, eUsed };
                constexpr int kReward = 1000;
                Players& players = mLobby.GetPlayers();
                if (request.code() == role || !players.Find(request.code())) {
                    answer.set_success(eNoSuchCode);
                } else if (!mInviter.Get(role).empty()) {
                    answer.set_success(eUsed);
                } else {
                    mInviter.Set(role, request.code());
                    if (players.Pay(role, kReward) && players.Pay(request.code(), kReward))
                        answer.set_success(eAccepted);
                }
            });
    }

private:
    Kept<std::string> mInviter{mLobby, "invited by"};
};

const AddLobbyService<InvitationCodes> kInvitationCodes;

}  // namespace
}  // namespace cr::standin
