/*
 * Moves a content node behind a viewport by finger, wheel, bar or its own momentum. Input handlers
 * shift the content at once; OnLateUpdate then measures the speed of a drag, or lets the content
 * glide and brings it back inside its ends. GetSeen and GetContentRect give both rectangles in the
 * space of the content's parent, and GetBack and GetPlace compare them. Tell passes the result on
 * to the edge fade, the bars and onScroll.
 */
#include "engine/canvas.h"
#include "engine/engine.h"
#include "engine/layout.h"
#include "engine/widgets.h"

namespace cr {
namespace {

constexpr float kWheelStep = 60;
constexpr float kStill = 8;    ///< pixels a second
constexpr float kAimed = 100;  ///< what moves faster isn't what a finger has aimed at
constexpr float kFade = 32;

/// Beyond its end the content follows the finger less and less.
float Stretch(float over, float view) {
    // Nears the view's size but never reaches it: in a view of 100, a pull of 100 beyond the end
    // shows as about 35.
    return view > 0 ? view * (1 - 1 / (std::abs(over) * .55f / view + 1)) * (over < 0 ? -1.f : 1.f) : 0;
}

}  // namespace

void ScrollView::SetParts(Node* content, Node* viewport) {
    mContent = content;
    mViewport = viewport;
    // Marks that no place has been told yet, so the next Tell sends no onScroll.
    mTold = Vec2(-1);
}

Node* ScrollView::GetViewport() const {
    return mViewport ? mViewport.Get() : GetNode();
}

void ScrollView::SetBars(ScrollBar* horizontalBar, ScrollBar* verticalBar) {
    using Listener = Delegate<void(float)>;
    const Listener listeners[] = {Listener(this, &ScrollView::OnHorizontalBar),
                                  Listener(this, &ScrollView::OnVerticalBar)};
    ScrollBar* bars[] = {horizontalBar, verticalBar};
    for (int i : {0, 1}) {
        // The old bar must let go first, or it would go on moving this view.
        if (mBars[i]) mBars[i]->onChange.Remove(listeners[i]);
        mBars[i] = bars[i];
        if (bars[i]) bars[i]->onChange.Add(listeners[i]);
    }
    mTold = Vec2(-1);
}

void ScrollView::OnBar(int axis, float value) {
    Vec2 p = GetPlace();
    p[axis] = value;
    SetPlace(p);
}

// --- Where things are

Rect ScrollView::GetSeen() const {
    Node *view = GetViewport(), *parent = mContent->GetParent();
    const Rect r = view->GetRect();
    // The view's own rectangle is already in the right space when the content is its direct child.
    if (parent == view) return r;
    const Vec2 a(parent->ToLocal(view->ToWorld(Vec3(r.Min(), 0)))), b(parent->ToLocal(view->ToWorld(Vec3(r.Max(), 0))));
    return {a.x, a.y, b.x - a.x, b.y - a.y};
}

Rect ScrollView::GetContentRect() const {
    const Rect r = mContent->GetRect();
    const Vec2 at(mContent->GetLocalPosition()), scale(mContent->GetLocalScale());
    return {at.x + r.x * scale.x, at.y + r.y * scale.y, r.w * scale.x, r.h * scale.y};
}

// The shift that would bring the content back within its ends, zero on an axis that is inside them
// or doesn't scroll.
Vec2 ScrollView::GetBack() const {
    const Rect v = GetSeen(), c = GetContentRect();
    Vec2 back(0);
    // What is smaller than the view rests at its upper left.
    if (Scrolls(0)) back.x = c.w <= v.w || c.x > v.x ? v.x - c.x : std::max(0.f, v.x + v.w - c.x - c.w);
    // Y grows upwards, so the upper edges are lined up first. With a view from 0 to 100 and
    // content from 20 to 320, the lower edge hangs 20 too high and the answer is -20.
    if (Scrolls(1)) back.y = c.h <= v.h || c.y + c.h < v.y + v.h ? v.y + v.h - c.y - c.h : std::min(0.f, v.y - c.y);
    for (int i : {0, 1})
        if (std::abs(back[i]) < .01f) back[i] = 0;  // rounding must not move it for ever
    return back;
}

Vec2 ScrollView::GetPlace() const {
    if (!mContent || !mContent->GetParent()) return Vec2(1);
    const Rect v = GetSeen(), c = GetContentRect();
    const float x = c.w - v.w, y = c.h - v.h;
    // 0 is left or bottom, 1 is right or top. Content of 300 at -200 in a view of 100 at 0 gives
    // 200 / 200 = 1. An axis with nothing to scroll gives 1.
    return {x > .01f ? (v.x - c.x) / x : 1, y > .01f ? (v.y - c.y) / y : 1};
}

// --- Moving

void ScrollView::Move(Vec2 by) {
    if (by != Vec2(0)) mContent->SetLocalPosition(mContent->GetLocalPosition() + Vec3(by, 0));
}

void ScrollView::SetPlace(Vec2 p, bool notify) {
    if (!mContent || !mContent->GetParent()) return;
    StopMoving();
    Engine::Get().GetLayout().Settle(GetNode());  // rows may have come just now
    const Rect v = GetSeen(), c = GetContentRect();
    Vec2 by(0);
    for (int i : {0, 1}) {
        const float more = c.Size()[i] - v.Size()[i];
        // GetPlace the other way round: with 200 to spare, place 1 puts the content's lower edge
        // 200 below the view's.
        if (Scrolls(i) && more > 0) by[i] = v.Min()[i] - std::clamp(p[i], 0.f, 1.f) * more - c.Min()[i];
    }
    Move(by);
    // Also sets content that is smaller than the view, which the loop leaves alone.
    Move(GetBack());
    Tell(notify);
}

void ScrollView::StopMoving() {
    mSpeed = Vec2(0);
}

/// Rows aren't cut where more follow: they fade.
void ScrollView::SoftenEdges() {
    Mask* mask = vertical ? GetViewport()->Get<Mask>() : nullptr;
    if (!mask) return;
    const Rect v = GetSeen(), c = GetContentRect();
    // What is hidden below, then above. The fade grows with it, so 12 hidden pixels fade over 12
    // and the very end isn't faded at all.
    const Vec2 hidden(v.y - c.y, c.y + c.h - v.y - v.h);
    mask->SetFade(glm::clamp(hidden, 0.f, kFade));
}

void ScrollView::Tell(bool notify) {
    SoftenEdges();
    const Vec2 p = GetPlace();
    for (int i : {0, 1}) {
        if (!mBars[i]) continue;
        const float content = GetContentRect().Size()[i];  // it grows and shrinks at the same place too
        mBars[i]->Set(p[i], content > 0 ? GetSeen().Size()[i] / content : 1);
    }
    if (p == mTold) return;
    const bool first = mTold == Vec2(-1);
    mTold = p;
    if (notify && !first) onScroll(p);
}

void ScrollView::OnLateUpdate() {
    if (!mContent || !mContent->GetParent()) return;
    const float seconds = Engine::Get().GetDeltaTime();
    const Vec2 at(mContent->GetLocalPosition());
    if (mDragging) {
        // Blends in a share of the newest speed, a sixth at 60 frames a second, so that one uneven
        // frame doesn't decide the throw.
        if (seconds > 0) mSpeed = glm::mix(mSpeed, (at - mLast) / seconds, std::min(1.f, seconds * 10));
    } else {
        Input& input = Engine::Get().GetInput();
        // A finger on anything inside holds it, whoever else takes that press.
        if (input.IsPressed() && IsOver(GetViewport(), input.GetPosition())) {
            if (glm::length(mSpeed) > kAimed) input.DropClick(GetNode());
            mSpeed = Vec2(0);
        }
        if (inertia && IsMoving()) {
            Move(mSpeed * seconds);
            // A power of the time keeps the glide alike at any frame rate: 13.5 % of the speed is
            // left after a second.
            mSpeed *= std::pow(.135f, seconds);
        } else {
            mSpeed = Vec2(0);
        }
        // Beyond an end the momentum on that axis is dropped, and only the pull back remains.
        const Vec2 back = GetBack();
        for (int i : {0, 1})
            if (back[i] != 0) mSpeed[i] = 0;
        if (std::abs(mSpeed.x) < kStill && std::abs(mSpeed.y) < kStill) mSpeed = Vec2(0);
        // At 60 frames a second about 18 % of the way back is done each frame. The last half pixel
        // goes in one step, so it does come to rest.
        const float part = elastic && glm::length(back) > .5f ? 1 - std::exp(-seconds * 12) : 1;
        Move(back * part);
    }
    // Taken after all moves, so the next frame sees only what a drag adds.
    mLast = Vec2(mContent->GetLocalPosition());
    Tell(true);
}

// --- Fingers

void ScrollView::OnDragBegin(PointerEvent& e) {
    const Vec2 way = glm::abs(e.position - e.pressPosition);
    // 1 is vertical, and a tie counts as vertical.
    const int axis = way.y >= way.x;
    if (!Scrolls(axis)) {
        // The nearest active view above that scrolls this way takes the drag. If there is none,
        // this one keeps it.
        for (Node* n = GetNode()->GetParent(); n; n = n->GetParent()) {
            auto* above = n->Get<ScrollView>();
            if (above && above->IsActive() && above->Scrolls(axis)) return e.HandOver(n, false);
        }
    }
    if (!mContent || !mContent->GetParent() || !interactive || !IsInteractive(GetNode())) return;
    // Measured from where the finger is now, not from the press, so the content doesn't jump by
    // the way it took to become a drag.
    if (!ScreenToLocal(mContent->GetParent(), e.position, mPress)) return;
    StopMoving();
    mStart = mLast = Vec2(mContent->GetLocalPosition());
    mDragging = true;
}

void ScrollView::OnDrag(PointerEvent& e) {
    Vec2 p;
    if (!mDragging || !mContent || !mContent->GetParent() || !ScreenToLocal(mContent->GetParent(), e.position, p))
        return;
    // Reckoned from the start of the drag, so neither rounding nor the stretch below adds up from
    // event to event.
    Vec2 to = mStart + p - mPress;
    const Vec2 at(mContent->GetLocalPosition());
    for (int i : {0, 1})
        if (!Scrolls(i)) to[i] = at[i];
    Move(to - at);
    const Vec2 back = GetBack(), view = GetSeen().Size();
    // The content is at the finger's full distance now. For 100 beyond the end of a view of 100 it
    // goes back about 65 and leaves 35.
    Move(elastic ? back - Vec2(Stretch(back.x, view.x), Stretch(back.y, view.y)) : back);
}

void ScrollView::OnDragEnd(PointerEvent&) {
    mDragging = false;
}

void ScrollView::OnPointerScroll(PointerEvent& e) {
    if (!mContent || !mContent->GetParent() || !interactive || !IsInteractive(GetNode())) return;
    StopMoving();
    const Vec2 before(mContent->GetLocalPosition());
    Vec2 by(0);
    // Without vertical scrolling, both directions of the wheel move the content sideways.
    if (Scrolls(1))
        by.y = -e.scroll.y * kWheelStep;
    else
        by.x = (e.scroll.x + e.scroll.y) * kWheelStep;
    Move(by);
    Move(GetBack());
    // At an end GetBack undoes the step, and nothing has arrived.
    if (Vec2(mContent->GetLocalPosition()) != before) Engine::Get().GetInput().Arrives(mContent.Get());
}

void ScrollView::OnDisable() {
    mDragging = false;  // it does not hear of the release
    mSpeed = Vec2(0);
}

void ScrollView::OnCloned(const CloneMap& map) {
    mContent = map(mContent);
    mViewport = map(mViewport);
    const Ref<ScrollBar> bars[] = {map(mBars[0]), map(mBars[1])};
    // They must be empty before SetBars, which would otherwise take listeners off the original's
    // bars. The mapping above still needs the old ones.
    mBars[0] = mBars[1] = nullptr;  // the original's stay its own
    SetBars(bars[0].Get(), bars[1].Get());
    mSpeed = Vec2(0);
    mDragging = false;
}

}  // namespace cr
