/*
 * Renders small scenes with the real engine and compares single pixels of the captured picture
 * with expected colours. RendererTest supplies the engine, a camera and a canvas; its Frame
 * advances the engine and captures, and Expect reads from that capture, so a change to the scene
 * reaches Expect only after another capture. PartsTest compares whole pictures instead, drawn in
 * part and drawn anew. The last two tests do without the fixture: one reads the window's
 * framebuffer, the other destroys a mutex that is held.
 */
#include "engine/renderer.h"

#include <GLES3/gl3.h>
#include <SDL.h>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <pthread.h>

#include <atomic>
#include <thread>

#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/image.h"
#include "engine/picture.h"

namespace cr {
namespace {

constexpr uint32_t kRed = 0xFF0000, kGreen = 0x00FF00, kBlue = 0x0000FF, kWhite = 0xFFFFFF, kBlack = 0;

/// A small target: four design pixels are one of its own. Places count from the middle of the screen, in design pixels.
class RendererTest : public testing::Test {
protected:
    RendererTest() {
        camera = Node::Create("camera")->Add<Camera>();
        camera->orthographic = true;
        canvas = Node::CreateRect("canvas", nullptr)->Add<Canvas>();
    }
    static EngineConfig Config() {
        EngineConfig c;
        c.drawing = EngineConfig::eOffscreen;
        c.width = 320;
        c.height = 180;
        return c;
    }
    Node* Root() { return canvas->GetNode(); }
    Image* Box(Node* parent, Vec2 at, Vec2 size, uint32_t color) {
        Node* n = Node::CreateRect("box", parent, size);
        n->SetAnchoredPosition(at);
        auto* image = n->Add<Image>();
        image->SetColor(Color::Hex(color));
        return image;
    }
    /// A sprite of coloured squares, given by rows from the top.
    SpritePtr Squares(int columns, std::vector<uint32_t> colors, Vec2 size) {
        Picture p{columns, static_cast<int>(colors.size()) / columns, {}};
        // The cast keeps the lowest byte: 0xFF8000 becomes FF, 80, 00, followed by an opaque FF.
        for (uint32_t c : colors)
            for (uint32_t part : {c >> 16, c >> 8, c, 255u}) p.pixels.push_back(static_cast<uint8_t>(part));
        auto s = std::make_shared<Sprite>();
        s->texture = engine.GetRenderer().MakeTexture(p, false);
        s->size = size;
        return s;
    }
    void Frame() {
        engine.Frame(.03);
        picture = engine.GetRenderer().Capture();
    }
    uint32_t At(float x, float y) const {
        // Rows count from the top, so y is subtracted: (50, 150) is column floor(172.5) = 172 and
        // row floor(52.5) = 52. A place must lie on the screen, within 640 to the sides and 360 up
        // and down, as the index is used as it is.
        int column = static_cast<int>(std::floor(160 + x / 4)), row = static_cast<int>(std::floor(90 - y / 4));
        const uint8_t* p = picture.pixels.data() + (row * picture.width + column) * 4;
        return p[0] << 16 | p[1] << 8 | p[2];
    }
    /// Colours at these places, within rounding.
    void Expect(const char* what, std::vector<std::pair<Vec2, uint32_t>> places) {
        // A channel may be off by 3, so 0x3F3F3F passes for 0x404040. A wrong place is reported
        // once, and the picture saved for it is overwritten by the next failure.
        for (auto& [p, color] : places) {
            const uint32_t found = At(p.x, p.y);
            for (int shift : {0, 8, 16})
                if (std::abs(int(found >> shift & 255) - int(color >> shift & 255)) > 3) {
                    ADD_FAILURE() << fmt::format("{}: {:06x} at {}, {} instead of {:06x}", what, found, p.x, p.y,
                                                 color);
                    SavePng(picture, testing::TempDir() + "renderer_test.png");
                    break;
                }
        }
    }

