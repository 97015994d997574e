/*
 * Checks the time lines and animations of DoTweenEx on nodes in a running test engine. The tests
 * chain calls as a script would, let time pass with Wait or Frame, and then compare positions,
 * scales, texts or the calls that came back. Where a test looks for an end, it waits a little
 * longer than the animation takes, such as 1.1 for one second.
 */
#include "core/dotween_ex.h"

#include <gtest/gtest.h>

#include "core/widget_test.h"
#include "engine/text.h"
#include "engine/widgets.h"

namespace cr {
namespace {

class Tweened : public WidgetTest {
protected:
    // Has to stand before t, whose initializer uses it: members are set up in the order of their
    // declaration.
    Node* card = Place("card", {0, 0});
    DoTweenEx* t = card->Add<DoTweenEx>();
    float X() { return card->GetLocalPosition().x; }
};

TEST_F(Tweened, NumbersRunSideBySideAndTheirPartsInTurn) {
    t->Play(1)->DOLocalMoveX(10, 1, false)->DOLocalMoveX(20, 1, false);
    t->Play(3)->DOLocalMoveX(30, 1, false);  // there is no third: still number 1
    t->Play(2)->DoScale(Vec3(2), 1);
    Wait(1.1);
    EXPECT_GE(X(), 10);
    EXPECT_LT(X(), 20);
    EXPECT_FLOAT_EQ(card->GetLocalScale().x, 2);
    Wait(2);
    EXPECT_FLOAT_EQ(X(), 30);

    t->Play(1)->DOLocalMoveX(100, 1, false);
    Wait(.5);
    const float half = X();
    // Kills the move halfway; the empty line that takes its place leaves the card where it is.
    t->Play(1);  // begins anew, with nothing in it
    Wait(1);
    EXPECT_FLOAT_EQ(X(), half);
}

TEST_F(Tweened, StopEndsWhatThereIs) {
    t->Play(1)->DOLocalMoveX(100, 1, false);
    t->Play(2)->DoScale(Vec3(2), 1);
    // With two lines, all three numbers are out of range and must not stop either.
    for (int none : {0, 5, -1}) t->Stop(none);
    t->Stop(1);
    Wait(1.1);
    EXPECT_FLOAT_EQ(X(), 0);
    EXPECT_FLOAT_EQ(card->GetLocalScale().x, 2);
    t->Play(1)->DOLocalMoveX(100, 1, false);
    // OnDestroy stops the lines, so the move that has just begun never gets anywhere.
    t->Destroy();
    Wait(1.1);
    EXPECT_FLOAT_EQ(X(), 0);
}

TEST_F(Tweened, WithoutATimeLineAnimationsRunByThemselves) {
    int over = 0;
    // There is no temSeq yet, so both settings are dropped: no delay holds up the moves, and over
    // stays 0.
    t->SetDelay(5)->OnComplete([&] { ++over; });
    t->DOLocalMoveX(10, 1, false)->DoScale(Vec3(2), 1);
    Wait(1.1);
    EXPECT_FLOAT_EQ(X(), 10);
    EXPECT_FLOAT_EQ(card->GetLocalScale().x, 2);
    EXPECT_EQ(over, 0);
}

TEST_F(Tweened, WhatFollowsAJumpBelongsToIt) {
    int jumps = 0;
    t->Play(1)->DOLocalJump({10, 0, 0}, .5f, false, 5, 1)->DoScale(Vec3(2), .5f)->OnComplete([&] { ++jumps; });
    // The jump has ended and the scale is under way. The callback belongs to the jump's sequence,
    // which the scale has made longer, so it hasn't come yet.
    Wait(.7);
    EXPECT_FLOAT_EQ(X(), 10);
    EXPECT_GT(card->GetLocalScale().x, 1);
    EXPECT_EQ(jumps, 0);
    Wait(.5);
    EXPECT_FLOAT_EQ(card->GetLocalScale().x, 2);
    EXPECT_EQ(jumps, 1);
}

TEST_F(Tweened, NumbersRiseAndReportTheEnd) {
    std::vector<int> seen;
    t->Play(1)->DOToRiseNum(0, 3, 1, [&](int n) { seen.push_back(n); })->SetEase(1);
    Wait(1.1);
    EXPECT_TRUE(std::is_sorted(seen.begin(), seen.end()));
    EXPECT_EQ(seen.front(), 0);
    // The end comes once as a step and once more as the end.
    EXPECT_GE(std::count(seen.begin(), seen.end(), 3), 2);
    EXPECT_EQ(std::count_if(seen.begin(), seen.end(), [](int n) { return n < 0 || n > 3; }), 0);
}

TEST_F(Tweened, SlidersCountInPercent) {
    auto* slider = card->Add<Slider>();
    std::vector<float> ends;
    auto note = [&](float v) { ends.push_back(v); };
    t->DOSliderMove(0, 50, 1, note);
    Wait(1.1);
    EXPECT_FLOAT_EQ(slider->GetValue(), .5f);
    t->DOSliderMove(50, 0, 1, note);
    Wait(.5);
    EXPECT_GT(slider->GetValue(), 0);
    Wait(.6);
    // One call for each move, with its end value in percent: rising to 50, then falling to 0.
    EXPECT_EQ(ends, (std::vector<float>{50, 0}));
}

TEST_F(Tweened, TextIsTypedWithItsTags) {
    auto* label = Node::CreateRect("label", canvas)->Add<Text>();
    auto* typing = label->GetNode()->Add<DoTweenEx>();
    // The last '<' has no '>' after it and must be typed as text.
    typing->Play(1)->DoText("<b>añb</b> < c", 1);
    Wait(.3);
    EXPECT_TRUE(label->GetText().starts_with("<b>a"));
    EXPECT_TRUE(label->GetText().find("</b>") != std::string::npos);
    Wait(.8);
    EXPECT_EQ(label->GetText(), "<b>añb</b> < c");
}

TEST_F(Tweened, LooksAtAPlace) {
    struct Case {
        Vec3 at;
        int flags;
        Vec3 forward;
    };
    const float h = std::sqrt(.5f);
    // The second case loses its height through flag 4. The third has nothing left after that, so
    // no turn is added and the node goes on looking along z.
    for (auto& c : {Case{{5, 0, 5}, 0, {h, 0, h}}, Case{{5, 5, 0}, 4, {1, 0, 0}}, Case{{0, 9, 0}, 4, {0, 0, 1}}}) {
        Node* n = Node::Create("eye");
        n->Add<DoTweenEx>()->DOLookAt(c.at, .1f, c.flags, {0, 1, 0});
        Wait(.2);
        EXPECT_LT(glm::distance(n->GetRotation() * Vec3(0, 0, 1), c.forward), 1e-3f) << c.at.x << c.at.y << c.at.z;
    }
}

TEST_F(Tweened, ATimeLineTakesItsSettings) {
    const struct {
        const char* name;
        void (*set)(DoTweenEx*);
        // Halfway, a plain part has done 1 - .5² = .75 of its way: 10 + 20 * .75 = 25. With
        // eInQuad the line's own time is bent first, to .5² = .25, where the part has done 1 -
        // .75² = .4375, which makes 18.75. The second loop gives the same number a quarter of a
        // second into its round.
        float after, x;  ///< on the way from 10 to 30, which takes a second
    } cases[] = {
        {"plain", [](DoTweenEx*) {}, .5f, 25},
        {"ease", [](DoTweenEx* t) { t->SetEase(static_cast<int>(eEase::eInQuad)); }, .5f, 18.75f},
        {"delay", [](DoTweenEx* t) { t->SetDelay(1); }, 1.5f, 25},
        {"relative", [](DoTweenEx* t) { t->SetRelative(); }, 2, 40},
        {"again", [](DoTweenEx* t) { t->SetLoops(2, 0); }, 1.25f, 18.75f},
        {"and back", [](DoTweenEx* t) { t->SetLoops(2, 1); }, 3, 10},
        {"and on", [](DoTweenEx* t) { t->SetLoops(2, 2); }, 3, 50},
        {"at once", [](DoTweenEx* t) { t->DOComplete(); }, 0, 30},
    };
    for (auto& c : cases) {
        card->SetLocalPosition({10, 0, 0});
        c.set(t->Play(1)->DOLocalMoveX(30, 1, false));
        // Steps of .125 add up without rounding, so each case stops exactly at its time; with 0 no
        // frame runs at all.
        for (float time = 0; time < c.after; time += .125f) Frame(.125);
        EXPECT_NEAR(X(), c.x, .01) << c.name;
    }

    int updates = 0, steps = 0, ends = 0;
    auto count = [&](DoTweenEx* line) {
        line->OnUpdate([&] { ++updates; })->OnStepComplete([&] { ++steps; })->OnComplete([&] { ++ends; });
    };
    count(t->Play(1)->DOLocalMoveX(0, 1, false));
    t->DOComplete();
    Wait(1.1);
    EXPECT_EQ(steps + ends, 0) << "silently";
    engine->SetTimeScale(0);
    t->Play(2)->DoScale(Vec3(2), 1);
    // Two rounds of a second, at 30 frames a second, make the 60 updates. The wait is a second
    // longer, to show that a line kept after its end reports nothing more.
    count(t->Play(1)->DOLocalMoveX(30, 1, false)->SetLoops(2, 0)->SetUpdate(true)->SetAutoKill(false));
    Wait(3);
    EXPECT_FLOAT_EQ(X(), 30);
    EXPECT_FLOAT_EQ(card->GetLocalScale().x, 1) << "the game's time stands still";
    EXPECT_NEAR(updates, 60, 2);
    EXPECT_EQ(steps, 2);
    EXPECT_EQ(ends, 1);
}

TEST_F(Tweened, ShakesEndWhereTheyBegan) {
    Node *eye = Node::Create("eye"), *other = Node::Create("other");
    eye->Add<Camera>();
    eye->SetLocalPosition({1, 2, 3});
    auto* shakes = eye->Add<DoTweenEx>();
    shakes->ShakePosition(1, 5, 10, 90, true)->ShadeRotation(1, 20, 10, 90, true)->ShakeTrans(other, 1, Vec3(20));
    auto away = [&] {
        return Vec3(glm::distance(eye->GetLocalPosition(), Vec3(1, 2, 3)),
                    glm::distance(eye->GetRotation() * Vec3(1), Vec3(1)),
                    glm::distance(other->GetRotation() * Vec3(1), Vec3(1)));
    };
    Vec3 most(0);
    // Records the widest swing of each shake on the way, since at the end all three must be back
    // at rest.
    for (int i = 0; i < 33; ++i) Frame(), most = glm::max(most, away());
    for (int i = 0; i < 3; ++i) {
        EXPECT_GT(most[i], .05f) << i;
        EXPECT_LT(away()[i], 1e-3f) << i;
    }
}

TEST_F(Tweened, MissingTargetsAreHarmless) {
    Node* n = Node::Create("bare");
    auto* bare = n->Add<DoTweenEx>();
    bare->Play(1)
        ->DOAnchorPos({1, 1, 0}, 1, false)
        ->DoImgFade(0, 1)
        ->DoTextFade(0, 1)
        ->DoParentFade(0, 1)
        ->DoMeshMaterialFade(nullptr, 0, 1, "_Color")
        ->DoText("x", 1)
        ->ShakePosition(1, 1, 10, 90, true)
        ->ShakeTrans(nullptr, 1, Vec3(1))
        ->DoPath({}, 1)
        ->DOScrollRectMove(nullptr, {0, 0})
        ->DOLocalMoveX(5, .1f, true);
    // Far less than the seconds asked for above: parts without a target take no time, so the last
    // move is already over.
    Wait(.3);
    EXPECT_FLOAT_EQ(n->GetLocalPosition().x, 5);
}

}  // namespace
}  // namespace cr
