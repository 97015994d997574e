/*
 * Keeps a toggle's state, its mark and its group in step, so that switching one on switches the
 * others of its group off. Clicks go through SetOn, and a clone joins the copy of its group
 * through SetGroup.
 */
#include "engine/widgets.h"

namespace cr {

Toggle* ToggleGroup::GetOn() const {
    for (auto& t : mToggles)
        if (t && t->IsOn()) return t.Get();
    return nullptr;
}

void Toggle::SetOn(bool on, bool notify) {
    if (on == mOn) return;
    if (!on && mGroup && !mGroup->allowNone &&
        std::none_of(mGroup->mToggles.begin(), mGroup->mToggles.end(),
                     [this](auto& t) { return t && t.Get() != this && t->mOn; }))
        return;
    // Set before the others are told: where none may be off together, they can go off only because
    // this one already counts as on.
    mOn = on;
    if (mMark) mMark->GetNode()->SetActive(mOn);
    if (on && mGroup) {
        const auto others = mGroup->mToggles;  // a listener may change the group
        for (auto& t : others)
            if (t && t.Get() != this) t->SetOn(false, notify);
    }
    if (notify) onChange(mOn);
}

void Toggle::SetGroup(ToggleGroup* g) {
    if (mGroup) std::erase(mGroup->mToggles, Ref<Toggle>(this));
    mGroup = g;
    if (!g) return;
    // Asked before this toggle joins the list, or it could find itself and switch itself off.
    if (g->GetOn()) SetOn(false, false);
    std::erase(g->mToggles, nullptr);
    g->mToggles.push_back(this);
}

void Toggle::SetMark(Graphic* g) {
    mMark = g;
    if (g) g->GetNode()->SetActive(mOn);
}

void Toggle::OnPointerClick(PointerEvent&) {
    if (IsInteractive()) SetOn(!mOn);
}

void Toggle::OnEnable() {
    if (mMark) mMark->GetNode()->SetActive(mOn);
}

void Toggle::OnCloned(const CloneMap& map) {
    Pressable::OnCloned(map);
    mMark = map(mMark);
    if (auto group = std::exchange(mGroup, nullptr)) SetGroup(map(group).Get());
}

}  // namespace cr
