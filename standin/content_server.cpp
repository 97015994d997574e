/*
 * Serves files by name from one folder and makes up the maintenance text if the folder has none.
 * The versions are read from the published version file on each call, so a new build shows without
 * a restart.
 */
#include "standin/content_server.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <optional>

namespace cr::standin {
namespace {

std::optional<std::string> ReadFile(const std::string& file) {
    std::ifstream in(file, std::ios::binary);
    if (!in) return {};
    return std::string(std::istreambuf_iterator<char>(in), {});
}

}  // namespace

// The doors are kept by reference: they must outlive the server, and a changed notice shows at the
// next ask.
ContentServer::ContentServer(Server& server, std::string folder, const Doors& doors)
    : mFolder(std::move(folder)), mDoors(doors) {
    server.OnHttp(kPath,
                  [this](const HttpAsk& ask) { return Answer(ask.path.substr(std::string_view(kPath).size())); });
}

HttpReply ContentServer::Answer(const std::string& name) const {
    const bool isPlain = !name.empty() && name[0] != '.' && name.find('/') == name.npos;
    if (isPlain && !mFolder.empty())
        if (auto bytes = ReadFile(mFolder + "/" + name)) return {200, std::move(*bytes), {}};
    if (name != "servermaintain.txt") return {404, "not found", {}};
    const nlohmann::json text{{"hash", mDoors.textKey}, {"content", mDoors.notice}};
    // Replaces broken UTF-8 in the notice, where dump would otherwise throw.
    return {200, text.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace), {}};
}

std::vector<int> ContentServer::GetVersions() const {
    const auto text = mFolder.empty() ? std::nullopt : ReadFile(mFolder + "/version_1.txt");
    if (!text) return {};
    try {
        const auto version = nlohmann::json::parse(*text);
        int configuration = 0, resources = 0;
        // The first number is skipped and not counted, hence 2: "v.1.20.3" gives 20 and 3.
        if (std::sscanf(version.at("mVersionNum").get<std::string>().c_str(), "v.%*d.%d.%d", &configuration,
                        &resources) != 2)
            return {};
        return {version.value("mBigVerionNum", -1), configuration, resources, 0};
    } catch (const nlohmann::json::exception&) {
        return {};
    }
}

}  // namespace cr::standin
