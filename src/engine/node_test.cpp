/*
 * Runs the node tree inside a live Engine and compares the exact order of hooks with what each
 * step should cause. Witness and Player append words to the shared gLog, and Take() hands back
 * what has gathered since the last call, so each expectation covers only the steps just before it.
 * A bare Take() drops entries that a test does not care about.
 */
#include "engine/node.h"

#include <gtest/gtest.h>

#include "engine/engine.h"
#include "engine/engine_test.h"

namespace cr {
namespace {

/// Writes down every hook.
struct Witness : Component {
    explicit Witness(std::string n) : name(std::move(n)) {}
    std::string name;
    Ref<Node> link;
    void Note(const char* what) { gLog.push_back(name + what); }
    void OnCreate() override { Note("+"); }
    void OnEnable() override { Note(" on"); }
    void OnStart() override { Note(" start"); }
    void OnUpdate() override { Note(" update"); }
    void OnLateUpdate() override { Note(" late"); }
    void OnResize() override { Note(" size"); }
    void OnDisable() override { Note(" off"); }
    void OnDestroy() override { Note("-"); }
    // The mark tells a copy's entries from the original's. It is in place before OnCreate, as the
    // first entry of a copy already reads "c'+".
    void OnCloned(const CloneMap& map) override {
        link = map(link);
        name += "'";
    }
};

class NodeTest : public testing::Test {
protected:
    // gLog outlives a single test. The engine member is built before this body runs, so whatever
    // its construction logs is dropped too.
    NodeTest() { gLog.clear(); }
    Engine engine;
};

TEST_F(NodeTest, HooksOfALife) {
    Node* a = Node::Create("a");
    a->Add<Witness>("a");
    EXPECT_EQ(Take(), (Log{"a+", "a on"}));
    engine.Frame(.1);
    EXPECT_EQ(Take(), (Log{"a start", "a update", "a late"}));
    // The frame spent inactive logs nothing, and switching back on brings "a on" but no second "a
    // start", since OnStart runs once in a life.
    a->SetActive(false);
    engine.Frame(.1);
    a->SetActive(true);
    EXPECT_EQ(Take(), (Log{"a off", "a on"}));
    engine.Frame(.1);
    EXPECT_EQ(Take(), (Log{"a update", "a late"}));
    Ref<Node> r = a;
    a->Destroy();
    // Checked before the next frame: the handle must read as none at once, although the memory
    // stays until the frame ends.
    EXPECT_FALSE(r);
    EXPECT_EQ(Take(), (Log{"a off", "a-"}));
    engine.Frame(.1);
    EXPECT_TRUE(Take().empty());
}

TEST_F(NodeTest, WhatIsBelowADestroyedNodeCanStillBeSaved) {
    Node* table = Node::Create("table");
    table->SetLocalPosition({5, 0, 0});
    Ref<Node> saved = Node::Create("saved", table), lost = Node::Create("lost", table);
    saved->Add<Witness>("s");
    lost->Add<Witness>("l");
    Take();
    table->Destroy();
    EXPECT_EQ(Take(), (Log{"s off", "l off"}));
    EXPECT_TRUE(saved && lost);
    EXPECT_FALSE(saved->IsInScene());
    EXPECT_FALSE(Node::FindInScene("table/saved"));
    // keepWorld is on by default, so the local position turns from 0 into the table's (5, 0, 0),
    // which the last line checks.
    saved->SetParent(nullptr);
    EXPECT_EQ(Take(), (Log{"s on"}));
    engine.Frame(.1);
    // "l-" comes last because the lost node ends only with the frame, after the updates. It was
    // switched off by the table's end, so "l off" does not come again.
    EXPECT_EQ(Take(), (Log{"s start", "s update", "s late", "l-"}));
    EXPECT_FALSE(lost);
    ASSERT_TRUE(saved);
    EXPECT_EQ(saved->GetPosition(), Vec3(5, 0, 0));
}

TEST_F(NodeTest, TemplatesSleepAndTheirCopiesLive) {
    Node* original = Node::Create("card", engine.GetPrototypes());
    Node* face = Node::Create("face", original);
    face->Add<Witness>("f");
    original->Add<Witness>("c")->link = face;
    engine.Frame(.1);
    EXPECT_TRUE(Take().empty());
    EXPECT_FALSE(Node::FindInScene("card"));
    Node* copy = original->Clone();
    // The whole subtree is created before any of it is enabled, parent before child both times, so
    // OnEnable can count on a complete copy.
    EXPECT_EQ(Take(), (Log{"c'+", "f'+", "c' on", "f' on"}));
    EXPECT_EQ(copy->GetName(), "card(Clone)");
    EXPECT_EQ(copy->Get<Witness>()->link, Ref<Node>(copy->Find("face")));
    EXPECT_EQ(original->Get<Witness>()->link, Ref<Node>(face));
}

TEST_F(NodeTest, RectanglesFollowTheirAnchors) {
    Node* screen = Node::CreateRect("screen", nullptr, {1000, 500});
    Node* panel = Node::CreateRect("panel", screen);
    panel->Stretch(10, 20, 30, 40);
    Node* corner = Node::CreateRect("corner", panel, {50, 50});
    corner->SetAnchors({1, 1}, {1, 1});
    corner->SetAnchoredPosition({-5, -5});
    panel->Add<Witness>("p");
    corner->Add<Witness>("c");
    // Width is 1000 - 10 - 30 = 960 and height 500 - 20 - 40 = 440. The uneven margins shift the
    // centre by (10 - 30) / 2 = -10 and (40 - 20) / 2 = 10. The panel's upper right corner is then
    // at (470, 230), and 5 less each way gives (465, 225).
    EXPECT_EQ(panel->GetRect(), (Rect{-480, -220, 960, 440}));
    EXPECT_EQ(panel->GetLocalPosition(), Vec3(-10, 10, 0));
    EXPECT_EQ(corner->GetPosition(), Vec3(465, 225, 0));
    Take();
    screen->SetSizeDelta({1200, 500});
    // Only the panel stretches with the screen. The corner's two anchors coincide, so it moves by
    // 100 but keeps its size and logs nothing.
    EXPECT_EQ(Take(), (Log{"p size"}));
    EXPECT_EQ(corner->GetPosition(), Vec3(565, 225, 0));
}

struct Player : Component {
    Routine Steps() {
        gLog.push_back("1");
        co_await NextFrame();
        gLog.push_back("2");
        co_await Seconds(.1f);
        gLog.push_back("3");
        co_await Inner();
        gLog.push_back("5");
    }
    Routine Inner() {
        co_await EndOfFrame();
        gLog.push_back("4");
    }
};

TEST_F(NodeTest, RoutinesWait) {
    auto* p = Node::Create("p")->Add<Player>();
    RoutineRef r = p->StartRoutine(p->Steps());
    EXPECT_EQ(Take(), (Log{"1"}));
    engine.Frame(1 / 30.);
    EXPECT_EQ(Take(), (Log{"2"}));
    engine.Frame(1 / 30.);
    engine.Frame(1 / 30.);
    EXPECT_EQ(Take(), (Log{}));
    // The third frame since "2" completes the .1 seconds. "4" and "5" follow in the same frame, as
    // Inner waits only for its end and Steps goes on as soon as Inner is done.
    engine.Frame(1 / 30.);
    EXPECT_EQ(Take(), (Log{"3", "4", "5"}));
    EXPECT_FALSE(r.IsRunning());
    r = p->StartRoutine(p->Steps());
    p->GetNode()->Destroy();
    EXPECT_FALSE(r.IsRunning());
}

#ifndef NDEBUG
// EXPECT_DEATH runs its statement in a child process, so the test itself goes on. No frame has
// passed since Destroy, so it is the handle's own check that stops the program.
TEST_F(NodeTest, AHandleOfWhatEndedStopsTheProgram) {
    Node* n = Node::Create("gone");
    Ref<Node> ref(n);
    n->Destroy();
    EXPECT_DEATH(ref->GetName(), "after its object ended: .*Node");
    EXPECT_DEATH(Ref<Component>()->GetNode(), "never set: .*Component");
}
#endif

}  // namespace
}  // namespace cr
