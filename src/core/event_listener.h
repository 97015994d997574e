#pragma once
#include <optional>
#include <vector>

#include "engine/input.h"

namespace cr {

/// Called with the event and the object; what needs neither may leave both out.
class PointerCall : public Delegate<void(PointerEvent&, Node*)> {
public:
    using Delegate::Delegate;
    PointerCall() = default;
    template <class F>
    requires(std::is_invocable_v<F&> && !std::is_same_v<std::decay_t<F>, PointerCall>) PointerCall(F f)
        : Delegate([f = std::move(f)](PointerEvent&, Node*) mutable { f(); }) {}
    template <class T, class C>
    requires std::is_base_of_v<C, T> PointerCall(T* object, void (C::*method)())
        : PointerCall(Action(object, method)) {}
};

enum class guideEventType { none, click, drag };

/// Taps, presses and drags of an object, for whoever sets a callback. A new callback replaces the old one. Without a
/// callback for drags they go to what lies above, such as the list around it. A copy of the object starts without.
class EventListener : public Component,
                      public IPointerClick,
                      public IPointerDown,
                      public IPointerUp,
                      public IPointerEnter,
                      public IDragBegin,
                      public IDrag,
                      public IDragEnd,
                      public IListensAtTimes {
public:
    EventListener() = default;
    EventListener(const EventListener& o) : Component(o) {}

    /// The object's listener, added if missing.
    static EventListener* get(Node* ob);

    PointerCall onClick, onDragBegin, onDragEnd, onDrag, onEnter, onClickDown, onClickUp;

    using Objects = std::vector<Ref<Node>>;
    /// While there is a list, only its objects respond, to the one kind of touch; the static ones can always be
    /// clicked. It covers everything that takes touches, but for notices and dialogs above the other views. Without a
    /// list, all respond again.
    static void SetRespondEvent(Objects staticList, std::optional<Objects> list, guideEventType eventType);

    bool ListensTo(ePointer kind) const override;
    void OnPointerClick(PointerEvent& e) override;
    void OnPointerDown(PointerEvent& e) override { onClickDown(e, GetNode()); }
    void OnPointerUp(PointerEvent& e) override { onClickUp(e, GetNode()); }
    void OnPointerEnter(PointerEvent& e) override { onEnter(e, GetNode()); }
    void OnDragBegin(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override { onDrag(e, GetNode()); }
    void OnDragEnd(PointerEvent& e) override;
    void OnDisable() override { mIsDrag = false; }

private:
    bool mIsDrag = false;
};

}  // namespace cr
