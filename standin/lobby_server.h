#pragma once
#include <functional>
#include <map>
#include <string>

#include "contracts/role_lobby.pb.h"
#include "standin/commands.h"
#include "standin/company.h"
#include "standin/content_server.h"
#include "standin/doors.h"
#include "standin/kit.h"
#include "standin/players.h"
#include "standin/tables.h"

namespace cr::standin {

class Billing;
class LobbyService;

/// Where a logged-in player is: the way to the tables, and the services (lobby_service.h), which answer requests of
/// their own.
class LobbyServer {
public:
    static constexpr const char* kPath = "/logic";

    LobbyServer(Host& host, Players& players, Tables& tables, Billing& billing, const ContentServer& content,
                const Doors& doors, Commands& commands);
    ~LobbyServer();
    void SetPort(uint16_t port) { mPort = port; }  ///< where the tables are, too

    // For services.
    using MakeService = std::function<std::unique_ptr<LobbyService>(LobbyServer&)>;
    static std::vector<MakeService>& KnownServices();
    using Played = Tables::Played;
    Host& GetHost() const { return mHost; }
    Players& GetPlayers() const { return mPlayers; }
    Tables& GetTables() const { return mTables; }
    Billing& GetBilling() const { return mBilling; }
    Company& GetCompany() { return mCompany; }
    Commands& GetCommands() { return mCommands; }

    /// Requests of players who are logged in; others get no answer.
    using Handler = std::function<void(const std::string& role, const LinkPtr& link, const Frame& ask)>;
    void On(eMsgId id, Handler f) { mHandlers[id] = std::move(f); }
    bool IsHere(const std::string& role) const { return mHere.count(role) > 0; }
    /// All that a player owns and has reached, as it is now.
    void TellPlayer(const std::string& role);
    /// At private tables; behind what is left of it. Returns when it ends, in seconds since 1970.
    int AddTableTime(const std::string& role, int seconds);
    /// Nothing happens when the player is not here.
    void Send(const std::string& role, eMsgId id, const google::protobuf::Message& message);
    void SendAll(eMsgId id, const google::protobuf::Message& message, const std::string& except = "");

    void Announce(const std::string& title, const std::string& body);  ///< also to those who come later
    void Broadcast(const std::string& line, int times);                ///< on the marquee

    /// The table with its stake as an index, which some messages want.
    gin::common::GameDetail GetIndexed(const Tables::Place& place) const;

    void Handle(const LinkPtr& link, const Frame& frame);
    void LinkClosed(const LinkPtr& link);
    void CloseForMaintenance();  ///< tells everyone, and ends their links

private:
    void LogIn(const LinkPtr& link, const Frame& ask);
    void Welcome(const std::string& role);
    eServerError Match(const std::string& role, const Tables::Wish& wish, Tables::Place& place);
    void AddMatching();
    void TellTime();  ///< to everyone, each second

    Host& mHost;
    Players& mPlayers;
    Tables& mTables;
    Billing& mBilling;
    const ContentServer& mContent;
    const Doors& mDoors;
    Commands& mCommands;
    uint16_t mPort = 0;
    std::map<eMsgId, Handler> mHandlers;
    std::map<std::string, LinkPtr> mHere;  ///< by role
    gin::role::AnnouncementItem mNotice;   ///< no version: none
    Company mCompany;
    std::vector<std::unique_ptr<LobbyService>> mServices;
};

}  // namespace cr::standin
