/*
 * Shows a value and the visible part of some content as the anchors of a handle node, and turns
 * drags on the bar into new values. Drags go through Set as well, so clamping, redrawing and
 * onChange happen in one place.
 */
#include "engine/canvas.h"
#include "engine/widgets.h"

namespace cr {

void ScrollBar::Set(float value, float shownPart, bool notify) {
    shownPart = std::clamp(shownPart, 0.f, 1.f);
    // With everything shown there is nowhere to go, and the value rests at 1.
    value = shownPart < 1 ? std::clamp(value, 0.f, 1.f) : 1;
    if (value == mValue && shownPart == mPart) return;
    const bool moved = value != mValue;
    mValue = value;
    mPart = shownPart;
    Show();
    if (notify && moved) onChange(value);
}

void ScrollBar::SetHandle(Node* handle) {
    mHandle = handle;
    Show();
}

void ScrollBar::Show() {
    if (!mHandle) return;
    mHandle->SetActive(mPart < 1);
    const int axis = vertical;
    const float size = std::max(mPart, .08f);  // a thumb can still take it
    Vec2 min = mHandle->GetAnchorMin(), max = mHandle->GetAnchorMax();
    // With a part of .25 and a value of 1 the handle spans .75 to 1.
    min[axis] = mValue * (1 - size);
    max[axis] = min[axis] + size;
    mHandle->SetAnchors(min, max);
}

void ScrollBar::OnDragBegin(PointerEvent& e) {
    Vec2 p;
    if (ScreenToLocal(GetNode(), e.pressPosition, p)) mGrip = p[vertical];
    OnDrag(e);
}

void ScrollBar::OnDrag(PointerEvent& e) {
    Vec2 p;
    const float way = GetNode()->GetSize()[vertical] * (1 - std::max(mPart, .08f));
    if (mPart >= 1 || way <= 0 || !IsInteractive(GetNode()) || !ScreenToLocal(GetNode(), e.position, p)) return;
    const float before = mValue;
    Set(mValue + (p[vertical] - mGrip) / way, mPart, true);
    // The grip follows what the handle really moved: at .9 on a way of 100, a pull of 30 shifts it
    // by 10.
    mGrip += (mValue - before) * way;  // beyond the end nothing adds up
}

void ScrollBar::OnCloned(const CloneMap& map) {
    mHandle = map(mHandle);
}

}  // namespace cr
