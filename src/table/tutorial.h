#pragma once
#include <map>
#include <vector>

#include "core/room_hooks.h"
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

/// The cards of the hand that a lesson wants selected.
class GuidedGroup {
public:
    using Cards = std::vector<Ref<Node>>;
    void Await(Cards cards) { mCards = std::move(cards); }  ///< none: no longer
    const Cards& Get() const { return mCards; }
    /// The player has touched a card, and these are selected now. Once they are the right ones, the lesson goes on.
    void OnTap(Node* card, const Cards& selected);

private:
    Cards mCards;
};

void TellLesson();  ///< the server of such a game, that a step has begun

/// What a table asks of the guided lessons; who gives them answers. Until then no lesson runs.
struct Tutorial {
    static inline std::map<PlayMethodType, LessonTable> sTables;

    static bool IsInTutorial() { return RoomHooks::Get().lessons.isRunning(); }
    static bool MayClick() {
        return !IsInTutorial() || RoomHooks::Get().lessons.isClickDue();
    }                                                                   ///< a lesson waits for a click now
    static void TriggerTutorial() { RoomHooks::Get().lessons.goOn(); }  ///< the player did it: the next step
    static void ReleaseInsData() { RoomHooks::Get().lessons.leave(); }  ///< ends the lesson and leaves its table
};

/// Of a game that is built from systems. Its desk has FindCard and mGuided.
template <class Desk, class Data>
LessonTable MakeLessonTable(Action leave) {
    LessonTable table;
    const auto getDesk = []() -> Desk* {
        if (const auto data = Data::Get())
            for (auto& system : data->mSystems)
                if (auto* desk = dynamic_cast<Desk*>(system.get())) return desk;
        return nullptr;
    };
    table.findCard = [getDesk](int card, bool) -> Node* {
        Desk* desk = getDesk();
        return desk ? desk->FindCard(card) : nullptr;
    };
    table.awaitGroup = [getDesk](const GuidedGroup::Cards& cards) {
        if (Desk* desk = getDesk()) desk->mGuided.Await(cards);
    };
    table.tell = &TellLesson;
    table.leave = std::move(leave);
    table.distracting = {"btnsParent/btnChat_tr", "btnsParent/btnEmoji_tr", "btnsParent/btnHelp_tr",
                         "btnsParent/rightTopNode"};
    return table;
}

}  // namespace cr
