#pragma once
#include <memory>
#include <string>

#include "lobby/entry_base.h"
#include "lobby/lobby_types.h"
#include "net/web_function.h"
#include "table/rebuild.h"

namespace cr {

/// The connection of a game that is built from systems: it stands from entering to leaving, while the rest is made anew
/// for each round. The player's table is the one that the lobby's server answered last.
class TableWeb : public IWebConfig, public IWebEntryConnect, public IWebUserInterface {
public:
    ~TableWeb() override;  ///< a log-out lets go of the table without a word
    /// Of the table where the player sits, or sat last; none before the first.
    static TableWeb* Now() { return sNow; }
    static bool IsRebuild() { return sNow && sNow->mReplay.mIsRebuild; }
    /// The table ends: its systems, then the link. comesBack: it is entered again at once, and stays in sight.
    static void Close(bool comesBack = false);
    static void Leave(bool tells);  ///< to the lobby. "tells": the server does not know yet
    void EntryConnect() override;
    void SendNetMsg(eMsgId id, const google::protobuf::Message& contract) override;  ///< not during a replay
    eMsgId GetS2CHeart() override { return eMsgId::CMD_S2C_GAME_KEEPALIVE; }
    std::string GetHost() override;
    void OnConnectSuc() override;  ///< asks to enter
    std::string GetWebUniqueName() override { return mName; }
    void TryTimeOutCallBack() override {}
    void AddGameHeart();  ///< once the server has let the player in
    ReplayState& GetReplay() { return mReplay; }

protected:
    /// Takes the place of the last game's connection. Other transports are for servers inside the client.
    explicit TableWeb(std::string name, std::shared_ptr<IWebFuction> transport = {});

    /// For OnReConnect: twice in a row the player comes back to the table by itself, then to the lobby.
    bool ComeBack(PlayMethodType game);

    std::shared_ptr<IWebFuction> mWeb;

private:
    const std::string mName;
    ReplayState mReplay;
    static inline TableWeb* sNow = nullptr;
};

/// What follows a table: the lobby, where its game is chosen. Nothing after a log-out.
void ShowLobby(PlayMethodType game);

}  // namespace cr
