#include "engine/tween.h"

#include <glm/geometric.hpp>
#include <limits>
#include <memory_resource>

#include "engine/engine.h"
#include "engine/graphic.h"
#include "engine/image.h"
#include "engine/log.h"

namespace cr {
namespace {

/// Frame times are sums of rounded numbers: what is this close counts as reached.
constexpr double kSlack = 1e-5;

template <class T>
bool IsLost(const Ref<T>& r) {
    return !r.Get() && !(r == Ref<T>());
}

}  // namespace

/// One animation. Its place is `time`, on a line of all its loops; Move brings it to another place, and everything
/// else (frames, jumps, parents) goes through that.
struct Tween::Running final : Tracked {
    struct Item {
        double at, end;
        Action call;
        Ref<Running> tween;
        bool isCall, passed = false;  ///< passed: a call that lies behind us
    };

    Tweens::State* home = nullptr;
    Running* parent = nullptr;
    Ref<Node> node, owner;
    Ref<Component> part;

    // A value goes from `from` by `change`. Without a getter, `from` is given.
    std::function<Vec4(Running&)> get;
    std::function<void(Running&, Vec4)> set;
    Vec4 from{0}, to{0}, change{0};
    int round = 0;  ///< finished loops, when they add up
    bool ownEase = false, relative = false, snapping = false, again = false;

    // Or a sequence has items.
    std::vector<Item> items;
    double lastAt = 0;
    double place = -1, mark = -1;  ///< where we are, and how far this pass has come
    bool isSequence = false, up = true, prepared = false;

    eEase ease = eEase::eOutQuad;
    std::shared_ptr<const Curve> curve;
    double length = 0, delay = 0, waited = 0, time = 0;
    int loops = 1, pass = 0;
    eLoop loop = eLoop::eRestart;
    bool unscaled = false, autoKill = true, playing = true, told = false, begun = false, ended = false;
    bool between = false;  ///< a loop is over and the next has not begun
    uint32_t turn = 0;     ///< changes whenever someone else moved or ended it: the code that is under way stops
    Action onStart, onUpdate, onStep, onComplete, onKill;

    double GetTotal() const { return loops < 0 ? std::numeric_limits<double>::infinity() : loops * length; }
    bool IsOrphan() const { return IsLost(node) || IsLost(owner) || IsLost(part); }
    double Eased(double t) const {
        if (curve) return curve->At(static_cast<float>(t));
        return ease == eEase::eLinear ? t : Ease(ease, static_cast<float>(t));
    }
    void End() { EndLife(); }

    void Die(bool loud);
    void Prepare();
    void ReadStart();
    bool Move(double target, bool loud, bool back = false);
    void Rewind() { Move(0, false, true); }

private:
    bool Pose(double x, bool loud, bool back);
    bool Walk(double w, bool goesUp, bool loud);
    bool Adjust(double w);
    bool NextPass();
    void Continue();
    bool IsDeserted() const;
};

using Running = Tween::Running;

struct Tweens::State {
    std::pmr::unsynchronized_pool_resource pool;
    std::vector<Running*> running, dead, freed;

