// The build for players, as "cmake --install" lays it out, far from its sources.
#include <gmock/gmock.h>

#include "engine/store.h"
#include "road.h"

namespace cr {
namespace {

namespace fs = std::filesystem;
using testing::HasSubstr;

// Before each test it installs anew, moves the result to another path and puts the client in, so a
// path fixed at install time would lead nowhere.
class Installed : public Road {
protected:
    const fs::path home = folder / "moved";
    Player player{*this};

    Installed() {
        EXPECT_EQ(std::system(fmt::format("{} --prefix '{}' >/dev/null", INSTALL, folder / "prefix").c_str()), 0);
        fs::rename(folder / "prefix/cardroom", home);
        EXPECT_TRUE(fs::remove(home / "cardroom"));  // this build's own
        fs::copy(CLIENT, home / "cardroom");
    }
    // A second call makes the new client before the old one is destroyed, so end the old one
    // first. The data goes beside home, not into it, because ListHome compares the files there.
    void Run(const std::string& host = "127.0.0.1") {
        player.client = std::make_unique<RobotClient>(
            std::vector<std::string>{"XDG_DATA_HOME=" + folder / "data", "LANGUAGE=en", home / "cardroom", "--robot",
                                     "--size", "640x360", "--server", fmt::format("{}:{}", host, port)});
    }
    /// What it says when it ends with this status.
    std::string Refusal(const std::string& words, int status) {
        // The words stay unquoted, so the shell splits "--packs . --login 2" into four. With no
        // input, a robot that starts after all meets the end at once instead of waiting for
        // commands.
        const std::string line = fmt::format("XDG_DATA_HOME='{}' '{}/cardroom' --robot {} </dev/null 2>'{}'",
                                             folder / "data", home.string(), words, folder / "said");
        const int end = std::system(line.c_str());
        EXPECT_EQ(WEXITSTATUS(end), status) << words;
        return folder.Read("said");
    }
    // Two such lists differ as soon as something below home is added, removed or written.
    std::map<fs::path, fs::file_time_type> ListHome() const {
        std::map<fs::path, fs::file_time_type> all;
        for (auto& e : fs::recursive_directory_iterator(home)) all[e.path()] = e.last_write_time();
        return all;
    }
    void ExpectNotAvailable(const std::string& button) {
        constexpr const char* kWords = "This is not available on this device.";
        // Words left over from the button before would count for this one, so they must be gone
        // first.
        ASSERT_TRUE(player.Until([&] { return !player.Reads(kWords); }));
        // The comma passes on only what Reads finds, so a tap that comes too early is repeated.
        EXPECT_TRUE(player.Until([&] { return player.Tap(button), player.Reads(kWords); })) << button;
    }
};

TEST_F(Installed, ItPlaysWithoutMakeBelieve) {
    const auto before = ListHome();
    Run();
    ASSERT_TRUE(player.Comes("login_view"));
    ExpectNotAvailable("btn_fcb_tr");
    ExpectNotAvailable("btnGoogle_tr");
    EXPECT_EQ(CountLinks(), 0u);
    player.Click("btnGuest_tr");
    ASSERT_TRUE(player.Comes("lobby_view_v2"));

    player.Click("btnSetting_tr");
    ExpectNotAvailable("btnFacebookConnect_tr");
    ASSERT_TRUE(player.Sees("setting_view")) << "the guest stays";
    player.Do("key back");

    ASSERT_TRUE(player.Comes("buychip_tr"));
    EXPECT_THAT(player.ReadNode("rewardFromAds_tr"), HasSubstr("(hidden)"));
    player.Click("buychip_tr");
    player.Pass(3);  // the packs have slid in
    ExpectNotAvailable("storeBuyGoldsItem(Clone)/contentNode/btnPurchase_tr");
    EXPECT_FALSE(player.Sees("comPopWindow_view")) << "no account would help";
    EXPECT_FALSE(player.Sees("purchase_sheet"));
    EXPECT_EQ(player.Do("quit"), "");
    EXPECT_EQ(player.client->End(), 0);
    EXPECT_EQ(ListHome(), before);

    // An update that fails has its dialog. This name leads here too, but nobody could know: so it is spoken to in TLS.
    Run("0.0.0.0");
    // The log-in view ends the wait too, so a start that goes through fails at the next check, not
    // after the whole time.
    ASSERT_TRUE(player.Until([&] { return player.Sees("globalTipsNode") || player.Sees("login_view"); }));
    EXPECT_TRUE(player.Reads("Try again"));
    EXPECT_THAT(player.Do("tree loading_view"), HasSubstr("logo"));
    player.client->End();
    std::string log;
    for (auto& e : fs::directory_iterator(folder / "data/cardroom-online/Log")) log += ReadFileWhole(e.path()).value();
    EXPECT_THAT(log, HasSubstr("https://0.0.0.0:"));
}

TEST_F(Installed, WhereItCannotStartItSaysWhy) {
    // Both hold a word for developers only, which ReadOptions refuses in this build, so main ends
    // with 2 before it makes an engine.
    for (const char* words : {"--gallery", "--packs . --login 2"}) EXPECT_THAT(Refusal(words, 2), HasSubstr("usage"));
    for (const char* part : {"packaged", "packaged/Android/res_bundle", "assets"}) {
        // Each part is put back after its check, so the next case lacks just its own. Without
        // "packaged" a players' build still counts as installed and gets as far as this message.
        fs::rename(home / part, folder / "aside");
        EXPECT_THAT(Refusal("", 1), HasSubstr("Please install it again")) << part;
        fs::rename(folder / "aside", home / part);
    }
}

}  // namespace
}  // namespace cr
