/*
 * Makes the ready kinds of tweens. A function here takes a fresh Running from the engine, gives it
 * a goal and a setter, mostly with a getter for the start, and returns a handle; the values move
 * later, when the tween runs. Values travel as four floats. Where a plain line from start to goal
 * is not enough, as in paths, jumps, swings and short turns, w runs from 0 to 1 and the setter
 * works out the place from it. Functions that take a node or component return an empty handle for
 * null, before anything is registered.
 */
#include <glm/geometric.hpp>

#include "engine/graphic.h"
#include "engine/image.h"
#include "engine/tween_running.h"

namespace cr {

using Running = Tween::Running;

namespace {

using Getter = Vec3 (*)(const Node&);
using Setter = void (*)(Node&, Vec3);

// The engine's pool owns the result, so callers must not delete it. `n` may be null for tweens of
// plain values: a node that was never set does not count as lost.
Running* Make(Node* n, Vec4 to, float seconds) {
    Running* r = NewTween(seconds);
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
            // Reads the place anew each time, so that axes moved by others keep their latest
            // value. Bit i of the mask stands for component i: a mask of 2 replaces only now[1].
            Vec3 now = get(*r.node);
            for (int i = 0; i < 3; ++i)
                if (static_cast<int>(axis) & 1 << i) now[i] = v[i];
            set(*r.node, now);
        };
    return Tween(r);
}

// These pairs bring the properties of a node to one shape, so that the templates can take them as
// arguments.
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
// Flat values get a z of 0 here, which the setter drops again.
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

// The cast is unchecked: T must be the type that MakePart was given, or a base of it.
template <class T>
T& Part(Running& r) {
    return static_cast<T&>(*r.part);
}

// Follows both the component and its node, so the loss of either ends the tween. `part` is used at
// once and must not be null.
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
    // Straight steps measured for each stretch between two points.
    int resolution = 10;
    // How far a later start lies from the first one.
    Vec3 shift{0};

    // A Catmull-Rom spline; t counts stretches, so 1.5 is halfway between the second and third
    // points. It needs two points at least. At either end the missing neighbour is mirrored from
    // the two points there. The clamp lets the last t fall on the end of the last stretch, with u
    // = 1.
    Vec3 Spline(float t) const {
        const int last = static_cast<int>(points.size()) - 1;
        const int i = std::clamp(static_cast<int>(t), 0, last - 1);
        const float u = t - static_cast<float>(i);
        const Vec3 b = points[i], c = points[i + 1];
        const Vec3 a = i ? points[i - 1] : 2.f * b - c, d = i + 1 < last ? points[i + 2] : 2.f * c - b;
        return .5f * (2.f * b + u * (c - a + u * (2.f * a - 5.f * b + 4.f * c - d + u * (3.f * (b - c) + d - a))));
    }
    void Build(Vec3 start, bool relative) {
        // Filled lengths mean that the path was built by an earlier start. Adding the start or the
        // relative offset again would bend it, so the whole line is only shifted: begun at x = 0
        // and now at x = 5, it moves by 5.
        if (!lengths.empty()) {
            shift = start - points.front();
            return;
        }
        if (relative)
            for (Vec3& p : points) p += start;
        points.insert(points.begin(), start);
        // Neighbours that nearly coincide would make a stretch without length. If the node already
        // stands on the only point, one point remains.
        points.erase(
            std::unique(points.begin(), points.end(), [](Vec3 a, Vec3 b) { return glm::distance(a, b) < 1e-5f; }),
            points.end());
        // Set before the early return, since it also marks the path as built.
        lengths = {0};
        if (points.size() < 2) return;
        const int steps = (static_cast<int>(points.size()) - 1) * resolution;
        for (int i = 1; i <= steps; ++i)
            lengths.push_back(lengths.back() + glm::distance(Spline(static_cast<float>(i - 1) / resolution),
                                                             Spline(static_cast<float>(i) / resolution)));
    }
    Vec3 At(float f) const {
        // The ends are given directly, so they are exact, and an ease that overshoots stays on the
        // line.
        if (points.size() < 2 || f <= 0) return points.front() + shift;
        if (f >= 1) return points.back() + shift;
        const float way = f * lengths.back();
        // Finds the step that holds this distance. The search leaves out the last entry, so b can
        // always be read, and lengths[0] is 0, so a exists. With lengths 0, 1, 3 and f = .5, way
        // is 1.5, a quarter into the second step: t = 1.25.
        const auto b = std::upper_bound(lengths.begin(), lengths.end() - 1, way), a = b - 1;
        const float t = static_cast<float>(a - lengths.begin()) + (*b > *a ? (way - *a) / (*b - *a) : 0);
        return Spline(t / static_cast<float>(resolution)) + shift;
    }
};

