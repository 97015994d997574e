/*
 * A random stress test: it runs an offscreen engine with two canvases, one of them tilted in the
 * world, fills them with panels made from a Lua prefab and then, frame after frame, sends random
 * input and changes the tree at random. The same changes are also made from widget callbacks,
 * component hooks, tweens and routines, so the engine is called again in the middle of its own
 * work. Every eighth frame the tree is checked for broken links and bad matrices, and the picture
 * built up so far is compared with one drawn anew. The choices come from one seeded generator, so
 * the seed in a failure's trace tells which run to repeat.
 */
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "engine/assets.h"
#include "engine/canvas.h"
#include "engine/effect.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/renderer.h"
#include "engine/testing.h"
#include "engine/widgets.h"

namespace cr {
namespace {

// The names in here are used again below: AddPanel looks up paths such as "many/content/row", and
// DoAny plays the effect "win". AddPanel passes over a path it doesn't find, so a renamed node
// would quietly drop its part of the test instead of failing.
constexpr const char* kPanel =
    R"(node{ "panel", size = { 500, 400 }, image = { color = "#203040" }, opacity = 1, toggle_group = true,
    node{ "a", at = { -200, 150 }, size = { 40, 40 }, image = true, toggle = { mark = "mark", group = ".." },
        node{ "mark", size = { 20, 20 }, image = { color = "#ff0000" } } },
    node{ "b", at = { -150, 150 }, size = { 40, 40 }, image = true, toggle = { mark = "mark", group = ".." },
        node{ "mark", size = { 20, 20 }, image = { color = "#00ff00" } } },
    node{ "volume", at = { 0, 150 }, size = { 200, 20 }, image = true, slider = { fill = "fill", handle = "handle" },
        node{ "fill", fill = true, image = { color = "#ffff00" } }, node{ "handle", size = { 20, 20 }, image = true } },
    node{ "list", at = { -120, 0 }, size = { 150, 200 }, image = { color = "#404040" }, mask = true,
        scroll = { content = "content", bar = "../bar" },
        node{ "content", anchor = "top", fill = "width", column = { spacing = 5, expand = "width" }, fit = "height",
            each(9, function(i) return node{ "row" .. i, size = { 10, 45 }, image = true, button = true,
                node{ "txt", fill = true, text = "row " .. i } } end) } },
    node{ "bar", at = { -30, 0 }, size = { 10, 200 }, image = true, scroll_bar = "handle", node{ "handle", image = true } },
    node{ "many", at = { 60, 0 }, size = { 120, 200 }, image = { color = "#303030" }, mask = "circle",
        scroll = { content = "content" }, recycle = 4,
        node{ "content", anchor = "top", fill = "width", node{ "row", size = { 100, 30 }, image = true, button = true } } },
    node{ "choice", at = { 180, 150 }, size = { 120, 40 }, image = { color = "#4060ff" },
        drop_down = { label = "label", list = "list", row = "list/row", options = { "one", "two", "three" } },
        node{ "label", fill = true, text = "" },
        node{ "list", size = { 120, 200 }, image = true, column = true, node{ "row", size = { 120, 30 }, image = true,
            node{ "txt", fill = true, text = "" } } } },
    node{ "name", at = { 180, 50 }, size = { 120, 40 }, image = true, field = { text = "txt", hint = "hint" },
        node{ "txt", fill = true, text = "" }, node{ "hint", fill = true, text = "name" } },
    node{ "grid", at = { 180, -80 }, size = { 100, 100 }, grid = { cell = { 30, 30 }, spacing = { 2, 2 } }, canvas = 3,
        each(7, function(i) return node{ "cell" .. i, image = { color = "#80ff80" }, element = true } end) },
    node{ "star", at = { 0, -170 }, size = { 30, 30 }, image = { color = "#ffffff80" }, node{ "dust", particles = { playing = true } } },
    effect = { win = { length = .3, { node = "star", what = "scale", keys = { { 0, 0 }, { .3, 1.5 } } },
                                    { node = "a", what = "visible", keys = { { 0, 0 }, { .2, 1 } } },
                                    { node = "list", what = "alpha", keys = { { 0, 1 }, { .3, 0 } } } } },
})";

/// Does whatever game code could do, at any moment: also from inside the callbacks of what it does.
struct Monkey {
    // Limits cloning alone. The nodes in the tree and those below the source must together stay
    // under it, and the copy's own root comes on top: 600 nodes and a source with 99 below it give
    // 699, are let through and end at 700.
    static constexpr int kMostNodes = 700;

