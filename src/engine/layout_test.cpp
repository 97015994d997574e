/*
 * Builds small trees under a box of 400 x 100, lets the engine arrange them and compares the
 * rectangles with numbers worked out by hand. Of turns a node's rectangle into distances from its
 * parent's upper left corner, the way padding is counted. The later tests use small components
 * that depend on the order of the pass, count its calls or disturb it.
 */
#include "engine/layout.h"

#include <gtest/gtest.h>

#include "engine/engine.h"

namespace cr {
namespace {

/// A text that needs the more lines the narrower it is; counts how often it is asked to stand still.
struct Words : Component, ILayoutElement {
    float area = 4000;
    // At width 400 this is 10 high; asked before the width is set, it would answer for the old
    // one.
    float GetPreferredSize(int axis) const override { return axis ? area / GetNode()->GetSize().x : 100; }
};
struct Counter : Component, ILayoutController {
    int calls = 0;
    void Arrange(int) override { ++calls; }
};
/// Two that can't agree.
struct Quarrel : Component {
    int resized = 0;
    void OnResize() override {
        ++resized;
        GetNode()->GetParent()->Get<LineLayout>()->spacing += 1;
        // Changed queues the group even during its own pass, unlike a resize, so each pass leaves
        // work for the next.
        GetNode()->GetParent()->Get<LineLayout>()->Changed();
    }
};

class LayoutTest : public testing::Test {
protected:
    Engine engine;
    Node* box = Node::CreateRect("box", nullptr, {400, 100});

