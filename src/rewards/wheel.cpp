/*
 * Turns two rings against each other to a chosen pair of sectors, with running lamps, a ticking
 * pointer and a flashing mark at the end. The result is known before the turning starts: Spin is
 * told the sectors and Aim works out the end angles. OnUpdate then moves both rings along one
 * curve until the time is up, and Stop starts the closing effects and calls the given action.
 */
#include "rewards/wheel.h"

#include <algorithm>
#include <cmath>

#include "core/audio_mgr.h"
#include "core/sounds.h"
#include "core/view_nodes.h"
#include "engine/engine.h"
#include "engine/graphic.h"

namespace cr {
namespace {

constexpr size_t kLit = 5;
constexpr float kTurns = 5;

}  // namespace

const ViewNodes<Wheel::Nodes> Wheel::kNodes(
    "dial_view", "spinNode_tr/dialContentNode/dialNode_tr",
    {{"outCircleNode/dialOutCircle_tr", &Nodes::outer},
     {"outCircleNode/dialOutCircle_tr/dialOutCircleNode_tr/sector_{}/rewardLabel", &Nodes::rewards, 1},
     {"outCircleNode/dialOutCircle_tr/dialOutCircleNode_tr/sector_{}/icon", &Nodes::coins, 1},
     {"inCircleNode/dialInCircle_tr", &Nodes::inner},
     {"inCircleNode/dialInCircle_tr/dialInCircleNode_tr/sector_{}/normalLabel", &Nodes::factors, 1},
     {"inCircleNode/dialInCircle_tr/dialInCircleNode_tr/sector_{}/icon", &Nodes::tables, 1},
     {"inCircleNode/dialInCircle_tr/dialInCircleNode_tr/sector_{}/fullLabel", &Nodes::again, 1},
     {"pointer_img", &Nodes::pointer},
     {"won_img", &Nodes::won},
     {"lightEffectNode/lightListNode_tr", &Nodes::lamps}});

const ViewPaths Wheel::kLuckyWheel("prefab/ui/luckSpin_view",
                                   kNodes.GetPaths("ViewNode_tr/spinNode_tr/dialContentNode/dialNode_tr"));

// --- Lamps

void Lamps::Bind(Node* ring) {
    mLamps.assign(ring->GetChildren().begin(), ring->GetChildren().end());
}

void Lamps::Switch(size_t lamp, bool on) {
    // The first child of a lamp is its light; the lamp itself stays on.
    if (Node* n = mLamps[lamp].Get()) n->GetChild(0)->SetActive(on);
}

void Lamps::SwitchAll(bool on) {
    for (size_t i = 0; i < mLamps.size(); ++i) Switch(i, on);
}

void Lamps::SetWork(eWork work) {
    mWork = work;
    mTime = 0;
    mIndex = 0;
    mIsOn = false;
    SwitchAll(false);
}

void Lamps::Update(float seconds) {
    // Step divides by the number of lamps, so an empty ring must end here.
    if (mLamps.empty()) return;
    const float step = mWork == eFinish ? .2f : .04f;
    // The lamps keep their pace at any frame rate, and the rest is carried over. At .04 a step, a
    // frame of .1 seconds makes two steps and leaves about .02.
    for (mTime += seconds; mTime > step; mTime -= step) Step();
}

void Lamps::Step() {
    const size_t count = mLamps.size();
    if (mWork == eFinish) {
        // Each flash switches all lamps over; when none are left they stay as they are.
        if (mFlashes < 1) return;
        --mFlashes;
        return SwitchAll(mIsOn = !mIsOn);
    }
    if (mWork == eNormal) {
        // Each lamp is switched over in turn, so one round lights the ring and the next darkens
        // it.
        Switch(mIndex, !mLamps[mIndex]->GetChild(0)->IsSelfActive());
    } else {
        // A run of kLit lamps moves on by one: with 20 lamps at index 0, lamp 19 goes out and 0 to
        // 4 are lit. Adding count before taking 1 keeps the unsigned index from wrapping below
        // zero.
        Switch((mIndex + count - 1) % count, false);
        for (size_t i = 0; i < std::min(kLit, count); ++i) Switch((mIndex + i) % count, true);
    }
    mIndex = (mIndex + 1) % count;
}

// --- The rings

/// From where it stands, at the same speed as ever.
void Wheel::Ring::Aim(float turns, float place) {
    // Drops whole turns but keeps the visible angle: -2100 becomes -300. Otherwise the turns of
    // the last spin would eat into the next one.
    from = std::fmod(now, 360.f);
    to = turns * 360 + place;
}

void Wheel::Ring::Show(float part) {
    now = from + (to - from) * part;
    if (node) node->SetLocalEuler({0, 0, now});
}

void Wheel::Init(std::shared_ptr<const Curve> curve) {
    mCurve = std::move(curve);
    mNodes = kNodes.Find(GetNode());
    mOuter.node = mNodes.outer;
    mInner.node = mNodes.inner;
    mLamps.Bind(mNodes.lamps.Get());
    mLamps.SetWork(Lamps::eNormal);
}

void Wheel::Aim(int outer, int inner) {
    // Sectors count from 1. The outer ring turns backwards: sector 1 ends at -1800 - 360 = -2160.
    // The extra -360 keeps its place at or below zero, so higher sectors don't cut into the five
    // turns. The inner ring goes forwards, and its sector 1 ends at 1800.
    mOuter.Aim(-kTurns, -360 + (static_cast<float>(outer) - 1) * 360 / kOuter);
    mInner.Aim(kTurns, (static_cast<float>(inner) - 1) * 360 / kInner);
}

void Wheel::PointAt(int outer, int inner) {
    Aim(outer, inner);
    mOuter.Show(1);
    mInner.Show(1);
}

bool Wheel::Spin(int outer, int inner, Action then) {
    // A refused spin changes nothing, and its action is never called.
    if (mIsTurning) return false;
    Aim(outer, inner);
    mThen = std::move(then);
    mIsTurning = true;
    mTime = 0;
    // The fade from the last win may still be running and would bring the mark back after it is
    // hidden.
    KillTweens(mNodes.won.Get());
    mNodes.won->GetOrAdd<OpacityGroup>()->SetAlpha(0);
    mLamps.SetWork(Lamps::eWorking);
    return true;
}

void Wheel::OnUpdate() {
    const float seconds = Engine::Get().GetDeltaTime();
    mLamps.Update(seconds);
    mSilent -= seconds;
    if (mIsTurning) {
        mTime += seconds;
        const bool isDone = mTime >= kSeconds;
        // The last frame uses exactly 1, so the rings end on their sectors however late it comes.
        // Without a curve the motion is even.
        const float part = isDone ? 1 : mCurve ? mCurve->At(mTime / kSeconds) : mTime / kSeconds;
        mOuter.Show(part);
        mInner.Show(part);
        // Adding a half rounds to the nearest sector, so the change falls midway between two of
        // them: 1.4 sectors give 1 and 1.6 give 2.
        Tick(static_cast<int>(std::floor(mOuter.now / 360 * kOuter + .5f)));
        if (isDone) Stop();
    }
    // The pegs push the pointer aside, and it springs back.
    mBent *= std::exp(-9 * seconds);
    if (mNodes.pointer) mNodes.pointer->SetLocalEuler({0, 0, 22 * mBent});
}

void Wheel::Tick(int sector) {
    // Acts only when the sector has changed since the last frame.
    if (std::exchange(mSector, sector) == sector) return;
    mBent = 1;
    // The pointer is pushed at each change, but at high speed the sounds are kept at least kApart
    // seconds apart.
    if (mSilent > 0) return;
    constexpr float kApart = .055f;
    mSilent = kApart;
    PlaySound(eSound::eWheelTick);
}

void Wheel::Stop() {
    // Cleared before the action runs, so that the action may start another spin.
    mIsTurning = false;
    mLamps.SetWork(Lamps::eFinish);
    PlaySound(eSound::eWheelStop);
    auto* won = mNodes.won->GetOrAdd<OpacityGroup>();
    // Starting from zero, five passes go up, down, up, down, up. An odd number is needed for the
    // mark to stay visible.
    FadeTo(won, 1, .2f).SetLoops(5, eLoop::eYoyo);
    // Emptied before it is called, so an action set by a new spin from inside it is not wiped out
    // afterwards.
    std::exchange(mThen, {})();
}

}  // namespace cr