    // Nodes enter the scene through Engine::Get, so the engine has to exist before the cameras and
    // canvases are made.
    explicit Monkey(unsigned seed) : random(seed) {
        folder.Write("assets/prefab/panel.lua", std::string("return ") + kPanel);
        EngineConfig c;
        c.assetFolder = folder / "assets";
        c.drawing = EngineConfig::eOffscreen;
        c.width = 320;
        c.height = 180;
        c.clocks.seed = seed + 1;
        engine = std::make_unique<Engine>(c);
        Node::Create("camera")->Add<Camera>()->depth = 1;
        auto* table = Node::Create("table camera")->Add<Camera>();
        table->layers = 2;
        table->GetNode()->SetLocalEuler({20, 0, 0});
        for (const char* name : {"screen", "world"}) {
            Node* n = Node::CreateRect(name, nullptr, {1280, 720});
            n->Add<Canvas>();
            canvases.push_back(n);
        }
        canvases[1]->SetLayer(1);
        auto* canvas = canvases[1]->Get<Canvas>();
        canvas->SetSpace(Canvas::eWorld);
        canvas->SetCamera(table);
        canvases[1]->SetPosition({0, 0, 4});
        // Brings the 1280 x 720 canvas down to 3.84 x 2.16 world units.
        canvases[1]->SetLocalScale(.003f);
        canvases[1]->SetLocalEuler({40, 0, 0});
    }

    // From 0 to below - 1; below must be greater than 0, as it divides.
    int Pick(int below) { return static_cast<int>(random() % static_cast<unsigned>(below)); }
    bool Chance(int of) { return Pick(of) == 0; }
    // From -most to most, both included, in steps of a thousandth of most: a pick of 1500 turns
    // Number(400) into 200.
    float Number(float most) { return static_cast<float>(Pick(2001) - 1000) / 1000 * most; }

    // Depth first, parents before their children; n itself is left out.
    static void List(Node* n, std::vector<Node*>& all) {
        for (Node* c : n->GetChildren()) {
            all.push_back(c);
            List(c, all);
        }
    }
    // The two canvases are not in the list, so as long as anything else is left, the destroying
    // and moving below hits what they hold and not the canvases themselves.
    std::vector<Node*> GetAll() const {
        std::vector<Node*> all;
        for (Node* c : canvases) List(c, all);
        return all;
    }
    // Falls back to a canvas when the tree is empty, so callers use the result without a null
    // test. The list is built anew at each call, because any action may have destroyed what an
    // earlier one returned.
    Node* Any(bool orCanvas = false) {
        const auto all = GetAll();
        if (all.empty() || (orCanvas && Chance(6))) return canvases[static_cast<size_t>(Pick(2))];
        return all[random() % all.size()];
    }
    // Unlike the node version this gives null when neither canvas yields a component of the type.
    template <class T>
    T* Any() {
        std::vector<T*> all;
        for (Node* n : canvases) n->CollectInChildren(all, Chance(4));
        return all.empty() ? nullptr : all[random() % all.size()];
    }
    // Acts when it is called, not now. It holds a plain pointer to the monkey, so whatever keeps
    // the action must not outlive it.
    Action Later() {
        return [this] { Act(); };
    }

