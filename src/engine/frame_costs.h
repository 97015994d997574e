#pragma once
#include <string>

namespace cr {

/// What the frames since the last look cost. Always counted; it takes less than a microsecond a frame.
struct FrameCosts {
    enum ePhase { eInput, eGame, eTweens, eLayout, eDrawing, eRest, kPhases };

    int frames = 0;
    double seconds[kPhases] = {};  ///< on the game thread; eGame: hooks and routines
    double longest = 0;            ///< the longest frame
    double mostWork = 0;           ///< the most processor time in one: a busy machine makes frames long, but not this
    double processor = 0;          ///< of all threads, with what they did between the frames
    long allocations = 0;          ///< by C++ code on the game thread
    long mostAllocations = 0;      ///< in one frame

    double GetSeconds() const;
    /// Means in milliseconds, in one line.
    std::string Describe() const;
};

}  // namespace cr
