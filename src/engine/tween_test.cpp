/*
 * Checks eases, single tweens and sequences by moving time by hand and comparing the result with
 * numbers worked out beforehand. The shared fixture gives one engine, one node to move and a log
 * to which callbacks append a mark, so that a single string shows which of them ran, how often and
 * in what order. No test waits for real time, so a frame can be as long as a test wants. Much here
 * rests on that: one long frame has to leave the same marks and the same place as many short ones.
 */
#include "engine/tween.h"

#include <gtest/gtest.h>

#include "engine/count_new.h"
#include "engine/engine.h"
#include "engine/graphic.h"

namespace cr {
namespace {

class TweenTest : public testing::Test {
protected:
    // Members are built in the order they are declared, so the engine stands before the node is
    // created.
    Engine engine;
    Node* node = Node::Create("node");
    std::string log;

    // Keeps only the pointer, so `what` must outlive the tween; the literals passed here do.
    Action Note(const char* what) {
        return [this, what] { log += what; };
    }
    // Empties the log as it reads it, so each check sees only the marks made since the last one.
    std::string Take() { return std::exchange(log, ""); }
    float X() const { return node->GetLocalPosition().x; }
    // Linear, so the place follows from the time by plain arithmetic. It also takes y and z to 0.
    // The handle may be dropped: the tween goes on without it.
    Tween Slide(float to, float seconds) { return MoveLocalTo(node, {to, 0, 0}, seconds).SetEase(eEase::eLinear); }
};

TEST_F(TweenTest, EveryEaseGoesFromZeroToOneAndMirrorsItself) {
    for (int i = 1; i <= static_cast<int>(eEase::eInOutBounce); ++i) {
        const auto e = static_cast<eEase>(i);
        EXPECT_NEAR(Ease(e, 1e-5f), 0, .01) << i;
        EXPECT_NEAR(Ease(e, 1 - 1e-5f), 1, .01) << i;
        // From number 2 on the eases come in threes: in, out, in-out. So 2, 5, 8 and so on are the
        // first of a group; i + 1 must be the same curve turned by half a turn, and the first half
        // of i + 2 the same curve at half size. A new ease put inside a group would break this
        // count.
        if (i > 1 && (i - 2) % 3 == 0)
            for (float t : {.1f, .35f, .8f}) {
                EXPECT_NEAR(Ease(e, t) + Ease(static_cast<eEase>(i + 1), 1 - t), 1, 1e-5) << i;
                EXPECT_NEAR(Ease(e, t) / 2, Ease(static_cast<eEase>(i + 2), t / 2), 1e-5) << i;
            }
    }
    // The same as a quadratic ease out: 1 - .5 * .5 = .75.
    EXPECT_FLOAT_EQ(Ease(eEase::eUnset, .5f), .75f);
    EXPECT_LT(Ease(eEase::eInBack, .3f), 0);
}

TEST_F(TweenTest, ACurveMayOvershootAndEndElsewhere) {
    auto c = std::make_shared<Curve>(Curve{{{0, 0, 0, 2}, {.5f, 1.5f, 0, 0}, {1, .8f, 0, 0}}});
    EXPECT_FLOAT_EQ(c->At(.5f), 1.5f);
    EXPECT_FLOAT_EQ(c->At(7), .8f);
    // The curve scales the way: 1.5 at half time puts a slide to 10 at 15, beyond its goal. The
    // last key's .8 holds from then on, so the slide ends at 8, not at 10.
    Slide(10, 1).SetEase(c);
    engine.Frame(.5);
    EXPECT_FLOAT_EQ(X(), 15);
    engine.Frame(.6);
    EXPECT_FLOAT_EQ(X(), 8);
}

TEST_F(TweenTest, ReadsItsStartWhenItFirstRuns) {
    Slide(10, 1).SetDelay(.5f);
    node->SetLocalPosition({4, 0, 0});
    engine.Frame(.25);
    node->SetLocalPosition({6, 0, 0});
    // A quarter second goes to the rest of the delay and half a second to the slide. From 6, where
    // the node stood last, half the way to 10 is 8; a start read when the tween was made would
    // give a smaller number.
    engine.Frame(.75);
    EXPECT_FLOAT_EQ(X(), 8);
    engine.Frame(.5);
    EXPECT_FLOAT_EQ(X(), 10);
    EXPECT_EQ(engine.GetTweens().GetRunningCount(), 0);
}

TEST_F(TweenTest, LoopsCarryTheirRemainder) {
    struct Case {
        eLoop kind;
        float after[3];
    };
    // After 1.4 s the second loop is at .4: restart gives 4, yoyo on its way back gives 10 - 4 =
    // 6, incremental gives 10 + 4 = 14. After 2.8 s the third loop is at .8, and yoyo runs forward
    // again. Five is odd, so yoyo too ends at 10.
    for (const Case& c :
         {Case{eLoop::eRestart, {4, 8, 10}}, {eLoop::eYoyo, {6, 8, 10}}, {eLoop::eIncremental, {14, 28, 50}}}) {
        node->SetLocalPosition(Vec3(0));
        int steps = 0, ends = 0;
        Slide(10, 1).SetLoops(5, c.kind).OnStep([&] { ++steps; }).OnComplete([&] { ++ends; });
        engine.Frame(1.4);
        EXPECT_FLOAT_EQ(X(), c.after[0]);
        engine.Frame(1.4);
        EXPECT_FLOAT_EQ(X(), c.after[1]);
        EXPECT_EQ(steps, 2);
        engine.Frame(9);
        EXPECT_FLOAT_EQ(X(), c.after[2]);
        // The last loop counts as a step as well, though the tween completes there.
        EXPECT_EQ(steps, 5);
        EXPECT_EQ(ends, 1);
    }
}

TEST_F(TweenTest, RotatesTheFullGivenTurnUnlessAskedForTheShortWay) {
    RotateTo(node, {0, 0, 720}, 1).SetEase(eEase::eLinear);
    engine.Frame(.5);
    EXPECT_FLOAT_EQ(node->GetLocalEuler().z, 360);
    engine.Frame(.5);
    EXPECT_FLOAT_EQ(node->GetLocalEuler().z, 720);
    node->SetLocalEuler(Vec3(0));
    RotateShortTo(node, {0, 0, 270}, 1).SetEase(eEase::eLinear);
    engine.Frame(.5);
    // The short way to 270 is 90 degrees backwards, so half of it is 45, and a quaternion holds
    // the sine of half that angle. The sign is dropped because q and -q are the same rotation.
    EXPECT_NEAR(std::abs(node->GetLocalRotation().z), std::sin(glm::radians(22.5)), 1e-5);
}

TEST_F(TweenTest, AxesOfOneNodeBelongToDifferentTweens) {
    // The 99s stand on axes the tween was not given; one of them in the result would mean that it
    // wrote there.
    MoveLocalTo(node, {10, 99, 99}, 1, eAxis::eX).SetEase(eEase::eLinear);
    MoveLocalTo(node, {99, 20, 99}, 1, eAxis::eY).SetEase(eEase::eLinear);
    engine.Frame(.5);
    EXPECT_EQ(node->GetLocalPosition(), Vec3(5, 10, 0));
}

TEST_F(TweenTest, PathsJumpsPunchesAndShakes) {
    MoveAlong(node, {{10, 0, 0}, {10, 10, 0}}, 1).SetEase(eEase::eLinear);
    engine.Frame(.5);
    EXPECT_LT(glm::distance(node->GetLocalPosition(), Vec3(10, 0, 0)), .5f);  // half the way is the middle point
    engine.Frame(.5);
    EXPECT_EQ(node->GetLocalPosition(), Vec3(10, 10, 0));

    JumpTo(node, {30, 10, 0}, 4, 2, 1);
    engine.Frame(.25);
    // A quarter of the time is the middle of the first of two jumps: x has gone 5 of 20, and y
    // stands at its peak, 4 above the ground.
    EXPECT_EQ(node->GetLocalPosition(), Vec3(15, 14, 0));
    engine.Frame(.25);
    EXPECT_EQ(node->GetLocalPosition(), Vec3(20, 10, 0));
    engine.Frame(.5);
    EXPECT_EQ(node->GetLocalPosition(), Vec3(30, 10, 0));

    PunchScale(node, Vec3(.3f), 1);
    ShakePosition(node, 1, Vec3(5));
    float most = 0, away = 0;
    // Nineteen frames of .05 stop at .95, just short of the end. The first swing of the punch adds
    // the whole .3, so the peak lies near 1.3. The frame after the loop passes the end, and both
    // values must then be back exactly.
    for (int i = 0; i < 19; ++i) {
        engine.Frame(.05);
        most = std::max(most, node->GetLocalScale().x);
        away = std::max(away, glm::distance(node->GetLocalPosition(), Vec3(30, 10, 0)));
    }
    EXPECT_GT(most, 1.2f);
    EXPECT_LT(most, 1.31f);
    EXPECT_GT(away, 2);
    engine.Frame(.1);
    EXPECT_EQ(node->GetLocalScale(), Vec3(1));
    EXPECT_EQ(node->GetLocalPosition(), Vec3(30, 10, 0));
}

TEST_F(TweenTest, AmountsEndExact) {
    int64_t shown = 0;
    // One more than 2 to the 53rd, which a double cannot hold: a way through floating point would
    // end one off.
    const int64_t amount = 9'007'199'254'740'993;
    NumberTo(7, amount, 1, [&](int64_t v) { shown = v; });
    engine.Frame(.5);
    EXPECT_GT(shown, 7);
    EXPECT_LT(shown, amount);
    engine.Frame(.5);
    EXPECT_EQ(shown, amount);
}

TEST_F(TweenTest, KillStaysCompleteJumps) {
    Tween t = Slide(10, 1).OnComplete(Note("c")).OnKill(Note("k"));
    engine.Frame(.5);
    t.Kill();
    // The handle outlives its tween, and calls through it then do nothing: the log holds one "k"
    // and no "c".
    t.Kill(true);
    t.Complete();
    t.Restart();
    engine.Frame(1);
    EXPECT_FLOAT_EQ(X(), 5);
    EXPECT_EQ(Take(), "k");

    t = Slide(10, 1).OnComplete(Note("c")).OnKill(Note("k"));
    t.Complete();
    EXPECT_FLOAT_EQ(X(), 10);
    EXPECT_FALSE(t.IsAlive());
    EXPECT_EQ(Take(), "ck");

    t = Slide(0, 1).SetLoops(-1).OnComplete(Note("c"));
    engine.Frame(.5);
    t.Kill(true);  // there is no end to jump to
    EXPECT_FLOAT_EQ(X(), 5);
    EXPECT_EQ(Take(), "");
}

TEST_F(TweenTest, AnythingMayHappenInsideItsOwnCallbacks) {
    const std::pair<const char*, std::function<void(Tween)>> deeds[] = {
        {"kill", [](Tween t) { t.Kill(); }},
        {"kill complete", [](Tween t) { t.Kill(true); }},
        {"complete", [](Tween t) { t.Complete(); }},
        {"destroy", [this](Tween) { node->Destroy(); }},
        {"replace",
         [this](Tween t) {
             t.Kill();
             Slide(-5, 1);
         }},
        {"kill all", [this](Tween) { KillTweens(node, true); }},
    };
    for (auto& [name, deed] : deeds)
        for (int where = 0; where < 5; ++where) {
            node = Node::Create(name);
            int calls = 0, ends = 0;
            Tween t = Slide(10, 1).SetLoops(3);
            Action a = [&, d = &deed] {
                // Only the first call does the deed, because a deed such as Complete can bring on
                // the same callback again.
                if (++calls == 1) (*d)(t);
            };
            t.OnComplete([&] { ++ends; });
            if (where == 0) t.OnStart(a);
            if (where == 1) t.OnUpdate(a);
            if (where == 2) t.OnStep(a);
            if (where == 3) t.OnComplete(a);
            if (where == 4) t.OnKill(a);
            // Turns empty if the deed destroys the node, so that it is not destroyed a second time
            // below.
            Ref<Node> alive = node;
            // 6.3 seconds: enough for three loops of one second and for the slide that "replace"
            // starts on the way.
            for (int i = 0; i < 9; ++i) engine.Frame(.7);
            EXPECT_GE(calls, 1) << name << where;
            EXPECT_LE(ends, 1) << name << where;
            EXPECT_EQ(engine.GetTweens().GetRunningCount(), 0) << name << where;
            if (alive) node->Destroy();
        }
}

TEST_F(TweenTest, RestartInsideOnCompleteRunsAgain) {
    int runs = 0;
    Tween t = Slide(10, 1);
    t.OnComplete([&] {
        // Completing would end the tween, but a restart from inside the callback keeps it alive.
        // The third run does not restart, so it ends there.
        if (++runs < 3) t.Restart();
    });
    for (int i = 0; i < 10; ++i) engine.Frame(.5);
    EXPECT_EQ(runs, 3);
    EXPECT_FALSE(t.IsAlive());
}

TEST_F(TweenTest, DiesSilentlyWithTargetPartOrOwner) {
    Node* owner = Node::Create("owner");
    auto* group = node->Add<OpacityGroup>();
    Tween all[] = {Slide(1, 9), FadeTo(group, 0, 9), After(1, Note("late")).SetOwner(owner)};
    for (auto& t : all) t.OnKill(Note("k"));
    engine.Frame(.1);
    // Only the component goes and its node stays, so the fade must die while the slide on the same
    // node lives on.
    group->Destroy();
    EXPECT_FALSE(all[1].IsAlive());
    EXPECT_TRUE(all[0].IsAlive());
    node->Destroy();
    owner->Destroy();
    EXPECT_FALSE(all[0].IsAlive() || all[2].IsAlive());
    engine.Frame(2);
    EXPECT_EQ(engine.GetTweens().GetRunningCount(), 0);
    EXPECT_EQ(Take(), "");
    // Without a target the handle is empty, and setters can still be chained on it.
    EXPECT_FALSE(MoveTo(nullptr, {}, 1).SetLoops(2).IsAlive());
}

TEST_F(TweenTest, RestsBelowADestroyedNodeUntilItIsKnownWhoSurvives) {
    Node *view = Node::Create("view"), *lost = Node::Create("lost", view), *saved = Node::Create("saved", view);
    Sequence s;
    s.SetOwner(saved);
    s.CallAt(.01f, [&] { view->Destroy(); });
    s.CallAt(.02f, Note("saved"));
    After(.1f, Note("lost")).SetOwner(lost);
    // The call at .01 destroys the parent of `saved`, so the call at .02 must wait although the
    // same frame covers it. Moving `saved` to a living parent lets the sequence go on in the next
    // frame; the tween of `lost` never does.
    engine.GetTweens().Frame(.2f, .2f);
    EXPECT_EQ(Take(), "");
    saved->SetParent(node);
    engine.Frame(.1);
    EXPECT_EQ(Take(), "saved");
    engine.Frame(.1);
    EXPECT_EQ(Take(), "");

    // On its way out, a call can still bring it to its end.
    Node* table = Node::Create("table");
    node->SetParent(table);
    Slide(10, 1);
    table->Destroy();
    KillTweens(node, true);
    EXPECT_FLOAT_EQ(X(), 10);
}

TEST_F(TweenTest, PausedKeptAndUnscaled) {
    Tween t = Slide(10, 1).SetAutoKill(false);
    t.Pause();
    engine.Frame(1);
    EXPECT_FLOAT_EQ(X(), 0);
    t.Play();
    engine.Frame(2);
    // With auto kill off, a tween that has reached its end stops playing but stays alive, and
    // Restart can use it again.
    EXPECT_TRUE(!t.IsPlaying() && t.IsAlive());
    t.Restart();
    EXPECT_FLOAT_EQ(X(), 0);
    engine.SetTimeScale(0);
    engine.Frame(.5);
    EXPECT_FLOAT_EQ(X(), 0);
    t.SetUnscaled();
    engine.Frame(.5);
    EXPECT_FLOAT_EQ(X(), 5);
}

// --- Sequences

TEST_F(TweenTest, ALongFrameRunsEverythingOnceInOrder) {
    auto build = [this] {
        node->SetLocalPosition(Vec3(0));
        Sequence inner;
        inner.Append(After(.5f, Note("i"))).Call(Note("j"));
        Sequence s;
        s.Append(Slide(10, 1).OnComplete(Note("A")))
            .Call(Note("b"))
            .Call(Note("c"))
            .Append(Slide(0, 1).OnStart([this] { log += X() == 10 ? "D" : "?"; }).OnComplete(Note("E")))
            .CallAt(1.5f, Note("d"))
            .CallAt(.25f, Note("a"))
            .CallAt(0, Note("0"))
            .Insert(1.2f, inner)
            .Join(After(.1f, Note("h")))
            .Interval(1)
            .Call(Note("z"));
        s.OnComplete(Note("!"));
        return s;
    };
    const std::string all = "0aAbcDhdijEz!";
    // The steps go from many frames for each item to one frame of 10 s for the whole, and the log
    // must be the same each time.
    for (float step : {1 / 30.f, .1f, .37f, 1.f, 10.f}) {
        Sequence s = build();
        EXPECT_EQ(log, "") << "a callback at time 0 runs on the next update";
        for (float t = 0; t < 4; t += step) engine.Frame(step);
        EXPECT_EQ(Take(), all) << step;
        EXPECT_FALSE(s.IsAlive());
        EXPECT_FLOAT_EQ(X(), 0);
    }
    build().Complete();
    EXPECT_EQ(Take(), all);
    // Without callbacks the jump to the end leaves the log empty.
    build().Complete(false);
    EXPECT_EQ(Take(), "");
}

TEST_F(TweenTest, SequencesLoopInEveryWay) {
    struct Case {
        eLoop kind;
        const char* calls;
        float end;
    };
    // One pass is two seconds: "0" at its start, "a" at 1, "b" at 1.9. On its way back yoyo meets
    // them in reverse, so three passes give 0ab, ba0, 0ab. Incremental adds 30 with each pass and
    // ends at 90.
    for (const Case& c : {Case{eLoop::eRestart, "0ab0ab0ab", 30},
                          {eLoop::eYoyo, "0abba00ab", 30},
                          {eLoop::eIncremental, "0ab0ab0ab", 90}})
        for (float step : {.125f, .7f, 9.f}) {
            node->SetLocalPosition(Vec3(0));
            Sequence s;
            s.CallAt(0, Note("0")).Append(Slide(10, 1)).Call(Note("a")).Append(Slide(30, 1)).CallAt(1.9f, Note("b"));
            s.SetLoops(3, c.kind);
            for (float t = 0; t < 7; t += step) engine.Frame(step);
            EXPECT_EQ(Take(), c.calls) << step;
            EXPECT_FLOAT_EQ(X(), c.end) << step;
        }
    Sequence s;  // a remainder inside a nested loop
    Sequence blink;
    blink.Append(Slide(0, .5f)).Append(Slide(10, .5f)).SetLoops(2);
    s.Append(blink).SetLoops(-1);
    // `blink` takes two seconds with both its loops, so 5.75 lies 1.75 into the third round: .75
    // into its second loop, where the slide from 0 to 10 is half done.
    engine.Frame(5.75);
    EXPECT_FLOAT_EQ(X(), 5);
}

TEST_F(TweenTest, AnEaseOverTheWholeWarpsCallbacksToo) {
    Sequence s;
    s.Append(Slide(10, 1)).CallAt(.5f, Note("half")).SetEase(eEase::eInQuad);
    engine.Frame(.6);
    EXPECT_EQ(Take(), "");
    // The ease bends the sequence's own time: .6 becomes .36, which is before the call at .5. At
    // .8 it becomes .64, and the call has come.
    EXPECT_NEAR(X(), 3.6, 1e-4);
    engine.Frame(.2);
    EXPECT_EQ(Take(), "half");

    // One that swings back, and one that never gets there: every callback still comes once.
    for (auto curve : {Curve{{{0, 0, 0, 0}, {.5f, 1.2f, 0, 0}, {.75f, .3f, 0, 0}, {1, 1, 0, 0}}},
                       Curve{{{0, 0, 0, 0}, {1, .2f, 0, 0}}}}) {
        Sequence t;
        t.Append(Slide(0, .6f).OnComplete(Note("e"))).CallAt(.1f, Note("a")).CallAt(.9f, Note("b"));
        t.SetEase(std::make_shared<Curve>(curve));
        for (int i = 0; i < 25; ++i) engine.Frame(.05);
        // The first curve passes .6, swings back below it and passes it again, yet "e" comes once.
        // The second stops at a fifth of the way, so the slide never completes and gives no "e",
        // while the plain calls still come by the end.
        EXPECT_EQ(Take(), curve.keys.size() > 2 ? "aeb" : "ab");
    }
}

TEST_F(TweenTest, SequencesChangedFromInside) {
    struct Case {
        std::function<void(Sequence)> deed;
        const char* calls;
    };
    // One frame covers the whole sequence, so each deed strikes while that frame still has b, c, d
    // and the end before it.
    const Case cases[] = {
        {[](Sequence s) { s.Kill(); }, "a"},
        {[](Sequence s) { s.Complete(); }, "abcd!"},
        {[](Sequence s) { s.Pause(); }, "abcd!"},  // the frame that runs is finished
        {[](Sequence s) { s.Call({}); }, "abcd!"},
        {[this](Sequence) { node->Destroy(); }, "abcd!"},  // the calls are not the node's
        {[this](Sequence s) { s.SetOwner(node), node->Destroy(); }, "a"},
    };
    for (const Case& c : cases) {
        node = Node::Create("n");
        Sequence s;
        Action deed = [&] {
            log += "a";
            c.deed(s);
        };
        s.Append(Slide(1, 1)).Call(deed).Call(Note("b")).Append(Slide(2, 1)).CallAt(1.5f, Note("c")).Call(Note("d"));
        s.OnComplete(Note("!"));
        engine.Frame(5);
        engine.Frame(5);
        EXPECT_EQ(Take(), c.calls) << &c - cases;
        EXPECT_FALSE(s.IsAlive());
    }
}

TEST_F(TweenTest, PartsOfASequenceEndWithTheirNode) {
    Node* other = Node::Create("other");
    Sequence s, forever;
    s.Append(Slide(10, 1)).Join(MoveLocalTo(other, {10, 0, 0}, 1).SetEase(eEase::eLinear)).Call(Note("done"));
    Sequence inner;
    inner.Append(MoveLocalTo(other, {0, 5, 0}, 1, eAxis::eY));
    forever.Append(inner).SetLoops(-1, eLoop::eYoyo);
    engine.Frame(.5);
    // Takes only the slide of `node` out of the running sequence: it stays at 5, while the other
    // part goes on to 7.5.
    KillTweens(node);
    engine.Frame(.25);
    EXPECT_FLOAT_EQ(X(), 5);
    EXPECT_FLOAT_EQ(other->GetLocalPosition().x, 7.5f);
    other->Destroy();
    engine.Frame(.5);
    EXPECT_EQ(Take(), "done");
    // Its only movement went with `other`. Endless and with nothing left to do, it must end by
    // itself, while `s` still had a call to make.
    EXPECT_FALSE(forever.IsAlive());
}

TEST_F(TweenTest, ASteadyFrameTakesNoMemory) {
    for (int i = 0; i < 200; ++i) {
        Node* n = Node::CreateRect("n", node);
        switch (i % 5) {
            case 0:
                MoveTo(n, {1, 2, 3}, 1).SetLoops(-1, eLoop::eYoyo).OnStep(Note(""));
                break;
            case 1:
                RotateTo(n, {0, 0, 360}, .3f).SetLoops(-1);
                break;
            case 2:
                FadeTo(n->Add<OpacityGroup>(), 0, .5f).SetLoops(-1, eLoop::eYoyo);
                break;
            case 3:
                MoveAlong(n, {{1, 0, 0}, {1, 1, 0}}, 1).SetLoops(-1);
                break;
            case 4:
                Sequence()
                    .Append(ScaleTo(n, Vec3(2), .2f))
                    .Call(Note(""))
                    .Append(ScaleTo(n, Vec3(1), .2f))
                    .SetLoops(-1);
        }
    }
    // Two seconds to warm up: each kind of tween comes round at least once, so storage that grows
    // on first use has grown before the counting starts.
    for (int i = 0; i < 60; ++i) engine.Frame(1 / 30.);
    const int allocations = CountNew([&] {
        for (int i = 0; i < 60; ++i) engine.Frame(1 / 30.);
    });
    // Shows that all were still running while counted. The two parts inside each sequence do not
    // add to the number.
    EXPECT_EQ(engine.GetTweens().GetRunningCount(), 200);
    EXPECT_EQ(allocations, 0);
}

}  // namespace
}  // namespace cr
