/*
 * Shows a press by darkening and shrinking a node, and dims it when it is switched off. Pointer
 * events and the switch only change flags; ShowState then turns the flags into tint and scale, and
 * remembers what it set, to tell its own changes from those of others.
 */
#include <glm/vector_relational.hpp>

#include "engine/canvas.h"
#include "engine/widgets.h"

namespace cr {

// One enabled group that refuses, here or on any ancestor, is enough.
bool IsInteractive(const Node* node) {
    for (const Node* n = node; n; n = n->GetParent())
        for (auto& c : n->GetComponents())
            if (auto* group = dynamic_cast<OpacityGroup*>(c.get()))
                if (group->IsEnabled() && !group->IsInteractive()) return false;
    return true;
}

bool Pressable::IsInteractive() const {
    return mInteractive && cr::IsInteractive(GetNode());
}

void Pressable::SetInteractive(bool on) {
    if (std::exchange(mInteractive, on) == on) return;
    mPressed = mPressed && on;
    ShowState();
}

void Pressable::SetPressed(bool on) {
    if (std::exchange(mPressed, on) != on) ShowState();
}

void Pressable::OnPointerDown(PointerEvent& e) {
    if (!IsInteractive()) return;
    // At the very edge it would shrink away from under the finger, and the release would miss it.
    Vec2 p;
    const Rect r = GetNode()->GetRect();
    const bool inside = ScreenToLocal(GetNode(), e.position, p) &&
                        glm::all(glm::greaterThan(p, r.Min() + r.Size() * .04f)) &&
                        glm::all(glm::lessThan(p, r.Max() - r.Size() * .04f));
    // Lowered only while the press is shown; the release goes by mShownScale and does not ask for
    // it. On a node 200 wide, the outer 8 on either side count as edge.
    const bool shrinks = std::exchange(mShrinks, mShrinks && inside);
    SetPressed(true);
    mShrinks = shrinks;
}

void Pressable::OnPointerUp(PointerEvent&) {
    SetPressed(false);
}

void Pressable::OnPointerExit(PointerEvent&) {
    SetPressed(false);
}

void Pressable::OnDisable() {
    SetPressed(false);
}

void Pressable::OnCloned(const CloneMap& map) {
    mTarget = map(mTarget);
    SetPressed(false);
}

/// Others tint and scale the same node: what they set meanwhile stays.
void Pressable::ShowState() {
    if (Graphic* g = mTarget ? mTarget.Get() : GetNode()->Get<Graphic>()) {
        const Color now = g->GetTint();
        // A tint other than the last shown came from someone else and becomes the new ground.
        // White shows as .85 while pressed and goes back to 1 on release, not to .85 of .85.
        if (!(now == mShownTint)) mOwnTint = now;
        const float light = !mInteractive ? .6f : mPressed ? .85f : 1;
        mShownTint = mOwnTint * Color{light, light, light, 1};
        g->SetTint(mShownTint);
    }
    const Vec3 scale = GetNode()->GetLocalScale();
    if (mPressed && mShrinks) {
        mOwnScale = scale;
        mShownScale = scale * .96f;
        GetNode()->SetLocalScale(mShownScale);
    } else if (scale == mShownScale) {
        GetNode()->SetLocalScale(mOwnScale);
    }
}

}  // namespace cr
