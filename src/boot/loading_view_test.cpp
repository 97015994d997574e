/*
 * Checks how the stages share the bar and where the loading texts come from. The fixture builds an
 * engine and a loading screen, and GetLabel runs one frame before reading, because the label only
 * follows an item in OnUpdate.
 */
#include "boot/loading_view.h"

#include <gtest/gtest.h>

#include "boot/game_launch.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/store.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {
namespace {

// The engine is declared first because members are built in that order and Make needs it.
struct LoadingViewTest : testing::Test {
    Engine engine;
    loading_view* view = loading_view::Make();

    std::string GetLabel() {
        engine.Frame(1 / 30.);
        return view->GetNode()->Find<Text>("progress_txt")->GetText();
    }
};

TEST_F(LoadingViewTest, TheStagesShareOneBar) {
    using Stage = ResUpdateStage;
    EXPECT_EQ(GetLabel(), "0%");
    view->InitWightData(true, false);
    for (int file = 0; file < 6; ++file) {
        auto item = loading_view::Report(Stage::FirstUnzip, 6);
        // Whole-number division matches the label's dropped fraction: the file with index 2 starts
        // at 80 / 6 = 13 and is half done at 200 / 12 = 16.
        EXPECT_EQ(GetLabel(), fmt::format("{}%", file * 40 / 6));
        item->SetProgress(0.5);
        EXPECT_EQ(GetLabel(), fmt::format("{}%", (2 * file + 1) * 40 / 12));
        item->SetProgress(1);
        GetLabel();
    }
    loading_view::Report(Stage::DownloadRes, 1)->SetProgress(1);
    EXPECT_EQ(GetLabel(), "40%") << "no share in this start";
    // LoadResBundle, from 40 to 80, is never reported; the bar's old target of 40 lies outside the
    // Login slice, so it jumps to 80.
    loading_view::Report(Stage::Login, 1);
    EXPECT_EQ(GetLabel(), "80%") << "stages may be left out";
    // A second file where one was announced starts at 100 and aims at 120; the cap keeps the label
    // at 100%.
    loading_view::Report(Stage::Login, 1)->SetProgress(1);
    EXPECT_EQ(GetLabel(), "100%");
    EXPECT_EQ(view->GetNode()->Find<Slider>("bar_sld")->GetValue(), 1);

    view->GetNode()->Destroy();
    EXPECT_TRUE(loading_view::Report(Stage::Login, 1)) << "nobody looks, no harm";
}

TEST_F(LoadingViewTest, ItsTextsAreInTheLanguageChosenLast) {
    EXPECT_EQ(LoadingTextShow::GetString("TIPS_LOADING_3"), "RECONNECT");
    LoadingTextShow::SetStaticStr("TIPS_LOADING_3", "फिर से जोड़ें");
    EXPECT_EQ(LoadingTextShow::GetString("TIPS_LOADING_3"), "फिर से जोड़ें");
    EXPECT_EQ(LoadingTextShow::GetString("TIPS_LOADING_10"), "");
    EXPECT_EQ(LoadingTextShow::GetStaticStrs().size(), 10u);
}

TEST_F(LoadingViewTest, TheFirstStartSpeaksThePlayersLanguage) {
    // Must be stored before MakeScene, which reads the language at once. MakeScene also makes a
    // second loading screen, and Instance then gives that one.
    engine.GetStore().SetText("LANGUAGE", "hin");
    GameLaunch::MakeScene();
    EXPECT_EQ(loading_view::Instance()->GetNode()->Find<Text>("tips_txt")->GetText(), "लोड हो रहा है, कृपया इंतज़ार करें…");
    EXPECT_FALSE(XLuaMgr::Exists()) << "the packs may bring newer tables";
}

}  // namespace
}  // namespace cr
