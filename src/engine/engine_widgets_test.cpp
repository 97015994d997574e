/*
 * Builds small node trees from Lua text and checks what widgets and effects make of them. Each
 * test gets a fresh engine over a temporary asset folder; Make writes the text there as a prefab
 * and instantiates it. Frames are run by hand with a chosen length in seconds, so that sizes,
 * poses and ends can be worked out beforehand. Faults in the text do not stop the making but show
 * up in the log, which the tests read as well.
 */
#include <gtest/gtest.h>

#include "engine/effect.h"
#include "engine/engine.h"
#include "engine/template.h"
#include "engine/testing.h"
#include "engine/widgets.h"

namespace cr {
namespace {

class EngineWidgetsTest : public testing::Test {
protected:
    EngineWidgetsTest() {
        EngineConfig c;
        c.assetFolder = folder / "assets";
        engine = std::make_unique<Engine>(c);
    }
    // The running number gives each text a file name of its own within a test. The first is
    // prefab/t1, which FaultsAreNamed counts on.
    Node* Make(const std::string& text) {
        std::string name = "prefab/t" + std::to_string(++made);
        folder.Write("assets/" + name + ".lua", "return " + text);
        return engine->GetAssets().Make(name, nullptr);
    }
    // Declared before the engine, so it is there when the constructor body needs it and goes only
    // after the engine has gone.
    TemporaryFolder folder;
    std::unique_ptr<Engine> engine;
    LogLines log;
    int made = 0;
};

TEST_F(EngineWidgetsTest, ACopyWorksOnItsOwnParts) {
    Node* n = Make(R"(node{ "root", size = { 400, 300 }, toggle_group = true,
        node{ "a", toggle = { mark = "mark", group = "..", on = true }, node{ "mark", image = { color = "#ff000080" } } },
        node{ "b", toggle = { mark = "mark", group = ".." }, node{ "mark", image = true } },
        node{ "volume", size = { 200, 20 }, slider = { fill = "fill", handle = "handle", range = { 0, 10 }, value = 5 },
            node{ "fill", fill = true }, node{ "handle", size = { 20, 20 } } },
        node{ "list", size = { 100, 100 }, scroll = { content = "content", bar = "../bar" },
            node{ "content", anchor = "top", fill = "width", column = { spacing = 5, expand = "width" }, fit = "height",
                each(6, function(i) return node{ "row" .. i, size = { 10, 45 } } end) } },
        node{ "bar", size = { 10, 100 }, scroll_bar = "handle", node{ "handle" } },
    })");
    ASSERT_TRUE(n) << log.All();
    EXPECT_EQ(log.All(), "");
    engine->Frame(.1);
    EXPECT_FLOAT_EQ(n->Find("a/mark")->Get<Image>()->GetColor().a, 128 / 255.f);
    EXPECT_TRUE(n->Find("a/mark")->IsActive());
    // Both toggles name the root as their group, so switching b on switches a off, and the marks
    // follow.
    n->Find<Toggle>("b")->SetOn(true);
    EXPECT_FALSE(n->Find("a/mark")->IsActive());
    EXPECT_TRUE(n->Find("b/mark")->IsActive());
    EXPECT_FLOAT_EQ(n->Find<Slider>("volume")->GetValue(), 5);
    // Value 5 in a range from 0 to 10 is half, and half of the slider's width of 200 is 100.
    EXPECT_FLOAT_EQ(n->Find("volume/fill")->GetSize().x, 100);
    // Six rows of 45 and five gaps of 5 make 270 + 25 = 295; the width is that of the list.
    EXPECT_EQ(n->Find("list/content")->GetSize(), Vec2(100, 295));
    EXPECT_EQ(n->Find("list/content/row1")->GetSize(), Vec2(100, 45));
    n->Find<ScrollView>("list")->SetPlace({1, 0});
    EXPECT_EQ(n->Find<ScrollBar>("bar")->GetValue(), 0);
}

TEST_F(EngineWidgetsTest, FaultsAreNamed) {
    Node* n = Make(R"(node{ "root",
        image = { type = "round" }, toggle = { mark = "nowhere" }, row = { align = "up" }, slider = { handel = "x" } })");
    ASSERT_TRUE(n);
    for (const char* fault : {"t1.lua:1", "round", "nowhere", "up", "handel"})
        EXPECT_NE(log.All().find(fault), std::string::npos) << fault;
}

