/*
 * Checks the small widgets of text, pictures, layout and shadows by running them in an engine with
 * the game's assets. A test puts nodes under the fixture's canvas, drives a widget, lets frames or
 * seconds pass, and compares texts, sizes, colours or mesh data. Some tests call Build directly,
 * with a mesh of their own, to see single vertices. Time matters in many of them, as an expected
 * value often holds only part of the way through an animation.
 */
#include "core/custom_layout.h"

#include <gtest/gtest.h>
#include "core/local_proxy.h"
#include "core/localization.h"
#include "core/number_show_ani.h"
#include "core/picture_effects.h"
#include "core/room_hooks.h"
#include "core/shadow_image.h"
#include "core/tfr_text.h"
#include "core/widget_test.h"

namespace cr {
namespace {

// The assets are needed because some tests compare the names and sizes of real sprites.
class PictureWidgets : public WidgetTest {
protected:
    PictureWidgets()
        : WidgetTest([] {
              EngineConfig c;
              c.assetFolder = "assets";
              return c;
          }()) {}
    Text* Write(std::string_view words, Node* parent) {
        auto* text = Node::CreateRect("text", parent, {200, 30})->Add<Text>();
        text->SetText(words);
        return text;
    }
    template <class Widget>
    Widget* Put() {
        return Node::CreateRect("it", canvas)->Add<Widget>();
    }
};

// Follows one amount from 1,000 to 2,500 and down to 0. ShowAni without a difference makes no
// floating copy, so at first the text is the canvas's only child.
TEST_F(PictureWidgets, AnAmountCountsWhileItsDifferenceFloatsUp) {
    auto* text = Write("", canvas);
    auto* ani = NumberShowAni::Get(text->GetNode());
    ani->InitFromNum(1000);
    ani->ShowAni();
    EXPECT_EQ(canvas->GetChildCount(), 1);
    EXPECT_EQ(text->GetText(), "1,000");
    ani->SetCurrentAddNum(1500);
    ani->ShowAni();
    auto* floating = canvas->GetChild(1)->Get<Text>();
    EXPECT_EQ(floating->GetText(), "+1,500");
    EXPECT_EQ(floating->GetColor().a, 0) << "it lies on the amount";
    // The start value moves on to 2500 at once, while the shown text still has to count there.
    EXPECT_EQ(ani->GetFromNum(), 2500);
    Wait(.7);
    EXPECT_EQ(floating->GetColor(), ani->mPositiveCol_);
    EXPECT_GT(floating->GetNode()->GetAnchoredPosition().y, 29);
    EXPECT_NE(text->GetText(), "1,000");
    EXPECT_NE(text->GetText(), "2,500");
    // 2500 - 9999 would be negative, so the target stops at 0, and the copy shows the real
    // difference, -2,500.
    ani->SetCurrentAddNum(-9999);
    EXPECT_EQ(ani->GetToNum(), 0);
    ani->ShowAni();
    EXPECT_EQ(canvas->GetChild(2)->Get<Text>()->GetText(), "-2,500");
    // By now the first copy has had 1.7 seconds and is gone; the second has had 1 and remains
    // beside the text.
    Wait(1);
    EXPECT_EQ(text->GetText(), "0");
    EXPECT_EQ(canvas->GetChildCount(), 2);  // the first copy finished by itself
    Wait(.6);
    EXPECT_EQ(canvas->GetChildCount(), 1);

    // Somebody else's amount, while the last one still counts.
    ani->SetToNum(50);
    ani->ShowAniOnlyNumber();
    Frame();
    // A new start value must end the count towards 50, or the text would not stay at 7.
    ani->InitFromNum(7);
    Wait(.5);
    EXPECT_EQ(text->GetText(), "7");
}

// Each quad tag becomes a child image with the size from its tag, in the order of the text.
TEST_F(PictureWidgets, HintsShowPicturesOfTheirTags) {
    auto* text = Node::CreateRect("hint", canvas, {600, 60})->Add<TFRText>();
    const std::string chip = "<quad name=chip size_x=40 size_y=30 x=0.5 y=0.5 size=30 width=1 />";
    const std::string gold = "<quad name=gold size_x=20 size_y=20 x=0.5 y=0.5 size=30 width=1 />";
    text->SetText("Win a " + chip + " or " + gold + "!");
    Node* n = text->GetNode();
    Frame();
    ASSERT_EQ(n->GetChildCount(), 2);
    EXPECT_EQ(n->GetChild(0)->GetSize(), Vec2(40, 30));
    EXPECT_EQ(n->GetChild(1)->Get<Image>()->GetSprite()->name, "ui_atlas/img_textfix/gold");
    EXPECT_LT(n->GetChild(0)->GetAnchoredPosition().x, n->GetChild(1)->GetAnchoredPosition().x);
    // The hook is shared, so it answers true only around SetText and is emptied again before the
    // frame.
    RoomHooks::Get().lessons.isRunning = [] { return true; };
    text->SetText("Win a " + chip);
    RoomHooks::Get().lessons.isRunning = {};
    Frame();
    // Two tags gave two images; the new text has one, so the spare child must be gone.
    ASSERT_EQ(n->GetChildCount(), 1);
    EXPECT_TRUE(n->GetChild(0)->Get<Image>()->IsUndimmed());
}

TEST_F(PictureWidgets, ACircleIsAFanAroundTheCentre) {
    auto* image = Node::CreateRect("head", canvas, {100, 60})->Add<CircleImage>();
    Mesh mesh;
    image->Build(mesh);
    // 30 corners, the centre and 30 outer corners make 61 vertices. 30 triangles of the fan and 60
    // of the rim make 90 + 180 = 270 indices.
    ASSERT_EQ(mesh.vertices.size(), 61u);
    ASSERT_EQ(mesh.indices.size(), 270u);
    // Corner 0 lies at 225 degrees, on an ellipse with half axes 50 and 30.
    EXPECT_NEAR(mesh.vertices[0].position.x, 50 * std::cos(glm::radians(225.)), 1e-3);
    EXPECT_NEAR(mesh.vertices[0].position.y, 30 * std::sin(glm::radians(225.)), 1e-3);
    EXPECT_EQ(mesh.vertices[7].uv, Vec2(0));
    // The last triangle of the fan begins at index 29 * 3 = 87 and must lead back to corner 0.
    EXPECT_EQ(std::vector<uint16_t>(mesh.indices.begin() + 87, mesh.indices.begin() + 90),
              (std::vector<uint16_t>{29, 0, 30}));
    EXPECT_EQ(mesh.vertices[31].color >> 24, 0u) << "the rim fades out";
    auto sprite = std::make_shared<Sprite>();
    sprite->uv = {.5f, 0, .5f, .5f};
    image->SetSprite(sprite);
    // Build appends, so the vertices of the first call have to go.
    mesh.Clear();
    image->Build(mesh);
    // Vertex 30 is the centre, so it gets the middle of the sprite's part: .5 + .5 / 2 = .75 and 0
    // + .5 / 2 = .25.
    EXPECT_EQ(mesh.vertices[30].uv, Vec2(.75f, .25f));
}

TEST_F(PictureWidgets, FramesPlayInALoopFromTheStart) {
    auto* image = Node::CreateRect("face", canvas)->Add<Image>();
    // Starts invisible, to show that playing sets the colour to opaque white.
    image->SetAlpha(0);
    auto* frames = image->GetNode()->Add<FrameAnimation>();
    frames->mClampIndex = {1, 3};
    frames->Play();
    auto shown = [&] { return image->GetSprite() ? image->GetSprite()->name.back() : '-'; };
    std::string seen;
    for (int i = 0; i < 45; ++i) {
        Frame();
        // Only changes are noted, so the string gives the order of the frames and not how long
        // each one stood.
        if (seen.empty() || seen.back() != shown()) seen += shown();
    }
    EXPECT_EQ(seen, "12312");
    EXPECT_EQ(image->GetColor(), Color::White());
    EXPECT_EQ(image->GetNode()->GetSize(), image->GetSprite()->size);
    // Switching the node off pauses the tween, so the sprite stays at 2. Switching it on restarts
    // the loop, so it goes back to 1.
    image->GetNode()->SetActive(false);
    Wait(.3);
    EXPECT_EQ(shown(), '2');
    image->GetNode()->SetActive(true);
    Frame();
    EXPECT_EQ(shown(), '1');
}

TEST_F(PictureWidgets, SizesKeepTheirLimitsAndTheGroundFollows) {
    Node* ground = Place("ground", {0, 0}, {10, 40});
    auto* back = ground->Add<TextBackLayout>();
    back->mPading = {20, 5, 0, 0};
    auto* text = Write("A text far longer than it may be", ground);
    auto* size = text->GetNode()->Add<CustomSizeFilter>();
    // The long text is held at a width of 100 and the short one is widened to 30. The ground adds
    // its padding of 20 + 5, which gives 125 and 55, and keeps its own height.
    struct {
        const char* words;
        float width;
    } cases[] = {{"A text far longer than it may be", 100}, {"i", 30}};
    size->horizontalFit(CustomSizeFilter::PreferredSize);
    for (auto& c : cases) {
        text->SetText(c.words);
        Frame();
        EXPECT_EQ(text->GetNode()->GetSize(), Vec2(c.width, 30)) << c.words;
        EXPECT_EQ(ground->GetSize(), Vec2(c.width + 25, 40)) << c.words;
    }
}

TEST_F(PictureWidgets, BlocksOfTextAreStackedInTheirList) {
    Node* view = Place("view", {0, 0}, {300, 200});
    Node* content = Node::CreateRect("content", view);
    content->Stretch();
    for (float height : {100.f, 50.f, 30.f}) {
        Node* block = Place("block", {0, 0}, {280, height}, content);
        // Anchored and pivoted at the top, a block has its upper edge as its position.
        block->SetAnchors({.5f, 1}, {.5f, 1});
        block->SetPivot({.5f, 1});
    }
    auto* scroller = AutoLayoutScroller::Get(content);
    EXPECT_EQ(AutoLayoutScroller::Get(content), scroller);
    // The blocks take 180, with 20 above, 20 below and 10 between them: 20 + 100 + 10 + 50 + 10 +
    // 30 + 20 = 240. So the upper edges lie at -20, -130 and -190.
    EXPECT_EQ(scroller->GetAllHeight(), 240);
    scroller->Work(content);
    Frame();
    EXPECT_EQ(content->GetSize(), Vec2(300, 240));
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(content->GetChild(i)->GetAnchoredPosition(), Vec2(0, std::vector{-20, -130, -190}[i]));
    // The list begins at the upper edge of the view, which is 200 high with its origin in the
    // middle.
    EXPECT_FLOAT_EQ(content->ToWorld(Vec3(0)).y, view->ToWorld(Vec3(0, 100, 0)).y);
}

TEST_F(PictureWidgets, ShadowsFallOnTheTableOnly) {
    struct Shadow : ShadowImage {
        int builds = 0;
        void Build(Mesh& m) override {
            ++builds;
            ShadowImage::Build(m);
        }
    };
    Node* n = Node::CreateRect("card", nullptr, {2, 2});
    n->SetPosition({1, 4, 1});
    auto* image = n->Add<Shadow>();
    Mesh mesh;
    // No table has been given yet, so the mesh is the plain quad of the card.
    image->Build(mesh);
    EXPECT_EQ(mesh.vertices[0].position, Vec3(-1, -1, 0));
    // The light falls at 45 degrees towards +x.
    ShadowMeshUtil::Instance()->FindDirAndRect({0, 9, 0}, {5, 9, 5}, {0, 1, 0}, FromEuler({45, 90, 0}));
    mesh.Clear();
    image->Build(mesh);
    for (auto& v : mesh.vertices) EXPECT_NEAR(n->ToWorld(v.position).y, 1, 1e-4);
    // The corner starts at x = 0 and y = 3. It falls 2 units to the table at y = 1, and at 45
    // degrees that also moves it by 2 along x.
    EXPECT_NEAR(n->ToWorld(mesh.vertices[0].position).x, 0 + 2, 1e-4);
    n->SetPosition({5, 4, 1});  // on the edge
    mesh.Clear();
    image->Build(mesh);
    // At the edge of the table the plain quad is back.
    EXPECT_EQ(mesh.vertices[0].position, Vec3(-1, -1, 0));
    // The switch is static and would outlast this test.
    ShadowImage::EnableShadow(false);
}

TEST_F(PictureWidgets, OthersHearWhatTheyDo) {
    struct Ears : Tracked {
        std::string heard;
        const Mesh* mesh = nullptr;
        void OnStep(Component* widget, std::string_view step, std::string_view kind) {
            heard += fmt::format("{} {}\n", kind, step);
            if (auto* text = dynamic_cast<TFRText*>(widget)) mesh = text->mToFill;
        }
    };
    auto ears = std::make_unique<Ears>();
    const LocalProxy::Receiver receiver(ears.get(), &Ears::OnStep);
    // Registering the same receiver twice must not make it hear a step twice.
    for (int twice = 0; twice < 2; ++twice) LocalProxy::RegistProxy(receiver);
    Mesh mesh;
    // Pairs an action with exactly the lines it should cause.
    const std::pair<std::function<void()>, const char*> cases[] = {
        {[&] { Put<LocalizeText>()->GetNode()->Destroy(); }, "LocalizeText OnCreate\nLocalizeText OnDestroy\n"},
        {[&] { Put<TFRText>()->SetText("Gold"); }, "TFRText UpdateQuadImage\n"},
        {[&] { Put<TFRText>()->Build(mesh); }, "TFRText OnPopulateMesh\n"},
        {[&] { Put<FrameAnimation>()->Play(); }, "FrameAnimation CreateFrame\n"},
        {[&] { Put<ShadowImage>()->OnLateUpdate(); }, "ShadowImage OnLateUpdate\n"},
    };
    for (auto& [step, name] : cases) {
        ears->heard.clear();
        step();
        EXPECT_EQ(ears->heard, name);
    }
    // While it is being built, the text hands its listeners the mesh it fills, so they can change
    // it.
    EXPECT_EQ(ears->mesh, &mesh);

    ears->heard.clear();
    // One call is enough, although the receiver was registered twice.
    LocalProxy::UnRegistProxy(receiver);
    Frame();
    EXPECT_EQ(ears->heard, "");
    LocalProxy::RegistProxy(receiver);
    // The receiver stays registered while its object is destroyed; the next frame must pass
    // without calling it.
    ears.reset();  // it may go without a word
    Frame();
    LocalProxy::UnRegistProxy(receiver);
}

TEST_F(PictureWidgets, APopUpIsNeverInItsOwnBackdrop) {
    auto* ground = Node::CreateRect("ground", canvas)->Add<RawImage>();
    Node* panel = Place("panel", {0, 0});
    BlurImageEffect::Get(ground)->ShowEffect(panel);
    Frame();
    EXPECT_EQ(panel->GetLocalScale(), Vec3(1));
    EXPECT_EQ(ground->GetColor(), Color::White());
    BlurImageEffect::Get(ground)->ShowEffect(panel);
    // The ground goes while its routine may still be waiting, and the panel must end at full size
    // all the same.
    ground->GetNode()->Destroy();  // closed at once
    Frame();
    EXPECT_EQ(panel->GetLocalScale(), Vec3(1));
}

}  // namespace
}  // namespace cr
