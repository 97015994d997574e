/*
 * Plays gestures and keys into the Input of a real Engine and compares what the nodes heard with
 * an expected list. Small listener components append the node's name and the event to the shared
 * gLog, and Take() hands over what has gathered since the last call. Input only queues what it is
 * told, so a step shows its effect after the next engine.Frame, and the seconds passed to Frame
 * are the clock for the timing rules. Points count from the middle of the screen.
 */
#include "engine/input.h"

#include <gtest/gtest.h>

#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/engine_test.h"
#include "engine/graphic.h"

namespace cr {
namespace {

/// What hears of presses, and does something about it when asked.
struct Ear : Component, IPointerDown, IPointerUp, IPointerClick {
    // Hooks a test may set to act from inside a handler. An empty one is skipped, as calling an
    // empty std::function throws.
    std::function<void(PointerEvent&)> onDown, onUp;
    void Note(const char* what) { gLog.push_back(GetNode()->GetName() + what); }
    void OnPointerDown(PointerEvent& e) override {
        Note(" down");
        if (onDown) onDown(e);
    }
    void OnPointerUp(PointerEvent& e) override {
        Note(" up");
        if (onUp) onUp(e);
    }
    void OnPointerClick(PointerEvent&) override { Note(" click"); }
};
struct Hover : Component, IPointerEnter, IPointerExit {
    void OnPointerEnter(PointerEvent&) override { gLog.push_back(GetNode()->GetName() + " enter"); }
    void OnPointerExit(PointerEvent&) override { gLog.push_back(GetNode()->GetName() + " exit"); }
};
struct Drags : Component, IDragBegin, IDrag, IDragEnd {
    std::function<void(PointerEvent&)> onBegin, onDrag;
    void OnDragBegin(PointerEvent& e) override {
        gLog.push_back(GetNode()->GetName() + " begin");
        if (onBegin) onBegin(e);
    }
    void OnDrag(PointerEvent& e) override {
        gLog.push_back(GetNode()->GetName() + " drag");
        if (onDrag) onDrag(e);
    }
    // The dragging flag tells the two endings apart: it is set for a normal release and clear when
    // the drag was broken off, as by a release off the window.
    void OnDragEnd(PointerEvent& e) override { gLog.push_back(GetNode()->GetName() + (e.dragging ? " end" : " lost")); }
};

class InputTest : public testing::Test {
protected:
    // The log is global and outlives a test, so it is emptied before any node can write to it.
    InputTest() {
        gLog.clear();
        camera = Node::Create("camera")->Add<Camera>();
        canvas = Node::CreateRect("canvas", nullptr)->Add<Canvas>();
    }
    /// A touchable rectangle; its centre counts from the middle of the screen.
    Node* Place(const char* name, Node* parent, Vec2 at, Vec2 size = {100, 100}) {
        Node* n = Node::CreateRect(name, parent, size);
        n->SetAnchoredPosition(at);
        n->Add<Plate>();
        return n;
    }
    // Input counts from the lower left corner, so half the design size is added: {0, 0} becomes
    // the middle of the screen.
    static Vec2 At(Vec2 fromMiddle) { return fromMiddle + kDesignSize / 2.f; }
    // Strings the names together front to back; "cba" means c lies in front. One-letter names keep
    // this readable.
    std::string Hits(Vec2 fromMiddle) {
        std::string s;
        for (auto& n : engine.GetInput().HitTest(At(fromMiddle))) s += n->GetName();
        return s;
    }
    // Queues the press and runs the frame that handles it. Each of these three helpers takes .03
    // s, which the timing tests count in.
    void Press(Vec2 at) {
        engine.GetInput().PointerDown(At(at));
        engine.Frame(.03);
    }
    void Move(Vec2 at) {
        engine.GetInput().PointerMove(At(at));
        engine.Frame(.03);
    }
    void Release(Vec2 at) {
        engine.GetInput().PointerUp(At(at));
        engine.Frame(.03);
    }

