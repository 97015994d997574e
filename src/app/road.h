#pragma once
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "engine/robot_client.h"
#include "engine/testing.h"
#include "standin/stand_in.h"

namespace cr {

/// The whole client, in processes of its own, against the stand-ins.
class Road : public testing::Test {
protected:
    TemporaryFolder folder;
    std::unique_ptr<standin::StandIn> servers;
    uint16_t port = 0;

    explicit Road(standin::Host::eClock clock = standin::Host::eReal) {
        signal(SIGPIPE, SIG_IGN);
        // Packs are replaced, never written to: links will do.
        namespace fs = std::filesystem;
        fs::copy(CONTENT "/release", folder / "release",
                 fs::copy_options::recursive | fs::copy_options::create_hard_links);
        servers = std::make_unique<standin::StandIn>(standin::StandIn::Settings{
            .players = folder / "players.db", .content = folder / "release", .clock = clock});
        port = servers->Listen();
        servers->Control("quiet");
    }

    bool isBeginner = false;  ///< else the players know all games, and want no lessons

    /// Each player's device keeps its data in a folder of its own.
    std::unique_ptr<RobotClient> Start(std::vector<std::string> more = {}, const std::string& device = "") {
        const std::filesystem::path data = std::filesystem::path(folder / device) / "cardroom";
        if (!isBeginner && !std::filesystem::exists(data / "settings")) {
            std::filesystem::create_directories(data);
            std::ofstream(data / "settings")
                << R"({"mFirstBeginKey_13Rummy": "false", "mFirstBeginKey_10Rummy": "false",
                "mFirstBeginKey_Ry500": "false", "mFirstBeginKey_MalayRy": "false"})";
        }
        std::vector<std::string> words{
            "XDG_DATA_HOME=" + folder / device, CLIENT, "--robot", "--packs", CONTENT "/packaged", "--server",
            fmt::format("127.0.0.1:{}", port)};
        words.insert(words.end(), more.begin(), more.end());
        return std::make_unique<RobotClient>(words);
    }
    /// The player of a trial with one.
    std::unique_ptr<RobotClient> client;

    std::string Do(const std::string& command) { return client->Do(command); }
    void Expect(const std::string& command) { ASSERT_EQ(Do(command), "") << command; }
    bool Sees(const std::string& path) {
        const std::string tree = Do("tree " + path), node = tree.substr(0, tree.find('\n'));
        return !node.starts_with("no: ") && !node.ends_with(" (hidden)");
    }
    /// While the servers' clock runs by itself.
    template <class F>
    [[nodiscard]] bool Until(F holds) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!holds()) {
            if (std::chrono::steady_clock::now() > end) return false;
            Do("advance 0.2");
        }
        return true;
    }
    size_t CountLinks() { return servers->GetServer().GetLinks().size(); }
};

}  // namespace cr