    void AddPanel() {
        Node* n = engine->GetAssets().Make("prefab/panel", canvases[static_cast<size_t>(Pick(2))]);
        // Leaves only this method; the test loop notices the failure through HasFatalFailure.
        ASSERT_TRUE(n);
        n->SetLayer(n->GetParent()->GetLayer(), true);
        n->SetAnchoredPosition({Number(400), Number(200)});
        Listen(n);
        // Adding an Agent can run its OnEnable at once, and that may act and destroy or move parts
        // of this very panel. So each path is looked up just before its use, and one that is gone
        // is skipped.
        for (const char* path : {"a/mark", "list/content", "list/content/row3", "choice", "many/content/row"})
            if (Node* part = n->Find(path)) part->Add<Agent>(this);
        auto* list = n->Find<RecyclingList>("many");
        if (!list) return;
        list->Setup(n->Find("many/content/row"), [this](Node* row, int) { Rarely(30); });
        list->SetCount(200);
    }
    // Needed for clones too, so DoAny calls it on each copy. A click acts whenever Act allows it,
    // the other callbacks once in the given number of calls on average; scrolling gets the lowest
    // rate, 1 in 20.
    void Listen(Node* n) {
        std::vector<Component*> all;
        n->CollectInChildren(all, true);
        for (Component* c : all) {
            if (auto* b = dynamic_cast<Button*>(c)) b->onClick.Set(Later());
            if (auto* t = dynamic_cast<Toggle*>(c)) t->onChange.Set([this](bool) { Rarely(2); });
            if (auto* s = dynamic_cast<Slider*>(c)) s->onChange.Set([this](float) { Rarely(4); });
            if (auto* s = dynamic_cast<ScrollView*>(c)) s->onScroll.Set([this](Vec2) { Rarely(20); });
            if (auto* d = dynamic_cast<DropDown*>(c)) d->onChange.Set([this](int) { Rarely(2); });
            if (auto* f = dynamic_cast<TextField*>(c)) {
                f->onChange.Set([this](const std::string&) { Rarely(3); });
                f->onEnd.Set([this](const std::string&) { Rarely(2); });
            }
        }
    }
    /// Acts from every hook, and so from inside the engine's own work on the tree.
    struct Agent : Component {
        explicit Agent(Monkey* m) : monkey(m) {}
        void OnEnable() override { monkey->Rarely(6); }
        void OnDisable() override { monkey->Rarely(6); }
        void OnStart() override { monkey->Rarely(6); }
        // The two hooks that run frame by frame get a tenth of the rate of those that answer a
        // change.
        void OnUpdate() override { monkey->Rarely(60); }
        void OnLateUpdate() override { monkey->Rarely(60); }
        void OnResize() override { monkey->Rarely(6); }
        void OnChildrenChanged() override { monkey->Rarely(6); }
        void OnDestroy() override { monkey->Rarely(6); }
        Monkey* monkey;
    };
    void Rarely(int of) {
        if (Chance(of)) Act();
    }

    Tween AnyTween() {
        Node* n = Any();
        // One tween in eight takes no time at all, which tests finishing right at the start; the
        // others take up to half a second.
        const float time = Chance(8) ? 0 : std::abs(Number(.5f));
        switch (Pick(13)) {
            case 0:
                return MoveTo(n, {Number(2), Number(1), Number(1)}, time);
            case 1:
                return MoveAnchoredTo(n, {Number(300), Number(200)}, time);
            case 2:
                // A scale of 0 is wanted here: it flattens the node, and turning a world position
                // into a local one below it then takes the special branches of Node::ToLocal.
                return ScaleTo(n, Vec3(Pick(3), Pick(3), Pick(2)), time);
            case 3:
                return SizeTo(n, {Number(300), Number(300)}, time);
            case 4:
                return RotateTo(n, {Number(90), Number(200), Number(360)}, time);
            case 5:
                return FadeTo(Any<Graphic>(), std::abs(Number(1)), time);
            case 6:
                return FadeTo(Any<OpacityGroup>(), std::abs(Number(1)), time);
            case 7:
                return PunchScale(n, Vec3(.3f), time);
            case 8:
                return MoveAlong(n, {{0, 0, 0}, {100, 50, 0}, {0, 100, 0}}, time, true);
            case 9:
                return ShakePosition(n, time, Vec3(10));
            case 10:
                return RotateShortTo(n, {0, Number(180), 0}, time);
            case 11:
                return FillTo(Any<Image>(), std::abs(Number(1)), time);
            // Pick(13) goes up to 12, so this is one case among thirteen like the others. The
            // owner ties the delayed action to n, as KillTweens works by node.
            default:
                return After(time, Later()).SetOwner(n);
        }
    }

    // Makes one to five rounds, as the counter starts at 0 to 4 and runs down to 0 inclusive. Act
    // may destroy or deactivate the component the routine was started on, so a routine can be
    // stopped from within itself.
    Routine Wander() {
        for (int i = Pick(5); i >= 0; --i) {
            if (Chance(2))
                co_await NextFrame();
            else
                co_await EndOfFrame();
            Act();
            if (Chance(3)) co_await Seconds(.1f);
        }
    }

    // An action sets off hooks and callbacks that act in turn. The depth limit lets four levels
    // nest, at depths 0 to 3, and ends what could otherwise recurse without bound.
    void Act() {
        if (depth > 3 || !acting) return;
        ++depth;
        DoAny();
        --depth;
    }

