#include "table/table_web.h"

#include "contracts/game_table.pb.h"
#include "contracts/role_lobby.pb.h"
#include "lobby/entry_util.h"
#include "net/net_mgr.h"
#include "net/net_settings.h"
#include "net/web_socket_connect.h"
#include "table/table_messages.h"

namespace cr {

TableWeb::TableWeb(std::string name, std::shared_ptr<IWebFuction> transport)
    : mWeb(transport ? std::move(transport) : std::make_shared<WebSocketConnect>(this)), mName(std::move(name)) {
    NetMgr::Instance()->SetGameWeb(mWeb);
}

TableWeb::~TableWeb() {
    if (!NetMgr::isRelaseIns() && NetMgr::Instance()->GetGameWeb() == mWeb) NetMgr::Instance()->CloseGameWeb();
}

void TableWeb::EntryConnect() {
    const auto web = mWeb;  // a server inside the client answers at once, and may end this
    web->Connect();
}

void TableWeb::SendNetMsg(eMsgId id, const google::protobuf::Message& contract) {
    if (!mReplay.mStopSendMsg) mWeb->SendMsg(id, contract);
}

std::string TableWeb::GetHost() {
    const auto& match = GinEntryUtil::mMatchInfo;
    return match ? WebUrl(match->ip(), match->port(), "/game") : std::string();
}

void TableWeb::OnConnectSuc() {
    const auto& match = GinEntryUtil::mMatchInfo;
    if (!match) return;
    auto enter = TableMessages::MakeEnter();
    enter.set_gameid(match->gameid());
    enter.set_gameinfo(match->gameinfo());
    SendNetMsg(eMsgId::CMD_C2S_GAME_ENTER, enter);
}

}  // namespace cr