    Engine engine{Config()};
    Camera* camera;
    Canvas* canvas;
    Picture picture;
};

// Red covers -100 to 100 and green 0 to 200, so x = 50 lies in both and shows which is drawn
// later, while -50 and 150 belong to one alone.
TEST_F(RendererTest, DrawsInTheOrderOfCamerasCanvasesAndTree) {
    Image* below = Box(Root(), {0, 0}, {200, 200}, kRed);
    Image* above = Box(Root(), {100, 0}, {200, 200}, kGreen);
    Frame();
    Expect("tree", {{{-50, 0}, kRed}, {{50, 0}, kGreen}, {{0, 150}, kBlack}});

    below->GetNode()->SetAsLast();
    Frame();
    Expect("moved to the end", {{{50, 0}, kRed}, {{150, 0}, kGreen}});

    // Nothing is drawn meanwhile, and nothing is missed.
    engine.GetRenderer().SetLazy(true);
    Image* last = Box(Root(), {0, 150}, {40, 40}, kBlue);
    // Being lazy, this frame draws nothing, so the new blue box and the reordering after it must
    // both turn up in the next capture.
    engine.Frame(.03);
    above->GetNode()->SetAsLast();
    Frame();
    Expect("drawn late", {{{50, 0}, kGreen}, {{0, 150}, kBlue}});
    below->GetNode()->SetAsLast();
    last->GetNode()->Destroy();
    engine.GetRenderer().SetLazy(false);
    Frame();

    // A nested canvas with an order leaves the tree's order, in both directions.
    auto* nested = above->GetNode()->Add<Canvas>();
    // Red is last in the tree by now, so a nested canvas without an order must leave green beneath
    // it.
    Frame();
    Expect("without an order", {{{50, 0}, kRed}});
    nested->SetOrder(3);
    Frame();
    Expect("in front", {{{50, 0}, kGreen}});
    auto* other = Node::CreateRect("other", nullptr)->Add<Canvas>();
    Box(other->GetNode(), {0, 0}, {400, 40}, kBlue);
    other->SetOrder(1);
    Frame();
    Expect("between two", {{{-50, 0}, kBlue}, {{50, 0}, kGreen}, {{50, 50}, kGreen}});
    // Below the root canvas, green is covered by red at (50, 50), and the blue strip of order 1
    // covers both at (50, 0).
    nested->SetOrder(-1);
    Frame();
    Expect("behind", {{{50, 50}, kRed}, {{50, 0}, kBlue}});

    // A camera of its own is drawn after the first whatever the order, and sees its layer only.
    auto* late = Node::Create("late")->Add<Camera>();
    late->orthographic = true;
    late->depth = 1;
    late->layers = 1 << 5;
    // The green box is not moved to layer 5, so the first camera still draws it beneath the blue
    // strip. Red goes to the late camera and now covers that strip.
    camera->layers = ~late->layers;
    Root()->SetLayer(5);
    below->GetNode()->SetLayer(5);
    Frame();
    Expect("last camera", {{{50, 50}, kRed}, {{50, 0}, kRed}, {{150, 0}, kBlue}, {{150, 50}, kGreen}});
}

// Makes one change per frame as a rule, so that a change which fails to mark what it touches can't
// hide behind another.
TEST_F(RendererTest, FollowsEveryChange) {
    Image* box = Box(Root(), {0, 0}, {100, 100}, kRed);
    Node* n = box->GetNode();
    Frame();
    Expect("first", {{{0, 0}, kRed}});
    auto step = [&](const char* what, auto change, std::vector<std::pair<Vec2, uint32_t>> places) {
        change();
        Frame();
        Expect(what, places);
    };
    // With this pivot the box reaches from 0 to 100 on both axes, so (80, 80) is covered and (-30,
    // -30) is not.
    step("the pivot in its corner", [&] { n->SetPivot({0, 0}); }, {{{80, 80}, kRed}, {{-30, -30}, kBlack}});
    step("and in its middle", [&] { n->SetPivot({.5f, .5f}); }, {{{80, 80}, kBlack}, {{-30, -30}, kRed}});
    step("colour", [&] { box->SetColor(Color::Hex(kGreen)); }, {{{0, 0}, kGreen}});
    step("moved", [&] { n->SetAnchoredPosition({200, 0}); }, {{{0, 0}, kBlack}, {{200, 0}, kGreen}});
    // The left edge now sits at 200, so the box covers 200 to 300, and 200 to 500 once it is 300
    // wide.
    step("pivot", [&] { n->SetPivot({0, .5f}); }, {{{180, 0}, kBlack}, {{280, 0}, kGreen}});
    step("size", [&] { n->SetSize({300, 100}); }, {{{480, 0}, kGreen}});
    step("root moved", [&] { Root()->SetAnchors({0, 0}, {0, 0}); }, {{{480, 0}, kGreen}});
    step("inactive", [&] { n->SetActive(false); }, {{{280, 0}, kBlack}});
    // Changed while inactive and without a frame of its own, this must still be taken up on
    // activation.
    n->SetPivot({0, 0});
    step("active, with a new pivot", [&] { n->SetActive(true); }, {{{280, 80}, kGreen}, {{280, -30}, kBlack}});
    step("the old one", [&] { n->SetPivot({0, .5f}); }, {{{280, 0}, kGreen}, {{280, 80}, kBlack}});
    step("disabled", [&] { box->SetEnabled(false); }, {{{280, 0}, kBlack}});
    step("enabled", [&] { box->SetEnabled(true); }, {{{280, 0}, kGreen}});
    step("no camera", [&] { camera->SetEnabled(false); }, {{{280, 0}, kBlack}});
    step("a camera again", [&] { camera->SetEnabled(true); }, {{{280, 0}, kGreen}});
    step("copied",
         [&] {
             n->Clone(Root())->SetAnchoredPosition({-300, 0});
         },
         {{{-250, 0}, kGreen}, {{280, 0}, kGreen}});
    step("destroyed", [&] { n->Destroy(); }, {{{-250, 0}, kGreen}, {{280, 0}, kBlack}});

    // Just the copy is left by now, one rectangle with four vertices.
    const int all = engine.GetRenderer().GetCounts().vertices;
    EXPECT_EQ(all, 4);
    engine.Frame(.03);
    EXPECT_EQ(engine.GetRenderer().GetCounts().rebuilt, 0) << "an unchanged frame writes nothing";
}

// The ring's number of vertices changes with its fill while the boxes after it stay as they are.
// Their corners show whether their own vertices were overwritten or shifted.
TEST_F(RendererTest, WhatGrowsLeavesTheRestWhole) {
    Image* ring = Box(Root(), {-300, 0}, {100, 100}, kRed);
    ring->SetType(Image::eFilled);
    ring->SetFillMethod(Image::eRadial);
    Box(Root(), {100, 0}, {100, 100}, kGreen);
    Box(Root(), {300, 0}, {100, 100}, kBlue);
    for (float fill : {1.f, .9f, .6f, .1f}) {  // two triangles, then five
        ring->SetFill(fill);
        engine.GetRenderer().SetMultisampling(0);  // has everything drawn anew
        Frame();
        const std::string what = fmt::format("{} of the ring", fill);
        // (-290, 40) is 10 right of and 40 above the ring's middle, about 14 degrees clockwise
        // from the top, so even a tenth of the circle, 36 degrees, covers it.
        Expect(what.c_str(), {{{-290, 40}, kRed}, {{0, 0}, kBlack}, {{200, 0}, kBlack}});
        for (Vec2 corner : {Vec2(-30, -30), {-30, 30}, {30, -30}, {30, 30}})
            Expect(what.c_str(), {{Vec2(100, 0) + corner, kGreen}, {Vec2(300, 0) + corner, kBlue}});
    }
}

/// Smoothed by samples, with all that lies below it.
class Model : public Image {
public:
    Model() { mModel = true; }
};

class PartsTest : public RendererTest, public testing::WithParamInterface<int> {};

// Applies random changes, lets the renderer draw what they touch, and compares the result byte by
// byte with the same scene drawn from nothing. The parameter is the number of samples.
TEST_P(PartsTest, DrawingOnlyWhatChangedGivesTheWholePicture) {
    engine.GetRenderer().SetMultisampling(GetParam());
    std::vector<Image*> boxes;
    // Greys from 0x101010 to 0xE0E0E0, repeating after 14 boxes, so that neighbours which overlap
    // can be told apart.
    for (int i = 0; i < 40; ++i) boxes.push_back(Box(Root(), {0, 0}, {60, 90}, 0x101010u * (i % 14 + 1)));
    boxes[7]->GetNode()->Add<Mask>()->SetFade({20, 10});
    // Box 8 leaves the root for the mask and the model joins it below, so the root has 40 children
    // during the steps.
    boxes[8]->GetNode()->SetParent(boxes[7]->GetNode());
    const SpritePtr tile = Squares(2, {kRed, kBlue, kGreen, kWhite}, {16, 16});
    for (int i = 0; i < 40; i += 3) boxes[i]->SetSprite(tile);
    auto* group = boxes[9]->GetNode()->Add<OpacityGroup>();
    Node* model = Node::CreateRect("model", Root(), {200, 100});
    model->Add<Model>();
    model->SetSiblingIndex(4);
    // The fixed seed gives the same changes in each run, so the step named in a failure is enough
    // to find it again.
    std::mt19937 random(5);
    auto chance = [&](int below) { return static_cast<float>(random() % below); };
    for (int step = 0; step < 600; ++step) {
        // Steps 60 to 119, 180 to 239 and so on pick from child 25 upward.
        const int calm = step / 60 % 2 ? 25 : 0;  // the lowest ones may rest for some time
        // Two changes a step, but 41 in every fiftieth, so that small and large redraws both
        // occur.
        for (int i = 0, n = step % 50 == 49 ? 41 : 2; i < n; ++i) {
            const int children = Root()->GetChildCount() - calm;
            // Each child of the root is used as an Image unchecked; the model passes because Model
            // derives from Image.
            Image* box = Root()->GetChild(calm + static_cast<int>(random() % children))->Get<Image>();
            Node* node = box->GetNode();
            switch (random() % 11) {
                case 0:
                    box->SetAlpha(chance(3) / 2);
                    break;
                case 1:
                    node->SetLocalEuler({chance(80), chance(80), chance(360)});
                    break;
                case 2:
                    node->SetLocalScale(chance(4) / 2);
                    break;
                case 3:
                    box->SetGrey(random() % 2);
                    break;
                case 4:
                    group->SetAlpha(chance(5) / 4);
                    break;
                case 5:
                    node->SetSiblingIndex(calm + static_cast<int>(random() % 40));
                    break;
                case 6:
                    node->SetActive(!node->IsActive());
                    break;
                case 7:
                    box->SetType(random() % 2 ? Image::eTiled : Image::eSimple);  // more triangles than before
                    break;
                // Three values in eleven end here. x runs from -650 to 649 and y from -370 to 369,
                // slightly past the screen's 640 and 360, so boxes also leave it in part.
                default:
                    node->SetAnchoredPosition({chance(1300) - 650, chance(740) - 370});
            }
        }
        engine.Frame(.03);
        // Compares in about one step of twelve. Drawing anew wipes out earlier mistakes, so partly
        // drawn frames have to pile up in between.
        if (random() % 12) continue;
        const Picture part = engine.GetRenderer().Capture();
        engine.GetRenderer().SetMultisampling(GetParam());  // has everything drawn anew
        engine.Frame(.03);
        const Picture all = engine.GetRenderer().Capture();
        // Counts bytes, not pixels: the 12 allowed with samples are three pixels that differ in
        // four bytes.
        int wrong = 0;
        for (size_t i = 0; i < all.pixels.size(); ++i) wrong += all.pixels[i] != part.pixels[i];
        // With samples, a pixel where triangles meet may look a little different with the part that is drawn.
        ASSERT_LE(wrong, GetParam() ? 12 : 0) << "step " << step;
    }
}
INSTANTIATE_TEST_SUITE_P(Samples, PartsTest, testing::Values(0, 4));

// A scale of 0 in x or y leaves no surface. In z alone it makes the matrix singular although the
// image is fully visible, so drawing and ScreenToLocal must both cope with that.
TEST_F(RendererTest, ScaledToNothingDrawsNothingButAFlatDepthDoesNoHarm) {
    Image* box = Box(Root(), {0, 0}, {200, 200}, kRed);
    Image* child = Box(box->GetNode(), {60, 60}, {40, 40}, kBlue);
    struct Case {
        Vec3 scale;
        bool drawn;
    };
    for (Case c :
         {Case{{1, 1, 0}, true}, {{0, 1, 1}, false}, {{1, 0, 1}, false}, {{0, 0, 0}, false}, {{1, 1, 1}, true}}) {
        box->GetNode()->SetLocalScale(c.scale);
        Frame();
        Expect(fmt::format("scale {} {} {}", c.scale.x, c.scale.y, c.scale.z).c_str(),
               {{{0, 0}, c.drawn ? kRed : kBlack}, {{60, 60}, c.drawn ? kBlue : kBlack}, {{0, 150}, kBlack}});
        Vec2 p;
        // Screen places are in the target's own pixels, counted upward: the child's middle at (60,
        // 60) is 60 / 4 = 15 from the centre at (160, 90).
        const bool met = ScreenToLocal(child->GetNode(), Vec2(160 + 15, 90 + 15), p);
        EXPECT_EQ(met, c.drawn);
        if (met) {
            EXPECT_LT(glm::distance(p, Vec2(0)), .01f);
        }
    }
}

TEST_F(RendererTest, ImageTypes) {
    // Corners red, edges green, the middle blue, in squares of 20 design pixels.
    auto nine = std::make_shared<Sprite>(
        *Squares(3, {kRed, kGreen, kRed, kGreen, kBlue, kGreen, kRed, kGreen, kRed}, {60, 60}));
    nine->border = Vec4(20);
    Image* box = Box(Root(), {0, 0}, {400, 200}, kWhite);
    box->SetSprite(nine);
    auto look = [&](const char* what, std::vector<std::pair<Vec2, uint32_t>> places) {
        Frame();
        Expect(what, places);
    };
    // Stretched to 400 by 200, one square of the sprite is about 133 by 67, so -140 falls in the
    // left column and 70 in the top row.
    look("simple", {{{-140, 70}, kRed}, {{0, 0}, kBlue}, {{0, 90}, kGreen}});
    box->SetType(Image::eSliced);
    look("sliced",
         {{{-190, 90}, kRed}, {{190, -90}, kRed}, {{-170, 90}, kGreen}, {{-170, 70}, kBlue}, {{170, 70}, kBlue}});
    // Borders of 20 above and below don't fit into a height of 20, so they shrink to 10 and meet,
    // which leaves no blue.
    box->GetNode()->SetSize({400, 20});
    look("sliced, smaller than its borders",
         {{{-194, 6}, kRed}, {{0, 6}, kGreen}, {{0, -6}, kGreen}, {{0, 14}, kBlack}});
    auto ribbon = std::make_shared<Sprite>(*nine);
    // Without borders above and below, the sprite is scaled to the height by 20 / 60, and its
    // sides shrink with it to about 6.7, so the red ends near -193.
    ribbon->border = {20, 0, 20, 0};
    box->SetSprite(ribbon);
    look("with sides only, drawn to its height",
         {{{-194, 8}, kRed}, {{-190, 8}, kGreen}, {{0, 0}, kBlue}, {{194, -8}, kRed}});
    box->SetSprite(nine);
    box->GetNode()->SetSize({400, 200});
    // Whole sprites of 60 repeat from the lower left, borders included: (190, 90) is 390 and 190
    // from there, with remainders 30 and 10, which is the green of the lower edge.
    box->SetType(Image::eTiled);
    look("tiled", {{{-190, -90}, kRed}, {{-170, -70}, kBlue}, {{-110, -10}, kBlue}, {{190, 90}, kGreen}});

    // Red above blue, white and green beside them.
    box->SetSprite(Squares(2, {kRed, kWhite, kBlue, kGreen}, {100, 100}));
    box->SetType(Image::eFilled);
    box->SetFill(.5f);
    look("filled from the left", {{{-100, 50}, kRed}, {{-100, -50}, kBlue}, {{20, 50}, kBlack}});
    box->SetFillMethod(Image::eHorizontal, true);
    look("from the right", {{{-20, 50}, kBlack}, {{20, 50}, kWhite}});
    box->SetFillMethod(Image::eVertical);
    look("from below", {{{-100, 50}, kBlack}, {{-100, -50}, kBlue}, {{100, -50}, kGreen}});
    // Radial filling runs clockwise from the top, so a quarter covers the upper right.
    box->SetFillMethod(Image::eRadial);
    box->SetFill(.25f);
    look("a quarter", {{{10, 90}, kWhite}, {{190, 10}, kWhite}, {{100, -10}, kBlack}, {{-10, 90}, kBlack}});
    // The missing tenth lies just before the top: (-20, 90) falls in it, (-190, 90) does not.
    box->SetFill(.9f);
    look("most",
         {{{100, 50}, kWhite}, {{100, -50}, kGreen}, {{-190, 20}, kRed}, {{-20, 90}, kBlack}, {{-190, 90}, kRed}});
    box->SetFillMethod(Image::eRadial, true);
    look("most, the other way", {{{-20, 90}, kRed}, {{20, 90}, kBlack}});
    // NaN compares false with every number, so a clamp made of comparisons can let it through. It
    // has to count as empty.
    box->SetFill(NAN);
    look("filled by no number", {{{100, 50}, kBlack}, {{-100, 50}, kBlack}});
    box->SetType(Image::eSimple);
    // A square sprite in 400 by 200 becomes 200 by 200, from -100 to 100.
    box->SetKeepAspect(true);
    look("keeps its aspect", {{{-90, 50}, kRed}, {{-110, 50}, kBlack}, {{90, -90}, kGreen}});
}

// Half a turn about x or y shows the back, about both shows the front again, and about z alone
// changes nothing. The clone shows whether the back and the front-only marks are copied too.
TEST_F(RendererTest, MarksOfACardAreNotSeenThroughItsBack) {
    Image* card = Box(Root(), {0, 0}, {200, 200}, kWhite);
    card->SetSprite(Squares(1, {kRed}, {200, 200}));
    card->SetBack(Squares(1, {kBlue}, {200, 200}));
    Image* mark = Box(Box(card->GetNode(), {0, 0}, {80, 80}, kWhite)->GetNode(), {0, 0}, {80, 80}, kGreen);
    mark->SetFrontOnly(true);
    mark->GetNode()->GetParent()->Get<Image>()->SetFrontOnly(true);
    card->GetNode()->Clone(Root())->SetAnchoredPosition({300, 0});
    struct {
        Vec3 turn;
        bool front;
    } cases[] = {{{0, 0, 0}, true},    {{0, 80, 0}, true},    {{0, 100, 0}, false},  {{0, 180, 0}, false},
                 {{180, 0, 0}, false}, {{0, 0, 180}, true},   {{0, -100, 0}, false}, {{180, 180, 0}, true},
                 {{0, 360, 0}, true},  {{0, 180, 90}, false}, {{80, 0, 0}, true}};
    // At 80 or 100 degrees the card is 200 * cos 80 = 35 wide and the mark 14, more than three
    // pixels, so the middle can still be read.
    for (auto& c : cases) {
        for (Node* n : Root()->GetChildren()) n->SetLocalEuler(c.turn);
        Frame();
        const std::string what = fmt::format("turned by {}, {}, {}", c.turn.x, c.turn.y, c.turn.z);
        Expect(what.c_str(), {{{0, 0}, c.front ? kGreen : kBlue}, {{300, 0}, c.front ? kGreen : kBlue}});
        EXPECT_EQ(mark->IsHidden(), !c.front) << what;
    }
}

TEST_F(RendererTest, OpacityGreyTintAndDimming) {
    auto* group = Node::CreateRect("group", Root())->Add<OpacityGroup>();
    auto* inner = Node::CreateRect("inner", group->GetNode())->Add<OpacityGroup>();
    Image* a = Box(inner->GetNode(), {-100, 0}, {100, 100}, kWhite);
    Image* b = Box(Root(), {100, 0}, {100, 100}, kWhite);
    group->SetAlpha(.5f);
    inner->SetAlpha(.5f);
    Frame();
    // .5 * .5 = .25, and .25 * 255 is about 64, which is 0x40.
    Expect("groups multiply", {{{-100, 0}, 0x404040}, {{100, 0}, kWhite}});
    group->SetAlpha(0);
    Frame();
    Expect("invisible", {{{-100, 0}, kBlack}});
    group->SetAlpha(1);
    inner->SetEnabled(false);
    Frame();
    Expect("without a group", {{{-100, 0}, kWhite}});

    a->SetColor(Color::Hex(kRed));
    a->SetGrey(true);
    b->SetTint(Color::Hex(0x80FF40));
    // Red turned grey has a brightness of about .299 * 255 = 76, which the dimming halves to 38,
    // or 0x26. The tint 80FF40 halves to 408020.
    engine.GetRenderer().SetDimming(Color::Hex(0x808080));
    Frame();
    Expect("grey, tinted, dimmed", {{{-100, 0}, 0x262626}, {{100, 0}, 0x408020}});
    a->SetUndimmed(true);
    a->SetGrey(false);
    Frame();
    Expect("exempt", {{{-100, 0}, kRed}, {{100, 0}, 0x408020}});
    engine.GetRenderer().SetDimming(Color::White());
    b->SetTint(Color::White());

    // White times 0x800000 stays 0x800000, and red plus 0x008000 gives 0xFF8000.
    Box(Root(), {100, 0}, {40, 40}, 0x800000)->SetBlend(eBlend::eMultiply);
    Box(Root(), {-100, 0}, {40, 40}, 0x008000)->SetBlend(eBlend::eAdd);
    Frame();
    Expect("blending", {{{100, 0}, 0x800000}, {{-100, 0}, 0xFF8000}});
}

TEST_F(RendererTest, Masks) {
    Image* frame = Box(Root(), {0, 0}, {200, 200}, kBlue);
    auto* mask = frame->GetNode()->Add<Mask>();
    Image* inside = Box(frame->GetNode(), {0, 0}, {600, 600}, kRed);
    Box(Root(), {250, 0}, {40, 40}, kGreen);
    Frame();
    Expect("rectangle",
           {{{0, 0}, kRed}, {{98, 98}, kRed}, {{102, 0}, kBlack}, {{0, -110}, kBlack}, {{250, 0}, kGreen}});

    // The content fades in over the lowest 100, from nothing at -100 to full at 0. The mask's own
    // image is not faded, so its blue shows at the bottom.
    mask->SetFade({100, 0});
    Frame();
    Expect("fading", {{{0, -99}, kBlue}, {{0, 2}, kRed}, {{0, 98}, kRed}});
    mask->SetFade({0, 0});

    // The radius is 100: (60, 60) is 85 from the middle and inside, while (80, 80) is 113 away and
    // shows the frame's own blue.
    mask->SetShape(Mask::eCircle);
    Frame();
    Expect("circle", {{{0, 90}, kRed}, {{60, 60}, kRed}, {{80, 80}, kBlue}, {{105, 0}, kBlack}});

    // One inside the other: what both let through.
    auto* second = inside->GetNode()->Add<Mask>();
    // A band from -20 to 20 that masks in its turn: x = 110 fails the circle and y = 30 fails the
    // band.
    inside->GetNode()->SetSize({600, 40});
    Image* deep = Box(inside->GetNode(), {0, 0}, {600, 600}, kGreen);
    Frame();
    Expect("nested", {{{80, 0}, kGreen}, {{110, 0}, kBlack}, {{0, 18}, kGreen}, {{0, 30}, kBlue}});

    mask->SetShape(Mask::eRectangle);
    // The square becomes a diamond with corners 141 from the middle, and the band inside turns
    // back upright. (130, 0) passes both, (150, 0) and (90, 90) lie outside the diamond.
    frame->GetNode()->SetLocalEuler({0, 0, 45});
    inside->GetNode()->SetLocalEuler({0, 0, -45});
    Frame();
    Expect("turned", {{{130, 0}, kGreen}, {{150, 0}, kBlack}, {{0, 130}, kBlue}, {{90, 90}, kBlack}});

    // A canvas with an order of its own leaves the masks: a drop-down opens out of its list.
    deep->GetNode()->Add<Canvas>()->SetOrder(1);
    Frame();
    Expect("canvas", {{{200, 0}, kGreen}, {{0, 200}, kGreen}});
    deep->GetNode()->SetActive(false);
    second->SetEnabled(false);
    // A mask flattened to nothing must hide its content, not let it through unmasked.
    frame->GetNode()->SetLocalScale({0, 1, 1});
    Frame();
    Expect("without a surface", {{{0, 0}, kBlack}});
}

TEST_F(RendererTest, ACanvasInTheWorld) {
    camera->orthographic = false;
    camera->fieldOfView = 90;
    // Ten units away, and the camera sees ten to each side in height: 36 design pixels a unit.
    canvas->SetSpace(Canvas::eWorld);
    Root()->SetPosition({0, 0, 10});
    Root()->SetLocalScale(1.f / 36);
    Image* card = Box(Root(), {0, 0}, {200, 300}, kWhite);
    card->SetSprite(Squares(2, {kRed, kGreen}, {2, 1}));
    card->SetBack(Squares(2, {kBlue, kWhite}, {2, 1}));
    Frame();
    Expect("front", {{{-50, 0}, kRed}, {{50, 140}, kGreen}, {{110, 0}, kBlack}});

    // Lying back by 60 degrees, the far edge is the shorter one, and touches still find their place.
    Root()->SetLocalEuler({60, 0, 0});
    // The top edge is 150 * sin 60 / 36 = 3.6 units farther away, so it appears at 75 / 1.36 = 55
    // and reaches 73 to each side. The bottom edge, at a depth of 6.4, appears at -117 and reaches
    // 156.
    Frame();
    Expect("leaning", {{{-72, 50}, kRed}, {{-82, 50}, kBlack}, {{-145, -110}, kRed}, {{0, 80}, kBlack}});
    auto* mask = card->GetNode()->Add<Mask>();
    Box(card->GetNode(), {0, 0}, {900, 900}, kBlue);
    // The mask has to follow the leaning outline, not an upright box around it, so the same places
    // are covered as before.
    Frame();
    Expect("masked", {{{-72, 50}, kBlue}, {{-82, 50}, kBlack}, {{-145, -110}, kBlue}, {{0, 80}, kBlack}});
    for (Vec2 local : {Vec2(0, 0), Vec2(90, 140), Vec2(-100, -150)}) {
        Vec2 back;
        Vec2 screen = WorldToScreen(card->GetNode(), card->GetNode()->ToWorld({local, 0}));
        ASSERT_TRUE(ScreenToLocal(card->GetNode(), screen, back));
        EXPECT_LT(glm::distance(local, back), .05f);
    }
    mask->GetNode()->DestroyChildren();
    Root()->SetLocalEuler({0, 0, 0});

    struct Case {
        float angle;
        uint32_t left, right;
    };
    // 275 degrees is -85, where the card reaches only about 7 on its far side, so the places read
    // are 6 from the middle. The back is not mirrored: its blue half is on the left as seen.
    for (Case c : {Case{80, kRed, kGreen}, {100, kBlue, kWhite}, {180, kBlue, kWhite}, {275, kRed, kGreen}}) {
        card->GetNode()->SetLocalEuler({0, c.angle, 0});
        Frame();
        Expect(fmt::format("turned by {}", c.angle).c_str(), {{{-6, 0}, c.left}, {{6, 0}, c.right}});
    }
    // The camera may also walk around it.
    card->GetNode()->SetLocalEuler({0, 0, 0});
    // Standing at 20 and looking back, the camera is 10 away again, so the scale holds.
    camera->GetNode()->SetPosition({0, 0, 20});
    camera->GetNode()->SetLocalEuler({0, 180, 0});
    Frame();
    Expect("from behind", {{{-50, 0}, kBlue}, {{50, 0}, kWhite}});
}

TEST_F(RendererTest, PagesThatNobodyShowsSleep) {
    Renderer& renderer = engine.GetRenderer();
    int reads = 0;
    // The first reading gives red and later ones blue, so the colour tells whether the page was
    // read again.
    const TexturePtr page = renderer.MakePage(1, 1, [&reads](Picture& p) {
        p.pixels = reads++ ? std::vector<uint8_t>{0, 0, 255, 255} : std::vector<uint8_t>{255, 0, 0, 255};
        return true;
    });
    const SpritePtr sprite = Assets::MakeSprite(page, {200, 100});
    Frame();
    EXPECT_EQ(reads, 0) << "not before it is shown";
    Image* image = Box(Root(), {0, 0}, {200, 100}, kWhite);
    image->SetSprite(sprite);
    // Long enough for a page that nobody shows to fall asleep.
    auto pass = [this] {
        for (int i = 0; i < 400; ++i) engine.Frame(.03);
    };
    pass();
    Frame();
    Expect("awake while it is shown", {{{0, 0}, kRed}});
    EXPECT_FALSE(renderer.Wake(sprite->texture));

    image->GetNode()->SetActive(false);
    pass();
    EXPECT_EQ(reads, 1);
    image->GetNode()->SetActive(true);
    Frame();
    Expect("read again", {{{0, 0}, kBlue}});
    EXPECT_EQ(reads, 2);
}

// A page takes 2048 * 2048 * 4 bytes, 16 MiB. The one that has just left the screen must give up
// its memory by the next frame, while one woken ahead keeps it though nobody has shown it yet.
TEST_F(RendererTest, TheLastScreensPagesMakeRoomForTheNext) {
    Renderer& renderer = engine.GetRenderer();
    auto make = [&] {
        return renderer.MakePage(2048, 2048, [](Picture& p) {
            p.pixels.assign(size_t{4} * p.width * p.height, 255);
            return true;
        });
    };
    const TexturePtr last = make(), awaited = make(), shown = make(), next = make();
    Box(Root(), {0, 0}, {10, 10}, kWhite)->SetSprite(Assets::MakeSprite(shown, {10, 10}));
    Image* image = Box(Root(), {0, 0}, {10, 10}, kWhite);
    image->SetSprite(Assets::MakeSprite(last, {10, 10}));
    EXPECT_TRUE(renderer.Wake(awaited));
    Frame();
    image->SetSprite(Assets::MakeSprite(next, {10, 10}));
    Frame();
    // Asking also wakes a page, so each is asked once, and the one expected to sleep comes last.
    for (const TexturePtr& page : {awaited, shown, next}) EXPECT_FALSE(renderer.Wake(page));
    EXPECT_TRUE(renderer.Wake(last)) << "it has gone at once";
}

TEST_F(RendererTest, AFrameThatWaitedIsNotMissed) {
    Image* image = Box(Root(), {0, 0}, {200, 100}, kRed);
    Frame();
    image->SetColor(Color::Hex(kGreen));
    // The first call is granted and the second refused, as nothing was drawn in between. Capture
    // then draws what waited without another engine frame, after which waiting is possible again.
    EXPECT_TRUE(engine.GetRenderer().Wait());
    EXPECT_FALSE(engine.GetRenderer().Wait());
    picture = engine.GetRenderer().Capture();
    Expect("captured", {{{0, 0}, kGreen}});
    EXPECT_TRUE(engine.GetRenderer().Wait());
}

TEST_F(RendererTest, ParticlesFlyBetweenCanvases) {
    Box(Root(), {0, 0}, {400, 400}, kBlue);
    auto* p = Node::CreateRect("particles", Root())->Add<Particles>();
    // Without speed the sprites stay in place and cover 40 to each side; the same colour at both
    // ends keeps them red while they live.
    p->speed = 0;
    p->size = 80;
    p->life = .1f;
    p->from = p->to = Color::Hex(kRed);
    Box(Root(), {0, 0}, {20, 20}, kGreen);
    p->Burst(3);
    Frame();
    Expect("in the tree's order", {{{0, 0}, kGreen}, {{20, 0}, kRed}, {{100, 0}, kBlue}});
    p->Play();
    // Ten frames come to .3, three times the life of .1, so the burst is over and the red must
    // come from new sprites.
    for (int i = 0; i < 10; ++i) engine.Frame(.03);
    Frame();
    Expect("playing", {{{20, 0}, kRed}});
    p->Stop();
    for (int i = 0; i < 10; ++i) engine.Frame(.03);
    Frame();
    Expect("over", {{{20, 0}, kBlue}});
}

TEST_F(RendererTest, CapturesAndSmoothEdges) {
    Image* box = Box(Root(), {0, 0}, {400, 400}, kRed);
    box->GetNode()->SetLocalEuler({0, 0, 30});
    // Counts the pixels whose red is neither nearly full nor nearly empty, as happens where an
    // edge is smoothed or blurred.
    auto mixed = [&] {
        int count = 0;
        for (size_t i = 0; i < picture.pixels.size(); i += 4)
            count += picture.pixels[i] > 20 && picture.pixels[i] < 235;
        return count;
    };
    Frame();
    EXPECT_EQ(mixed(), 0);
    engine.GetRenderer().SetMultisampling(4);
    Frame();
    EXPECT_GT(mixed(), 100);
    Expect("smooth", {{{0, 0}, kRed}, {{-300, 300}, kBlack}});
    engine.GetRenderer().SetMultisampling(0);
    Frame();
    EXPECT_EQ(mixed(), 0);

    // The last frame stays what it was, whatever became of the scene since.
    box->GetNode()->Destroy();
    // No frame has run since the box was destroyed, so this must return the frame as it was and
    // not draw the scene again.
    picture = engine.GetRenderer().Capture();
    Expect("after the end", {{{0, 0}, kRed}});
    TexturePtr blurred = engine.GetRenderer().CaptureBlurred();
    auto* backdrop = Node::CreateRect("backdrop", Root())->Add<RawImage>();
    backdrop->SetTexture(blurred);
    backdrop->GetNode()->Stretch();
    Frame();
    Expect("blurred", {{{0, 0}, kRed}, {{-500, 300}, kBlack}});
    EXPECT_GT(mixed(), 1000);

    // PNG is lossless, so what is read back equals the picture byte for byte. A path that can't be
    // opened gives false when saving and an empty picture when loading.
    const std::string file = testing::TempDir() + "capture.png";
    ASSERT_TRUE(SavePng(picture, file));
    EXPECT_EQ(LoadPng(file).pixels, picture.pixels);
    EXPECT_FALSE(SavePng(picture, testing::TempDir() + "missing/folder.png"));
    EXPECT_TRUE(LoadPng(testing::TempDir() + "missing.png").pixels.empty());
}

TEST(WindowRendererTest, ThePictureArrivesInTheWindow) {
    // Has to come before the engine is made, since SDL reads the hint when its video starts.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    EngineConfig config;
    config.drawing = EngineConfig::eWindow;
    config.width = 64;
    config.height = 36;
    Engine engine(config);
    EXPECT_TRUE(engine.GetRenderer().Capture().pixels.empty()) << "nothing was drawn yet";
    auto* camera = Node::Create("camera")->Add<Camera>();
    camera->clears = true;
    // The colour changes with the samples, so a picture left over from the pass before would be
    // noticed. The third pass checks the way back from samples to none.
    for (int samples : {0, 4, 0}) {
        camera->background = Color::Hex(samples ? kRed : kGreen);
        engine.GetRenderer().SetMultisampling(samples);
        engine.Frame(.03);
        uint8_t pixel[4];
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glReadPixels(32, 18, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
        EXPECT_EQ(pixel[0] << 16 | pixel[1] << 8 | pixel[2], static_cast<int>(samples ? kRed : kGreen));
        EXPECT_EQ(glGetError(), static_cast<GLenum>(GL_NO_ERROR));
    }
}

#if !defined(__SANITIZE_ADDRESS__) && !defined(__SANITIZE_THREAD__)

// Destroying a mutex that another thread holds has to wait until it is let go and then succeed; an
// ordinary pthread_mutex_destroy may refuse with an error instead.
TEST(DriverTest, WhatItDestroysIsLetGoFirst) {
    // The lookup follows the default search order, so a function of this name exported by the
    // program is found before the system library's.
    const auto destroy =  // as the driver finds it
        reinterpret_cast<decltype(&pthread_mutex_destroy)>(dlsym(RTLD_DEFAULT, "pthread_mutex_destroy"));
    pthread_mutex_t lock = PTHREAD_MUTEX_INITIALIZER;
    std::atomic<bool> isHeld = false, isLetGo = false;
    std::jthread drawing([&] {
        pthread_mutex_lock(&lock);
        isHeld = true;
        isHeld.notify_one();
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        // Set before unlocking, so that a destroy which waited for the lock is sure to find it
        // true.
        isLetGo = true;
        pthread_mutex_unlock(&lock);
    });
    // Blocks until the thread holds the lock. Otherwise destroy could come first and meet a free
    // mutex, which would prove nothing.
    isHeld.wait(false);
    EXPECT_EQ(destroy(&lock), 0);
    EXPECT_TRUE(isLetGo);
}

#endif

}  // namespace
}  // namespace cr
