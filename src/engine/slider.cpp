/*
 * Turns presses and drags into a value within a range, and shows that value by moving a handle and
 * stretching a fill. A pointer position goes through GetPartAt, which gives a share of the way, to
 * SetValue, which rounds, clamps and stores the value; Show then lays out the parts from what is
 * stored. GetPartAt undoes the layout of Show, so the two must change together.
 */
#include "engine/canvas.h"
#include "engine/from_right.h"
#include "engine/widgets.h"

namespace cr {

static bool IsFromRight(const Slider& s) {
    return !s.vertical && s.GetNode()->Get<FromRight>();
}

void Slider::SetRange(float least, float most, bool whole) {
    mLeast = least;
    mMost = std::max(least, most);
    mWhole = whole;
    SetValue(mValue, false);
    // SetValue returns early when the value still fits, yet its share may differ: 5 is half of 0
    // to 10 but a quarter of 0 to 20.
    Show();
}

void Slider::SetValue(float v, bool notify) {
    if (!std::isfinite(v)) return;
    v = std::clamp(mWhole ? std::round(v) : v, mLeast, mMost);
    if (v == mValue) return;
    mValue = v;
    Show();
    if (notify) onChange(v);
}

void Slider::SetParts(Node* fill, Node* handle) {
    mFill = fill;
    mHandle = handle;
    Show();
}

/// The handle stays between the ends, the fill reaches its middle.
void Slider::Show() {
    const int axis = vertical;
    const bool fromRight = IsFromRight(*this);
    const float part = fromRight ? 1 - GetPart() : GetPart(), way = GetNode()->GetSize()[axis];
    float middle = part;
    if (mHandle) {
        const float size = mHandle->GetSize()[axis];
        Vec2 min = mHandle->GetAnchorMin(), max = mHandle->GetAnchorMax(), at = mHandle->GetAnchoredPosition();
        min[axis] = max[axis] = part;
        // Moves the handle inwards at the ends: with size 20 and pivot 0.5 by 10 at part 0, by -10
        // at part 1.
        at[axis] = size * (mHandle->GetPivot()[axis] - part);
        mHandle->SetAnchors(min, max);
        mHandle->SetAnchoredPosition(at);
        if (way > 0) middle += size * (.5f - part) / way;
    }
    if (!mFill) return;
    auto* image = mFill->Get<Image>();
    if (image && image->GetType() == Image::eFilled) return image->SetFill(fromRight ? 1 - middle : middle);
    Vec2 min = mFill->GetAnchorMin(), max = mFill->GetAnchorMax();
    min[axis] = fromRight ? middle : 0;
    max[axis] = fromRight ? 1 : middle;
    mFill->SetAnchors(min, max);
}

float Slider::GetPartAt(const PointerEvent& e) const {
    Vec2 p;
    if (!ScreenToLocal(GetNode(), e.position, p)) return GetPart();
    const int axis = vertical;
    const float handle = mHandle ? mHandle->GetSize()[axis] : 0, way = GetNode()->GetSize()[axis] - handle;
    const float part = way > 0 ? (p[axis] - GetNode()->GetRect().Min()[axis] - handle / 2) / way : 0;
    return IsFromRight(*this) ? 1 - part : part;
}

void Slider::OnPointerDown(PointerEvent& e) {
    if (!interactive || !IsInteractive(GetNode())) return;
    // The handle is dragged from where it was taken; a touch beside it fetches it.
    const float part = GetPartAt(e), size = GetNode()->GetSize()[vertical];
    // The distance from the value to the press, which OnDrag subtracts again. A grip of 0.04 on
    // 200 units is 8, within half a handle of 20, so the value stays.
    mGrip = part - GetPart();
    if (mHandle && std::abs(mGrip) * size <= mHandle->GetSize()[vertical] / 2) return;
    mGrip = 0;
    SetValue(mLeast + part * (mMost - mLeast));
}

void Slider::OnDragBegin(PointerEvent&) {}

void Slider::OnDrag(PointerEvent& e) {
    if (interactive && IsInteractive(GetNode())) SetValue(mLeast + (GetPartAt(e) - mGrip) * (mMost - mLeast));
}

void Slider::OnDragEnd(PointerEvent&) {
    mGrip = 0;
}

void Slider::OnCloned(const CloneMap& map) {
    mFill = map(mFill);
    mHandle = map(mHandle);
}

void Slider::OnResize() {
    Show();
}

}  // namespace cr
