#include "lobby/private_invites.h"

#include "contracts/common.pb.h"
#include "contracts/role_lobby.pb.h"
#include "core/system_setting.h"
#include "core/ui_manager.h"
#include "lobby/game_choice.h"
#include "lobby/game_lobby.h"
#include "lobby/lobby_handlers.h"
#include "lobby/people.h"

namespace cr {

using Notice = gin::role::PrivateGameInviteNotify;

void PrivateInvites::AddHandlers(LobbyHandlers& h) {
    h.On(
        eMsgId::CMD_S2C_ROLE_RRIVATE_GAME_NOTIFY, +[](GameLobby&, Notice& i) { Instance()->Add(i); });
}

void PrivateInvites::Add(Notice& invitation) {
    constexpr size_t kMost = 5;  // waiting: nobody refuses a thousand
    if (GameLobby::InGame() || GameChoice::isConnectMatch()) return;
    if (!SystemSetting::Instance()->ChallengeRequest() || mWaiting.size() >= kMost) return;
    if (!People::Get().MayAsk(invitation.host_info().roleid())) return;
    const int64_t table = invitation.game_id();  // moving takes it away
    mWaiting.emplace(table, std::make_shared<Notice>(std::move(invitation)));
    PrivateRoomOpen();
}

void PrivateInvites::PrivateRoomOpen() {
    if (mShown || mWaiting.empty() || GameLobby::InGame()) return;
    const auto next = mWaiting.extract(mWaiting.begin()).mapped();
    if (!People::Get().MayAsk(next->host_info().roleid())) return PrivateRoomOpen();  // refused meanwhile
    mShown = UIManager::Instance()->OpenView("private_room", {next});
}

}  // namespace cr
