#pragma once
#include <optional>
#include <string>

namespace cr {

struct ClientOptions {
    std::string packs;     ///< what came with the application; none: the source tree's assets, which need no update
    std::string server;    ///< "host:port" of stand-ins for all servers; none: those of the configuration
    bool asGuest = false;  ///< logs in without a question, unless another account was used last
    std::optional<int> loginServer;  ///< a row of server_ip, in place of the nearest one; with packs only

    // What the build says.
    bool forPlayers = false;  ///< encrypted connections, and nothing make-believe
    std::string contentServer, logServer, storePage;
};

/// Makes the rooms known to each other and starts the client: update, log-in, lobby.
void StartClient(const ClientOptions& options);

}  // namespace cr
