#pragma once
#include "engine/delegate.h"

namespace cr {

/// What a table asks of the guided lessons; who gives them answers. Until then no lesson runs.
struct Tutorial {
    static inline Delegate<bool()> sIsInTutorial, sIsClickDue;
    static inline Action sTriggerTutorial, sReleaseInsData;
    static inline Delegate<void(int lesson)> sStart;  ///< from the lobby; none while there are no lessons

    static bool IsInTutorial() { return sIsInTutorial(); }
    static bool MayClick() { return !IsInTutorial() || sIsClickDue(); }  ///< a lesson waits for a click now
    static void TriggerTutorial() { sTriggerTutorial(); }                ///< the player did it: the next step
    static void ReleaseInsData() { sReleaseInsData(); }                  ///< ends the lesson and leaves its table
};

}  // namespace cr