    Running* Make(double seconds) {
        auto* r = std::pmr::polymorphic_allocator<>(&pool).new_object<Running>();
        r->home = this;
        r->length = seconds < 1e-4 ? 0 : seconds;
        running.push_back(r);
        return r;
    }
    /// Nothing ends while its own code may still be running, so only Frame calls this, last.
    void Sweep() {
        std::erase_if(running, [](Running* r) { return r->parent || !r->IsAlive(); });
        while (!dead.empty()) {  // what the callbacks held may end others
            freed.swap(dead);
            for (Running* r : freed) std::pmr::polymorphic_allocator<>(&pool).delete_object(r);
            freed.clear();
        }
    }
};

void Running::Die(bool loud) {
    if (!IsAlive()) return;
    ++turn;
    End();
    home->dead.push_back(this);
    for (size_t i = 0; i < items.size(); ++i)
        if (Running* r = items[i].tween.Get()) r->Die(loud);
    if (loud) onKill();
}

/// From here on the time line is fixed.
void Running::Prepare() {
    if (!isSequence || prepared) return;
    prepared = true;
    for (Item& i : items) {
        if (Running* r = i.tween.Get()) {
            r->Prepare();
            i.at += r->delay;
            i.end = i.at + r->GetTotal();
        }
        length = std::max(length, i.end);
    }
    std::stable_sort(items.begin(), items.end(), [](const Item& a, const Item& b) { return a.at < b.at; });
}

void Running::ReadStart() {
    if (again) {
        from = get ? get(*this) : to;
    } else {
        if (get) from = get(*this);
        change = relative ? to : to - from;
        if (!relative) return;
    }
    to = from + change;
}

/// Goes to a place on the line of all loops, by way of everything that lies between. False when a callback took over.
bool Running::Move(double target, bool loud, bool back) {
    const uint32_t mine = ++turn;
    auto call = [&](const Action& a) {
        if (loud) a();
        return turn == mine;
    };
    if (!begun) {
        if (back) return true;
        if (!std::exchange(told, true) && !call(onStart)) return false;
    }
    if (IsOrphan()) {
        Die(false);
        return false;
    }
    if (!begun || again) {
        Prepare();
        ReadStart();
        begun = true;
        again = false;
    }

    if (back) {
        ended = false;
        if (std::exchange(between, false)) --pass;
        if (!length) pass = 0;
        while (pass > 0 && target < pass * length - kSlack) {
            time = pass * length;
            if (!Pose(0, loud, true)) return false;
            --pass;
            if (isSequence && loop == eLoop::eRestart && !Walk(length, true, false)) return false;
        }
        time = std::max(target, pass * length);
        return Pose(length ? (time - pass * length) / length : 0, loud, true) && call(onUpdate);
    }

    if (target > GetTotal() - kSlack) target = GetTotal();
    if (ended) return true;
    for (;;) {
        if (std::exchange(between, false) && !NextPass()) return false;
        const double start = pass * length, end = start + length;
        const bool done = target > end - kSlack;
        time = done ? end : target;
        if (!Pose(done ? 1 : (target - start) / length, loud, false) || !call(onUpdate)) return false;
        if (!done) return true;
        ended = loops >= 0 && pass + 1 >= loops;
        if (!ended) {
            ++pass;
            between = true;
        }
        if (!call(onStep)) return false;
        if (ended) return call(onComplete);
        if (loops < 0 && IsDeserted()) {
            Die(false);
            return false;
        }
        // Without a length, what loops for ever does so once a frame.
        if (length ? target < end + kSlack : loops < 0) return true;
    }
}

/// x: 0 to 1 within the loop.
bool Running::Pose(double x, bool loud, bool back) {
    if (IsOrphan()) {
        Die(false);
        return false;
    }
    const uint32_t mine = turn;
    const bool odd = loop == eLoop::eYoyo && pass % 2;
    const double t = odd ? 1 - x : x, f = ownEase ? t : Eased(t);
    if (isSequence) {
        const bool goesUp = back == odd;
        if (!Walk(f * length, goesUp, loud)) return false;
        if (x < 1 || back) return true;
        // A curve need not reach the end, but no callback is lost.
        for (size_t i = 0; i < items.size(); ++i) {
            Item& item = items[goesUp ? i : items.size() - 1 - i];
            if (!item.isCall || item.passed == goesUp) continue;
            item.passed = goesUp;
            if (loud) item.call();
            if (turn != mine) return false;
        }
        return true;
    }
    if (!set) return true;
    round = loop == eLoop::eIncremental ? pass : 0;
    const double all = f + round;
    Vec4 v = all == 1 ? to : from + change * static_cast<float>(all);
    if (snapping) v = {std::round(v.x), std::round(v.y), std::round(v.z), v.w};
    set(*this, v);
    return turn == mine;
}

/// Brings a sequence's items to its place w, from event to event, so that a long frame does all in order.
bool Running::Walk(double w, bool goesUp, bool loud) {
    const uint32_t mine = turn;
    w = std::clamp(w, 0., length);
    for (const Item& i : items)
        for (double t : {i.at, i.end})
            if (std::abs(t - w) < kSlack) w = t;
    if (up != goesUp) {
        up = goesUp;
        place = mark = up ? -1 : length + 1;
    }
    // An ease may swing back and forth: values follow, callbacks wait for new ground.
    if (up ? w <= mark : w >= mark) return w == place || Adjust(w);
    if (place != mark && !Adjust(mark)) return false;
    while (place != w) {
        double next = w;
        for (const Item& i : items)
            for (double t : {i.at, i.end})
                if (up ? t > place && t < next : t < place && t > next) next = t;
        place = mark = next;
        for (size_t k = 0; k < items.size(); ++k) {
            Item& i = items[up ? k : items.size() - 1 - k];
            if (i.isCall) {
                if (i.passed == up || (up ? i.at > next : i.at < next)) continue;
                i.passed = up;
                if (loud) i.call();
            } else if (Running* r = i.tween.Get()) {
                if (up ? i.at <= next && !r->ended : i.end >= next && (r->time > 0 || r->ended))
                    r->Move(std::max(0., next - i.at), loud, !up);
            }
            if (turn != mine) return false;
        }
    }
    return true;
}

/// The same without any callback. Later items go back first: they may move the same thing as earlier ones.
bool Running::Adjust(double w) {
    const uint32_t mine = turn;
    for (size_t k = items.size(); k-- > 0;) {
        Running* r = items[k].tween.Get();
        if (r && items[k].at >= w && (r->time > 0 || r->ended)) r->Rewind();
        if (turn != mine) return false;
    }
    for (size_t k = 0; k < items.size(); ++k) {
        Running* r = items[k].tween.Get();
        if (!r || items[k].at >= w) continue;
        const double t = std::min(w - items[k].at, r->GetTotal());
        if (t != r->time) r->Move(t, false, t < r->time);
        if (turn != mine) return false;
    }
    place = w;
    return true;
}

bool Running::NextPass() {
    if (!isSequence || loop == eLoop::eYoyo) return true;
    if (loop == eLoop::eIncremental)
        Continue();
    else if (!Adjust(0))
        return false;
    for (Item& i : items) i.passed = false;
    place = mark = -1;
    up = true;
    return true;
}

/// Each part sets out again from wherever things then are.
void Running::Continue() {
    for (Item& i : items) {
        i.passed = false;
        Running* r = i.tween.Get();
        if (!r) continue;
        r->time = r->pass = 0;
        r->ended = r->between = false;
        r->again = r->begun;
        r->place = r->mark = -1;
        r->up = true;
        r->Continue();
    }
}

/// Nobody could end a sequence that blinks for ever after its picture is gone.
bool Running::IsDeserted() const {
    bool had = false;
    for (const Item& i : items) {
        if (i.isCall) continue;
        had = true;
        if (Running* r = i.tween.Get(); r && !r->IsOrphan()) return false;
    }
    return had;
}

// --- Handles

namespace {

Running* New(double seconds) {
    return Engine::Get().GetTweens().GetState().Make(seconds);
}

/// The moving call for outsiders: also ends what is over.
void Drive(Running& r, double target, bool loud) {
    if (r.Move(target, loud) && r.ended && r.autoKill && !r.parent) r.Die(loud);
}

void Complete(Running& r, bool loud) {
    if (r.IsOrphan()) return r.Die(false);
    if (r.loops < 0 || r.ended) return;
    r.Prepare();
    r.waited = r.delay;
    Drive(r, r.GetTotal(), loud);
}

void Kill(Running& r, bool complete, bool loud) {
    const Ref<Running> alive(&r);
    if (complete) Complete(r, loud);
    if (alive) r.Die(loud);
}

}  // namespace

Tween::Tween(Running* r) : mRunning(r) {}

Running* Tween::Get() const {
    Running* r = mRunning.Get();
    return r && !r->IsOrphan() ? r : nullptr;
}

template <class F>
static Tween With(const Tween& t, F change) {
    if (Running* r = t.Get()) change(*r);
    return t;
}

Tween Tween::SetEase(eEase e) const {
    return With(*this, [&](Running& r) {
        r.ease = e;
        r.curve = nullptr;
    });
}
Tween Tween::SetEase(std::shared_ptr<const Curve> c) const {
    return With(*this, [&](Running& r) { r.curve = std::move(c); });
}
Tween Tween::SetLoops(int count, eLoop kind) const {
    return With(*this, [&](Running& r) {
        r.loops = count < 0 && !r.parent ? -1 : std::max(count, 1);
        r.loop = kind;
    });
}
Tween Tween::SetDelay(float seconds) const {
    return With(*this, [&](Running& r) { r.delay = std::max(seconds, 0.f); });
}
Tween Tween::SetRelative(bool on) const {
    return With(*this, [&](Running& r) { r.relative = on; });
}
Tween Tween::SetUnscaled(bool on) const {
    return With(*this, [&](Running& r) { r.unscaled = on; });
}
Tween Tween::SetAutoKill(bool on) const {
    return With(*this, [&](Running& r) { r.autoKill = on; });
}
Tween Tween::SetSnapping(bool on) const {
    return With(*this, [&](Running& r) { r.snapping = on; });
}
Tween Tween::SetOwner(Node* owner) const {
    return With(*this, [&](Running& r) { r.owner = owner; });
}
Tween Tween::OnStart(Action a) const {
    return With(*this, [&](Running& r) { r.onStart = std::move(a); });
}
Tween Tween::OnUpdate(Action a) const {
    return With(*this, [&](Running& r) { r.onUpdate = std::move(a); });
}
Tween Tween::OnStep(Action a) const {
    return With(*this, [&](Running& r) { r.onStep = std::move(a); });
}
Tween Tween::OnComplete(Action a) const {
    return With(*this, [&](Running& r) { r.onComplete = std::move(a); });
}
Tween Tween::OnKill(Action a) const {
    return With(*this, [&](Running& r) { r.onKill = std::move(a); });
}

bool Tween::IsAlive() const {
    return Get();
}
bool Tween::IsPlaying() const {
    Running* r = Get();
    return r && r->playing && !r->ended;
}
bool Tween::IsComplete() const {
    Running* r = Get();
    return r && r->ended;
}
float Tween::GetDuration() const {
    Running* r = Get();
    return r ? static_cast<float>(r->length) : 0;
}
float Tween::GetElapsed() const {
    Running* r = Get();
    return r ? static_cast<float>(r->time) : 0;
}
void Tween::Kill(bool complete) const {
    if (Running* r = Get()) cr::Kill(*r, complete, true);
}
void Tween::Complete(bool withCallbacks) const {
    Running* r = Get();
    if (!r) return;
    if (r->parent)
        cr::Kill(*r, true, withCallbacks);  // its sequence would take it back
    else
        cr::Complete(*r, withCallbacks);
}
void Tween::Pause() const {
    With(*this, [](Running& r) { r.playing = r.parent; });
}
void Tween::Play() const {
    With(*this, [](Running& r) { r.playing = true; });
}
void Tween::Restart() const {
    With(*this, [](Running& r) {
        if (r.parent) return;
        r.playing = true;
        r.waited = 0;
        r.Rewind();
    });
}
void Tween::Goto(float seconds) const {
    With(*this, [&](Running& r) {
        if (r.parent) return;
        r.waited = r.delay;
        if (seconds < r.time)
            r.Move(std::max(seconds, 0.f), false, true);
        else
            Drive(r, seconds, false);
    });
}

// --- Sequences

Sequence::Sequence() : Tween(New(0)) {
    Running* r = Get();
    r->isSequence = true;
    r->ease = eEase::eLinear;
}

static void AddItem(Running* s, double at, Running* child, Action call) {
    if (!s) return;
    if (s->prepared) return LogWarning("An animation was added to a sequence that runs already");
    at = std::max(at, 0.);
    if (child) {
        for (Running* r = s; r; r = r->parent)
            if (r == child) return;
        if (child->parent) return;
        child->parent = s;
        child->loops = std::max(child->loops, 1);
    }
    const double end = at + (child ? child->delay + child->GetTotal() : 0);
    s->items.push_back({at, end, std::move(call), child, !child});
    s->lastAt = at;
    s->length = std::max(s->length, end);
}

Sequence& Sequence::Append(Tween t) {
    return Insert(GetDuration(), t);
}
Sequence& Sequence::Join(Tween t) {
    if (Running* r = Get()) Insert(static_cast<float>(r->lastAt), t);
    return *this;
}
Sequence& Sequence::Insert(float at, Tween t) {
    if (Running* child = t.Get()) AddItem(Get(), at, child, {});
    return *this;
}
Sequence& Sequence::Interval(float seconds) {
    if (Running* r = Get()) {
        r->lastAt = r->length;
        r->length += std::max(seconds, 0.f);
    }
    return *this;
}
Sequence& Sequence::Call(Action a) {
    return CallAt(GetDuration(), std::move(a));
}
Sequence& Sequence::CallAt(float at, Action a) {
    AddItem(Get(), at, nullptr, std::move(a));
    return *this;
}

// --- What can be moved

namespace {

using Getter = Vec3 (*)(const Node&);
using Setter = void (*)(Node&, Vec3);

Running* Make(Node* n, Vec4 to, float seconds) {
    Running* r = New(seconds);
    r->node = n;
    r->to = to;
    return r;
}

/// Each frame only the wanted axes are written: others may be moved by someone else.
template <Getter get, Setter set>
Tween NodeTo(Node* n, Vec3 to, float seconds, eAxis axis = eAxis::eAll) {
    if (!n) return {};
    Running* r = Make(n, Vec4(to, 0), seconds);
    r->get = [](Running& r) { return Vec4(get(*r.node), 0); };
    if (axis == eAxis::eAll)
        r->set = [](Running& r, Vec4 v) { set(*r.node, Vec3(v)); };
    else
        r->set = [axis](Running& r, Vec4 v) {
            Vec3 now = get(*r.node);
            for (int i = 0; i < 3; ++i)
                if (static_cast<int>(axis) & 1 << i) now[i] = v[i];
            set(*r.node, now);
        };
    return Tween(r);
}

Vec3 GetWorld(const Node& n) {
    return n.GetPosition();
}
void SetWorld(Node& n, Vec3 v) {
    n.SetPosition(v);
}
Vec3 GetLocal(const Node& n) {
    return n.GetLocalPosition();
}
void SetLocal(Node& n, Vec3 v) {
    n.SetLocalPosition(v);
}
Vec3 GetAnchored(const Node& n) {
    return Vec3(n.GetAnchoredPosition(), 0);
}
void SetAnchored(Node& n, Vec3 v) {
    n.SetAnchoredPosition(Vec2(v));
}
Vec3 GetScale(const Node& n) {
    return n.GetLocalScale();
}
void SetScale(Node& n, Vec3 v) {
    n.SetLocalScale(v);
}
Vec3 GetSize(const Node& n) {
    return Vec3(n.GetSizeDelta(), 0);
}
void SetSize(Node& n, Vec3 v) {
    n.SetSizeDelta(Vec2(v));
}
Vec3 GetEuler(const Node& n) {
    return n.GetLocalEuler();
}
void SetEuler(Node& n, Vec3 v) {
    n.SetLocalEuler(v);
}

template <class T>
T& Part(Running& r) {
    return static_cast<T&>(*r.part);
}

template <class T>
Running* MakePart(T* part, Vec4 to, float seconds) {
    Running* r = Make(part->GetNode(), to, seconds);
    r->part = part;
    return r;
}

/// A smooth line through points, walked at an even pace.
struct Path {
    std::vector<Vec3> points;
    std::vector<float> lengths;  ///< up to each of the steps
    int resolution = 10;
    Vec3 shift{0};

