#pragma once
#include "engine/engine.h"

namespace cr {

constexpr double kFrameSeconds = 1.0 / 30;  ///< at the target rate

/// Seconds from frame to frame. The start goes on with every frame, from answer to answer: there they follow closely.
inline double GetPace(const Engine& engine) {
    constexpr double kStart = 2;
    return engine.GetRealTime() < kStart ? 1.0 / 120 : kFrameSeconds;
}

}  // namespace cr
