#include "engine/math.h"

#include <algorithm>
#include <cmath>

namespace cr {

Quat FromEuler(Vec3 degrees) {
    Vec3 h = glm::radians(degrees) * .5f;
    Quat x(std::cos(h.x), std::sin(h.x), 0, 0);
    Quat y(std::cos(h.y), 0, std::sin(h.y), 0);
    Quat z(std::cos(h.z), 0, 0, std::sin(h.z));
    return y * x * z;
}

Vec3 ToEuler(const Quat& q) {
    glm::mat3 m = glm::mat3_cast(q);
    float sinX = std::clamp(-m[2].y, -1.f, 1.f);
    // Looking straight up or down, y and z turn about the same axis: y takes it all.
    if (std::abs(sinX) > 0.99999f) return glm::degrees(Vec3(std::asin(sinX), std::atan2(-m[0].z, m[0].x), 0));
    return glm::degrees(Vec3(std::asin(sinX), std::atan2(m[2].x, m[2].z), std::atan2(m[0].y, m[1].y)));
}

uint32_t Color::Pack() const {
    auto byte = [](float v) { return static_cast<uint32_t>(std::clamp(v, 0.f, 1.f) * 255 + .5f); };
    return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
}

}  // namespace cr
