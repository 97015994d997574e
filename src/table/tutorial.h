#pragma once
#include <map>
#include <vector>

#include "engine/delegate.h"
#include "engine/node.h"
#include "lobby/lobby_types.h"

namespace cr {

/// What a lesson needs to know of the table where it is given. A game that is taught says it when it registers.
struct LessonTable {
    /// The card's object; none: it doesn't lie there. onPile: among the open discards, where they are objects apart.
    Delegate<Node*(int card, bool onPile)> findCard;
    // The hand then advances the lesson by itself. None, or an empty list: no longer.
    Delegate<void(Node* card, int index)> awaitMove;
    Delegate<void(const std::vector<Ref<Node>>& cards)> awaitGroup;
    Action tell;                           ///< its server that a step has begun
    Action leave;                          ///< to the lobby
    std::vector<const char*> distracting;  ///< parts of its view that a lesson does without
};

/// What a table asks of the guided lessons; who gives them answers. Until then no lesson runs.
struct Tutorial {
    static inline Delegate<bool()> sIsInTutorial, sIsClickDue;
    static inline Action sTriggerTutorial, sReleaseInsData;
    static inline std::map<PlayMethodType, LessonTable> sTables;
    static inline Delegate<void(int lesson)> sStart;  ///< from the lobby; none while there are no lessons

    static bool IsInTutorial() { return sIsInTutorial(); }
    static bool MayClick() { return !IsInTutorial() || sIsClickDue(); }  ///< a lesson waits for a click now
    static void TriggerTutorial() { sTriggerTutorial(); }                ///< the player did it: the next step
    static void ReleaseInsData() { sReleaseInsData(); }                  ///< ends the lesson and leaves its table
};

}  // namespace cr
