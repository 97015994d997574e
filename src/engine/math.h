#pragma once
#include <cstdint>
#include <glm/gtc/quaternion.hpp>
#include <glm/mat4x4.hpp>
#include <glm/vec2.hpp>
#include <glm/vec3.hpp>
#include <glm/vec4.hpp>

namespace cr {

// The world is left-handed: x right, y up, z away from the viewer.
using Vec2 = glm::vec2;
using Vec3 = glm::vec3;
using Vec4 = glm::vec4;
using Quat = glm::quat;
using Mat4 = glm::mat4;

/// Degrees; turns about z first, then x, then y.
Quat FromEuler(Vec3 degrees);
Vec3 ToEuler(const Quat& q);

struct Color {
    float r = 1, g = 1, b = 1, a = 1;

    static Color White() { return {}; }
    static Color Black() { return {0, 0, 0, 1}; }
    static Color Clear() { return {0, 0, 0, 0}; }
    /// 0xRRGGBB
    static constexpr Color Hex(uint32_t rgb, float a = 1) {
        return {((rgb >> 16) & 255) / 255.f, ((rgb >> 8) & 255) / 255.f, (rgb & 255) / 255.f, a};
    }
    Color WithAlpha(float alpha) const { return {r, g, b, alpha}; }
    /// Bytes r, g, b, a in memory order, as vertices carry it.
    uint32_t Pack() const;

    friend Color operator*(Color x, Color y) { return {x.r * y.r, x.g * y.g, x.b * y.b, x.a * y.a}; }
    friend bool operator==(const Color&, const Color&) = default;
};

/// x, y is the lower left corner.
struct Rect {
    float x = 0, y = 0, w = 0, h = 0;

    Vec2 Min() const { return {x, y}; }
    Vec2 Max() const { return {x + w, y + h}; }
    Vec2 Size() const { return {w, h}; }
    Vec2 Center() const { return {x + w / 2, y + h / 2}; }
    bool Contains(Vec2 p) const { return p.x >= x && p.y >= y && p.x < x + w && p.y < y + h; }
    friend bool operator==(const Rect&, const Rect&) = default;
};

}  // namespace cr
