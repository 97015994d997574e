#include "core/trans_press.h"

#include "core/double_click.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace cr {

void StakesGold::Mark(std::initializer_list<Ref<Node>> nodes) {
    for (auto& node : nodes)
        if (node) node->GetOrAdd<StakesGold>();
}

// --- TransePress

TransePress* TransePress::Get(Node* ob) {
    return ob ? ob->GetOrAdd<TransePress>() : nullptr;
}

void TransePress::Catch(bool on) {
    if (auto* graphic = GetNode()->Get<Graphic>()) graphic->SetTakesTouches(on);
}

void TransePress::OnPointerDown(PointerEvent& e) {
    if (IsSecondOfTwo(e)) return;  // else a double click closes what it has opened
    Catch(false);
    Node* target = nullptr;
    for (auto& hit : e.hits)
        if (hit && hit.Get() != GetNode()) {
            target = hit.Get();
            break;
        }
    const bool goesOn = !mNeedTranse || mNeedTranse(target, e);
    mFunc(e, GetNode());
    const bool costsGold = !mMayStake && target && target->GetInParents<StakesGold>();
    (goesOn ? mTranseInvoke : mNoTranseInvoke)();
    if (goesOn && target && !costsGold) e.HandOver(target);
}

// --- WarpTransePress

WarpTransePress* WarpTransePress::GetTranse(Node* ob) {
    return ob ? ob->GetOrAdd<WarpTransePress>() : nullptr;
}

void WarpTransePress::OnCreate() {
    mNeedTranse = [this](Node* target, PointerEvent& e) { return CheckTranse(target, e); };
    mTranseInvoke = Action(this, &WarpTransePress::HideAll);
}

bool WarpTransePress::CheckTranse(Node* target, PointerEvent& e) {
    for (size_t i = 0; i < mTranseChecks_.size(); ++i)
        if (mTranseChecks_[i](target, e)) break;
    return true;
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

void WarpTransePress::SetShow(Node* panel, bool show) {
    const HideShow call = Find(panel);
    if (!call) return LogError("No such panel: {}", panel ? panel->GetName() : "");
    if (show) {
        Catch(true);
        mOpened = Engine::Get().GetTime();
        mMayStake = mReadToStake && panel == mReadToStake.Get();
        if (mCurrentShow_ && mCurrentShow_.Get() != panel) Find(mCurrentShow_)(false);
    }
    mCurrentShow_ = panel;
    call(show);
}

bool WarpTransePress::HasJustOpened() const {
    return Engine::Get().GetTime() - mOpened < kDoubleClick;
}

void WarpTransePress::HideAll() {
    Catch(false);
    const auto walk = mHideShowAc_;
    for (auto& entry : walk) entry.second(false);
}

}  // namespace cr
