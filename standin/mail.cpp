#include <ctime>

#include "contracts/role_social.pb.h"
#include "standin/kept.h"
#include "standin/lobby_service.h"

namespace cr::standin {
namespace {

using enum eMsgId;

/// One waits for every newcomer.
class Mail : public LobbyService {
public:
    explicit Mail(LobbyServer& lobby) : LobbyService(lobby) {
        On<gin::role::GetColloeRewad, gin::role::RetColloeRewad>(
            CMD_C2S_ROLE_GET_DOLLOE_REWAD, CMD_S2C_ROLE_RET_DOLLOE_REWAD,
            [this](auto& role, auto& request, auto& answer) {
                answer.set_success(request.mailid() == 1 && Collect(role));
            });
        On<gin::common::EmptyMessage, gin::role::RetClickCoreward>(
            CMD_C2S_ROLE_GET_CLICK_COREWARD, CMD_S2C_ROLE_RET_CLICK_COREWARD, [this](auto& role, auto&, auto& answer) {
                answer.set_success(Collect(role));
                if (answer.success()) answer.set_chipreward(kGold);
            });
    }

    void Welcome(const std::string& role) override {
        if (!mCollected.Get(role).empty()) return;
        gin::role::SetCollectMail mails;
        auto& mail = *mails.add_data();
        mail.set_id(1);
        mail.mutable_annexs()->set_fomattext(
            fmt::format("4#*{}##0#*Welcome##A little something for your first table.", kGold));
        mail.mutable_annexs()->set_times(std::time(nullptr));
        mLobby.Send(role, CMD_C2S_ROLE_SET_COLLECT_MAIL, mails);
    }

private:
    static constexpr int kGold = 500;
    bool Collect(const std::string& role) {
        if (!mCollected.Get(role).empty()) return false;
        mCollected.Set(role, "collected");
        return mLobby.GetPlayers().Pay(role, kGold);
    }
    Kept<std::string> mCollected{mLobby, "welcome mail"};
};

const AddLobbyService<Mail> kMail;

}  // namespace
}  // namespace cr::standin
