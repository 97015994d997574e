#pragma once
#include <string>
#include <string_view>

namespace cr {

/// Set at start: by the build (SECURE_SERVERS) and the program's options.
struct NetSettings {
    bool mSecure = false;                        ///< wss and https in place of ws and http, to every server
    std::string mDevServer = "127.0.0.1:18090";  ///< the log-in server of every connection type but eInternet
    static NetSettings& Get();
};

/// The address of a lobby or game server, as another server named it: "ws://{host}:{port}{path}", or wss. Empty unless
/// host and port are nothing but that.
std::string WebUrl(std::string_view host, int port, std::string_view path);
/// An address from the configuration, in the scheme of the settings.
std::string Schemed(std::string url);

}  // namespace cr