// --- Effects

class EffectTest : public EngineWidgetsTest {
protected:
    // The star has a pose of its own, unlike zero or one, so the tests can tell that keys work on
    // top of it: x and turn are added, scale and alpha multiplied.
    EffectTest() {
        node = Make(R"(node{ "root",
            node{ "star", at = { 10, 0 }, scale = 2, turn = 30, image = { color = "#ffffff80" } },
            effect = {
                win = { length = 1, { node = "star", what = "x", keys = { { 0, 0 }, { 1, 100 } } },
                                    { node = "star", what = "scale", keys = { { 0, 0 }, { .5, 1.5 }, { 1, 1 } } },
                                    { node = "star", what = "alpha", keys = { { 0, 1 }, { 1, 0 } } } },
                spin = { { node = "star", what = "turn", keys = { { 0, 0 }, { 2, 360 } } } },
                hide = { { node = "star", what = "visible", keys = { { 0, 0 } } } },
            } })");
        effect = node->Get<Effect>();
        star = node->Find("star");
    }
    Node *node, *star;
    Effect* effect;
};

TEST_F(EffectTest, PlaysOnceFromTheOwnPoseAndResets) {
    EXPECT_EQ(log.All(), "");
    int ends = 0;
    // An unknown name starts nothing and never calls the end; the count of 1 further down relies
    // on that.
    EXPECT_FALSE(effect->Play("lose", false, [&] { ++ends; }));
    EXPECT_TRUE(effect->Play("win", false, [&] { ++ends; }));
    EXPECT_EQ(star->GetLocalScale(), Vec3(0)) << "at once";
    engine->Frame(.5);
    // Halfway between the keys 0 and 100, over its own 10. The scale is 2 * 1.5 = 3, and alpha is
    // half of 128 / 255, about .25.
    EXPECT_FLOAT_EQ(star->GetLocalPosition().x, 60);
    EXPECT_EQ(star->GetLocalScale(), Vec3(3));
    EXPECT_NEAR(star->Get<Image>()->GetColor().a, .25, .01);
    // Far beyond the length of 1: the end is still told once, and the last pose stays until Reset.
    engine->Frame(9);
    EXPECT_EQ(ends, 1);
    EXPECT_FALSE(effect->IsPlaying());
    EXPECT_FLOAT_EQ(star->GetLocalPosition().x, 110);
    effect->Reset();
    EXPECT_FLOAT_EQ(star->GetLocalPosition().x, 10);
    EXPECT_EQ(star->GetLocalScale(), Vec3(2));
    EXPECT_NEAR(star->Get<Image>()->GetColor().a, .5, .01);
}

TEST_F(EffectTest, LoopsAndHoldsAPose) {
    effect->Play("spin", true);
    engine->Frame(2.5);
    // The round lasts 2 seconds, up to its last key. After 2.5 the second round is a quarter
    // through: 90 degrees over its own 30.
    EXPECT_NEAR(star->GetLocalEuler().z, 30 + 90, 1e-3);
    // Its single key at 0 leaves a round without any length; looped, it has to hold the pose and
    // go on playing.
    effect->Play("hide", true);
    engine->Frame(1);
    EXPECT_FALSE(star->IsActive());
    EXPECT_TRUE(effect->IsPlaying());
    effect->Reset();
    EXPECT_TRUE(star->IsActive());
}

TEST_F(EffectTest, ItsEndMayChangeEverything) {
    effect->Play("win", false, [&] { effect->Play("spin", true); });
    engine->Frame(3);
    EXPECT_TRUE(effect->IsPlaying());
    // The end destroys the node that owns the effect while that effect is still calling it.
    effect->Play("win", false, [&] { node->Destroy(); });
    Ref<Node> r = node;
    engine->Frame(3);
    EXPECT_FALSE(r);
}

}  // namespace

}  // namespace cr
