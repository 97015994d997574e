#pragma once
#include <string>
#include <string_view>

namespace cr {

/// The log-in server in use.
enum eNetConnectType {
    eLocal10,
    eRemote10,
    eLocal9,
    eLocal202,
    eLocalSelf,
    eInternet,  ///< what players use
    eInternetTest,
    eLocal129,
    eReviewSever,
    eTest2,
};

/// Set at start, by the program's options.
struct NetSettings {
    eNetConnectType mConnectType = eInternet;
    bool mSecure = false;                        ///< wss and https in place of ws and http, to every server
    std::string mDevServer = "127.0.0.1:18090";  ///< the log-in server of every type but eInternet
    static NetSettings& Get() {
        static NetSettings s;
        return s;
    }
};

/// The address of a lobby or game server, as another server named it: "ws://{host}:{port}{path}", or wss. Empty unless
/// host and port are nothing but that.
std::string WebUrl(std::string_view host, int port, std::string_view path);
/// An address from the configuration, in the scheme of the settings.
std::string Schemed(std::string url);

}  // namespace cr
