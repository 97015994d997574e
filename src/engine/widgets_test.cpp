/*
 * Plays a finger on a simulated screen against buttons, toggles, sliders, scroll views, recycling
 * lists and drop-downs, and checks what is seen and what listeners are told. The base fixture owns
 * an engine with a camera and a canvas, and its helpers run a frame after each event they send. A
 * second fixture adds a view of 200 units over a content of 1000, on which the scrolling tests
 * build. Expected numbers follow from these sizes, so a changed size in a fixture changes the
 * numbers in the tests too.
 */
#include "engine/widgets.h"

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/engine_test.h"
#include "engine/layout.h"

namespace cr {
namespace {

// Each test gets its own fixture, and with it an engine of its own that goes when the test ends.
class WidgetsTest : public testing::Test {
protected:
    // Members are constructed before this body runs, so the engine is there when the first node is
    // made.
    WidgetsTest() {
        Node::Create("camera")->Add<Camera>();
        canvas = Node::CreateRect("canvas", nullptr);
        canvas->Add<Canvas>();
        engine.Frame(0);
    }

    /// At a place counted from the middle of the screen.
    Node* Box(const char* name, Vec2 at, Vec2 size, Node* parent = nullptr) {
        Node* n = Node::CreateRect(name, parent ? parent : canvas, size);
        n->SetAnchoredPosition(at);
        // The plate is the box's Graphic: tests read its tint, and toggles take it as their mark.
        n->Add<Plate>();
        return n;
    }
    // Half of 1280 by 720, with y up on both sides: {-100, 50} becomes {540, 410}.
    static Vec2 Screen(Vec2 p) { return p + Vec2(640, 360); }
    // Leaves the finger down. Pair it with Up, or the next press comes while this one is still
    // held.
    void Down(Vec2 p) {
        engine.GetInput().PointerDown(Screen(p));
        engine.Frame(.05);
    }
    void Move(Vec2 p) {
        engine.GetInput().PointerMove(Screen(p));
        engine.Frame(.05);
    }
    void Up(Vec2 p) {
        engine.GetInput().PointerUp(Screen(p));
        engine.Frame(.05);
    }
    void Click(Vec2 p) {
        Down(p);
        Up(p);
    }
    // Goes there in eight equal steps with a frame after each, so the finger has a speed when it
    // is let go. It stays down at the end, which lets a test look at the state during a drag; Up
    // ends it.
    void Drag(Vec2 from, Vec2 to) {
        Down(from);
        for (int i = 1; i <= 8; ++i) Move(from + (to - from) * (static_cast<float>(i) / 8));
    }

