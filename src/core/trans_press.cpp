/*
 * Lets a transparent layer react to a press and pass it to the object below. TransePress decides
 * first whether the press goes on, then tells its owner, and hands it over last. WarpTransePress
 * uses this for a set of panels: each press hides them all, and SetShow records one as open at a
 * time. SetOpen changes that record and the layer's taking of touches together.
 */
#include "core/trans_press.h"

#include "engine/engine.h"
#include "engine/log.h"

namespace cr {

// --- TransePress

TransePress* TransePress::Get(Node* ob) {
    return ob ? ob->GetOrAdd<TransePress>() : nullptr;
}

void TransePress::OnPointerDown(PointerEvent& e) {
    Node* target = nullptr;
    for (auto& hit : e.hits)
        if (hit && hit.Get() != GetNode()) {
            target = hit.Get();
            break;
        }
    // Asked before the calls below, because HideAll forgets the open panel that CheckTranse
    // compares with.
    const bool goesOn = !mNeedTranse || mNeedTranse(target, e);
    mFunc(e, GetNode());
    (goesOn ? mTranseInvoke : mNoTranseInvoke)();
    if (goesOn && target) e.HandOver(target);
}

// --- WarpTransePress

WarpTransePress* WarpTransePress::GetTranse(Node* ob) {
    return ob ? ob->GetOrAdd<WarpTransePress>() : nullptr;
}

void WarpTransePress::OnCreate() {
    mNeedTranse = [this](Node* target, PointerEvent& e) { return CheckTranse(target, e); };
    mTranseInvoke = mNoTranseInvoke = Action(this, &WarpTransePress::HideAll);
    SetOpen(nullptr);
}

bool WarpTransePress::CheckTranse(Node* target, PointerEvent& e) {
    // An answer of true only ends this loop; it has no say in whether the press goes on.
    for (size_t i = 0; i < mTranseChecks_.size(); ++i)
        if (mTranseChecks_[i](target, e)) break;
    // A press on the open panel's button ends here: passed on, it would open again what HideAll
    // closes.
    return !(target && mCurrentShow_ && target->IsChildOf(mCurrentShow_.Get()));
}

void WarpTransePress::RegistTranseCheckAc(Check check) {
    if (check) mTranseChecks_.push_back(std::move(check));
}

void WarpTransePress::RegistHideShow(Node* panel, HideShow call) {
    for (auto& entry : mHideShowAc_)
        if (entry.first == Ref<Node>(panel)) {
            entry.second = std::move(call);
            return;
        }
    mHideShowAc_.emplace_back(panel, std::move(call));
}

WarpTransePress::HideShow WarpTransePress::Find(const Ref<Node>& panel) const {
    for (auto& entry : mHideShowAc_)
        if (entry.first == panel) return entry.second;
    return {};
}

void WarpTransePress::SetOpen(Node* panel) {
    mCurrentShow_ = panel;
    if (auto* graphic = GetNode()->Get<Graphic>()) graphic->SetTakesTouches(panel);
}

void WarpTransePress::SetShow(Node* panel, bool show) {
    const HideShow call = Find(panel);
    if (!call) return LogError("No such panel: {}", panel ? panel->GetName() : "");
    const Ref<Node> last = mCurrentShow_;
    if (show) {
        // With A open and B to be shown, B is recorded first, then A hears false and B hears true;
        // A's callback thus already finds A not open.
        SetOpen(panel);
        if (last && last.Get() != panel) Find(last)(false);
    } else if (last.Get() == panel) {
        SetOpen(nullptr);
    }
    call(show);
}

void WarpTransePress::Toggle(Node* panel) {
    Engine::Get().GetInput().Arrives(panel);  // its button does the opposite from now on
    SetShow(panel, !IsOpen(panel));
}

void WarpTransePress::HideAll() {
    SetOpen(nullptr);
    // Walks a copy, so that a callback may register panels meanwhile. Panels that were not open
    // hear false too.
    const auto walk = mHideShowAc_;
    for (auto& entry : walk) entry.second(false);
}

}  // namespace cr
