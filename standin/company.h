#pragma once
#include <deque>
#include <string>
#include <vector>

#include "contracts/role_social.pb.h"
#include "standin/players.h"
#include "standin/tables.h"

namespace cr::standin {

class LobbyServer;

/// Whom players meet in the lobby: each other, and the regulars, whom the servers play. All are friends here, talk in
/// one chat, compare themselves, and follow invitations to private tables.
class Company {
public:
    Company(Host& host, LobbyServer& lobby, Players& players, Tables& tables);

    void Welcome(const std::string& role);  ///< has just logged in
    void Farewell(const std::string& role);

private:
    std::optional<Players::Info> Find(const std::string& role) const;
    std::vector<Players::Info> GetOthers(const std::string& role) const;
    gin::role::FriendList MakeFriend(const Players::Info& info) const;
    void TellOthers(const std::string& role, bool isHere);
    void AddFriends();
    void AddChat();
    void AddMail();
    void AddRankings();
    void AddInvitations();
    void Gossip();

    Host& mHost;
    LobbyServer& mLobby;
    Players& mPlayers;
    Tables& mTables;
    std::vector<Players::Info> mRegulars;
    std::deque<gin::role::S2CChat> mChat;
    size_t mGossip = 0;
};

}  // namespace cr::standin
