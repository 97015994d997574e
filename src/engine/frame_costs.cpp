/*
 * Turns the sums over all frames into means in milliseconds, and the peaks into milliseconds as
 * they are.
 */
#include "engine/frame_costs.h"

#include <numeric>

namespace cr {

double FrameCosts::GetSeconds() const {
    return std::accumulate(std::begin(seconds), std::end(seconds), 0.0);
}

std::string FrameCosts::Describe() const {
    // In the order of ePhase, as the index is shared with seconds.
    static constexpr const char* kNames[] = {"input", "game", "tweens", "layout", "drawing", "rest"};
    // At least 1, so that no frames give zeros. With 4 frames mean is 250: .02 seconds in all
    // become 5 ms a frame.
    const double n = std::max(frames, 1), mean = 1000 / n;
    std::string phases;
    for (int i = 0; i < kPhases; ++i) phases += fmt::format("{}{} {:.2f}", i ? ", " : "", kNames[i], seconds[i] * mean);
    return fmt::format(
        "{} frames of {:.2f} ms, longest {:.2f} ({}), most work {:.2f}; processor {:.2f} ms; allocations {:.1f}, most "
        "{}",
        frames, GetSeconds() * mean, longest * 1000, phases, mostWork * 1000, processor * mean,
        static_cast<double>(allocations) / n, mostAllocations);
}

}  // namespace cr
