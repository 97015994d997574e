#pragma once
#include "standin/doors.h"
#include "standin/kit.h"
#include "standin/players.h"

namespace cr::standin {

/// Knows accounts, and names the lobby to those it lets in.
class LoginServer {
public:
    static constexpr const char* kPath = "/loginsvr";

    LoginServer(Server& server, Players& players, const Doors& doors);
    void SetLobbyPort(uint16_t port) { mLobbyPort = port; }

private:
    HttpReply Answer(const HttpAsk& ask);

    Players& mPlayers;
    const Doors& mDoors;
    uint16_t mLobbyPort = 0;
};

}  // namespace cr::standin
