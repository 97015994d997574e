#pragma once
#include <string>
#include <vector>

#include "engine/delegate.h"
#include "engine/math.h"
#include "engine/node.h"

namespace cr {

enum class ePointer { eClick, eDown, eUp, eEnter, eExit, eDragBegin, eDrag, eDragEnd, eScroll };

/// One finger or the mouse. Positions are screen pixels from the lower left corner.
struct PointerEvent {
    Vec2 position{0};
    Vec2 delta{0};  ///< since the last event
    Vec2 pressPosition{0};
    Vec2 scroll{0};   ///< wheel steps, for eScroll
    double time = 0;  ///< real time
    bool dragging = false;
    Ref<Node> pressed;            ///< the front-most node under the press
    Ref<Node> target;             ///< the node whose component is called
    std::vector<Ref<Node>> hits;  ///< everything under the pointer now, front to back

    /// The rest of this press goes to another node: its release, click and drags, from the next event on.
    /// With resend, the other node's down handler is called at once.
    void HandOver(Node* other, bool resend = true);
    Ref<Node> handedTo;
    bool handedResend = false;
};

// A component that implements one of these hears that event on its node. An event goes to the nearest ancestor of
// the front-most hit that listens to its kind. A drag starts after some 10 design pixels and suppresses the click.
struct IPointerClick {
    virtual void OnPointerClick(PointerEvent& e) = 0;

protected:
    ~IPointerClick() = default;
};
struct IPointerDown {
    virtual void OnPointerDown(PointerEvent& e) = 0;

protected:
    ~IPointerDown() = default;
};
struct IPointerUp {
    virtual void OnPointerUp(PointerEvent& e) = 0;

protected:
    ~IPointerUp() = default;
};
struct IPointerEnter {
    virtual void OnPointerEnter(PointerEvent& e) = 0;

protected:
    ~IPointerEnter() = default;
};
struct IPointerExit {
    virtual void OnPointerExit(PointerEvent& e) = 0;

protected:
    ~IPointerExit() = default;
};
struct IDragBegin {
    virtual void OnDragBegin(PointerEvent& e) = 0;

protected:
    ~IDragBegin() = default;
};
struct IDrag {
    virtual void OnDrag(PointerEvent& e) = 0;

protected:
    ~IDrag() = default;
};
struct IDragEnd {
    virtual void OnDragEnd(PointerEvent& e) = 0;

protected:
    ~IDragEnd() = default;
};
struct IPointerScroll {
    virtual void OnPointerScroll(PointerEvent& e) = 0;

protected:
    ~IPointerScroll() = default;
};

/// For a component that listens to some of its kinds only at times: else the event goes to the next one above.
struct IListensAtTimes {
    virtual bool ListensTo(ePointer kind) const = 0;

protected:
    ~IListensAtTimes() = default;
};

/// What a thumb aims at: small ones take touches a little beyond their picture too, the nearest first. What listens
/// itself under the point goes before, unless the target stands on it.
struct IThumbTarget {
protected:
    ~IThumbTarget() = default;
};

/// What has the keyboard: a text field.
struct ITextInput {
    virtual void OnTextInput(const std::string& utf8) = 0;
    virtual void OnComposition(const std::string& utf8, int cursor) = 0;
    virtual void OnTextKey(int key, bool shift, bool control) = 0;  ///< eKey
    virtual void OnFocusLost() = 0;

protected:
    ~ITextInput() = default;
};

enum eKey {
    eKeyBack = 1,
    eKeyEnter,
    eKeyBackspace,
    eKeyDelete,
    eKeyLeft,
    eKeyRight,
    eKeyHome,
    eKeyEnd,
    eKeyA,
    eKeyC,
    eKeyV,
    eKeyX,
    eKeyTab
};

class Input {
public:
    Input();
    ~Input();

    // What the window, a test or the robot reports; handled in order at the next frame's start.
    void PointerDown(Vec2 screen);
    void PointerMove(Vec2 screen);
    void PointerUp(Vec2 screen);
    void Wheel(Vec2 screen, Vec2 steps);
    void KeyDown(int key, bool shift = false, bool control = false);
    void KeyUp(int key);
    void Text(const std::string& utf8);
    void Composition(const std::string& utf8, int cursor);
    void Frame();  ///< called by the engine

    /// In this frame.
    bool IsKeyDown(int key) const;
    bool IsKeyReleased(int key) const;
    bool IsPressed() const;
    Vec2 GetPosition() const;

    // Two rules keep a finger from what it can't have meant, and nothing else does:
    // - What has just come up takes no press for 0.3 s. Nobody reacts faster.
    // - A press within 0.4 s after another on the same spot does nothing, if something else has come to lie there since
    //   the last one that counted. After two that did nothing, the next one counts.

    static constexpr float kReaction = .3f;
    /// It has just come up, or means something else from now on.
    void Arrives(Node* part);
    bool HasJustCome(const Node* part) const;
    /// Whether a press there would count.
    bool Hears(Vec2 screen) const;

    /// Everything that takes touches under a point, front to back.
    std::vector<Ref<Node>> HitTest(Vec2 screen) const;

    /// While set, only what it answers true for responds: listeners, scroll views, toggles, text fields alike.
    void SetFilter(Delegate<bool(Node*, ePointer)> filter);
    /// Lets go of the running press: no click, and a running drag ends.
    void CancelPress();
    /// The running press clicks nothing inside; it may still become a drag.
    void DropClick(Node* inside);

    void SetFocus(Component* textInput);  ///< one that implements ITextInput, or none
    Component* GetFocus() const;

private:
    struct State;
    std::unique_ptr<State> mState;
};

}  // namespace cr
