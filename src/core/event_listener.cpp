/*
 * Passes touches on an object to the callbacks set on its listener, and limits which objects
 * respond at all. SetRespondEvent puts one filter into the engine's input, which holds for all
 * objects, while mIsDrag belongs to the single listener and ties its drags and clicks together.
 */
#include "core/event_listener.h"

#include <algorithm>

#include "core/ui_base.h"
#include "engine/engine.h"
#include "engine/text.h"

namespace cr {

EventListener* EventListener::get(Node* ob) {
    if (!ob) return nullptr;
    if (auto* text = ob->Get<Text>()) text->SetTakesTouches(true);
    return ob->GetOrAdd<EventListener>();
}

/// Messages and dialogs in front of all views must be answered whatever the lesson says.
static bool LiesAbove(const Node* n) {
    const auto* view = n->GetInParents<UIBase>();
    return view && view->GetViewType() >= ViewType::Notice;
}

void EventListener::SetRespondEvent(Objects staticList, std::optional<Objects> list, guideEventType eventType) {
    Input& input = Engine::Get().GetInput();
    if (!list) return input.SetFilter(nullptr);
    input.SetFilter([always = std::move(staticList), responding = std::move(*list), eventType](Node* n, ePointer kind) {
        if (LiesAbove(n)) return true;
        const bool responds = std::find(responding.begin(), responding.end(), Ref<Node>(n)) != responding.end();
        switch (kind) {
            case ePointer::eEnter:
            case ePointer::eExit:
                return responds;
            case ePointer::eClick:
                // An object only in the static list gets the click, but neither press nor release.
                // One that responds falls through and needs the click type.
                if (!responds) return std::find(always.begin(), always.end(), Ref<Node>(n)) != always.end();
                [[fallthrough]];
            case ePointer::eDown:
            case ePointer::eUp:
                return responds && eventType == guideEventType::click;
            default:
                return responds && eventType == guideEventType::drag;
        }
    });
}

bool EventListener::ListensTo(ePointer kind) const {
    const bool drag = kind == ePointer::eDragBegin || kind == ePointer::eDrag || kind == ePointer::eDragEnd;
    // mIsDrag keeps a drag that has begun here, even if its callbacks are taken away meanwhile;
    // its end must still arrive to clear the flag.
    return !drag || mIsDrag || onDragBegin || onDrag || onDragEnd;
}

void EventListener::OnPointerClick(PointerEvent& e) {
    // While a drag is on, a click is swallowed.
    if (!mIsDrag) onClick(e, GetNode());
}

void EventListener::OnDragBegin(PointerEvent& e) {
    mIsDrag = true;
    onDragBegin(e, GetNode());
}

void EventListener::OnDragEnd(PointerEvent& e) {
    mIsDrag = false;
    onDragEnd(e, GetNode());
}

}  // namespace cr
