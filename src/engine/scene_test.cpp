/*
 * Changes the scene from within its own hooks and routines and checks that calls still come in the
 * right order and number. Small components act once in a chosen hook or write what happens to a
 * shared log, which Take hands over and empties; the tests run frames by hand and then compare the
 * log, the counts or the references that should be empty. Further tests cover transforms under odd
 * scales, the speed of copying, paths and the order of siblings.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <glm/gtc/epsilon.hpp>

#include "engine/engine.h"
#include "engine/engine_test.h"
#include "engine/input.h"
#include "engine/log.h"

// What people do to the scene from inside its own calls. Run under the address sanitiser, these find dangling
// pointers as well.

namespace cr {
namespace {

using testing::ElementsAre;

enum eHook { eCreate, eEnable, eStart, eUpdate, eLate, eResize, eChildren, eDisable, eDestroy, eHookCount };

/// Does something in one of its hooks, once.
struct Actor : Component {
    Actor() = default;
    // Copies the base alone, so that a clone begins with its own counts. Taking over enabled = 1
    // from a running original would make the clone's first OnEnable count to 2.
    Actor(const Actor& o) : Component(o) {}
    Actor(eHook when, std::function<void(Actor*)> act) : when(when), act(std::move(act)) {}
    eHook when = eHookCount;
    std::function<void(Actor*)> act;
    int enabled = 0, destroyed = 0;

    void Run(eHook hook) {
        // destroyed is 1 only from OnDestroy on, which raises it just before this check, so a hook
        // that comes after the end fails here.
        EXPECT_EQ(destroyed, hook == eDestroy) << "hook " << hook << " after the end";
        // act is emptied before the call, so it does not repeat when it sets off the same hook
        // again. The function itself lives on in a temporary, even if it frees this component.
        if (hook == when && act) std::exchange(act, nullptr)(this);
    }
    void OnCreate() override { Run(eCreate); }
    void OnEnable() override {
        EXPECT_EQ(++enabled, 1);
        Run(eEnable);
    }
    void OnStart() override { Run(eStart); }
    void OnUpdate() override { Run(eUpdate); }
    void OnLateUpdate() override { Run(eLate); }
    void OnResize() override { Run(eResize); }
    void OnChildrenChanged() override { Run(eChildren); }
    void OnDisable() override {
        EXPECT_EQ(--enabled, 0);
        Run(eDisable);
    }
    void OnDestroy() override {
        EXPECT_EQ(++destroyed, 1);
        EXPECT_EQ(enabled, 0);
        Run(eDestroy);
    }
};

TEST(SceneTest, AnythingCanHappenInAnyHook) {
    const std::pair<const char*, std::function<void(Actor*)>> kActs[] = {
        {"destroy component", [](Actor* a) { a->Destroy(); }},
        {"destroy node", [](Actor* a) { a->GetNode()->Destroy(); }},
        {"destroy parent", [](Actor* a) { a->GetNode()->GetParent()->Destroy(); }},
        {"destroy neighbours",
         [](Actor* a) {
             auto children = a->GetNode()->GetParent()->GetChildren();
             for (Node* n : children)
                 if (n != a->GetNode()) n->Destroy();
         }},
        {"clear the scene", [](Actor*) { Engine::Get().ClearScene(); }},
        {"replace itself",
         [](Actor* a) {
             a->GetNode()->Add<Actor>();
             a->Destroy();
         }},
        {"many more components",
         [](Actor* a) {
             for (int i = 0; i < 50; ++i) a->GetNode()->Add<Actor>();
         }},
        {"switch off and on",
         [](Actor* a) {
             a->GetNode()->SetActive(false);
             a->GetNode()->SetActive(true);
         }},
        {"switch the parent off", [](Actor* a) { a->GetNode()->GetParent()->SetActive(false); }},
        {"to the top", [](Actor* a) { a->GetNode()->SetParent(nullptr); }},
        {"first", [](Actor* a) { a->GetNode()->SetAsFirst(); }},
        {"copy", [](Actor* a) { a->GetNode()->Clone(a->GetNode()->GetParent()); }},
        {"resize all",
         [](Actor* a) {
             if (Node* p = a->GetNode()->GetParent()) p->SetSizeDelta(p->GetSizeDelta() * 2.f);
         }},
    };
    // 13 acts in 9 hooks make 117 cases, each with an engine of its own, so that none depends on
    // what another left behind.
    for (auto& [name, act] : kActs)
        for (int hook = 0; hook < eHookCount; ++hook) {
            SCOPED_TRACE(testing::Message() << name << " in hook " << hook);
            Engine engine;
            Node* parent = Node::CreateRect("parent", Node::Create("top"));
            auto child = [&] {
                Node* n = Node::CreateRect("child", parent);
                n->Stretch();
                return n;
            };
            child()->Add<Actor>();
            // A Ref becomes empty when the act destroys the node, where a plain pointer would
            // dangle. The parent may go as well, so it is looked up by its path before it gets a
            // new size.
            Ref<Node> n = child();
            child()->Add<Actor>();
            Ref<Node> below = Node::Create("below", n.Get());
            below->Add<Actor>();
            n->Add<Actor>(static_cast<eHook>(hook), act);
            engine.Frame(.03);
            if (Node* p = Node::FindInScene("top/parent")) p->SetSizeDelta({300, 300});
            if (below) below->SetAsFirst();
            if (below) below->SetParent(nullptr);
            if (n && n->GetParent()) n->SetParent(n->GetParent()->GetParent());
            engine.Frame(.03);
            if (n) n->SetActive(false);
            if (n) n->Destroy();
            engine.Frame(.03);
            // and the engine ends with what is left
        }
}

TEST(SceneTest, ADyingTreeCanBeLeftFromEveryPlace) {
    for (eHook when : {eDisable, eDestroy}) {
        SCOPED_TRACE(when);
        Engine engine;
        Node* pool = Node::Create("pool");
        Node* table = Node::Create("table", Node::Create("room"));
        table->SetLocalScale(2);
        Ref<Node> card = Node::Create("card", Node::Create("hand", table));
        // The table's scale of 2 makes this (2, 4, 6) in the world, and there the card must stay
        // when it moves to the pool.
        card->SetLocalPosition({1, 2, 3});
        auto* life = card->Add<Actor>();
        // Pulls the card out while the tree around it is being taken down. It must come out alive
        // and active, whether the table is in OnDisable or already in OnDestroy.
        table->Add<Actor>(when, [&](Actor*) { card->SetParent(pool); });
        table->GetParent()->Destroy();
        engine.Frame(.03);
        ASSERT_TRUE(card);
        EXPECT_TRUE(card->IsInScene() && life->IsActive());
        EXPECT_EQ(card->GetPosition(), Vec3(2, 4, 6));
        // What is put below a dead node dies with it.
        pool->Destroy();
        // A destroyed node stays in memory until a frame frees it, so pool can still be given as a
        // parent here.
        Ref<Node> late = Node::Create("late", pool);
        EXPECT_FALSE(late->IsInScene());
        engine.Frame(.03);
        EXPECT_FALSE(late || card);
    }
}

// Nothing is compared: the test passes when the engine's destructor returns, although each
// OnDestroy makes the next Phoenix.
TEST(SceneTest, AnEngineEndsAlthoughItsServicesComeBack) {
    struct Phoenix : Component {
        void OnDestroy() override { Node::Create("phoenix")->Add<Phoenix>(); }
    };
    Engine engine;
    Node::Create("phoenix")->Add<Phoenix>();
}

/// Writes down each part of a frame.
struct Clockwork : Component, IPointerDown {
    // Logs twice in one frame, since a wait for the end of the frame may be over in the frame it
    // began in. The name is a value because the coroutine outlives the call that started it.
    Routine Work(std::string name) {
        for (;;) {
            co_await NextFrame();
            gLog.push_back(name);
            co_await EndOfFrame();
            gLog.push_back(name + " end");
        }
    }
    void OnStart() override { gLog.push_back("start"); }
    void OnUpdate() override { gLog.push_back("update"); }
    void OnLateUpdate() override { gLog.push_back("late"); }
    void OnPointerDown(PointerEvent&) override {}
};

struct Typist : Component, ITextInput {
    void OnTextInput(const std::string& t) override { gLog.push_back(t); }
    void OnComposition(const std::string&, int) override {}
    void OnTextKey(int, bool, bool) override {}
    void OnFocusLost() override {}
};

TEST(SceneTest, OrderWithinAFrame) {
    Engine engine;
    auto* typist = Node::Create("typist")->Add<Typist>();
    auto* c = Node::Create("c")->Add<Clockwork>();
    c->StartRoutine(c->Work("r1"));
    c->StartRoutine(c->Work("r2"));
    engine.GetInput().SetFocus(typist);
    engine.GetInput().Text("input");
    // Empties the log after the setup. The text was handed in before this and still shows up
    // below, so it is delivered within the frame, not at the call.
    Take();
    engine.Frame(10);
    EXPECT_THAT(Take(), ElementsAre("input", "start", "update", "r1", "r2", "late", "r1 end", "r2 end"));
}

struct Worker : Component {
    std::function<void()> act;
    bool ready = false;
    struct Local {
        ~Local() { gLog.push_back("local ends"); }
    };
    // act ends the routine in the middle of its step. The rest of that step still runs up to the
    // next co_await, and nothing after it may.
    Routine Once() {
        Local l;
        co_await NextFrame();
        act();
        gLog.push_back("step ends");
        co_await NextFrame();
        gLog.push_back("never");
    }
    Routine Outer() { co_await Once(); }
    Routine Fails() {
        co_await NextFrame();
        throw std::runtime_error("on purpose");
    }
    Routine Waits() {
        co_await Fails();
        co_await Until([this] { return ready; });
        gLog.push_back("ready");
    }
    Routine Every(float seconds, int times) {
        for (int i = 0; i < times; ++i) co_await Seconds(seconds);
        gLog.push_back(std::to_string(Engine::Get().GetFrameCount()));
    }
};

TEST(SceneTest, ARoutineMayEndItself) {
    Engine engine;
    RoutineRef ref;
    Node* n = nullptr;
    Worker* w = nullptr;
    const std::pair<const char*, std::function<void()>> kActs[] = {
        {"stop", [&] { ref.Stop(); }},
        {"stop all", [&] { w->StopAllRoutines(); }},
        {"destroy component", [&] { w->Destroy(); }},
        {"destroy node", [&] { n->Destroy(); }},
        {"switch off", [&] { n->SetActive(false); }},
        {"engine clears", [&] { engine.ClearScene(); }},
    };
    for (auto& [name, act] : kActs)
        for (bool nested : {false, true}) {
            SCOPED_TRACE(name);
            n = Node::Create("n");
            w = n->Add<Worker>();
            w->act = act;
            // The first step stops at NextFrame, so ref is set before act can use it. When nested,
            // two coroutines are on the stack, and both must go.
            ref = w->StartRoutine(nested ? w->Outer() : w->Once());
            EXPECT_TRUE(ref.IsRunning());
            engine.Frame(.03);
            EXPECT_FALSE(ref.IsRunning());
            engine.Frame(.03);
            // Once each and in this order: Local is destroyed only after the step has finished,
            // and the second frame adds nothing.
            EXPECT_THAT(Take(), ElementsAre("step ends", "local ends"));
        }
    n = Node::Create("n");
    w = n->Add<Worker>();
    n->SetActive(false);
    // Not even the first step runs on an inactive node; otherwise Local would leave its line in
    // the log.
    EXPECT_FALSE(w->StartRoutine(w->Once()).IsRunning());
    EXPECT_TRUE(Take().empty());
}

TEST(SceneTest, AFailedRoutineIsLoggedAndItsCallerGoesOn) {
    Engine engine;
    auto* w = Node::Create("w")->Add<Worker>();
    w->StartRoutine(w->Waits());
    LogSink former = SetLogSink([](eLogLevel, std::string_view text) { gLog.emplace_back(text); });
    // Fails throws in this frame, and Waits goes on in the same step up to Until. Its condition is
    // still false, so the next frame logs nothing.
    engine.Frame(.03);
    SetLogSink(former);
    EXPECT_THAT(Take(), ElementsAre(testing::HasSubstr("on purpose")));
    engine.Frame(.03);
    EXPECT_THAT(Take(), ElementsAre());
    w->ready = true;
    engine.Frame(.03);
    EXPECT_THAT(Take(), ElementsAre("ready"));
}

TEST(SceneTest, LongAndShortFrames) {
    struct Case {
        double seconds;
        int frames;
        const char* done;  ///< the frame in which three waits of a tenth of a second are over
    };
    // At 1/30 second a wait of 0.1 takes 3 frames, so three take 9; at 1/60 they take 18. At half
    // a second each wait still needs a frame of its own, which makes 3. With 0, -1 or NaN the
    // waits never end, and the log stays empty.
    for (auto& c : {Case{1 / 30., 30, "9"}, Case{1 / 60., 60, "18"}, Case{.5, 4, "3"}, Case{0, 5, ""}, Case{-1, 5, ""},
                    Case{std::nan(""), 5, ""}}) {
        SCOPED_TRACE(c.seconds);
        Engine engine;
        auto* w = Node::Create("w")->Add<Worker>();
        w->StartRoutine(w->Every(.1f, 3));
        for (int i = 0; i < c.frames; ++i) engine.Frame(c.seconds);
        EXPECT_EQ(Take(), *c.done ? Log{c.done} : Log{});
    }
}

// Within 0.001 on each axis; a NaN compares as false and so fails, too.
bool Near(Vec3 a, Vec3 b) {
    return glm::all(glm::epsilonEqual(a, b, 1e-3f));
}

TEST(SceneTest, PlacesSurviveEveryScale) {
    Engine engine;
    Node* parent = Node::Create("parent");
    Node* child = Node::CreateRect("child", parent);
    Node* other = Node::Create("other");
    // Turned and flat in z, so a trip through this node can lose the place; after it, only finite
    // numbers are asked for.
    other->SetLocalEuler({10, 200, 30});
    other->SetLocalScale({1, 2, 0});
    for (Vec3 scale : {Vec3(1), Vec3(2, 3, 0), Vec3(1 / 300.f), Vec3(-1, 1, 1), Vec3(0, 1, 1), Vec3(0)})
        for (Vec3 euler : {Vec3(0), Vec3(0, 180, 0), Vec3(30, 40, 50), Vec3(0, 90, 0), Vec3(90, 0, 0)}) {
            SCOPED_TRACE(testing::Message() << scale.x << " " << scale.y << " " << scale.z << " / " << euler.x << " "
                                            << euler.y << " " << euler.z);
            parent->SetLocalScale(scale);
            parent->SetLocalEuler(euler);
            child->SetLocalPosition({7, 8, 0});
            child->SetLocalScale(1);
            child->SetLocalRotation(Quat(1, 0, 0, 0));
            // There and back, in the plane, unless an axis of it is gone.
            Vec3 back = parent->ToLocal(parent->ToWorld({3, 4, 0}));
            // An axis with scale 0 loses its coordinate for good: under (0, 1, 1), the point (3,
            // 4, 0) comes back as (0, 4, 0).
            EXPECT_TRUE(Near(back, {scale.x ? 3 : 0, scale.y ? 4 : 0, 0})) << back.x << " " << back.y << " " << back.z;
            Vec3 place = child->GetPosition();
            child->SetParent(nullptr);
            EXPECT_TRUE(Near(child->GetPosition(), place));
            child->SetParent(other);
            child->SetParent(parent);
            for (Vec3 v :
                 {child->GetPosition(), child->GetLocalScale(), child->GetLocalEuler(), child->GetWorldScale()})
                EXPECT_TRUE(std::isfinite(v.x + v.y + v.z));
        }
}

TEST(SceneTest, AnglesAreKeptAsTheyWereSet) {
    Engine engine;
    Node* n = Node::Create("n");
    // Two full turns are the same rotation as none. Working the angles out from the rotation would
    // give 0, so a new parent without a turn must leave them as set.
    n->SetLocalEuler({0, 0, 720});
    n->SetParent(Node::Create("p"));
    EXPECT_EQ(n->GetLocalEuler(), Vec3(0, 0, 720));
    n->SetLocalEuler({0, 90, 0});
    EXPECT_TRUE(Near(n->ToWorld({0, 0, 1}), {1, 0, 0}));  // left-handed: from forward to the right
    // At x = 90 or -90 the turns about y and z fall together, and many triples give the same
    // rotation; the one with z = 0 is expected.
    for (Vec3 e : {Vec3(10, 20, 30), Vec3(-80, 170, -100), Vec3(90, 30, 0), Vec3(-90, 30, 0)}) {
        n->SetLocalRotation(FromEuler(e));
        EXPECT_TRUE(Near(n->GetLocalEuler(), e)) << n->GetLocalEuler().x << " " << n->GetLocalEuler().y;
    }
}

#ifndef __SANITIZE_ADDRESS__
#ifndef __SANITIZE_THREAD__
// One view, 20 groups and 180 leaves are 201 nodes. Sanitisers slow everything down, so the limit
// would mean nothing under them.
TEST(SceneTest, AViewOf200NodesIsCopiedWithinAMillisecond) {
    Engine engine;
    Node* view = Node::CreateRect("view", engine.GetPrototypes());
    for (int i = 0; i < 20; ++i) {
        Node* group = Node::CreateRect("group", view);
        for (int j = 0; j < 9; ++j) Node::CreateRect("leaf", group)->Add<Worker>();
    }
    double best = 1;
    for (int i = 0; i < 20; ++i) {  // the best one: the machine may be busy with other things
        double start = engine.GetRealTime();
        Node* copy = view->Clone();
        best = std::min(best, engine.GetRealTime() - start);
        // Freed outside the measured time, so that copies do not pile up in the scene from round
        // to round.
        copy->Destroy();
        engine.Frame(.03);
    }
    EXPECT_LT(best, .001);
}
#endif
#endif

TEST(SceneTest, PathsAndOrder) {
    Engine engine;
    Node* top = Node::Create("top");
    Node* a = Node::Create("a", top);
    Node* b = Node::Create("a", top);
    Node* deep = Node::Create("deep", b);
    b->SetActive(false);
    EXPECT_EQ(top->Find("a"), a);
    // The first a has no deep, so the search must go on to the second, which is found although it
    // is switched off.
    EXPECT_EQ(top->Find("a/deep"), deep);
    EXPECT_EQ(Node::FindInScene("/top/a/deep"), deep);
    // b is just the variable's name, that node is called a. An empty part, a leading slash below a
    // node, or a path that goes on past the last node finds nothing, either.
    for (const char* none : {"b", "a//deep", "/a", "a/deep/x"}) EXPECT_EQ(top->Find(none), nullptr) << none;
    Node* c = Node::Create("c", top);
    // From a, b, c to a, c, b. Further down, 99 is cut to the last place and -1 to the first.
    c->SetSiblingIndex(1);
    EXPECT_THAT(top->GetChildren(), ElementsAre(a, c, b));
    a->SetSiblingIndex(99);
    EXPECT_THAT(top->GetChildren(), ElementsAre(c, b, a));
    a->SetSiblingIndex(-1);
    EXPECT_THAT(top->GetChildren(), ElementsAre(a, c, b));
    LogSink former = SetLogSink([](eLogLevel, std::string_view) {});
    // A node cannot go below its own descendant, which would close a circle: the call leaves the
    // parent as it was. The empty sink keeps any log of it out of the test's output.
    top->SetParent(deep);
    SetLogSink(former);
    EXPECT_EQ(top->GetParent(), nullptr);
    c->Destroy();
    // The destroyed child no longer counts, although no frame has run since.
    EXPECT_EQ(top->GetChildCount(), 2);
}

}  // namespace
}  // namespace cr