    // Picks one change out of 26 numbers. Actions with several case labels are more likely:
    // destroying and cloning have 2 in 26 each, moving to another parent and starting a tween 3 in
    // 26 each.
    void DoAny() {
        // Covers an empty text, scripts that need shaping or run from right to left, tags left
        // open or unknown, and bytes that are not UTF-8: 0xff can't occur in it, and 0xc3 lacks
        // the byte that has to follow.
        static const char* const kTexts[] = {"",
                                             "नमस्ते क्षत्रिय",
                                             "<color=red>red <img=nothing> <b>bold",
                                             "خوش آمدید 123",
                                             "broken \xff\xc3 bytes",
                                             "a long text that has to be wrapped into some lines of its own",
                                             "\U0001F600 欢迎"};
        switch (Pick(26)) {
            case 0:
            case 1:
                return Any()->Destroy();
            case 2:
            case 3: {
                Node* n = Any();
                std::vector<Node*> below;
                List(n, below);
                // The new parent may lie inside n itself. That makes no cycle, because Clone
                // finishes the copy before it joins the tree.
                if (GetAll().size() + below.size() < kMostNodes) Listen(n->Clone(Any(true)));
                return;
            }
            case 4:
            case 5:
            case 6: {
                Node *n = Any(), *parent = Any(true);
                // IsChildOf counts a node as its own child, so this also rules out n as its own
                // parent. SetParent would refuse both cases with an error in the log.
                if (!parent->IsChildOf(n)) n->SetParent(parent, Chance(2));
                return;
            }
            case 7:
            case 8:
            case 9:
                AnyTween().SetLoops(Pick(4), eLoop(Pick(3))).OnComplete(Later()).OnKill(Later()).SetDelay(Chance(2));
                return;
            case 10: {
                Sequence s;
                for (int i = Pick(4); i >= 0; --i)
                    Chance(2) ? s.Append(AnyTween()).Call(Later()) : s.Join(AnyTween()).Interval(.1f);
                s.SetLoops(Pick(3), eLoop(Pick(3))).OnStep(Later()).SetOwner(Any());
                return;
            }
            case 11:
                return KillTweens(Any(), Chance(2));
            case 12: {
                Node* n = Any();
                return n->SetActive(!n->IsSelfActive());
            }
            case 13:
                if (auto* c = Any<Component>()) c->SetEnabled(!c->IsEnabled());
                return;
            case 14:
                // The Canvas components are spared, since nothing here would give the two root
                // nodes a new one. The case above may still disable them.
                if (auto* c = Any<Component>(); c && !dynamic_cast<Canvas*>(c)) c->Destroy();
                return;
            case 15:
                if (auto* t = Any<Text>()) {
                    t->SetMarkup(Chance(2));
                    t->SetOverflow(eOverflow(Pick(4)));
                    t->SetText(kTexts[random() % std::size(kTexts)]);
                }
                return;
            case 16:
                if (auto* s = Any<ScrollView>()) {
                    s->SetPlace({std::abs(Number(1)), std::abs(Number(1))});
                }
                return;
            case 17:
                if (auto* t = Any<Toggle>()) t->SetOn(!t->IsOn());
                if (auto* s = Any<Slider>()) s->SetValue(std::abs(Number(1)));
                return;
            case 18:
                if (auto* d = Any<DropDown>()) Chance(3) ? d->Close() : d->Open();
                return;
            case 19:
                if (auto* f = Any<TextField>())
                    Chance(2) ? f->Focus() : f->SetText(kTexts[random() % std::size(kTexts)]);
                return;
            case 20:
                // Both branches of ?: must have type void here, hence the cast of what Play
                // returns.
                if (auto* e = Any<Effect>()) Chance(4) ? e->Reset() : void(e->Play("win", Chance(2), Later()));
                return;
            case 21:
                if (auto* l = Any<RecyclingList>()) {
                    l->SetCount(Pick(300), Chance(2));
                }
                return;
            case 22:
                Any()->SetLocalScale(Vec3(Pick(3), Pick(3), Pick(2)));
                // A second draw, so usually another node than the one scaled. An index past the
                // end is clamped: 4 among two siblings means 1.
                return Any()->SetSiblingIndex(Pick(5));
            case 23:
                if (Chance(5)) return engine->GetInput().CancelPress();
                if (auto* g = Any<Graphic>()) {
                    g->SetGrey(Chance(2));
                    g->SetUndimmed(Chance(2));
                    g->SetBlend(eBlend(Pick(3)));
                }
                return;
            case 24:
                if (auto* p = Any<Component>()) p->StartRoutine(Wander());
                return;
            case 25:
                Any()->Add<Mask>();
                Any()->Add<LineLayout>()->vertical = Chance(2);
                Any()->Add<ContentFitter>()->width = true;
                return;
        }
    }

