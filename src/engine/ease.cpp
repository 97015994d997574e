/*
 * Turns linear progress into eased progress, and reads values off curves made of keys. Ease()
 * settles the ends itself and derives three kinds of motion from a single In() for each family.
 * Curve::At() joins neighbouring keys with a cubic that meets the slope given at each of them.
 */
#include <numbers>

#include "engine/tween.h"

namespace cr {
namespace {

constexpr float kPi = std::numbers::pi_v<float>;
constexpr float kOvershoot = 1.70158f;  // swings 10 % beyond

float Bounce(float t) {
    constexpr float n = 7.5625f, d = 2.75f;
    if (t < 1 / d) return n * t * t;
    if (t < 2 / d) return t -= 1.5f / d, n * t * t + .75f;
    if (t < 2.5f / d) return t -= 2.25f / d, n * t * t + .9375f;
    return t -= 2.625f / d, n * t * t + .984375f;
}

// Each family is written once, speeding up from 0; the other two kinds mirror it.
enum eFamily { eSine, eQuad, eCubic, eQuart, eQuint, eExpo, eCirc, eElastic, eBack, eBounce };

float In(int family, float t) {
    switch (family) {
        case eSine:
            return 1 - std::cos(t * kPi / 2);
        case eQuad:
            return t * t;
        case eCubic:
            return t * t * t;
        case eQuart:
            return t * t * t * t;
        case eQuint:
            return t * t * t * t * t;
        case eExpo:
            // Gives about .001 at t = 0, which is why Ease() answers the ends before it comes
            // here.
            return std::exp2(10 * (t - 1));
        case eCirc:
            return 1 - std::sqrt(std::max(0.f, 1 - t * t));
        case eElastic:
            return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * kPi / .3f);
        case eBack:
            return t * t * ((kOvershoot + 1) * t - kOvershoot);
        default:
            return 1 - Bounce(1 - t);
    }
}

}  // namespace

float Ease(eEase ease, float t) {
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == eEase::eLinear) return t;
    if (ease == eEase::eUnset) ease = eEase::eOutQuad;
    // Relies on eEase listing in, out and in-out for each family, in the order of eFamily. So 4 is
    // family 1, kind 1: quad, slowing down, which turns .25 into 1 - .75 * .75 = .4375.
    const int i = static_cast<int>(ease) - static_cast<int>(eEase::eInSine), family = i / 3;
    switch (i % 3) {
        case 0:
            return In(family, t);
        case 1:
            return 1 - In(family, 1 - t);
        default:
            return t < .5f ? In(family, 2 * t) / 2 : 1 - In(family, 2 - 2 * t) / 2;
    }
}

float Curve::At(float t) const {
    if (keys.empty()) return 0;
    if (t <= keys.front().time) return keys.front().value;
    if (t >= keys.back().time) return keys.back().value;
    // Keys must be sorted by time. As t lies strictly between the ends, b is neither the first key
    // nor end(), and a is the last key at or before t, so d is above 0 even where keys share a
    // time.
    auto b = std::upper_bound(keys.begin(), keys.end(), t, [](float v, const Key& k) { return v < k.time; });
    auto a = b - 1;
    if (!std::isfinite(a->out) || !std::isfinite(b->in)) return a->value;  // a step
    // Slopes are per unit of time, hence the factor d. From 0 at time 0 to 10 at time 2, both
    // slopes 0, time 1 gives s = .5 and the value 5.
    const float d = b->time - a->time, s = (t - a->time) / d, s2 = s * s, s3 = s2 * s;
    return (2 * s3 - 3 * s2 + 1) * a->value + (s3 - 2 * s2 + s) * d * a->out + (3 * s2 - 2 * s3) * b->value +
           (s3 - s2) * d * b->in;
}

}  // namespace cr
