/*
 * Lets a Robot play small scenes and checks both its answers and what its commands did to the
 * nodes. The first test walks one view through presses, waits, typing and refusals, and later
 * steps build on the state that earlier ones left. The others film a sheet of pictures and read
 * its pixels, or hold up the frames on purpose to compare the engine's time with the real one.
 */
#include "engine/robot.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <chrono>

#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/picture.h"
#include "engine/testing.h"
#include "engine/widgets.h"

namespace cr {
namespace {

using testing::HasSubstr;

TEST(Robot, PlaysAViewAsAPlayerWould) {
    RegisterEngineWidgets();
    TemporaryFolder folder;
    folder.Write("assets/prefab/view.lua", R"(
        return node{ "view", fill = true, image = { color = "#14563f" },
            node{ "ok_btn", at = { -200, 0 }, image = true, button = true,
                node{ "label_txt", fill = true, text = "Take it" } },
            node{ "ok_btn", at = { -200, 200 }, image = true, button = { interactive = false } },
            node{ "on_tog", at = { 200, 0 }, image = true, toggle = true },
            node{ "name", at = { 0, 200 }, image = true, field = { text = "value_txt" }, node{ "value_txt", text = "" } },
            node{ "covered_btn", at = { 0, -200 }, image = true, button = true },
            node{ "lid", at = { 0, -200 }, image = true },
            node{ "toast_txt", hidden = true, text = "Welcome" } })");
    EngineConfig config;
    config.assetFolder = folder / "assets";
    Engine engine(config);
    Node::Create("camera")->Add<Camera>();
    Node* canvas = Node::CreateRect("canvas", nullptr);
    canvas->Add<Canvas>();
    Node* view = engine.GetAssets().Make("prefab/view", canvas);
    ASSERT_TRUE(view);
    Robot robot(engine);
    robot.Do("advance 0.1");

    int clicks = 0;
    view->Find<Button>("ok_btn")->onClick.Add([&] {
        ++clicks;
        After(2, [view] { view->Find("toast_txt")->SetActive(true); });
    });
    EXPECT_EQ(robot.Do("click view/ok_btn/label_txt"), "ok");
    EXPECT_EQ(robot.Do("click 440 360"), "ok");
    EXPECT_EQ(clicks, 2);
    // The toast comes two seconds after the clicks, so one second is too short. That second has
    // passed all the same, and the next wait has only the rest to go.
    EXPECT_EQ(robot.Do("wait text Welcome 1"), "no: \"Welcome\" did not come within 1 seconds");
    EXPECT_EQ(robot.Do("wait toast_txt"), "ok");
    EXPECT_EQ(robot.Do("wait text \"Welc\""), "ok");

    // Another view that takes the touches, and one that lets them through.
    Node* cover = Node::CreateRect("loading", nullptr);
    cover->Add<Canvas>()->SetOrder(5);
    cover->Add<Image>();
    robot.Do("advance 0.1");
    EXPECT_EQ(robot.Do("wait view 1"), "no: \"loading\" lay over it for 1 seconds");
    EXPECT_EQ(robot.Do("wait loading"), "ok");
    After(1, [cover] { cover->Destroy(); });
    EXPECT_EQ(robot.Do("wait view 3"), "ok");
    EXPECT_THAT(robot.Do("tree loading"), HasSubstr("no node"));
    Node* toast = Node::CreateRect("toast", nullptr);
    toast->Add<Canvas>()->SetOrder(5);
    // An image that lets touches through does not count as lying over the view. The RawImage added
    // below takes them, so the same wait is then refused.
    toast->Add<Image>()->SetTakesTouches(false);
    robot.Do("advance 0.1");
    EXPECT_EQ(robot.Do("wait view 0"), "ok");
    EXPECT_EQ(robot.Do("wait toast 0"), "ok");
    toast->Add<RawImage>();
    EXPECT_EQ(robot.Do("wait view 0"), "no: \"toast\" lay over it for 0 seconds");
    toast->Destroy();

    EXPECT_EQ(robot.Do("press on_tog"), "ok");
    EXPECT_EQ(robot.Do("drag 100 100"), "ok");
    EXPECT_EQ(robot.Do("release"), "ok");
    EXPECT_FALSE(view->Find<Toggle>("on_tog")->IsOn()) << "a drag is no click";

    EXPECT_THAT(robot.Do("type x"), HasSubstr("no field"));
    EXPECT_EQ(robot.Do("click name"), "ok");
    // The backspace takes off the 2 and leaves the space before it, so the text must go in as
    // written, spaces included.
    EXPECT_EQ(robot.Do("type राम 2"), "ok");
    EXPECT_EQ(robot.Do("key backspace"), "ok");

    std::string tree = robot.Do("tree view");
    // The middle is at 640 360, so the offset of -200, 0 gives 440 360. Line breaks and
    // indentation in the expected text pin down the depth of each node.
    EXPECT_THAT(tree, HasSubstr("\n  ok_btn @440 360 button\n    label_txt @440 360 \"Take it\"\n"));
    EXPECT_THAT(tree, HasSubstr("\n  ok_btn @440 560 button (off)\n"));
    EXPECT_THAT(tree, HasSubstr("toggle off"));
    EXPECT_THAT(tree, HasSubstr("field \"राम \""));

    // A map runs through its keys in sorted order, not as written here, so no line may count on
    // another having run before it.
    for (auto& [line, answer] : std::map<std::string, std::string>{{"click covered_btn", "\"lid\" lies over it"},
                                                                   {"click ok_btn#3", "no node"},
                                                                   {"click none", "no node \"none\""},
                                                                   {"click", "no node"},
                                                                   {"wait gone view 0", "did not go"},
                                                                   {"shot x.png", "nothing is drawn"},
                                                                   {"film x.png 1", "nothing is drawn"},
                                                                   {"film x.png", "how many seconds"},
                                                                   {"dance", "no command \"dance\""}})
        EXPECT_THAT(robot.Do(line), testing::AllOf(testing::StartsWith("no: "), HasSubstr(answer))) << line;
    view->SetActive(false);
    EXPECT_THAT(robot.Do("click ok_btn"), HasSubstr("is hidden"));
    // Asking starts the count anew, so the next answer tells of the 0.05 seconds alone, which are
    // two frames.
    EXPECT_THAT(robot.Do("frame"), HasSubstr(" frames of "));
    robot.Do("advance 0.05");
    EXPECT_THAT(robot.Do("frame"), testing::StartsWith("2 frames of "));
    EXPECT_EQ(robot.Do("quit"), "ok");
    EXPECT_TRUE(engine.IsQuitting());
}

TEST(Robot, FilmsWhatMoves) {
    TemporaryFolder folder;
    EngineConfig config;
    config.drawing = EngineConfig::eOffscreen;
    config.width = 800;
    config.height = 400;
    Engine engine(config);
    Node::Create("camera")->Add<Camera>();
    Node* canvas = Node::CreateRect("canvas", nullptr);
    canvas->Add<Canvas>();
    auto* image = Node::CreateRect("image", canvas, Vec2(9000))->Add<Image>();
    for (const bool realTime : {false, true}) {
        image->SetColor(Color::Hex(0xff0000));
        Robot robot(engine, realTime);
        robot.Do("advance 0.1");
        After(.4, [&] { image->SetColor(Color::Hex(0x0000ff)); });
        const std::string file = folder / "film.png";
        ASSERT_EQ(robot.Do("film " + file + " 0.9"), "ok");
        const Picture sheet = LoadPng(file);
        // Each picture is 400 by 200, half the window, with 4 pixels of room, and four stand in a
        // row. From 0 to 0.9 seconds, 0.15 apart, there are seven: two rows with the eighth place
        // empty.
        ASSERT_EQ(sheet.width, 4 * 404);
        if (realTime) continue;  // a slow machine films fewer
        ASSERT_EQ(sheet.height, 2 * 204);
        std::string colors;
        for (int i = 0; i < 8; ++i) {
            // Reads column 399 and row 199 of each place, the last pixel of a picture. The colour
            // changes at 0.4 seconds: the pictures at 0, 0.15 and 0.3 are red, the four from 0.45
            // on blue, and the empty place has both red and blue in it.
            const uint8_t* p = &sheet.pixels[(size_t(i / 4 * 204 + 199) * sheet.width + i % 4 * 404 + 399) * 4];
            colors += p[0] && p[2] ? '-' : p[0] ? 'r' : 'b';
        }
        EXPECT_EQ(colors, "rrrbbbb-");
    }
}

struct Slow : Component {
    int milliseconds = 10, frames = 0;
    void OnUpdate() override {
        ++frames;
        const auto end = std::chrono::steady_clock::now() + std::chrono::milliseconds(milliseconds);
        while (std::chrono::steady_clock::now() < end) {
        }
    }
};

TEST(Robot, ASlowClientKeepsUpWithItsServers) {
    Engine engine;
    auto* slow = Node::Create("slow")->Add<Slow>();
    slow->milliseconds = 60;
    // No node has this name, so the robot waits the full 0.6 seconds. That is about 10 frames of
    // 60 ms if each gives the engine the time it really took; steps of 1/30 second would need 18.
    Robot(engine, true).Do("wait nothing 0.6");
    EXPECT_GE(engine.GetTime(), 0.6);
    EXPECT_LE(slow->frames, 12);
}

TEST(Robot, CountsTimeOnceAfterItsOwnFrames) {
    Engine engine;
    const auto* slow = Node::Create("slow")->Add<Slow>();
    int ends[2];
    ASSERT_EQ(pipe(ends), 0);
    const std::string line = "advance 1\n";
    ASSERT_EQ(write(ends[1], line.data(), line.size()), static_cast<ssize_t>(line.size()));
    // With the writing end closed, Run meets the end of input after this one command and returns.
    close(ends[1]);
    const auto begin = std::chrono::steady_clock::now();
    const int input = dup(STDIN_FILENO);
    dup2(ends[0], STDIN_FILENO);
    Robot(engine, true).Run();
    dup2(input, STDIN_FILENO);
    close(ends[0]);
    close(input);
    const double whole = std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
    const double within = slow->frames * .001 * slow->milliseconds;  // the second that was asked for
    EXPECT_GE(engine.GetTime(), 1);
    // Say 30 frames of 10 ms: 0.3 real seconds passed inside them. Only real time beyond that may
    // come on top of the second asked for; adding the 0.3 as well would count them twice.
    EXPECT_LT(engine.GetTime(), 1 + whole - within + .05);
}

}  // namespace
}  // namespace cr
