#pragma once
#include <memory>
#include <vector>

#include "engine/delegate.h"
#include "engine/math.h"
#include "engine/node.h"

namespace cr {

class Graphic;
class OpacityGroup;
class Image;

/// The numbers are those that scripts pass through.
enum class eEase {
    eUnset,
    eLinear,
    eInSine,
    eOutSine,
    eInOutSine,
    eInQuad,
    eOutQuad,
    eInOutQuad,
    eInCubic,
    eOutCubic,
    eInOutCubic,
    eInQuart,
    eOutQuart,
    eInOutQuart,
    eInQuint,
    eOutQuint,
    eInOutQuint,
    eInExpo,
    eOutExpo,
    eInOutExpo,
    eInCirc,
    eOutCirc,
    eInOutCirc,
    eInElastic,
    eOutElastic,
    eInOutElastic,
    eInBack,
    eOutBack,
    eInOutBack,
    eInBounce,
    eOutBounce,
    eInOutBounce
};
enum class eLoop { eRestart, eYoyo, eIncremental };
float Ease(eEase ease, float t);

/// Keys drawn by hand; may overshoot and need not end at 1.
struct Curve {
    struct Key {
        float time, value, in, out;  ///< tangents
    };
    std::vector<Key> keys;
    float At(float t) const;
};

/// A running animation. All calls are harmless once it has ended, also from inside its own callbacks. An animation
/// dies silently with its target node. The default ease is out-quad; start values are read when it first runs.
class Tween {
public:
    struct Running;
    Tween() = default;
    explicit Tween(Running* r);

    Tween SetEase(eEase e) const;
    Tween SetEase(std::shared_ptr<const Curve> c) const;
    Tween SetLoops(int count, eLoop kind = eLoop::eRestart) const;  ///< -1: for ever; inside a sequence: once
    Tween SetDelay(float seconds) const;
    Tween SetRelative(bool on = true) const;  ///< the end value counts from the start value
    Tween SetUnscaled(bool on = true) const;  ///< runs on real time
    Tween SetAutoKill(bool on) const;         ///< off: stays after its end, to be restarted
    Tween SetSnapping(bool on = true) const;  ///< whole numbers only
    Tween SetOwner(Node* owner) const;        ///< dies with it too; found by KillTweens(owner)
    Tween OnStart(Action a) const;            ///< the On… callbacks replace each other
    Tween OnUpdate(Action a) const;
    Tween OnStep(Action a) const;  ///< at the end of each loop
    Tween OnComplete(Action a) const;
    Tween OnKill(Action a) const;

    bool IsAlive() const;
    bool IsPlaying() const;
    float GetDuration() const;               ///< of one loop
    void Kill(bool complete = false) const;  ///< the value stays where it is, or jumps to the end
    void Complete(bool withCallbacks = true) const;
    // What runs inside a sequence follows it: the three below do nothing there.
    void Pause() const;  ///< after the update that is running now
    void Play() const;
    void Restart() const;

    Running* Get() const;

protected:
    Ref<Running> mRunning;
};

/// Several animations on one time line. Equal times run in the order of insertion; a long frame runs every missed
/// callback once, in order. An ease over the whole (none unless set) warps the callbacks' times too. It can be added to
/// until it first runs. Parts whose targets are gone are passed over; one that loops for ever ends with the last of
/// them.
class Sequence : public Tween {
public:
    Sequence();  ///< starts on the next update
    Sequence& Append(Tween t);
    Sequence& Join(Tween t);  ///< starts with what was added last
    Sequence& Insert(float at, Tween t);
    Sequence& Interval(float seconds);
    Sequence& Call(Action a);
    Sequence& CallAt(float at, Action a);
};

enum class eAxis { eAll = 7, eX = 1, eY = 2, eZ = 4 };

Tween MoveTo(Node* n, Vec3 world, float seconds, eAxis axis = eAxis::eAll);
Tween MoveLocalTo(Node* n, Vec3 local, float seconds, eAxis axis = eAxis::eAll);
Tween MoveAnchoredTo(Node* n, Vec2 anchored, float seconds, eAxis axis = eAxis::eAll);
Tween MoveAlong(Node* n, std::vector<Vec3> points, float seconds, bool local = false,
                int resolution = 10);  ///< smooth, through all points
Tween JumpTo(Node* n, Vec3 to, float power, int jumps, float seconds, bool local = false);
Tween ScaleTo(Node* n, Vec3 scale, float seconds, eAxis axis = eAxis::eAll);
Tween SizeTo(Node* n, Vec2 sizeDelta, float seconds);
/// The full given turn, from the Euler angles as they were set.
Tween RotateTo(Node* n, Vec3 euler, float seconds);
Tween RotateShortTo(Node* n, Vec3 euler, float seconds, bool local = true);
Tween ColorTo(Graphic* g, Color c, float seconds);
Tween FadeTo(Graphic* g, float alpha, float seconds);
Tween FadeTo(OpacityGroup* g, float alpha, float seconds);
Tween FillTo(Image* i, float fill, float seconds);
Tween PunchScale(Node* n, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
Tween ShakePosition(Node* n, float seconds, Vec3 strength, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ShakeRotation(Node* n, float seconds, Vec3 strength, int vibrato = 10, float randomness = 90,
                    bool fadeOut = true);
Tween ValueTo(float from, float to, float seconds, Delegate<void(float)> set);
Tween NumberTo(int64_t from, int64_t to, float seconds, Delegate<void(int64_t)> set);
/// Any getter and setter; the start is read when it first runs.
Tween ValueTo(Delegate<float()> get, Delegate<void(float)> set, float to, float seconds);
Tween VectorTo(Delegate<Vec3()> get, Delegate<void(Vec3)> set, Vec3 to, float seconds);
/// A timer: nothing but its callbacks.
Tween After(float seconds, Action then);

/// Ends all animations whose target or owner is this node, those inside sequences too.
void KillTweens(Node* n, bool complete = false, bool withCallbacks = true);

/// Runs them; the engine owns it.
class Tweens {
public:
    Tweens();
    ~Tweens();
    void Frame(float scaled, float unscaled);
    int GetRunningCount() const;

    struct State;
    State& GetState() { return *mState; }

private:
    std::unique_ptr<State> mState;
};

}  // namespace cr