    Engine engine;
    Node* canvas;
};

TEST_F(WidgetsTest, ButtonsHonourEveryoneWhoMayForbid) {
    Node* n = Box("n", {0, 0}, {200, 100});
    auto* b = n->Add<Button>();
    int clicks = 0;
    b->onClick.Add([&] { ++clicks; });
    auto* group = canvas->Add<OpacityGroup>();
    struct Case {
        std::function<void(bool)> forbid;
    };
    // Each case forbids on true and allows again on false, so that no case leaves something behind
    // that would stop the clicks of the next.
    const Case cases[] = {
        {[&](bool on) { b->SetInteractive(!on); }},
        {[&](bool on) { group->SetInteractive(!on); }},
        {[&](bool on) { group->SetTakesTouches(!on); }},
        {[&](bool on) {
            // This filter turns down whatever it is asked about; a null delegate takes it away
            // again.
            engine.GetInput().SetFilter(on ? Delegate<bool(Node*, ePointer)>([](Node*, ePointer) { return false; })
                                           : nullptr);
        }},
    };
    for (const Case& c : cases) {
        clicks = 0;
        c.forbid(true);
        Click({0, 0});
        // The distance between the pointers is the index of the case, which tells in a failure who
        // was not obeyed.
        EXPECT_EQ(clicks, 0) << &c - cases;
        c.forbid(false);
        Click({0, 0});
        EXPECT_EQ(clicks, 1) << &c - cases;
    }
    // The count is still 1 from the last case. A click made by code must respect the switch as a
    // touch does, so it stays 1.
    b->SetInteractive(false);
    b->Click();
    EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetsTest, APressShowsAndUndoesOnlyItself) {
    Node* n = Box("n", {0, 0}, {200, 100});
    auto* b = n->Add<Button>();
    // Red is at its full 1 here, so a darkening tint shows as a red below 1, and going back must
    // give this very colour and not white.
    const Color gold{1, .5f, 0, 1};
    n->Get<Graphic>()->SetTint(gold);
    n->SetLocalScale(2);
    Down({0, 0});
    EXPECT_LT(n->GetLocalScale().x, 2);
    EXPECT_LT(n->Get<Graphic>()->GetTint().r, 1);
    Up({0, 0});
    EXPECT_EQ(n->GetLocalScale(), Vec3(2));
    EXPECT_EQ(n->Get<Graphic>()->GetTint(), gold);

    Down({0, 0});
    n->SetLocalScale(3);  // someone else's animation
    n->Get<Graphic>()->SetTint(Color::White());
    // Disabling in the middle of a press undoes the press. Since scale and tint are no longer what
    // the button put there, it must leave them alone instead of bringing back 2 and gold.
    n->SetActive(false);
    EXPECT_EQ(n->GetLocalScale(), Vec3(3));
    EXPECT_EQ(n->Get<Graphic>()->GetTint(), Color::White());
    n->SetActive(true);
    // Ends the press from before the node was switched off, so that the click below starts with a
    // lifted finger.
    Up({0, 0});

    n->SetLocalScale(1);
    int clicks = 0;
    b->onClick.Add([&] { ++clicks; });
    // The box reaches to 100 and 49 is one short of its upper edge at 50. While it is drawn
    // smaller, a place tested against the shrunk box would fall outside and the click would be
    // lost.
    Click({99, 49});  // the edge doesn't shrink away
    EXPECT_EQ(clicks, 1);
}

TEST_F(WidgetsTest, TogglesOfAGroup) {
    auto* group = canvas->Add<ToggleGroup>();
    Toggle* t[3];
    std::string log;
    for (int i = 0; i < 3; ++i) {
        // Centres are 100 apart and boxes 80 wide, so a click at {100, 0} can only hit the second
        // toggle.
        t[i] = Box("t", {i * 100.f, 0}, {80, 80})->Add<Toggle>();
        t[i]->SetMark(Box("mark", {0, 0}, {20, 20}, t[i]->GetNode())->Get<Graphic>());
        t[i]->SetGroup(group);
        t[i]->onChange.Add([&log, i](bool on) { log += (on ? "+" : "-") + std::to_string(i); });
    }
    t[0]->SetOn(true, false);
    EXPECT_EQ(log, "");
    Click({100, 0});
    // The toggle that goes off tells first, then the one that goes on. The exchange also empties
    // the log for the next step.
    EXPECT_EQ(std::exchange(log, ""), "-0+1");
    EXPECT_FALSE(t[0]->GetNode()->Find("mark")->IsActive());
    EXPECT_TRUE(t[1]->GetNode()->Find("mark")->IsActive());
    Click({100, 0});
    EXPECT_TRUE(t[1]->IsOn()) << "the last one stays";
    group->allowNone = true;
    Click({100, 0});
    EXPECT_EQ(std::exchange(log, ""), "-1");
    EXPECT_EQ(group->GetOn(), nullptr);

    t[2]->SetOn(true, false);
    // The whole canvas is copied, the group on it included, so the copied toggles must find the
    // copied group. Otherwise switching on a copy would switch off the original t[2].
    Node* copy = canvas->Clone();
    auto copies = std::vector<Toggle*>();
    copy->CollectInChildren(copies);
    copies[0]->SetOn(true);
    EXPECT_FALSE(copies[2]->IsOn());
    EXPECT_TRUE(t[2]->IsOn()) << "the copy has a group of its own";
    // The copies changed with notification on, yet nothing was logged: listeners of the originals
    // don't hear the copies.
    EXPECT_EQ(log, "");
}

TEST_F(WidgetsTest, Sliders) {
    Node *n = Box("slider", {0, 0}, {240, 40}), *handle = Box("handle", {0, 0}, {40, 40}, n),
         *fill = Box("fill", {0, 0}, {0, 0}, n);
    auto* s = n->Add<Slider>();
    s->SetParts(fill, handle);
    std::vector<float> told;
    s->onChange.Add([&](float v) { told.push_back(v); });
    s->SetRange(0, 10, true);
    s->SetValue(5, false);
    EXPECT_TRUE(told.empty());
    // The handle is 40 wide in a track of 240, so its centre runs from -100 to 100, and 5 of 10
    // lies in the middle.
    EXPECT_FLOAT_EQ(handle->GetLocalPosition().x, 0);
    EXPECT_FLOAT_EQ(fill->GetSize().x, 120);
    // The handle covers -20 to 20, so this takes it 10 right of its centre. Were the grip not
    // kept, the value would jump towards the finger.
    Click({10, 0});
    EXPECT_TRUE(told.empty()) << "taking the handle moves nothing";
    // One whole step is 200 / 10 = 20 units. The finger goes 41 to the right, which makes 5 + 41 /
    // 20 = 7.05, rounded to 7.
    Drag({10, 0}, {51, 0});
    EXPECT_EQ(s->GetValue(), 7);
    Move({900, 0});
    Up({900, 0});
    EXPECT_EQ(s->GetValue(), 10);
    EXPECT_FLOAT_EQ(handle->GetLocalPosition().x, 100) << "inside its track";
    // The handle stands at 100 now, so this press misses it and sends it straight to the finger,
    // at the least value.
    Click({-100, 0});
    // Eight moves gave just 6 and 7: listeners hear of a changed value, not of each move.
    EXPECT_EQ(told, (std::vector<float>{6, 7, 10, 0}));
    // NaN compares false with everything and could slip through a clamp; the value must remain a
    // number.
    s->SetValue(std::nanf(""));
    EXPECT_EQ(s->GetValue(), 0);
    s->interactive = false;
    Click({100, 0});
    EXPECT_EQ(s->GetValue(), 0);
}

// --- Scrolling

class ScrollTest : public WidgetsTest {
protected:
    // The content hangs by its top edge from the top of the view. So its anchored y is how far it
    // is scrolled: 0 at the top, 1000 - 200 = 800 at the end.
    ScrollTest() {
        view = Box("view", {0, 0}, {200, 200});
        content = Node::CreateRect("content", view, {200, 1000});
        content->SetAnchors({.5f, 1}, {.5f, 1});
        content->SetPivot({.5f, 1});
        scroll = view->Add<ScrollView>();
        scroll->SetParts(content);
        scroll->onScroll.Add([this](Vec2) { ++told; });
        engine.Frame(.05);
    }
    float Y() const { return content->GetAnchoredPosition().y; }
    // Five seconds in steps of .05, enough for inertia and the way back from an end to die down.
    void Rest() {
        for (int i = 0; i < 100; ++i) engine.Frame(.05);
    }

