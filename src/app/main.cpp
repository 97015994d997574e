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
#include "gallery/gallery.h"
#include "lobby/lobby_page.h"
#include "rewards/wheel_page.h"
#include "rummy/gin10/offline_view.h"
#include "social/old_panels.h"
#include "tutorial/spotlight.h"
#include "wiring.h"

using namespace cr;

namespace {

constexpr const char* kUsage =
    "usage: cardroom [--gallery] [--guest] [--packs FOLDER] [--server HOST:PORT] [--robot [--window]] [--size WxH]\n"
    "  --gallery   every widget and effect, and a table to play with\n"
    "  --guest     logs in without a question, unless another account was used last\n"
    "  --packs     what a build packed; else the source tree's assets are used as they are\n"
    "  --server    stand-ins for all servers\n"
    "  --robot     commands from standard input, one a line (src/engine/robot.h); needs no display\n"
    "  --window    the robot's too, to see or measure it as players have it\n"
    "  --size      of the window, in pixels\n";

struct Options {
    ClientOptions client;
    bool gallery = false, robot = false, window = false;
    int width = 1280, height = 720;
};

bool ReadSize(std::string_view text, Options& o) {
    const char* end = text.data() + text.size();
    auto [x, fault] = std::from_chars(text.data(), end, o.width);
    if (fault != std::errc() || x == end || *x != 'x') return false;
    auto [rest, fault2] = std::from_chars(x + 1, end, o.height);
    return fault2 == std::errc() && rest == end && o.width >= 64 && o.height >= 64 && o.width <= 8192 &&
           o.height <= 8192;
}

std::optional<Options> ReadOptions(int count, char** words) {
    Options o;
    for (int i = 1; i < count; ++i) {
        const std::string_view word = words[i];
        if (word == "--gallery") {
            o.gallery = true;
        } else if (word == "--guest") {
            o.client.asGuest = true;
        } else if (word == "--robot") {
            o.robot = true;
        } else if (word == "--window") {
            o.window = true;
        } else if (++i == count) {
            return {};
        } else if (word == "--packs") {
            o.client.packs = words[i];
        } else if (word == "--server") {
            o.client.server = words[i];
        } else if (word != "--size" || !ReadSize(words[i], o)) {
            return {};
        }
    }
    return o;
}

/// The player's own folder for settings and caches; others cannot look into it.
std::string MakeDataFolder() {
    namespace fs = std::filesystem;
    const char *data = std::getenv("XDG_DATA_HOME"), *home = std::getenv("HOME");
    fs::path folder;
    if (data && *data == '/')  // a relative one does not count
        folder = data;
    else if (home && *home)
        folder = fs::path(home) / ".local/share";
    else
        return {};
    folder /= "cardroom";
    std::error_code fault;
    fs::create_directories(folder, fault);
    if (!fault) fs::permissions(folder, fs::perms::owner_all, fault);
    if (!fault) return folder;
    LogWarning("{}: {}; settings will not be kept", folder.string(), fault.message());
    return {};
}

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
    if (auto* gallery = dynamic_cast<Gallery*>(UIManager::Instance()->OpenView("gallery")))
        gallery->ChoosePage("Card table");
}

}  // namespace

int main(int count, char** words) {
    const auto options = ReadOptions(count, words);
    if (!options) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    EngineConfig config;
    config.width = options->width;
    config.height = options->height;
    config.drawing = options->robot && !options->window ? EngineConfig::eOffscreen : EngineConfig::eWindow;
    config.sound = !options->robot;
    config.dataFolder = MakeDataFolder();
    Engine engine(config);
    if (!engine.HasScreen()) return 1;  // said why

    RegisterCoreWidgets();
    if (options->gallery)
        OpenGallery(engine);
    else
        StartClient(options->client);
    if (options->robot)
        Robot(engine, true).Run();
    else
        engine.Run();

    UIManager::Instance()->CloseAll(true);
    SingleBase::ReleaseAll();
    MonoSingletonBase::ReleaseAll();
    return 0;
}