    // Declared first, so it is constructed before the constructor's body creates nodes.
    Engine engine;
    Camera* camera;
    Canvas* canvas;
};

TEST_F(InputTest, HitsComeFrontToBack) {
    Node* root = canvas->GetNode();
    Node* a = Place("a", root, {0, 0});
    Place("b", a, {0, 0});
    Node* c = Place("c", root, {20, 0});
    // a and b span -50 to 50 and c spans -30 to 70, so 10 lies on all three, -40 misses c and 90
    // misses everything.
    EXPECT_EQ(Hits({10, 0}), "cba");
    EXPECT_EQ(Hits({-40, 0}), "ba");
    EXPECT_EQ(Hits({90, 0}), "");
    // Moves a in front of its sibling c, and its child b goes along.
    a->SetAsLast();
    EXPECT_EQ(Hits({10, 0}), "bac");
    // The order of a nested canvas beats the order of siblings, so c is in front again though a is
    // still last.
    c->Add<Canvas>()->SetOrder(3);
    EXPECT_EQ(Hits({10, 0}), "cba");
    c->Get<Canvas>()->SetTakesTouches(false);
    EXPECT_EQ(Hits({10, 0}), "ba");
    // The group covers a and its child b. With c's canvas already deaf, nothing is left to hit.
    auto* group = a->Add<OpacityGroup>();
    group->SetTakesTouches(false);
    EXPECT_EQ(Hits({10, 0}), "");
    group->SetTakesTouches(true);
    for (auto [alpha, hits] : {std::pair{0.f, ""}, {.01f, "ba"}}) {
        group->SetAlpha(alpha);
        EXPECT_EQ(Hits({10, 0}), hits) << "what shows nothing takes no touch";
    }
    group->Destroy();
    // A flat node is there; one without width or height is not.
    for (auto [scale, hits] :
         {std::pair{Vec3(1, 1, 0), "ba"}, {Vec3(0, 1, 1), ""}, {Vec3(1, 0, 1), ""}, {Vec3(0), ""}}) {
        a->SetLocalScale(scale);
        EXPECT_EQ(Hits({10, 0}), hits);
    }
}

TEST_F(InputTest, MasksHideTheirChildrenOnly) {
    Node* mask = Place("m", canvas->GetNode(), {0, 0});
    Place("x", mask, {0, 0}, {300, 300});
    auto* m = mask->Add<Mask>();
    // At {60, 0} the point is on x, which reaches 150, but outside the mask, which ends at 50.
    EXPECT_EQ(Hits({45, 45}), "xm");
    EXPECT_EQ(Hits({60, 0}), "");
    m->SetShape(Mask::eCircle);
    // The corner point is about 64 from the middle, outside the circle of radius 50. That hides x,
    // while m itself is still hit as a full rectangle.
    EXPECT_EQ(Hits({45, 45}), "m");
    EXPECT_EQ(Hits({45, 0}), "xm");
    m->SetEnabled(false);
    EXPECT_EQ(Hits({60, 0}), "x");
}

struct Target : Component, IThumbTarget, IPointerClick {
    void OnPointerClick(PointerEvent&) override {}
};

TEST_F(InputTest, AThumbNeedNotHitSmallTargetsExactly) {
    Node* panel = Place("p", canvas->GetNode(), {0, 0}, {600, 600});
    Node* small = Place("s", panel, {0, 0}, {40, 64});
    Place("t", panel, {60, 0}, {40, 64})->Add<Target>();
    Place("w", panel, {-200, 0}, {100, 100})->Add<Target>();
    Node* card = Place("c", panel, {0, 80}, {40, 40});
    small->Add<Target>();
    card->Add<Ear>();
    // The front-most name's first letter, or an empty string where nothing is hit.
    auto front = [this](Vec2 at) { return Hits(at).substr(0, 1); };
    // s reaches 20 to the side and 32 up. At -42, 22 beyond its edge, it is still hit, at -46 no
    // longer. Between s and t the nearer edge wins: 28 is 8 from s and 12 from t, 32 the reverse.
    // w is 100 wide and gets no margin, so 1 beyond its edge is the panel. {19, 61} lies on c
    // itself.
    const std::tuple<Vec2, const char*> cases[] = {{{-42, 0}, "s"},  {{-46, 0}, "p"}, {{0, -44}, "s"},
                                                   {{0, -46}, "p"},  {{28, 0}, "s"},  {{32, 0}, "t"},
                                                   {{-251, 0}, "p"}, {{0, 44}, "s"},  {{19, 61}, "c"}};
    for (auto& [at, name] : cases) EXPECT_EQ(front(at), name) << at.x << ", " << at.y;

    Node* neighbour = Place("n", canvas->GetNode(), {-40, 0}, {50, 90});
    // Puts n behind the panel, which then stops taking touches so that n can be reached at all.
    neighbour->SetSiblingIndex(0);
    panel->Get<Plate>()->SetTakesTouches(false);
    neighbour->Add<Ear>();  // it shows beside the target, which lies on a part of it
    EXPECT_EQ(front({-42, 0}), "n");
    neighbour->Destroy();
    panel->Get<Plate>()->SetTakesTouches(true);
    panel->Add<Ear>();  // a shade that closes: the target stands on it
    EXPECT_EQ(front({-42, 0}), "s");
    // The half width is now 10: -33 is 23 beyond the edge and still hits, -36 is 26 beyond and
    // does not.
    small->SetLocalScale(.5f);
    EXPECT_EQ(front({-33, 0}), "s") << "as small as it is seen";
    EXPECT_EQ(front({-36, 0}), "p");
    // The lid listens to nothing, yet it lies in front, and the target's margin does not reach
    // through it.
    Place("lid", canvas->GetNode(), {0, 0}, {600, 600});
    EXPECT_EQ(front({-33, 0}), "l");
}

TEST_F(InputTest, ACanvasInTheWorldTakesTouchesWhereItIsSeen) {
    Node* card = Place("c", canvas->GetNode(), {200, 100}, {40, 40});
    canvas->SetSpace(Canvas::eWorld);
    canvas->GetNode()->SetLocalEuler({60, 0, 0});  // laid on the table
    // Tilting foreshortens the canvas, so the card shows lower than its 100 units. Half the screen
    // is taken off because Hits adds it again.
    Vec2 seen = WorldToScreen(card, card->GetPosition()) - kDesignSize / 2.f;
    EXPECT_LT(seen.y, 60);
    EXPECT_EQ(Hits(seen), "c");
    EXPECT_EQ(Hits({200, 100}), "");
    // Turned over, the card still takes touches from behind.
    card->SetLocalEuler({0, 180, 0});
    EXPECT_EQ(Hits(seen), "c");
}

TEST_F(InputTest, EventsGoToTheNearestListener) {
    Node* list = Place("list", canvas->GetNode(), {0, 0}, {400, 400});
    Node* row = Place("row", list, {0, 0});
    Node* label = Place("label", row, {0, 0}, {50, 50});
    list->Add<Drags>();
    row->Add<Ear>();
    row->Add<Hover>();
    Press({0, 0});
    Release({3, 0});
    // The label is in front but listens to nothing, so its parent row hears the press.
    EXPECT_EQ(Take(), (Log{"row enter", "row down", "row up", "row click"}));
    Press({0, 0});
    Move({5, 0});
    Move({30, 0});
    Move({100, 0});
    Release({0, 0});
    // A move of 5 is too short for a drag. At 30 the list takes over: the row gets its up at once,
    // and no click follows. Enter and exit go on during the drag.
    EXPECT_EQ(Take(),
              (Log{"row down", "row up", "list begin", "list drag", "row exit", "list drag", "row enter", "list end"}));
    Press({0, 0});
    Move({30, 0});
    Release({30, -500});
    EXPECT_EQ(Take(), (Log{"row down", "row up", "list begin", "list drag", "row exit", "list lost"}))
        << "off the window";
    // Brings the pointer back over the row, so that the next press logs no enter.
    Move({0, 0});
    Take();
    // Without anyone to drag, a restless finger still clicks.
    list->Get<Drags>()->SetEnabled(false);
    Press({0, 0});
    Move({30, 0});
    Release({30, 0});
    EXPECT_EQ(Take(), (Log{"row down", "row up", "row click"}));
    Press({0, 0});
    Release({100, 0});
    // Released outside the row, the press still ends with an up but gives no click.
    EXPECT_EQ(Take(), (Log{"row down", "row exit", "row up"}));
    // Within one frame.
    engine.GetInput().PointerDown(At({0, 0}));
    engine.GetInput().PointerUp(At({0, 0}));
    // Switched off before the frame runs: hits are found when the queue is handled, so the row is
    // now in front.
    label->SetActive(false);
    engine.Frame(1);
    EXPECT_EQ(Take(), (Log{"row enter", "row down", "row up", "row click"}));
}

TEST_F(InputTest, APressCanBeHandedOver) {
    Node* root = canvas->GetNode();
    Node* button = Place("button", root, {0, 0});
    button->Add<Ear>();
    Node* card = Place("card", root, {0, 0});
    card->Add<Drags>();
    Node* menu = Place("menu", root, {0, 0}, {1000, 700});
    // Closes on any touch and lets it through.
    menu->Add<Ear>()->onDown = [&](PointerEvent& e) {
        // hits holds menu, card, button, so index 2 skips the card. The button hears its down
        // inside this call, before the menu is destroyed.
        e.HandOver(e.hits[2].Get());
        menu->Destroy();
    };
    card->SetActive(true);
    Press({0, 0});
    card->SetActive(false);
    Release({0, 0});
    EXPECT_EQ(Take(), (Log{"menu down", "button down", "button up", "button click"}));

    // In mid-drag the new one hears a whole drag, the old one nothing more.
    engine.Frame(1);
    card->SetActive(true);
    Node* other = Place("other", root, {300, 0});
    other->Add<Drags>();
    other->Add<Ear>();
    // Without resend, other gets no down. The handover works from the next event, so the move to
    // 300 begins other's drag, and the card never hears an end.
    card->Get<Drags>()->onDrag = [&](PointerEvent& e) { e.HandOver(other, false); };
    Press({0, 0});
    Move({20, 0});
    Move({300, 0});
    Release({300, 0});
    EXPECT_EQ(Take(), (Log{"card begin", "card drag", "other begin", "other drag", "other up", "other end"}));
}

TEST_F(InputTest, OnlyWhatAFingerCanHaveMeantIsHeard) {
    constexpr float kTap = .06f;  // two frames
    // Waits first, so that successive presses are exactly pause apart: pause - .06, then one frame
    // each for press and release. Returns the name in the last entry, or an empty string if nobody
    // heard.
    auto tap = [&](Vec2 at, float pause = 1) {
        engine.Frame(pause - kTap);
        Press(at);
        Release(at);
        const Log heard = Take();
        return heard.empty() ? "" : heard.back().substr(0, heard.back().find(' '));
    };
    auto make = [&](const char* name, Vec2 at) {
        Node* n = Place(name, canvas->GetNode(), at);
        n->Add<Ear>();
        return n;
    };
    Node *below = make("below", {0, 0}), *beside = make("beside", {110, 0}), *above = make("above", {0, 0});
    for (auto [name, pause] : {std::pair{"above", 1.f}, {"above", .1f}, {"above", .2f}, {"above", .1f}})
        EXPECT_EQ(tap({45, 0}, pause), name) << "as often as one likes";
    // Another node than the last tap's, only .1 s later, but it counts because beside lay there
    // before that tap.
    EXPECT_EQ(tap({61, 0}, .1f), "beside") << "it has lain there all the time";

    tap({0, 0});
    above->SetActive(false);
    // Each tap follows within .4 s, and below has replaced above since the last one that counted.
    // Two are dropped, the third goes through.
    for (const char* name : {"", "", "below", "below"}) EXPECT_EQ(tap({3, 0}, .2f), name) << "after two, it is meant";
    above->SetActive(true);
    tap({0, 0});
    above->SetActive(false);
    EXPECT_EQ(tap({0, 0}, .5f), "below") << "not a double click";
    above->SetActive(true);
    tap({0, 0});
    above->SetActive(false);
    EXPECT_EQ(tap({-40, 0}, .2f), "below") << "another spot";

    // What has just come up, or means something else.
    engine.GetInput().Arrives(below);
    // The press falls about .2 s after Arrives, within kReaction. The next line shows that other
    // nodes are not held back.
    EXPECT_EQ(tap({-40, 0}, .25f), "");
    EXPECT_EQ(tap({110, 0}, .2f), "beside");
    engine.GetInput().Arrives(below);
    EXPECT_EQ(tap({-40, 0}, .4f), "below");
    engine.GetInput().Arrives(below);
    // About .32 s after Arrives the reaction time is over, but .38 s after the last press on this
    // spot is still under .4, so the second rule drops it.
    EXPECT_EQ(tap({-40, 0}, .38f), "") << "quick, and there is another price";
    EXPECT_TRUE(beside->IsActive());

    // Seven taps a second, and one thing after the other comes up there.
    above->SetActive(true);
    tap({0, 0});
    above->SetActive(false);
    EXPECT_EQ(tap({0, 0}, .14f), "");
    engine.GetInput().Arrives(below);
    // These presses come about .08, .22 and .36 s after Arrives. The third is past kReaction and
    // follows more than two dropped ones, so it counts.
    for (const char* name : {"", "", "below", "below"})
        EXPECT_EQ(tap({0, 0}, .14f), name) << "whoever taps on is heard";

    // A list that is pushed on and on brings another row each time.
    below->Add<Drags>();
    // The second press comes .09 s after the first and finds above in place of below. It is still
    // heard, because the first one became a drag.
    for (int i = 0; i < 2; ++i) {
        Press({0, 0});
        EXPECT_EQ(Take(), Log{i ? "above down" : "below down"});
        Move({0, 40});
        Release({0, 40});
        above->SetActive(true);
        Take();
    }
}

TEST_F(InputTest, HandlersMayEndWhatTheyAreCalledFor) {
    struct Case {
        const char* name;
        std::function<void(Node*, PointerEvent&)> act;
        Log heard;
    };
    // Each act runs inside the down handler, then the same move and release follow. A node
    // destroyed or switched off hears nothing more. Removing just the Ear leaves the Drags
    // listening, and a cancelled press ends with an up but no click.
    for (auto& c : std::vector<Case>{
             {"destroy", [](Node*n, PointerEvent&) { n->Destroy(); }, {"n down"}},
             {"destroy parent", [](Node*n, PointerEvent&) { n->GetParent()->Destroy(); }, {"n down"}},
             {"switch off", [](Node*n, PointerEvent&) { n->SetActive(false); }, {"n down"}},
             {"remove listener",
              [](Node*n, PointerEvent&) { n->Get<Ear>()->Destroy(); },
              {"n down", "n begin", "n drag", "n end"}},
             {"cancel", [](Node*, PointerEvent&) { Engine::Get().GetInput().CancelPress(); }, {"n down", "n up"}},
             {"re-parent",
              [](Node*n, PointerEvent&) { n->SetParent(n->GetParent()->GetParent()); },
              {"n down", "n begin", "n drag", "n up", "n end"}},
         }) {
        SCOPED_TRACE(c.name);
        engine.Frame(1);  // else another thing lies there for the second click of two
        Node* holder = Node::CreateRect("holder", canvas->GetNode());
        Node* n = Place("n", holder, {0, 0});
        n->Add<Drags>();
        n->Add<Ear>()->onDown = [&](PointerEvent& e) { c.act(n, e); };
        // A Ref turns null when its node is destroyed, so the cleanup skips what the case has
        // ended. Both are needed, since the re-parented n no longer goes with its holder.
        Ref<Node> both[] = {n, holder};
        Press({0, 0});
        Move({30, 0});
        Release({30, 0});
        EXPECT_EQ(Take(), c.heard);
        for (auto& r : both)
            if (r) r->Destroy();
        engine.Frame(.03);
    }
    // In mid-drag.
    engine.Frame(1);
    Node* n = Place("n", canvas->GetNode(), {0, 0});
    // The node is gone after its first drag event, so the second move and the release find nobody,
    // and no end is logged.
    n->Add<Drags>()->onDrag = [&](PointerEvent&) { n->Destroy(); };
    Press({0, 0});
    Move({30, 0});
    Move({60, 0});
    Release({60, 0});
    EXPECT_EQ(Take(), (Log{"n begin", "n drag"}));
}

TEST_F(InputTest, TheFilterLimitsWhoResponds) {
    Node* a = Place("a", canvas->GetNode(), {0, 0});
    a->Add<Ear>();
    a->Add<Drags>();
    Node* b = Place("b", canvas->GetNode(), {200, 0});
    b->Add<Ear>();
    // Refusing eDragBegin for a means that a move of 30 starts no drag, and the release still
    // clicks.
    engine.GetInput().SetFilter([&](Node* n, ePointer kind) { return n == a && kind != ePointer::eDragBegin; });
    Press({200, 0});
    Release({200, 0});
    EXPECT_EQ(Take(), Log{});
    Press({0, 0});
    Move({30, 0});
    Release({30, 0});
    EXPECT_EQ(Take(), (Log{"a down", "a up", "a click"}));
    engine.GetInput().SetFilter({});
    Press({200, 0});
    Release({200, 0});
    EXPECT_EQ(Take(), (Log{"b down", "b up", "b click"}));
}

struct Field : Component, ITextInput {
    void OnTextInput(const std::string& t) override { gLog.push_back(t); }
    void OnComposition(const std::string& t, int cursor) override { gLog.push_back(t + "|" + std::to_string(cursor)); }
    void OnTextKey(int key, bool, bool) override { gLog.push_back("key " + std::to_string(key)); }
    void OnFocusLost() override { gLog.push_back("lost"); }
};

TEST_F(InputTest, KeysAndText) {
    Input& input = engine.GetInput();
    auto* field = Place("f", canvas->GetNode(), {0, 0})->Add<Field>();
    // Without a focus this text is dropped; it is missing from the first Take below.
    input.Text("nobody");
    input.KeyDown(eKeyBack);
    engine.Frame(.03);
    EXPECT_TRUE(input.IsKeyDown(eKeyBack));
    engine.Frame(.03);
    EXPECT_FALSE(input.IsKeyDown(eKeyBack));

    // The queue keeps its order, so the field hears everything before eKeyBack takes the focus
    // away. That press is used up and does not show in IsKeyDown. "key 2" is eKeyEnter.
    input.SetFocus(field);
    input.Composition("न", 1);
    input.Text("नमस्ते");
    input.KeyDown(eKeyEnter);
    input.KeyDown(eKeyBack);  // only puts the keyboard away
    engine.Frame(.03);
    EXPECT_FALSE(input.IsKeyDown(eKeyBack));
    EXPECT_FALSE(input.GetFocus());
    EXPECT_EQ(Take(), (Log{"न|1", "नमस्ते", "key 2", "lost"}));
    // The first release belongs to the press that closed the keyboard and is not reported. The
    // press queued at the end of that round has no field to close, so its release is.
    for (bool isHeard : {false, true}) {
        input.KeyUp(eKeyBack);
        engine.Frame(.03);
        EXPECT_EQ(input.IsKeyReleased(eKeyBack), isHeard);
        input.KeyDown(eKeyBack);
    }
    // Handles the last eKeyBack while nothing has the focus; left in the queue, it would take the
    // focus from the field set next.
    engine.Frame(.03);

    input.SetFocus(field);
    Press({10, 0});
    EXPECT_EQ(input.GetFocus(), field);
    Press({300, 0});
    EXPECT_FALSE(input.GetFocus());
    input.SetFocus(field);
    field->GetNode()->Destroy();
    input.Text("gone");
    engine.Frame(.03);
    // The one "lost" comes from the press at 300. Destroying the focused field logs none, and the
    // text after it reaches nobody.
    EXPECT_EQ(Take(), Log{"lost"});
}

}  // namespace
}  // namespace cr
