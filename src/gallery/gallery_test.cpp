/*
 * Opens the gallery in an engine that draws off screen and works it through the robot's text
 * commands, which name nodes and texts. Open builds the engine, the scene, the scripts and the
 * view in that order and Close takes them down, so that one test can go through several screen
 * sizes or languages. A command that succeeds answers "ok".
 */
#include "gallery/gallery.h"

#include <gtest/gtest.h>

#include "core/localization.h"
#include "core/main_scene.h"
#include "core/shared_widgets.h"
#include "core/ui_manager.h"
#include "core/xlua_mgr.h"
#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/robot.h"
#include "engine/testing.h"

namespace cr {
namespace {

class GalleryTest : public testing::Test {
protected:
    std::unique_ptr<Engine> engine;
    std::unique_ptr<Robot> robot;
    Gallery* gallery = nullptr;

    void Open(int width, int height, const char* language) {
        EngineConfig c;
        c.width = width;
        c.height = height;
        c.drawing = EngineConfig::eOffscreen;
        c.assetFolder = "assets";
        // Real time is the frames' own: the robot does not wait.
        c.clocks.real = [this] { return engine ? 20 + engine->GetTime() : 20; };
        // The real clock may be asked while the constructor runs, when engine is still null: it
        // then reads 20, and afterwards 20 plus the engine's time.
        engine = std::make_unique<Engine>(c);
        robot = std::make_unique<Robot>(*engine);
        RegisterCoreWidgets();
        MakeMainScene();
        XLuaMgr::Instance()->LoadLua();
        Localization::ChangeLanguage(language);
        Gallery::Regist();
        gallery = dynamic_cast<Gallery*>(UIManager::Instance()->OpenView("gallery"));
        ASSERT_TRUE(gallery);
    }
    // Views and singletons are released while the engine still exists; the engine goes last.
    void Close() {
        UIManager::Instance()->CloseAll(true);
        SingleBase::ReleaseAll();
        MonoSingletonBase::ReleaseAll();
        engine.reset();
    }
    std::string Do(const std::string& line) { return robot->Do(line); }
    void Shoot(const std::string& name) {
        // Without a folder for them no pictures are taken, and the tests still check the rest.
        if (const char* folder = GetShotsFolder()) {
            EXPECT_EQ(Do(fmt::format("shot {}/{}.png", folder, name)), "ok");
        }
    }
};

TEST_F(GalleryTest, EveryPageOpensWithoutAWordOfComplaint) {
    for (auto [width, height] : {std::pair(1280, 720), std::pair(2400, 1080), std::pair(1024, 768)}) {
        Open(width, height, "eng");
        // Listening begins after the gallery is open, so only what the pages themselves log is
        // counted.
        LogLines lines;
        for (auto& page : Gallery::GetPages()) {
            // The quotes keep names with a space, such as "Card table", together as one argument.
            EXPECT_EQ(Do("click \"pages_tr/" + page + "\""), "ok");
            EXPECT_EQ(gallery->GetPage(), page);
            Do("advance 0.2");
            Shoot(fmt::format("{}_{}", page, width));
        }
        EXPECT_EQ(lines.All(), "");
        Close();
    }
}

TEST_F(GalleryTest, ItsWidgetsDoWhatTheySay) {
    Open(1280, 720, "eng");
    struct {
        std::vector<const char*> steps;
        // Null where the case leaves nothing to picture, mostly because it ends with something
        // closed.
        const char* shot;
    } cases[] = {
        {{"click buy_btn", "wait text \"The others are arranging their cards.\"", "advance 0.5"}, "disabled"},
        {{"click change_btn", "advance 1.5", "click change_btn", "wait text \"Switch (8)\"", "advance 0.5"},
         "countdown"},
        {{"click Controls", "click game_tr", "advance 0.2"}, "drop_down"},
        {{"click \"row(Clone)#3\"", "wait text \"Rummy 500\"", "wait gone drop_down_catcher"}, nullptr},
        {{"click Effects", "click win_btn", "advance 0.5"}, "amount"},
        {{"wait text 15,000", "click dark_btn", "advance 0.5"}, "dark"},
        {{"click dark_btn", "advance 0.5", "click blur_btn", "advance 0.5"}, "blur"},
        {{"click close_btn", "wait gone blurred"}, nullptr},
        {{"wait gone tipsMessage/transNode", "click \"Table bar\"", "click btnMenu_tr", "wait Down_tr", "advance 0.5"},
         "menu"},
        {{"click btnMenu_tr", "wait gone Down_tr", "click btnMenu_tr", "wait Down_tr", "click btnHelp_tr",
          "wait gone Down_tr"},
         nullptr},
        {{"click Scripts", "click script_btn", "wait text \"Hello, everyone!\"", "advance 0.5"}, "script"},
        {{"click count_btn", "wait text 1,000", "click lua_example_view/ViewNode_tr/close_btn",
          "wait gone lua_example_view"},
         nullptr},
        {{"click Lists", "click Pictures", "click card1", "advance 0.6"}, "card"},
    };
    // The cases are one long session, and each starts where the last one ended: the row clicked in
    // the fourth belongs to the list opened in the third. The 15,000 awaited after the win are the
    // 12,500 that the Effects page starts with plus 2,500.
    for (auto& c : cases) {
        for (auto* step : c.steps) EXPECT_EQ(Do(step), "ok") << step;
        if (c.shot) Shoot(c.shot);
    }
    Close();
}

TEST_F(GalleryTest, TheExampleHasNoFaults) {
    Open(1280, 720, "eng");
    LogLines lines;
    EXPECT_TRUE(engine->GetAssets().GetTemplate("prefab/example"));
    EXPECT_EQ(lines.All(), "");
    Close();
}

TEST_F(GalleryTest, DialogsSpeakTheChosenLanguage) {
    for (const char* language : {"eng", "urd"}) {
        Open(1280, 720, language);
        EXPECT_EQ(Do("click Dialogs"), "ok");
        // Each button is paired with the node that closes what it opens. The answer for "busy" is
        // empty, as that cover goes away by itself after 3 seconds: 1 second before the picture
        // and 2.2 after it make 3.2.
        for (auto [name, answer] : {std::pair("toast", "btnClose_tr"), std::pair("busy", ""),
                                    std::pair("box", "btnSure_tr"), std::pair("back", "NoBtn_tr")}) {
            EXPECT_EQ(Do(fmt::format("click {}_btn", name)), "ok");
            Do("advance 1");
            Shoot(fmt::format("{}_{}", name, language));
            if (*answer) {
                EXPECT_EQ(Do(fmt::format("click {}", answer)), "ok");
            }
            Do(*answer ? "advance 0.5" : "advance 2.2");
        }
        Close();
    }
}

}  // namespace
}  // namespace cr
