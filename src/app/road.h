#pragma once
#include <fmt/format.h>
#include <gtest/gtest.h>

#include <filesystem>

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
    }

    /// Each player's device keeps its data in a folder of its own.
    std::unique_ptr<RobotClient> Start(std::vector<std::string> more = {}, const std::string& device = "") {
        std::vector<std::string> words{
            "XDG_DATA_HOME=" + folder / device, CLIENT, "--robot", "--packs", CONTENT "/packaged", "--server",
            fmt::format("127.0.0.1:{}", port)};
        words.insert(words.end(), more.begin(), more.end());
        return std::make_unique<RobotClient>(words);
    }
    size_t CountLinks() { return servers->GetServer().GetLinks().size(); }
};

}  // namespace cr
