#include "lobby/lost_seat.h"

#include "contracts/account.pb.h"
#include "contracts/codec.h"
#include "contracts/game_table.pb.h"
#include "engine/tween.h"
#include "lobby/game_lobby.h"
#include "lobby/role_info.h"
#include "net/net_settings.h"
#include "net/web_link.h"

namespace cr {

/// Over a link of its own, whose answers reach no handler: another table may be listening. Who has asked for a table
/// since may be given this very seat.
void LostSeat::EnterAndQuit(const std::shared_ptr<WebLink>& link, const std::string& enter, int looks,
                            uint32_t request) {
    const bool isWanted = !GameLobby::IsLoggedIn() || request != Visit::Get().GetRequest();
    if (isWanted || !looks || link->HasEnded()) return link->Close();
    if (!link->IsConnect()) {
        After(.05f, [=] { EnterAndQuit(link, enter, looks - 1, request); });
        return;
    }
    link->Send(eMsgId::CMD_C2S_GAME_ENTER, enter, NetMgr::GetSessionId());
    link->Send(eMsgId::CMD_C2S_GAME_QUIT, "", NetMgr::GetSessionId());
    link->Close();
}

void LostSeat::GiveBack(const std::string& ip, int port, int64_t gameId, const std::string& gameInfo) {
    constexpr int kLooks = 200;
    const auto address = WebAddress::Parse(Schemed(WebUrl(ip, port, "/game")));
    const auto* account = RoleInfo::Instance()->mAccountRsp();
    if (!address || !account) return;
    gin::game::EnterGame enter;
    enter.set_token(account->token());
    enter.set_gameid(gameId);
    enter.set_gameinfo(gameInfo);
    const auto link = std::make_shared<WebLink>(*address, eMsgId::CMD_S2C_GAME_KEEPALIVE);
    link->Connect();
    EnterAndQuit(link, Encode(enter).value_or(""), kLooks, Visit::Get().GetRequest());
}

void LostSeat::Find(Action none) {
    if (!GameLobby::IsLoggedIn()) return none();
    auto* lobby = GameLobby::Instance();
    // A link that was given up stays so: another device may have taken the account.
    if (!lobby->IsConnecting() && lobby->GetQuality() == eNetQuality::eLost) return none();
    Visit::Get().mNoSeat = std::move(none);
    if (!lobby->IsConnecting()) lobby->OnReConnect();
}

}  // namespace cr
