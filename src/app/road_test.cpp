// The whole client, in a process of its own, against the stand-ins.
#include <gtest/gtest.h>
#include <openssl/sha.h>

#include <filesystem>
#include <nlohmann/json.hpp>

#include "boot/res_util.h"
#include "boot/version.h"
#include "engine/pack.h"
#include "engine/robot_client.h"
#include "engine/testing.h"
#include "standin/stand_in.h"

namespace cr {
namespace {

namespace fs = std::filesystem;

class Road : public testing::Test {
protected:
    TemporaryFolder folder;
    std::unique_ptr<standin::StandIn> servers;
    uint16_t port = 0;

    Road() {
        signal(SIGPIPE, SIG_IGN);
        // Packs are replaced, never written to: links will do.
        fs::copy(CONTENT "/release", folder / "release",
                 fs::copy_options::recursive | fs::copy_options::create_hard_links);
        servers = std::make_unique<standin::StandIn>(
            standin::StandIn::Settings{.players = folder / "players.db", .content = folder / "release"});
        port = servers->Listen();
    }

    std::unique_ptr<RobotClient> Start(std::vector<std::string> more = {}) {
        std::vector<std::string> words{
            "XDG_DATA_HOME=" + folder.GetPath(), CLIENT, "--robot", "--packs", CONTENT "/packaged", "--server",
            fmt::format("127.0.0.1:{}", port)};
        words.insert(words.end(), more.begin(), more.end());
        return std::make_unique<RobotClient>(words);
    }
    size_t CountLinks() { return servers->GetServer().GetLinks().size(); }

    /// The configuration with another text in it, and all that announces it.
    void PublishText(const std::string& old, const std::string& now) {
        auto replace = [&](const std::string& name, const std::string& bytes) {
            fs::remove(folder / ("release/" + name));
            folder.Write("release/" + name, bytes);
        };
        std::map<std::string, std::string> files;
        int changes = 0;
        const auto pack = Pack::Open(folder / "release/config_bundle");
        ASSERT_TRUE(pack);
        for (auto& [path, entry] : pack->GetEntries()) {
            std::string& text = files[path] = pack->Read(path).value();
            for (size_t at; (at = text.find(old)) != text.npos; ++changes) text.replace(at, old.size(), now);
        }
        ASSERT_EQ(changes, 1);
        replace("config_bundle", MakePack(files, 1));

        auto version = VersionConfig::Parse(folder.Read("release/version_1.txt")).value();
        nlohmann::json list = nlohmann::json::array();
        for (auto& item : version.mBundlesHashItemList) {
            if (item.bundleName == ResUtil::configBundleName) item.hashCode = HashOf("release/config_bundle");
            list.push_back({{"name", item.bundleName + "_" + item.hashCode}, {"needs", nlohmann::json::array()}});
        }
        auto parts = version.GetParts();
        version.mVersionNum = fmt::format("v.{}.{}.{}", parts[1], std::stoi(parts[2]) + 1, parts[3]);
        replace("Android", MakePack({{"AssetBundleManifest.json", nlohmann::json{{"packs", list}}.dump()}}, 1));
        replace("version_1.txt", version.ToJson());
    }
    std::string HashOf(const std::string& file) {
        const std::string bytes = folder.Read(file);
        unsigned char digest[SHA256_DIGEST_LENGTH];
        SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
        std::string text;
        for (unsigned char c : digest) text += fmt::format("{:02x}", c);
        return text;
    }
};

TEST_F(Road, FromTheLobbyToASeat) {
    auto client = Start({"--guest"});
    ASSERT_EQ(client->Do("wait lobby_view_v2 40"), "");
    EXPECT_EQ(client->Do("click item_0"), "");
    EXPECT_EQ(client->Do("wait stake_0 10"), "");
    EXPECT_EQ(client->Do("advance 0.4"), "");  // the panel stands
    EXPECT_EQ(client->Do("click stake_0"), "");
    EXPECT_EQ(client->Do("wait game_view 10"), "");
    EXPECT_EQ(CountLinks(), 2u);
    EXPECT_EQ(client->Do("quit"), "");
}

TEST_F(Road, FromFreshStartToAnotherAccount) {
    auto client = Start();
    ASSERT_EQ(client->Do("wait login_view 30"), "");
    EXPECT_EQ(client->Do("wait text \"Play as guest\""), "");
    EXPECT_EQ(client->Do("click btnGuest_tr"), "");
    ASSERT_EQ(client->Do("wait lobby_view_v2 10"), "");
    EXPECT_EQ(CountLinks(), 1u);
    EXPECT_EQ(client->Do("quit"), "");
    EXPECT_EQ(client->End(), 0);

    // One pack has changed since. The log-in server is not needed for an account that was here before.
    PublishText("Play as guest", "Come in");
    servers->Control("spoil /loginsvr refuse -1");
    client = Start();
    ASSERT_EQ(client->Do("wait login_view 30"), "");
    EXPECT_EQ(client->Do("wait text \"Come in\""), "");
    EXPECT_EQ(folder.Read("cardroom/version_1.txt"), folder.Read("release/version_1.txt"));
    EXPECT_EQ(client->Do("click btnGuest_tr"), "");
    ASSERT_EQ(client->Do("wait lobby_view_v2 10"), "");
    const std::string guest = client->Do("tree name_txt");

    EXPECT_EQ(client->Do("click logout_btn"), "");
    EXPECT_EQ(client->Do("wait comPopWindow_view"), "");
    EXPECT_EQ(client->Do("advance 0.4"), "");
    EXPECT_EQ(client->Do("click btnSure_tr"), "");
    ASSERT_EQ(client->Do("wait login_view 10"), "");
    EXPECT_TRUE(servers->GetHost().WaitFor([&] { return CountLinks() == 0; }));
    servers->Control("open");
    EXPECT_EQ(client->Do("click btn_fcb_tr"), "");
    ASSERT_EQ(client->Do("wait lobby_view_v2 30"), "");
    EXPECT_NE(client->Do("tree name_txt"), guest);
    EXPECT_EQ(client->Do("quit"), "");
}

}  // namespace
}  // namespace cr
