/*
 * Holders that sit on a node and keep what runs there, so that it can be ended later.
 * SingleAnimation ends the former animation before it takes the next, MultiAnimation lets them run
 * side by side, and DestroyCall keeps an action instead of an animation.
 */
#include "core/animation_holder.h"

namespace cr {
namespace {

template <class Wanted, class Other>
Wanted* Exclusive(Node* ob) {
    if (!ob) return nullptr;
    // Destroying the other holder also ends the tweens it keeps, through its OnDestroy.
    if (auto* other = ob->Get<Other>()) other->Destroy();
    return ob->GetOrAdd<Wanted>();
}

}  // namespace

SingleAnimation* SingleAnimation::Get(Node* ob) {
    return Exclusive<SingleAnimation, MultiAnimation>(ob);
}

void SingleAnimation::ShowAni(Tween t, bool needComplate) {
    ClearAni(needComplate);
    ClearAni();                       // the former one's end may have shown another,
    if (!IsAlive()) return t.Kill();  // or ended the object
    mTween = t;
}

void SingleAnimation::ShowAni(Routine ani, bool needComplate) {
    ClearAni(needComplate);
    GetNode()->SetActive(true);
    StartRoutine(std::move(ani));
}

void SingleAnimation::ClearAni(bool needComplate) {
    StopAllRoutines();
    // Forgotten first: its end may start the next one here.
    std::exchange(mTween, {}).Kill(needComplate);
}

MultiAnimation* MultiAnimation::Get(Node* ob) {
    return Exclusive<MultiAnimation, SingleAnimation>(ob);
}

void MultiAnimation::ShowAni(Tween t, bool) {
    // Finished tweens are dropped here, or the list would grow with each animation shown.
    std::erase_if(mAnis, [](const Tween& old) { return !old.IsAlive(); });
    mAnis.push_back(t);
}

void MultiAnimation::ShowAni(Routine ani) {
    StartRoutine(std::move(ani));
}

void MultiAnimation::ClearAni(bool needComplate) {
    // The list is emptied first, so an ending tween may add a new one without disturbing the loop.
    for (auto& t : std::exchange(mAnis, {})) t.Kill(needComplate);
}

void EndAnimations(Node* n) {
    if (auto* single = n->Get<SingleAnimation>()) single->ClearAni();
    if (auto* multi = n->Get<MultiAnimation>()) multi->ClearAni();
    // Catches the tweens that no holder kept.
    KillTweens(n);
}

DestroyCall* DestroyCall::Get(Node* ob) {
    return ob ? ob->GetOrAdd<DestroyCall>() : nullptr;
}

void DestroyCall::DestoryAc(Action ac) {
    ClearAni();
    mDestory = std::move(ac);
}

void DestroyCall::ClearAni(bool) {
    // Clearing runs the action rather than dropping it. It is taken out first, so it runs only
    // once even if it leads back here.
    std::exchange(mDestory, {})();
}

}  // namespace cr