    Node* Add(const char* name, Vec2 size = {50, 20}) { return Node::CreateRect(name, box, size); }
    /// From the parent's upper left corner.
    static Rect Of(Node* n) {
        const Rect r = n->GetRect(), p = n->GetParent()->GetRect();
        const Vec3 at = n->GetLocalPosition();
        // Heights grow upwards, so the distance from the top is the parent's upper edge less the
        // child's.
        return {at.x + r.x - p.x, p.y + p.h - (at.y + r.y + r.h), r.w, r.h};
    }
};

TEST_F(LayoutTest, Lines) {
    auto* row = box->Add<LineLayout>();
    row->spacing = 10;
    row->padding = {5, 6, 7, 8};
    Node *a = Add("a"), *hidden = Add("hidden"), *b = Add("b", {30, 40}), *flat = Add("flat"), *free = Add("free");
    hidden->SetActive(false);
    flat->SetLocalScale(0);
    free->Add<LayoutElement>()->ignored = true;
    // An unusual pivot must not show in the result, as Place allows for it.
    b->SetPivot({1, 0});
    engine.Frame(.1);
    EXPECT_EQ(Of(a), (Rect{5, 6, 50, 20}));
    // The hidden child leaves no gap: 5 + 50 + 10 = 65.
    EXPECT_EQ(Of(b), (Rect{65, 6, 30, 40}));
    EXPECT_EQ(Of(flat), (Rect{105, 6, 50, 20})) << "without scale, but in its place";
    // Untouched by the row, it stays in the middle of the box: (400 - 50) / 2 = 175.
    EXPECT_EQ(Of(free), (Rect{175, 40, 50, 20}));

    struct Case {
        eAlign align;
        bool reversed;
        Rect a, b;
    };
    // Three children and two gaps take 150 of the 388 inside the padding. Centred, a starts at 5 +
    // 238 / 2 = 124; at the right and reversed, flat starts at 243, b at 303 and a at 343.
    for (const Case& c : {Case{eAlign::eCenter, false, {124, 39, 50, 20}, {184, 29, 30, 40}},
                          {eAlign::eLowerRight, true, {343, 72, 50, 20}, {303, 52, 30, 40}}}) {
        row->align = c.align;
        row->reversed = c.reversed;
        row->Changed();
        engine.GetLayout().Settle();
        EXPECT_EQ(Of(a), c.a);
        EXPECT_EQ(Of(b), c.b);
    }
    flat->Destroy();
    row->align = eAlign::eUpperLeft;
    row->reversed = false;
    row->expandWidth = row->expandHeight = true;
    engine.Frame(.1);
    // Neither has a wish, so their old sizes don't count: (388 - 10) / 2 = 189 each.
    EXPECT_EQ(Of(a), (Rect{5, 6, 189, 86}));
    EXPECT_EQ(Of(b), (Rect{204, 6, 189, 86}));
    box->SetSize({110, 100});  // shares are counted anew, not from what they grew to
    engine.Frame(.1);
    // 110 - 12 - 10 leaves 88, thus 44 each, and b starts at 5 + 44 + 10 = 59.
    EXPECT_EQ(Of(b), (Rect{59, 6, 44, 86}));
}

TEST_F(LayoutTest, ChildrenGiveWayTowardsTheirLeastSize) {
    auto* row = box->Add<LineLayout>();
    row->controlWidth = true;
    Node* n[2] = {Add("a"), Add("b")};
    for (Node* c : n) c->Add<LayoutElement>()->preferred = {300, 10};
    // The two want 600 in 400. The first can give 100 and the second 300, so the missing 200 is
    // half of that: they lose 50 and 150.
    n[0]->Get<LayoutElement>()->min.x = 200;
    engine.Frame(.1);
    EXPECT_EQ(n[0]->GetSize().x, 250);
    EXPECT_EQ(n[1]->GetSize().x, 150);
}

TEST_F(LayoutTest, Grids) {
    struct Case {
        int columns, rows;
        Vec2 fourth;
        Vec2 size;
    };
    for (const Case& c :
         {Case{0, 0, {330, 0}, {430, 150}}, {2, 0, {110, 80}, {210, 230}}, {0, 2, {0, 80}, {320, 150}}}) {
        box->DestroyChildren();
        auto* g = box->GetOrAdd<GridLayout>();
        g->cell = {100, 70};
        g->spacing = {10, 10};
        g->columns = c.columns;
        g->rows = c.rows;
        for (int i = 0; i < 5; ++i) Add("n");
        // Just wide enough for four columns, 4 * 110 - 10. The fixed cases ignore this width: two
        // columns make three rows, 3 * 80 - 10 = 230 high, and two rows make three columns, 320
        // wide.
        box->SetSize({430, 300});
        engine.Frame(.1);
        const Rect r = Of(box->GetChild(3));
        EXPECT_EQ(Vec2(r.x, r.y), c.fourth);
        EXPECT_EQ(r.Size(), g->cell);
        EXPECT_EQ(Vec2(g->GetPreferredSize(0), g->GetPreferredSize(1)), c.size);
    }
}

TEST_F(LayoutTest, WidthsComeBeforeHeightsThroughNestedGroups) {
    auto* outer = box->Add<LineLayout>();
    outer->vertical = outer->expandWidth = true;
    box->Add<ContentFitter>()->height = true;
    Node* inner = Add("inner");
    auto* row = inner->Add<LineLayout>();
    row->expandWidth = row->controlHeight = true;
    inner->Add<ContentFitter>()->height = true;
    auto* words = Node::CreateRect("words", inner)->Add<Words>();
    Node* last = Add("last", {10, 10});
    engine.GetLayout().Settle(box);
    // The outer group must widen inner to 400 before the words can tell their height, 4000 / 400 =
    // 10. Inner's fitter takes that over before the box adds last's 10.
    EXPECT_EQ(words->GetNode()->GetSize(), Vec2(400, 10));
    EXPECT_EQ(box->GetSize(), Vec2(400, 20));
    words->area = 40000;
    // Setting the field tells the layout nothing, so the node is queued by hand.
    engine.GetLayout().Invalidate(words->GetNode());
    engine.Frame(.1);
    EXPECT_EQ(box->GetSize(), Vec2(400, 110));
    EXPECT_EQ(Of(last), (Rect{0, 100, 400, 10}));
}

TEST_F(LayoutTest, OncePerPassAndNeverForEver) {
    auto* row = box->Add<LineLayout>();
    row->expandWidth = true;
    Node* plain = Add("plain");
    Node* inner = Node::CreateRect("inner", plain);
    // Plain has no controller, which makes inner the top of a tree of its own.
    inner->Stretch();
    inner->Add<LineLayout>()->expandWidth = true;  // apart from the outer group, but resized by it
    Node* leaf = Node::CreateRect("leaf", inner);
    auto* counter = leaf->Add<Counter>();
    engine.Frame(.1);
    EXPECT_EQ(counter->calls, 2) << "once an axis";
    EXPECT_EQ(leaf->GetSize().x, 400);
    engine.Frame(.1);
    EXPECT_EQ(counter->calls, 2) << "nothing changed";
    // Only the outer group is queued by this; inner follows within the same frame because the pass
    // resizes it.
    box->SetSize({200, 100});
    engine.Frame(.1);
    EXPECT_EQ(counter->calls, 4);
    EXPECT_EQ(leaf->GetSize().x, 200);

    auto* q = Add("quarrel")->Add<Quarrel>();
    // Reaching the next line is the real check: a pass that took up its own tree again would never
    // return.
    for (int i = 0; i < 3; ++i) engine.Frame(.1);
    EXPECT_GT(q->resized, 0);
}

}  // namespace
}  // namespace cr
