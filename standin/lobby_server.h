#pragma once
#include <functional>
#include <map>
#include <string>

#include "standin/content_server.h"
#include "standin/doors.h"
#include "standin/kit.h"
#include "standin/players.h"
#include "standin/tables.h"

namespace cr::standin {

/// Where a logged-in player is. Each service of the lobby answers requests of its own.
class LobbyServer {
public:
    static constexpr const char* kPath = "/logic";

    LobbyServer(Players& players, Tables& tables, const ContentServer& content, const Doors& doors);
    void SetPort(uint16_t port) { mPort = port; }  ///< where the tables are, too

    /// Requests of players who are logged in; others get no answer.
    using Handler = std::function<void(const std::string& role, const LinkPtr& link, const Frame& ask)>;
    void On(eMsgId id, Handler f) { mHandlers[id] = std::move(f); }
    /// Nothing happens when the player is not here.
    void Send(const std::string& role, eMsgId id, const google::protobuf::Message& message);

    void Handle(const LinkPtr& link, const Frame& frame);
    void LinkClosed(const LinkPtr& link);
    void CloseForMaintenance();  ///< tells everyone

private:
    void LogIn(const LinkPtr& link, const Frame& ask);
    void AddMatching();

    Players& mPlayers;
    Tables& mTables;
    const ContentServer& mContent;
    const Doors& mDoors;
    uint16_t mPort = 0;
    std::map<eMsgId, Handler> mHandlers;
    std::map<std::string, LinkPtr> mHere;  ///< by role
};

}  // namespace cr::standin
