#pragma once
#include <memory>
#include <string>

#include "lobby/entry_base.h"
#include "net/web_function.h"
#include "table/rebuild.h"

namespace cr {

/// The connection of a game that is built from systems: it stands from entering to leaving, while the rest is made anew
/// for each round. The player's table is the one that the lobby's server answered last.
class TableWeb : public IWebConfig, public IWebEntryConnect, public IWebUserInterface {
public:
    ~TableWeb() override;  ///< a log-out lets go of the table without a word
    void EntryConnect() override;
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) override;  ///< not during a replay
    eMsgId GetS2CHeart() override { return eMsgId::CMD_S2C_GAME_KEEPALIVE; }
    std::string GetHost() override;
    void OnConnectSuc() override;  ///< asks to enter
    std::string GetWebUniqueName() override { return mName; }
    void TryTimeOutCallBack() override {}
    ReplayState& GetReplay() { return mReplay; }

protected:
    /// Takes the place of the last game's connection. Other transports are for servers inside the client.
    explicit TableWeb(std::string name, std::shared_ptr<IWebFuction> transport = {});

    std::shared_ptr<IWebFuction> mWeb;

private:
    const std::string mName;
    ReplayState mReplay;
};

}  // namespace cr