    // The finger keeps its place between calls, so moves in a row make a drag of up to 30 pixels
    // per axis at a time; one call in twelve jumps anywhere. Presses and releases are not paired:
    // a second press can come without a release. Moving is the most frequent outcome, 5 in 12.
    void Touch() {
        Input& input = engine->GetInput();
        finger = glm::clamp(finger + Vec2(Number(30), Number(30)), Vec2(0), Vec2(320, 180));
        if (Chance(12)) finger = {Pick(320), Pick(180)};
        switch (Pick(12)) {
            case 0:
            case 1:
                return input.PointerDown(finger);
            case 2:
                return input.PointerUp(finger);
            case 3:
                return input.Wheel(finger, {0, Number(3)});
            case 4:
                return input.Text("ab ");
            case 5:
                return input.KeyDown(1 + Pick(13), Chance(3), Chance(3));
            case 6:
                return input.Composition(Chance(2) ? "" : "नि", 1);
            default:
                return input.PointerMove(finger);
        }
    }

    // Called between frames, when no hook is running, so the tree must be consistent here.
    void Check() {
        for (Node* n : GetAll()) {
            for (int i = 0; i < 4; ++i)
                for (int k = 0; k < 4; ++k) ASSERT_FALSE(std::isnan(n->GetMatrix()[i][k])) << n->GetName();
            ASSERT_TRUE(n->IsAlive());
            // GetSiblingIndex gives 0 for a node it can't find, so the index alone proves nothing.
            // Fetching the child at that index shows whether the parent really lists this node.
            ASSERT_EQ(n->GetParent()->GetChild(n->GetSiblingIndex()), n);
        }
        Renderer& r = engine->GetRenderer();
        r.Frame();  // routines changed something after the last drawing
        // What the renderer arrived at over the past frames. If it differs from the full drawing
        // below, some change was not drawn where it should have been.
        const Picture part = r.Capture();
        r.SetMultisampling(0);  // has everything drawn anew
        r.Frame();
        const Picture all = r.Capture();
        int wrong = 0;
        Vec2 where(0);
        // Counts bytes, four to a pixel, and keeps the place of the last wrong one. At a width of
        // 320, byte 1290 belongs to pixel 322, which is x 2, y 1.
        for (size_t i = 0; i < all.pixels.size(); ++i)
            if (all.pixels[i] != part.pixels[i] && ++wrong)
                where = {i / 4 % static_cast<size_t>(all.width), i / 4 / static_cast<size_t>(all.width)};
        ASSERT_EQ(wrong, 0) << "bytes drawn wrong, the last at " << where.x << ", " << where.y;
    }

    // Shared by all choices, so one more draw anywhere changes everything that follows for a given
    // seed.
    std::mt19937 random;
    TemporaryFolder folder;
    LogLines log;
    std::vector<Node*> canvases;
    Vec2 finger{160, 90};
    int depth = 0;
    bool acting = true;
    // Declared last and so destroyed first: callbacks that run while the engine goes down still
    // find the other members alive.
    std::unique_ptr<Engine> engine;
};

}  // namespace

/// More seeds: --gtest_shuffle --gtest_repeat=100
TEST(Monkey, AnythingCanHappenAtAnyTime) {
    for (unsigned seed = 0; seed < 3; ++seed) {
        // Each repetition has its own three seeds: a random_seed of 5 gives 15 to 17, and 6 gives
        // 18 to 20. Without shuffling they are 0 to 2.
        const unsigned all =
            seed + (GTEST_FLAG_GET(shuffle) ? 3u * testing::UnitTest::GetInstance()->random_seed() : 0);
        Monkey m(all);
        for (int frame = 0; frame < 400; ++frame) {
            SCOPED_TRACE(fmt::format("seed {}, frame {}", all, frame));
            if (m.GetAll().size() < 150) m.AddPanel();
            for (int i = 0; i < 3; ++i) m.Touch();
            m.Act();
            // One frame in twenty lasts .7 seconds, longer than the half second AnyTween gives a
            // tween at most, so many end within a single step.
            m.engine->Frame(m.Chance(20) ? .7 : .033);
            if (frame % 8 == 0) m.Check();
            if (HasFatalFailure()) return;
        }
        // Must come before the destroying: the hooks it sets off would otherwise go on cloning and
        // moving nodes in a tree that is being taken down.
        m.acting = false;
        for (Node* n : m.canvases) n->Destroy();
        m.engine->Frame(.03);
        EXPECT_FALSE(m.engine->GetInput().GetFocus());
    }
}

}  // namespace cr
