/*
 * Turns the command line into options, makes the engine, and runs the client or, in a developers'
 * build, the gallery, until the window or the robot is done. The options decide where packs and
 * assets come from, whether there is a window and sound, and how a failure is told. The order
 * counts: packs are open before the first view is made, and views close before the singletons are
 * released, all while the engine lives. The program ends with 2 for words it cannot use, 1 when it
 * cannot start, and 0 after a run.
 */
#include <sys/stat.h>

#include <charconv>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <string_view>

#include "core/android_back.h"
#include "core/localization.h"
#include "core/main_scene.h"
#include "core/shared_widgets.h"
#include "core/singleton.h"
#include "core/system_setting.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "engine/renderer.h"
#include "engine/robot.h"
#include "engine/window.h"
#include "gallery/gallery.h"
#include "installed.h"
#include "lobby/lobby_page.h"
#include "rewards/wheel_page.h"
#include "rummy/gin10/offline_view.h"
#include "social/gamechat_view.h"
#include "tutorial/spotlight.h"
#include "wiring.h"

using namespace cr;

namespace {

// Tested in plain conditions, so both kinds of build compile the same code. It shuts off --gallery
// and --login and picks the name of the data folder.
constexpr bool kForPlayers = SECURE_SERVERS;

constexpr const char* kUsage =
    "usage: cardroom [--guest] [--packs FOLDER] [--server HOST:PORT] [--robot [--window]] [--size WxH] [--quiet]\n"
    "  --guest     logs in without a question, unless another account was used last\n"
    "  --packs     what a build packed; else what is installed, or the source tree's assets as they are\n"
    "  --server    stand-ins for all servers; encrypted, unless they are on this machine\n"
    "  --robot     commands from standard input, one a line (src/engine/robot.h); needs no display\n"
    "  --window    the robot's too, to see or measure it as players have it\n"
    "  --size      a window of so many pixels; else the game fills the screen (F11 changes that)\n"
    "  --quiet     once it runs, it logs into the data folder alone\n";
constexpr const char* kDevelopersUsage =
    "  --gallery   every widget and effect, and a table to play with\n"
    "  --login N   with --packs: always the log-in server in this row of server_ip\n";

struct Options {
    ClientOptions client;
    bool gallery = false, robot = false, window = false, quiet = false;
    bool installed = false;  ///< else it runs in its source tree
    // Tells a given 1280x720 from the default: without it, and without a robot, the game fills the
    // screen and both numbers go unused.
    bool sized = false;
    int width = 1280, height = 720;
};

// "640x360" gives 640, must then meet the x, and 360 has to reach the end of the text; "640x360p"
// and "32x32" are refused. The options may be half changed by then, so the caller must drop them.
bool ReadSize(std::string_view text, Options& o) {
    o.sized = true;
    const char* end = text.data() + text.size();
    auto [x, fault] = std::from_chars(text.data(), end, o.width);
    if (fault != std::errc() || x == end || *x != 'x') return false;
    auto [rest, fault2] = std::from_chars(x + 1, end, o.height);
    return fault2 == std::errc() && rest == end && o.width >= 64 && o.height >= 64 && o.width <= 8192 &&
           o.height <= 8192;
}

std::optional<Options> ReadOptions(int count, char** words) {
    Options o;
    o.client = {
        .forPlayers = kForPlayers, .contentServer = CONTENT_SERVER, .logServer = LOG_SERVER, .storePage = STORE_PAGE};
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        if (word == "--gallery" && !kForPlayers) {
            o.gallery = true;
        } else if (word == "--guest") {
            o.client.asGuest = true;
        } else if (word == "--robot") {
            o.robot = true;
        } else if (word == "--window") {
            o.window = true;
        } else if (word == "--quiet") {
            // From the next branch on, each word needs a value: ++i steps onto it, and a word that
            // stands last has none and is refused.
            o.quiet = true;
        } else if (++i == count) {
            return {};
        } else if (word == "--packs") {
            o.client.packs = words[i];
        } else if (word == "--server") {
            o.client.server = words[i];
        } else if (word == "--login" && !kForPlayers) {
            const std::string_view row = words[i];
            // emplace() makes the number inside the optional and from_chars writes into it. "2" is
            // taken, "2a" is not, as its end is not reached.
            const auto [end, fault] = std::from_chars(row.begin(), row.end(), o.client.loginServer.emplace());
            // ReadSize runs only for --size; other words that got this far are unknown, or for
            // developers only, and are refused.
            if (fault != std::errc() || end != row.end()) return {};
        } else if (word != "--size" || !ReadSize(words[i], o)) {
            return {};
        }
    }
    // Must come before the installed packs are filled in below, else a --login without --packs
    // would no longer be noticed.
    if (o.client.loginServer && o.client.packs.empty()) return {};
    std::error_code none;
    // A players' build counts as installed even if its packs are gone, so that Installed::Open can
    // fail and the player is told. A developers' build needs the folder beside it. With --packs,
    // neither does.
    o.installed = o.client.packs.empty() && (kForPlayers || std::filesystem::exists(Installed::GetPacks(), none));
    if (o.installed) o.client.packs = Installed::GetPacks();
    return o;
}