/// Swings from offset to offset and back to where it was; each swing is eased by itself.
template <Getter get, Setter set>
Tween Swing(Node* n, std::vector<Vec3> offsets, float seconds) {
    Running* r = Make(n, {0, 0, 0, 1}, seconds);
    // Relative, so that x, y and z stay at the start and only w runs; otherwise the goal of 0
    // would pull them there. The setter applies the ease itself, once for each swing, hence
    // ownEase.
    r->relative = r->ownEase = true;
    r->get = [](Running& r) { return Vec4(get(*r.node), 0); };
    r->set = [offsets = std::move(offsets)](Running& r, Vec4 v) {
        // n offsets make n + 1 swings, the last one back to the start. With two offsets and w =
        // .5, t is 1.5: halfway from the first to the second. At the end i is 3, a and b are both
        // zero, and the start comes back exactly. Finished rounds are taken off w first.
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
    // One fewer than the swings, because the last swing only returns: vibrato 10 over one second
    // gives 9 offsets. The lower limit leaves at least one offset, however short the time.
    const int count = std::clamp(static_cast<int>(static_cast<float>(vibrato) * seconds), 2, 500) - 1;
    std::vector<Vec3> offsets;
    std::uniform_real_distribution<float> chance(-1, 1);
    auto& random = Engine::Get().GetRandom();
    float angle = 180 * chance(random);
    for (int i = 0; i < count; ++i) {
        // To the other side each time, more or less.
        angle += 180 + chance(random) * randomness;
        const float a = glm::radians(angle), fade = fadeOut ? 1 - static_cast<float>(i) / static_cast<float>(count) : 1;
        // z swaps its sign at every offset, as the angle nearly does for x and y. The offsets are
        // drawn once, so each loop repeats the same shake.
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
    // Shared, because the getter fills it and the setter reads it.
    auto turn = std::make_shared<Turn>();
    Running* r = Make(n, {0, 0, 0, 1}, seconds);
    r->get = [turn, euler, local](Running& r) {
        turn->from = local ? r.node->GetLocalRotation() : r.node->GetRotation();
        // Multiplied from the right, a relative turn goes about the node's own axes.
        turn->to = r.relative ? turn->from * FromEuler(euler) : FromEuler(euler);
        return Vec4(0);
    };
    r->set = [turn, local](Running& r, Vec4 v) {
        // slerp takes the shorter arc: 270 degrees becomes 90 the other way.
        const Quat q = glm::slerp(turn->from, turn->to, v.w);
        local ? r.node->SetLocalRotation(q) : r.node->SetRotation(q);
    };
    return Tween(r);
}

Tween MoveAlong(Node* n, std::vector<Vec3> points, float seconds, bool local, int resolution) {
    if (!n || points.empty()) return {};
    // Copied before the points are moved away. As the goal it makes `change` the way of one whole
    // run.
    const Vec3 last = points.back();
    auto path = std::make_shared<Path>(Path{std::move(points), {}, std::max(resolution, 1)});
    Running* r = Make(n, Vec4(last, 1), seconds);
    r->get = [path, local](Running& r) {
        const Vec3 start = local ? r.node->GetLocalPosition() : r.node->GetPosition();
        path->Build(start, r.relative);
        return Vec4(start, 0);
    };
    r->set = [path, local](Running& r, Vec4 v) {
        // In round 2 a w of 2.25 means a quarter of the path, moved on by two whole runs.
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
        // u goes from 0 to 1 in each jump, and 4 * u * (1 - u) is 0 at both ends and 1 in the
        // middle, so `power` is the height. At w = 1 u is 0 again, and the node lands on its goal.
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
    // Every second offset points the other way, scaled by `elasticity`; at 0 the scale only
    // returns to its start between punches. With 9 offsets the strengths are 1, 8/9, 7/9 and so
    // on.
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
    // Writes alpha too, so a fade on the same graphic would be overwritten or overwrite it.
    r->set = [](Running& r, Vec4 v) { Part<Graphic>(r).SetColor({v.x, v.y, v.z, v.w}); };
    return Tween(r);
}
Tween FadeTo(Graphic* g, float alpha, float seconds) {
    if (!g) return {};
    // The number fills all four components, and the setter uses only x.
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
    // There is no getter, so the start must be given here.
    r->from = Vec4(from);
    r->set = [set = std::move(set)](Running&, Vec4 v) { set(v.x); };
    return Tween(r);
}
Tween NumberTo(int64_t from, int64_t to, float seconds, Delegate<void(int64_t)> set) {
    // Only the progress from 0 to 1 goes through the floats; the amounts stay whole numbers in the
    // setter.
    Running* r = Make(nullptr, Vec4(1), seconds);
    r->set = [from, to, set = std::move(set)](Running& r, Vec4 v) {
        // For a relative tween `to` is the amount to add, not the goal.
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
// A tween that moves nothing: its length is the wait. So it can be killed before `then` runs, or
// placed in a sequence like any other. Below a ten-thousandth of a second the length counts as 0.
Tween After(float seconds, Action then) {
    return Tween(NewTween(seconds)).OnComplete(std::move(then));
}

}  // namespace cr
