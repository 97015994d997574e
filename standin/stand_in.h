#pragma once
#include <string>
#include <string_view>

#include "standin/billing.h"
#include "standin/commands.h"
#include "standin/content_server.h"
#include "standin/doors.h"
#include "standin/kit.h"
#include "standin/lesson_tables.h"
#include "standin/lobby_server.h"
#include "standin/login_server.h"
#include "standin/players.h"
#include "standin/tables.h"

namespace cr::standin {

/// All servers that a client meets, on one port: content, log-in, lobby and tables.
class StandIn {
public:
    struct Settings {
        std::string players;  ///< the file that keeps them; none: forgotten at the end
        std::string content;  ///< folder of a published release
        uint64_t seed = 1;
        Host::eClock clock = Host::eReal;
    };
    explicit StandIn(const Settings& settings);
    ~StandIn();

    bool IsOk() const { return mAll->players.IsOpen(); }
    uint16_t Listen(uint16_t port = 0);  ///< 0: any free one. Returns it, 0 when it is taken

    // What tests and games use.
    Host& GetHost() { return mHost; }
    Server& GetServer() { return mAll->server; }  ///< to spoil answers, cut links
    // Host's thread:
    Players& GetPlayers() { return mAll->players; }
    Tables& GetTables() { return mAll->tables; }
    LobbyServer& GetLobby() { return mAll->lobby; }
    Billing& GetBilling() { return mAll->billing; }

    /// Tells the servers how to behave; any thread. Also by POST to /control. "help" answers with all that there is
    /// (commands.h).
    std::string Control(std::string_view line);

private:
    void AddCommands();
    std::string Spoil(std::istringstream& words);
    std::string Close(std::istringstream& words, Doors::eState state);  ///< for log-ins
    void CloseUnsaved();

    struct All {
        All(Host& host, const Settings& settings);
        Doors doors;
        Commands commands;
        Players players;
        Server server;
        Billing billing;
        ContentServer content;
        LoginServer login;
        Tables tables;
        LessonTables lessons;
        LobbyServer lobby;
    };
    Host mHost;
    std::unique_ptr<All> mAll;  ///< ends on the host's thread, between two calls
};

}  // namespace cr::standin
