/*
 * Builds server addresses in the scheme the shared settings ask for, and gives back an empty one
 * if a named host or port does not survive parsing unchanged.
 */
#include "net/net_settings.h"

#include "net/web_socket_client.h"

namespace cr {

NetSettings& NetSettings::Get() {
    static NetSettings s;
    return s;
}

std::string WebUrl(std::string_view host, int port, std::string_view path) {
    std::string url = fmt::format("{}://{}:{}{}", NetSettings::Get().mSecure ? "wss" : "ws", host, port, path);
    // Whoever writes "@other.host/" for a host must not be believed.
    auto a = WebAddress::Parse(url);
    return a && a->host == host && a->port == port && a->path == path ? url : std::string();
}

std::string Schemed(std::string url) {
    if (!NetSettings::Get().mSecure) return url;
    for (std::string_view scheme : {"http", "ws"})
        if (url.starts_with(fmt::format("{}://", scheme))) return url.insert(scheme.size(), "s");
    return url;
}

}  // namespace cr