    Vec3 Spline(float t) const {
        const int last = static_cast<int>(points.size()) - 1;
        const int i = std::clamp(static_cast<int>(t), 0, last - 1);
        const float u = t - static_cast<float>(i);
        const Vec3 b = points[i], c = points[i + 1];
        const Vec3 a = i ? points[i - 1] : 2.f * b - c, d = i + 1 < last ? points[i + 2] : 2.f * c - b;
        return .5f * (2.f * b + u * (c - a + u * (2.f * a - 5.f * b + 4.f * c - d + u * (3.f * (b - c) + d - a))));
    }
    void Build(Vec3 start, bool relative) {
        if (!lengths.empty()) {
            shift = start - points.front();
            return;
        }
        if (relative)
            for (Vec3& p : points) p += start;
        points.insert(points.begin(), start);
        points.erase(
            std::unique(points.begin(), points.end(), [](Vec3 a, Vec3 b) { return glm::distance(a, b) < 1e-5f; }),
            points.end());
        lengths = {0};
        if (points.size() < 2) return;
        const int steps = (static_cast<int>(points.size()) - 1) * resolution;
        for (int i = 1; i <= steps; ++i)
            lengths.push_back(lengths.back() + glm::distance(Spline(static_cast<float>(i - 1) / resolution),
                                                             Spline(static_cast<float>(i) / resolution)));
    }
    Vec3 At(float f) const {
        if (points.size() < 2 || f <= 0) return points.front() + shift;
        if (f >= 1) return points.back() + shift;
        const float way = f * lengths.back();
        const auto b = std::upper_bound(lengths.begin(), lengths.end() - 1, way), a = b - 1;
        const float t = static_cast<float>(a - lengths.begin()) + (*b > *a ? (way - *a) / (*b - *a) : 0);
        return Spline(t / static_cast<float>(resolution)) + shift;
    }
};

/// Swings from offset to offset and back to where it was; each swing is eased by itself.
template <Getter get, Setter set>
Tween Swing(Node* n, std::vector<Vec3> offsets, float seconds) {
    Running* r = Make(n, {0, 0, 0, 1}, seconds);
    r->relative = r->ownEase = true;
    r->get = [](Running& r) { return Vec4(get(*r.node), 0); };
    r->set = [offsets = std::move(offsets)](Running& r, Vec4 v) {
        const float t =
            std::clamp(v.w - static_cast<float>(r.round), 0.f, 1.f) * static_cast<float>(offsets.size() + 1);
        const size_t i = static_cast<size_t>(t);
        const Vec3 a = i && i <= offsets.size() ? offsets[i - 1] : Vec3(0),
                   b = i < offsets.size() ? offsets[i] : Vec3(0);
        set(*r.node, Vec3(v) + a + (b - a) * static_cast<float>(r.Eased(t - static_cast<float>(i))));
    };
    return Tween(r);
}

template <Getter get, Setter set>
Tween Shake(Node* n, float seconds, Vec3 strength, int vibrato, float randomness, bool fadeOut) {
    if (!n) return {};
    const int count = std::clamp(static_cast<int>(static_cast<float>(vibrato) * seconds), 2, 500) - 1;
    std::vector<Vec3> offsets;
    std::uniform_real_distribution<float> chance(-1, 1);
    auto& random = Engine::Get().GetRandom();
    float angle = 180 * chance(random);
    for (int i = 0; i < count; ++i) {
        // To the other side each time, more or less.
        angle += 180 + chance(random) * randomness;
        const float a = glm::radians(angle), fade = fadeOut ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1;
        offsets.push_back(strength * fade *
                          Vec3(std::cos(a), std::sin(a), i % 2 ? -std::abs(std::cos(a)) : std::abs(std::cos(a))));
    }
    return Swing<get, set>(n, std::move(offsets), seconds);
}

}  // namespace

Tween MoveTo(Node* n, Vec3 world, float seconds, eAxis axis) {
    return NodeTo<GetWorld, SetWorld>(n, world, seconds, axis);
}
Tween MoveLocalTo(Node* n, Vec3 local, float seconds, eAxis axis) {
    return NodeTo<GetLocal, SetLocal>(n, local, seconds, axis);
}
Tween MoveAnchoredTo(Node* n, Vec2 anchored, float seconds, eAxis axis) {
    return NodeTo<GetAnchored, SetAnchored>(n, Vec3(anchored, 0), seconds, axis);
}
Tween ScaleTo(Node* n, Vec3 scale, float seconds, eAxis axis) {
    return NodeTo<GetScale, SetScale>(n, scale, seconds, axis);
}
Tween SizeTo(Node* n, Vec2 sizeDelta, float seconds) {
    return NodeTo<GetSize, SetSize>(n, Vec3(sizeDelta, 0), seconds);
}
Tween RotateTo(Node* n, Vec3 euler, float seconds) {
    return NodeTo<GetEuler, SetEuler>(n, euler, seconds);
}

Tween RotateShortTo(Node* n, Vec3 euler, float seconds, bool local) {
    if (!n) return {};
    struct Turn {
        Quat from, to;
    };
    auto turn = std::make_shared<Turn>();
    Running* r = Make(n, {0, 0, 0, 1}, seconds);
    r->get = [turn, euler, local](Running& r) {
        turn->from = local ? r.node->GetLocalRotation() : r.node->GetRotation();
        turn->to = r.relative ? turn->from * FromEuler(euler) : FromEuler(euler);
        return Vec4(0);
    };
    r->set = [turn, local](Running& r, Vec4 v) {
        const Quat q = glm::slerp(turn->from, turn->to, v.w);
        local ? r.node->SetLocalRotation(q) : r.node->SetRotation(q);
    };
    return Tween(r);
}

Tween MoveAlong(Node* n, std::vector<Vec3> points, float seconds, bool local, int resolution) {
    if (!n || points.empty()) return {};
    const Vec3 last = points.back();
    auto path = std::make_shared<Path>(Path{std::move(points), {}, std::max(resolution, 1)});
    Running* r = Make(n, Vec4(last, 1), seconds);
    r->get = [path, local](Running& r) {
        const Vec3 start = local ? r.node->GetLocalPosition() : r.node->GetPosition();
        path->Build(start, r.relative);
        return Vec4(start, 0);
    };
    r->set = [path, local](Running& r, Vec4 v) {
        const Vec3 p = path->At(v.w - static_cast<float>(r.round)) + Vec3(r.change) * static_cast<float>(r.round);
        local ? r.node->SetLocalPosition(p) : r.node->SetPosition(p);
    };
    return Tween(r);
}

/// A throw: even over the ground, so without an ease unless one is set.
Tween JumpTo(Node* n, Vec3 to, float power, int jumps, float seconds, bool local) {
    if (!n) return {};
    Running* r = Make(n, Vec4(to, 1), seconds);
    r->ease = eEase::eLinear;
    r->get = [local](Running& r) { return Vec4(local ? r.node->GetLocalPosition() : r.node->GetPosition(), 0); };
    r->set = [power, jumps = std::max(jumps, 1), local](Running& r, Vec4 v) {
        const float hop = v.w * static_cast<float>(jumps), u = hop - std::floor(hop);
        const Vec3 p = Vec3(v) + Vec3(0, 4 * power * u * (1 - u), 0);
        local ? r.node->SetLocalPosition(p) : r.node->SetPosition(p);
    };
    return Tween(r);
}

Tween PunchScale(Node* n, Vec3 by, float seconds, int vibrato, float elasticity) {
    if (!n) return {};
    const int count = std::clamp(static_cast<int>(static_cast<float>(vibrato) * seconds), 2, 500) - 1;
    std::vector<Vec3> offsets;
    for (int i = 0; i < count; ++i)
        offsets.push_back(by * (1 - static_cast<float>(i) / static_cast<float>(count)) * (i % 2 ? -elasticity : 1));
    return Swing<GetScale, SetScale>(n, std::move(offsets), seconds);
}
Tween ShakePosition(Node* n, float seconds, Vec3 strength, int vibrato, float randomness, bool fadeOut) {
    return Shake<GetLocal, SetLocal>(n, seconds, strength, vibrato, randomness, fadeOut);
}
Tween ShakeRotation(Node* n, float seconds, Vec3 strength, int vibrato, float randomness, bool fadeOut) {
    return Shake<GetEuler, SetEuler>(n, seconds, strength, vibrato, randomness, fadeOut);
}

Tween ColorTo(Graphic* g, Color c, float seconds) {
    if (!g) return {};
    Running* r = MakePart(g, {c.r, c.g, c.b, c.a}, seconds);
    r->get = [](Running& r) {
        const Color c = Part<Graphic>(r).GetColor();
        return Vec4(c.r, c.g, c.b, c.a);
    };
    r->set = [](Running& r, Vec4 v) { Part<Graphic>(r).SetColor({v.x, v.y, v.z, v.w}); };
    return Tween(r);
}
Tween FadeTo(Graphic* g, float alpha, float seconds) {
    if (!g) return {};
    Running* r = MakePart(g, Vec4(alpha), seconds);
    r->get = [](Running& r) { return Vec4(Part<Graphic>(r).GetColor().a); };
    r->set = [](Running& r, Vec4 v) { Part<Graphic>(r).SetAlpha(v.x); };
    return Tween(r);
}
Tween FadeTo(OpacityGroup* g, float alpha, float seconds) {
    if (!g) return {};
    Running* r = MakePart(g, Vec4(alpha), seconds);
    r->get = [](Running& r) { return Vec4(Part<OpacityGroup>(r).GetAlpha()); };
    r->set = [](Running& r, Vec4 v) { Part<OpacityGroup>(r).SetAlpha(v.x); };
    return Tween(r);
}
Tween FillTo(Image* i, float fill, float seconds) {
    if (!i) return {};
    Running* r = MakePart(i, Vec4(fill), seconds);
    r->get = [](Running& r) { return Vec4(Part<Image>(r).GetFill()); };
    r->set = [](Running& r, Vec4 v) { Part<Image>(r).SetFill(v.x); };
    return Tween(r);
}

Tween ValueTo(float from, float to, float seconds, Delegate<void(float)> set) {
    Running* r = Make(nullptr, Vec4(to), seconds);
    r->from = Vec4(from);
    r->set = [set = std::move(set)](Running&, Vec4 v) { set(v.x); };
    return Tween(r);
}
Tween NumberTo(int64_t from, int64_t to, float seconds, Delegate<void(int64_t)> set) {
    Running* r = Make(nullptr, Vec4(1), seconds);
    r->set = [from, to, set = std::move(set)](Running& r, Vec4 v) {
        const int64_t way = r.relative ? to : to - from;
        // Amounts of money must end exact, whatever a float can hold.
        set(v.x == 1 ? from + way : from + std::llround(static_cast<double>(way) * static_cast<double>(v.x)));
    };
    return Tween(r);
}
Tween ValueTo(Delegate<float()> get, Delegate<void(float)> set, float to, float seconds) {
    Running* r = Make(nullptr, Vec4(to), seconds);
    r->get = [get = std::move(get)](Running&) { return Vec4(get()); };
    r->set = [set = std::move(set)](Running&, Vec4 v) { set(v.x); };
    return Tween(r);
}
Tween VectorTo(Delegate<Vec3()> get, Delegate<void(Vec3)> set, Vec3 to, float seconds) {
    Running* r = Make(nullptr, Vec4(to, 0), seconds);
    r->get = [get = std::move(get)](Running&) { return Vec4(get(), 0); };
    r->set = [set = std::move(set)](Running&, Vec4 v) { set(Vec3(v)); };
    return Tween(r);
}
Tween After(float seconds, Action then) {
    return Tween(New(seconds)).OnComplete(std::move(then));
}

static void KillOf(Running& r, Node* n, bool complete, bool loud) {
    if (r.node.Get() == n || r.owner.Get() == n) return Kill(r, complete, loud);
    for (size_t i = 0; i < r.items.size(); ++i)
        if (Running* child = r.items[i].tween.Get()) KillOf(*child, n, complete, loud);
}

void KillTweens(Node* n, bool complete, bool withCallbacks) {
    if (!n || !Engine::Exists()) return;
    auto& running = Engine::Get().GetTweens().GetState().running;
    for (size_t i = 0, count = running.size(); i < count; ++i)  // callbacks may start new ones
        if (running[i]->IsAlive() && !running[i]->parent) KillOf(*running[i], n, complete, withCallbacks);
}

// --- The engine's part

Tweens::Tweens() : mState(std::make_unique<State>()) {}

Tweens::~Tweens() {
    for (size_t i = 0; i < mState->running.size(); ++i) mState->running[i]->Die(false);
    mState->Sweep();
}

void Tweens::Frame(float scaled, float unscaled) {
    auto& running = mState->running;
    for (size_t i = 0, count = running.size(); i < count; ++i) {  // what starts meanwhile waits for the next frame
        Running& r = *running[i];
        if (!r.IsAlive() || r.parent) continue;
        if (r.IsOrphan()) {
            r.Die(false);
            continue;
        }
        if (!r.playing || r.ended) continue;
        double step = r.unscaled ? unscaled : scaled;
        if (r.waited < r.delay) {
            r.waited += step;
            step = r.waited - r.delay;
            if (step < -kSlack) continue;
            step = std::max(step, 0.);
        }
        Drive(r, r.time + step, true);
    }
    mState->Sweep();
}

int Tweens::GetRunningCount() const {
    return static_cast<int>(std::count_if(mState->running.begin(), mState->running.end(),
                                          [](Running* r) { return r->IsAlive() && !r->parent; }));
}

}  // namespace cr