    Node *view, *content;
    ScrollView* scroll;
    int told = 0;
};

TEST_F(ScrollTest, FollowsTheFingerGoesOnAndComesBack) {
    EXPECT_EQ(scroll->GetPlace(), Vec2(1, 1));
    Drag({0, 0}, {50, 80});
    // The finger goes 80 in steps of 10, and the first step is spent on becoming a drag, which
    // leaves 70.
    EXPECT_NEAR(Y(), 70, 1) << "from where the drag began";
    EXPECT_FLOAT_EQ(content->GetAnchoredPosition().x, 0);
    EXPECT_GT(told, 0);
    Up({50, 80});
    const float let = Y();
    Rest();
    EXPECT_GT(Y(), let + 20);
    EXPECT_LE(Y(), 800);
    scroll->SetPlace({1, 1});
    Drag({0, 0}, {0, -90});
    EXPECT_LT(Y(), -10);
    // The finger goes about 79 beyond the end after the drag has begun; the content must follow by
    // clearly less.
    EXPECT_GT(Y(), -60) << "the end gives way, but less and less";
    Up({0, -90});
    Rest();
    EXPECT_NEAR(Y(), 0, .02);
    Drag({0, 0}, {0, -90});
    // Disabling has to end the drag. If the view still held itself for dragged, it would never go
    // back to its end.
    scroll->GetNode()->SetActive(false);  // it will not hear of the release
    Up({0, -90});
    scroll->GetNode()->SetActive(true);
    Rest();
    EXPECT_NEAR(Y(), 0, .02);
    scroll->elastic = false;
    Drag({0, 0}, {0, -90});
    EXPECT_NEAR(Y(), 0, .02);
}

TEST_F(ScrollTest, PlacesAreSetWithAndWithoutTelling) {
    // The frame in the fixture may already have told something.
    told = 0;
    scroll->SetPlace({1, .5f}, false);
    engine.Frame(.05);
    // Half of the 800 that can be scrolled.
    EXPECT_NEAR(Y(), 400, .02);
    EXPECT_EQ(told, 0);
    scroll->SetPlace({1, 0});
    EXPECT_EQ(told, 1);
    EXPECT_NEAR(Y(), 800, .02);
    // Now the content is shorter than the view. It has to come back from 800 to the top, and the
    // wheel below finds nothing to move.
    content->SetSize({200, 100});
    Rest();
    EXPECT_EQ(scroll->GetPlace(), Vec2(1, 1)) << "nothing to scroll";
    EXPECT_NEAR(Y(), 0, .02);
    engine.GetInput().Wheel(Screen({0, 0}), {0, -1});
    Rest();
    EXPECT_NEAR(Y(), 0, .02);
}

TEST_F(ScrollTest, ADragAcrossGoesToTheViewAbove) {
    Node* row = Box("row", {0, 0}, {200, 100}, content);
    Node* cards = Node::CreateRect("cards", row, {900, 100});
    cards->SetAnchors({0, .5f}, {0, .5f});
    cards->SetPivot({0, .5f});
    auto* across = row->Add<ScrollView>();
    across->SetParts(cards);
    across->horizontal = true;
    across->vertical = false;
    // Brings the middle of the content, where the row stands, under the finger at {0, 0}.
    scroll->SetPlace({1, .5f});
    engine.Frame(.05);
    const float before = Y();
    Drag({0, 0}, {-90, 5});
    EXPECT_LT(cards->GetAnchoredPosition().x, -50);
    // Compared exactly: the view above must not get even a small part of a sideways drag.
    EXPECT_EQ(Y(), before);
    Up({-90, 5});
    Rest();
    const float x = cards->GetAnchoredPosition().x;
    Drag({0, 0}, {5, 90});
    EXPECT_EQ(cards->GetAnchoredPosition().x, x);
    EXPECT_GT(Y(), before + 50);
}

TEST_F(ScrollTest, RowsPassDragsOnAndAreNotClicked) {
    int clicks = 0;
    // The content's middle is 400 below the top of the view, so this row covers -200 to 100 on the
    // screen and lies under the finger before and after the scrolling.
    Node* row = Box("row", {0, 350}, {200, 300}, content);
    row->Add<Button>()->onClick.Add([&] { ++clicks; });
    Click({0, 50});
    EXPECT_EQ(clicks, 1);
    Drag({0, 10}, {0, 90});
    EXPECT_GT(Y(), 20);
    Up({0, 90});
    EXPECT_EQ(clicks, 1);
    EXPECT_TRUE(scroll->IsMoving());
    Down({0, 50});
    EXPECT_FALSE(scroll->IsMoving()) << "a finger holds it";
    Up({0, 50});
    EXPECT_EQ(clicks, 1) << "that touch was for the list";
    Click({0, 50});
    EXPECT_EQ(clicks, 2);
}

TEST_F(ScrollTest, ScrollBars) {
    Node *n = Box("bar", {120, 0}, {20, 200}), *handle = Box("handle", {0, 0}, {20, 0}, n);
    auto* bar = n->Add<ScrollBar>();
    bar->SetHandle(handle);
    scroll->SetBars(nullptr, bar);
    engine.Frame(.05);
    EXPECT_EQ(bar->GetValue(), 1);
    // The view shows 200 of 1000, a fifth, and the handle is a fifth of the 200 of its bar.
    EXPECT_FLOAT_EQ(handle->GetSize().y, 40);
    scroll->SetPlace({1, .5f});
    EXPECT_FLOAT_EQ(bar->GetValue(), .5f);
    EXPECT_FLOAT_EQ(handle->GetLocalPosition().y, 0);
    Drag({120, 0}, {120, -40});
    // The handle can travel 200 - 40 = 160, so 40 down is a quarter: .5 - .25. The narrow
    // tolerance demands that it counts from the press; the one step of 5 before a drag would
    // already make .03.
    EXPECT_NEAR(scroll->GetPlace().y, .25f, .01f);
    Up({120, -40});
    // The copy's view must move the copy's bar, and leave the original one where it was dragged.
    Ref<Node> copy = canvas->Clone();
    copy->GetInChildren<ScrollView>()->SetPlace({1, 0});
    EXPECT_FLOAT_EQ(copy->GetInChildren<ScrollBar>()->GetValue(), 0);
    EXPECT_NEAR(bar->GetValue(), .25f, .01f);
    content->SetSize({200, 10});
    engine.Frame(.05);
    EXPECT_EQ(bar->GetValue(), 1);
}

TEST_F(ScrollTest, FadesWhereMoreFollows) {
    const auto* mask = view->Add<Mask>();
    // At the top more follows below only, in the middle on both sides, at the end above only. The
    // x of the fade is the lower edge, y the upper one.
    for (auto& [place, low, up] : {std::tuple{1.f, true, false}, {.5f, true, true}, {0.f, false, true}}) {
        scroll->SetPlace({1, place});
        engine.Frame(.05);
        EXPECT_EQ(mask->GetFade().x > 10, low) << place;
        EXPECT_EQ(mask->GetFade().y > 10, up) << place;
    }
}

TEST_F(ScrollTest, ThousandsOfRowsFromAFewCopies) {
    Node* row = Node::CreateRect("row", content, {200, 40});
    auto* list = view->Add<RecyclingList>();
    list->spacing = 10;
    std::vector<int> filled;
    list->Setup(row, [&](Node* n, int i) {
        n->SetName(std::to_string(i));
        filled.push_back(i);
    });
    list->SetCount(10'000);
    // A line takes 40 + 10 = 50, so four of them reach into a view of 200, and rows out of view
    // are not filled.
    EXPECT_EQ(filled, (std::vector<int>{0, 1, 2, 3}));
    // 10,000 lines of 50, less the spacing after the last.
    EXPECT_FLOAT_EQ(content->GetSize().y, 499'990);
    scroll->SetPlace({1, .5f});
    engine.Frame(.05);
    Node* middle = list->GetRow(5000);
    ASSERT_TRUE(middle);
    EXPECT_EQ(middle->GetName(), "5000");
    // The template is a child of the content as well and counts among these.
    EXPECT_LE(content->GetChildCount(), 8);
    const Vec3 before = middle->GetPosition();
    list->SetCount(20'000);
    engine.Frame(.05);
    // Growing to 20,000 rows nearly doubles the content. Keeping the relative place of .5 would
    // jump to other rows; what is kept is the distance scrolled.
    EXPECT_EQ(list->GetRow(5000)->GetPosition(), before) << "stays put while data grows";

    scroll->SetPlace({1, 0});
    engine.Frame(.05);
    EXPECT_TRUE(list->GetRow(19'999));
    // From the far end of 20,000 rows to three: the place has to be brought back into the short
    // content at once, without waiting for a frame.
    list->SetCount(3);
    EXPECT_TRUE(list->GetRow(0) && list->GetRow(2));
    EXPECT_FALSE(list->GetRow(3));
    int active = 0;
    // Spare copies and the template stay as children but are inactive.
    for (Node* c : content->GetChildren()) active += c->IsActive();
    EXPECT_EQ(active, 3);

    filled.clear();
    list->Refresh();
    EXPECT_EQ(filled, (std::vector<int>{0, 1, 2}));
    // The list changes its count while it is filling rows for 100. After the next frame the
    // smaller count must have won, with no rows left of the larger one.
    list->Setup(row, [&](Node*, int) { list->SetCount(1); });  // changed from inside
    list->SetCount(100);
    engine.Frame(.05);
    EXPECT_EQ(list->GetCount(), 1);
    EXPECT_TRUE(list->GetRow(0));
    EXPECT_FALSE(list->GetRow(1));
}

TEST_F(ScrollTest, ARowStaysWithWhatItShows) {
    std::vector<std::string> names{"a", "b", "c", "d", "e", "f"};
    auto* list = view->Add<RecyclingList>();
    list->Setup(
        Node::CreateRect("row", content, {200, 40}), [&](Node* row, int i) { row->SetName(names[i]); },
        [&](int i) { return names[i]; });
    auto show = [&] { list->SetCount(static_cast<int>(names.size())); };
    show();
    // Held by a Ref, to ask later about the very node that showed b.
    const Ref<Node> b = list->GetRow(1);
    names.erase(names.begin());
    show();
    // The name b has moved from index 1 to 0, and its node has gone with it because the key is the
    // same.
    EXPECT_EQ(list->GetRow(0), b.Get());
    names = {"x"};
    show();
    EXPECT_TRUE(list->GetRow(0) != b.Get() && !b->IsActive()) << "a finger on its way to b would hit x";
}

TEST_F(ScrollTest, RecycledGrid) {
    Node* cell = Node::CreateRect("cell", content, {40, 40});
    auto* list = view->Add<RecyclingList>();
    list->perLine = 3;
    list->spacing = 10;
    list->Setup(cell, [](Node*, int) {});
    list->SetCount(7);
    // Seven cells make three lines: 3 * 50 - 10.
    EXPECT_FLOAT_EQ(content->GetSize().y, 140);
    EXPECT_EQ(Vec2(list->GetRow(5)->GetLocalPosition()), Vec2(50, -70));
    EXPECT_EQ(Vec2(list->GetRow(6)->GetLocalPosition()), Vec2(-50, -120));
}

TEST_F(WidgetsTest, DropDowns) {
    Node *n = Box("n", {0, 100}, {200, 40}), *list = Box("list", {0, -70}, {200, 100}, n),
         *row = Box("row", {0, 0}, {200, 30}, list), *other = Box("other", {-300, 0}, {100, 100});
    auto* lines = list->Add<LineLayout>();
    lines->vertical = true;
    Node::CreateRect("text", row)->Add<Text>();
    auto* label = Node::CreateRect("label", n)->Add<Text>();
    // Otherwise the label would take the touches meant for the drop-down under it.
    label->SetTakesTouches(false);
    auto* d = n->Add<DropDown>();
    d->SetParts(label, list, row);
    d->SetOptions({"one", "two", "three"});
    std::vector<int> told;
    d->onChange.Add([&](int i) { told.push_back(i); });
    int clicks = 0;
    other->Add<Button>()->onClick.Add([&] { ++clicks; });
    EXPECT_EQ(label->GetText(), "one");
    d->SetValue(1, false);
    EXPECT_EQ(label->GetText(), "two");

    // Opening moves the list to another parent, and closing brings it back; its place on the
    // screen must stay the same both times.
    const Vec3 at = list->GetPosition();
    Click({0, 100});
    EXPECT_TRUE(list->IsActive());
    EXPECT_LT(glm::distance(list->GetPosition(), at), 1e-5f);
    Click({-300, 0});
    EXPECT_FALSE(list->IsActive());
    EXPECT_EQ(clicks, 0) << "the touch only closes";
    Click({0, 100});
    // The list reaches from 80 down to -20 and rows are 30 high, so the third covers 20 to -10.
    Click({0, 5});  // the third row
    // This also shows that the silent SetValue(1, false) told nobody.
    EXPECT_EQ(told, (std::vector<int>{2}));
    EXPECT_EQ(label->GetText(), "three");
    EXPECT_EQ(list->GetParent(), n);
    // Only the template is left; the rows made for the options are gone.
    EXPECT_EQ(list->GetChildCount(), 1);
    EXPECT_LT(glm::distance(list->GetPosition(), at), 1e-5f);

    Click({0, 100});
    n->SetActive(false);
    EXPECT_FALSE(canvas->Find("drop_down_catcher"));
    n->SetActive(true);
    d->Open();
    // While open, the list is not below n, so destroying n doesn't take it along by itself. The
    // Ref tells whether it is gone without touching a dead node.
    Ref<Node> gone = list;
    n->Destroy();
    engine.Frame(.05);
    EXPECT_FALSE(gone);
    EXPECT_FALSE(canvas->Find("drop_down_catcher"));
}

}  // namespace
}  // namespace cr
