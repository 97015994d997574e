/*
 * Runs in two modes picked by the number of arguments. With an asset folder at most, it prints the
 * faults found by CheckTemplates, then those of FindTwice, which adds to the same list, and the
 * exit code tells whether the list is empty. With a template and a picture file, Draw builds a
 * scene offscreen, puts a copy of the template on it and has a Robot take the shot.
 */
#include <cstdio>
#include <map>
#include <regex>

#include "core/localization.h"
#include "core/main_scene.h"
#include "core/shared_widgets.h"
#include "core/singleton.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/robot.h"
#include "engine/template.h"
#include "engine/widgets.h"

using namespace cr;

namespace {

constexpr const char* kUsage =
    "usage: check_templates ASSETS                                       lists the faults of view templates and texts\n"
    "       check_templates ASSETS TEMPLATE FILE.png [WxH] [LANGUAGE]    draws one, as ui/card or gallery/texts\n";

/// What a player would see of it on the felt of a table, after its opening animations.
int Draw(EngineConfig config, const std::string& name, const std::string& file, const char* language) {
    config.drawing = EngineConfig::eOffscreen;
    Engine engine(config);
    if (!engine.HasScreen()) return 1;
    RegisterCoreWidgets();
    Node* drawn = engine.GetAssets().GetTemplate("prefab/" + name);
    if (!drawn) return 1;  // said why
    Node* scene = MakeMainScene();
    Node* felt = Node::CreateRect("felt", scene->Find("Root"));
    felt->Add<Canvas>()->SetCamera(scene->Find<Camera>("UICamera"));
    felt->Add<Image>()->SetColor(Color::Hex(0x14563f));
    XLuaMgr::Instance()->LoadLua();
    if (!Localization::ChangeLanguage(language)) {
        std::printf("no language \"%s\"\n", language);
        return 1;
    }
    Node* shown = drawn->Clone(felt);
    shown->SetActive(true);
    const float width = shown->GetSize().x;
    // A width of 3 would cover about three pixels, so it is drawn 300 wide; zero is left alone.
    if (width > 0 && width < 10) shown->SetLocalScale(Vec3(100));  // lobby tiles measure hundreds of pixels
    Robot robot(engine);
    // Time must pass before the shot, or the opening animations would be caught at their start.
    robot.Do("advance 1");
    const std::string answer = robot.Do("shot \"" + file + "\"");
    if (answer != "ok") std::puts(answer.c_str());
    // The singletons go while `engine` still lives, since it is destroyed only on return.
    SingleBase::ReleaseAll();
    MonoSingletonBase::ReleaseAll();
    return answer != "ok";
}

/// Of a key that stands in a table twice, all but one would be lost without a word. `key` finds it within a line.
void FindTwice(Assets& assets, const std::string& table, const char* key, std::vector<std::string>& faults) {
    const std::regex named(key), comment("--[^\n]*");
    // Shared by the files of one table, so a key repeated in another file is found too; a third
    // occurrence still names the first file.
    std::map<std::string, std::string> seen;
    for (auto& file : assets.List("lua_table/" + table)) {
        const std::string text = std::regex_replace(assets.GetBytes(file).value_or(""), comment, "");
        for (std::sregex_iterator i(text.begin(), text.end(), named), end; i != end; ++i)
            if (auto [first, isNew] = seen.emplace((*i)[1], file); !isNew)
                faults.push_back(file + ": " + first->first + " stands in " + first->second + " already");
    }
}

}  // namespace

/// 1 when there are any faults.
int main(int count, char** words) {
    EngineConfig config;
    if (count > 1) config.assetFolder = words[1];
    // With "800x600 hin" the language is words[5]; with "hin" alone nothing is scanned, the
    // default size stays and the language is words[4].
    const bool sized = count > 4 && std::sscanf(words[4], "%dx%d", &config.width, &config.height) == 2;
    const int named = sized ? 5 : 4;
    if (count == 3 || count > named + 1 || config.width < 64 || config.height < 64) {
        std::fputs(kUsage, stderr);
        return 2;
    }
    if (count > 3) return Draw(config, words[2], words[3], count > named ? words[named] : "eng");
    Engine engine(config);
    RegisterCoreWidgets();
    auto faults = CheckTemplates(engine.GetAssets());
    // Each call starts with an empty map, so the same key in two languages is no fault.
    for (const char* language : {"chn", "eng", "hin", "guj", "mar", "ban", "urd"})
        FindTwice(engine.GetAssets(), std::string("language_") + language, R"re((\w+) = ")re", faults);
    // Digits within a word, as in hit2, are passed over.
    FindTwice(engine.GetAssets(), "sound_effects", R"(\b(\d+)\b)", faults);
    for (auto& fault : faults) std::puts(fault.c_str());
    return faults.empty() ? 0 : 1;
}
