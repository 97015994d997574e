// The way into the client, and to another account.
#include <openssl/sha.h>

#include <nlohmann/json.hpp>

#include "boot/res_util.h"
#include "boot/version.h"
#include "engine/pack.h"
#include "road.h"

namespace cr {
namespace {

namespace fs = std::filesystem;

// Lets a test rewrite the release folder between two starts of the client, so that the second
// start meets a changed pack.
class Entrance : public Road {
protected:
    /// The configuration with another text in it, and all that announces it.
    void PublishText(const std::string& old, const std::string& now) {
        // Removing the name first means the bytes go into a new file, not over the old one;
        // whatever else may be linked to the old file keeps its content.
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
            // Each search begins again at the front, so the new text must not contain the old one,
            // or the loop would not end.
            for (size_t at; (at = text.find(old)) != text.npos; ++changes) text.replace(at, old.size(), now);
        }
        // A failure here returns from PublishText before anything is written, but the calling test
        // goes on.
        ASSERT_EQ(changes, 1);
        replace("config_bundle", MakePack(files, 1));

        // The order counts: the pack is already written, so its hash can be taken; the manifest
        // names packs by those hashes, and the version file comes last.
        auto version = VersionConfig::Parse(folder.Read("release/version_1.txt")).value();
        nlohmann::json list = nlohmann::json::array();
        for (auto& item : version.mBundlesHashItemList) {
            if (item.bundleName == ResUtil::configBundleName) item.hashCode = HashOf("release/config_bundle");
            list.push_back({{"name", item.bundleName + "_" + item.hashCode}, {"needs", nlohmann::json::array()}});
        }
        auto parts = version.GetParts();
        // The third part is raised as a number, not as text: parts 1, 9 and 0 give v.1.10.0.
        version.mVersionNum = fmt::format("v.{}.{}.{}", parts[1], std::stoi(parts[2]) + 1, parts[3]);
        replace("Android", MakePack({{"AssetBundleManifest.json", nlohmann::json{{"packs", list}}.dump()}}, 1));
        replace("version_1.txt", version.ToJson());
    }
    // SHA-256 of the file as 64 lower-case hex digits. The width of two keeps leading zeros: a
    // byte of 10 becomes 0a.
    std::string HashOf(const std::string& file) {
        const std::string bytes = folder.Read(file);
        unsigned char digest[SHA256_DIGEST_LENGTH];
        SHA256(reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size(), digest);
        std::string text;
        for (unsigned char c : digest) text += fmt::format("{:02x}", c);
        return text;
    }
};

TEST_F(Entrance, FromTheLobbyToASeat) {
    auto client = Start({"--guest"});
    ASSERT_EQ(client->Do("wait lobby_view_v2 60"), "");
    EXPECT_EQ(client->Do("click item_0"), "");
    EXPECT_EQ(client->Do("wait stake_0 60"), "");
    EXPECT_EQ(client->Do("advance 1"), "");  // the panel stands
    EXPECT_EQ(client->Do("click stake_0"), "");
    EXPECT_EQ(client->Do("wait game_view 60"), "");
    // In the lobby alone the count is 1, as the account test below expects; the table brings the
    // second.
    EXPECT_EQ(CountLinks(), 2u);
    EXPECT_EQ(client->Do("quit"), "");
}

/// The pages that other rooms bring. They need no server, and nobody has logged in.
TEST_F(Entrance, TheGalleryShowsTheLobbyTheWheelAndTheLessons) {
    Player a{*this};
    a.client = Start({"--gallery", "--size", "640x360"});
    const auto turnTo = [&](const char* page) {
        // The menu is clicked only while the rail is out of sight, so the same call works whether
        // or not the pages are already listed.
        if (!a.Sees("rail_tr")) a.Click("menu_btn");
        a.Click(fmt::format("\"pages_tr/{}\"", page));
    };
    const struct {
        const char *page, *button, *shown;
    } cases[] = {{"Lobby offers", "tips_btn", "newGameTips_view"},
                 {"Lobby offers", "time_btn", "buygems_bluebar"},
                 {"Wheel", "wheel_btn", "dial_view"}};
    for (auto& c : cases) {
        SCOPED_TRACE(c.shown);
        turnTo(c.page);
        a.Click(c.button);
        ASSERT_TRUE(a.Comes(c.shown));
        a.Pass(1);
        a.Do("key back");
        ASSERT_TRUE(a.Until([&] { return !a.Sees(c.shown); }));
    }
    turnTo("Lessons");
    // Each shot goes to the same file, so its bytes are handed back for later comparison.
    const auto lookAfter = [&](const char* button) {
        a.Click(button);
        a.Pass(1);
        EXPECT_EQ(a.Do("shot " + folder / "light.png"), "");
        return folder.Read("light.png");
    };
    const std::string bright = lookAfter("off_btn");
    EXPECT_TRUE(lookAfter("a_btn") != bright);
    // Whole files are compared, so after a_btn the picture has to come back exactly.
    EXPECT_TRUE(lookAfter("off_btn") == bright);
    EXPECT_EQ(a.Do("quit"), "");
    EXPECT_EQ(a.client->End(), 0);
}

TEST_F(Entrance, FromFreshStartToAnotherAccount) {
    auto client = Start();
    ASSERT_EQ(client->Do("wait login_view 60"), "");
    EXPECT_EQ(client->Do("wait text \"Play as guest\" 60"), "");
    EXPECT_EQ(client->Do("click btnGuest_tr"), "");
    ASSERT_EQ(client->Do("wait lobby_view_v2 60"), "");
    EXPECT_EQ(CountLinks(), 1u);
    EXPECT_EQ(client->Do("quit"), "");
    EXPECT_EQ(client->End(), 0);

    // One pack has changed since. The log-in server is not needed for an account that was here before.
    PublishText("Play as guest", "Come in");
    servers->Control("spoil /loginsvr refuse -1");
    client = Start();
    ASSERT_EQ(client->Do("wait login_view 60"), "");
    EXPECT_EQ(client->Do("wait text \"Come in\" 60"), "");
    // The two files agree only when the client has taken over the version that PublishText
    // announced.
    EXPECT_EQ(folder.Read("cardroom/version_1.txt"), folder.Read("release/version_1.txt"));
    EXPECT_EQ(client->Do("click btnGuest_tr"), "");
    ASSERT_EQ(client->Do("wait lobby_view_v2 60"), "");
    // Both accounts end in the same lobby view, so the name's listing is kept to tell them apart.
    const std::string guest = client->Do("tree name_txt");

    servers->Control("open");
    EXPECT_EQ(client->Do("click btnSetting_tr"), "");
    ASSERT_EQ(client->Do("wait setting_view 60"), "");
    EXPECT_EQ(client->Do("advance 0.5"), "");  // it unfolds
    EXPECT_EQ(client->Do("click btnFacebookConnect_tr"), "");
    ASSERT_EQ(client->Do("wait lobby_view_v2 60"), "");
    // The old link may outlast the new lobby for a moment, so the count is waited for, not read
    // once.
    EXPECT_TRUE(servers->GetHost().WaitFor([&] { return CountLinks() == 1; })) << "the guest has left";
    EXPECT_NE(client->Do("tree name_txt"), guest);
    EXPECT_EQ(client->Do("quit"), "");
}

}  // namespace
}  // namespace cr