/// The player's own folder for settings and caches; others cannot look into it.
std::string MakeDataFolder() {
    namespace fs = std::filesystem;
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    fs::path folder;
    // "/x" leads to /x/cardroom in a developers' build, while "x" falls back to HOME. Without
    // either the result is empty, which main refuses for an installed game.
    if (data && *data == '/')  // a relative one does not count
        folder = data;
    else if (home && *home)
        folder = fs::path(home) / ".local/share";
    else
        return {};
    folder /= kForPlayers ? "cardroom-online" : "cardroom";  // the packs of development name other servers
    std::error_code fault;
    fs::create_directories(folder, fault);
    // Replaces all permission bits at each start, so a folder that was already there is closed to
    // others too.
    if (!fault) fs::permissions(folder, fs::perms::owner_all, fault);
    if (fault) LogWarning("{}: {}; settings will not be kept", folder.string(), fault.message());
    return folder;  // what lies there can still be read
}

/// Who has started it with a click sees no terminal.
int GiveUp(const Options& options, const std::string& why) {
    LogError("{}", why);
    // A robot gets the log line alone, since a dialog would wait for somebody to close it.
    if (!options.robot) Window::Alert("Card Room", why.c_str());
    return 1;
}

// Takes the place of StartClient, so it makes the scene, the back key, the Lua side and the
// language itself.
void OpenGallery(Engine& engine) {
    MakeMainScene();
    Node::Create("BackKey")->Add<AndroidBackCheck>();
    XLuaMgr::Instance()->LoadLua();
    Localization::ChangeLanguage(SystemSetting::Instance()->Language());
    if (SystemSetting::Instance()->Anti()) engine.GetRenderer().SetMultisampling(4);
    Gallery::Regist();
    AddGalleryPage("Lobby offers", MakeLobbyPage);
    AddGalleryPage("People", MakePeoplePage);
    AddGalleryPage("Wheel", MakeWheelPage);
    AddGalleryPage("Lessons", MakeLessonsPage);
    AddGalleryPage("Offline gin", OfflineTable::Make, true);
    // The cast gives null if the view did not open or is of another type; then no page is chosen.
    if (auto* gallery = dynamic_cast<Gallery*>(UIManager::Instance()->OpenView("gallery")))
        gallery->ChoosePage("Card table");
}

}  // namespace

int main(int count, char** words) {
    const auto options = ReadOptions(count, words);
    if (!options) {
        std::fputs(kUsage, stderr);
        if (!kForPlayers) std::fputs(kDevelopersUsage, stderr);
        return 2;
    }
    EngineConfig config;
    const bool fillsScreen = !options->robot && !options->sized;
    config.width = fillsScreen ? 0 : options->width;
    config.height = fillsScreen ? 0 : options->height;
    // Only a robot without --window draws offscreen. With --window it still has a fixed size and
    // no sound.
    config.drawing = options->robot && !options->window ? EngineConfig::eOffscreen : EngineConfig::eWindow;
    config.sound = !options->robot;
    config.dataFolder = MakeDataFolder();
    if (options->installed) config.assetFolder = Installed::GetAssets();
    Engine engine(config);
    if (!engine.HasScreen()) return GiveUp(*options, "Card Room can't start: it needs a display with OpenGL ES 3.");

    RegisterCoreWidgets();
    // Only an installed game insists on a data folder; the others run on without one.
    if (options->installed && config.dataFolder.empty())
        return GiveUp(*options, "Card Room can't start: it has no home folder to keep its data in.");
    // An installed game opens its first packs here, before any view needs them. Otherwise main has
    // set no asset folder, so the engine's own config is asked whether there is one.
    if (options->installed ? !Installed::Open() : engine.GetConfig().assetFolder.empty())
        return GiveUp(*options,
                      "Card Room can't start: some of its files are missing or damaged. Please install it again.");
    if (!kForPlayers && options->gallery) {
        OpenGallery(engine);
    } else {
        // Set only now, so that the reasons given by GiveUp above still reach the terminal.
        if (options->quiet) SetLogSink([](eLogLevel, std::string_view) {});  // CustomDebugWriter keeps the lines
        StartClient(options->client);
    }
    if (options->robot)
        Robot(engine, true).Run();
    else
        engine.Run();

    // Views go first, while the singletons still exist. The engine is a local of main and is
    // destroyed last, on return.
    UIManager::Instance()->CloseAll(true);
    SingleBase::ReleaseAll();
    MonoSingletonBase::ReleaseAll();
    return 0;
}
