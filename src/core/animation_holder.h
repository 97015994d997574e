#pragma once
#include <vector>

#include "engine/routine.h"
#include "engine/tween.h"

namespace cr {

/// What keeps the running animation of an object, so that the next one can end it. A copy of the object starts with
/// none.
struct IAni {
    virtual void ShowAni(Tween t, bool needComplate) = 0;
    virtual void ClearAni(bool needComplate) = 0;

protected:
    ~IAni() = default;
};

/// One animation at a time. An object carries either this or a MultiAnimation.
class SingleAnimation : public Component, public IAni {
public:
    SingleAnimation() = default;
    SingleAnimation(const SingleAnimation& o) : Component(o) {}
    static SingleAnimation* Get(Node* ob);
    void ShowAni(Tween t, bool needComplate = false) override;
    void ShowAni(Routine ani, bool needComplate = false);
    void ClearAni(bool needComplate = false) override;
    void OnDestroy() override { ClearAni(false); }

private:
    Tween mTween;
};

class MultiAnimation : public Component, public IAni {
public:
    MultiAnimation() = default;
    MultiAnimation(const MultiAnimation& o) : Component(o) {}
    static MultiAnimation* Get(Node* ob);
    void ShowAni(Tween t, bool needComplate = false) override;
    void ShowAni(Routine ani);  ///< not tracked: ClearAni leaves it running
    void ClearAni(bool needComplate = false) override;
    void OnDestroy() override { ClearAni(false); }

private:
    std::vector<Tween> mAnis;
};

/// Ends, without completing it, all that its holder keeps and all that moves it. For objects that are used again.
void EndAnimations(Node* n);

/// Runs its action when the object goes.
class DestroyCall : public Component, public IAni {
public:
    DestroyCall() = default;
    DestroyCall(const DestroyCall& o) : Component(o) {}
    static DestroyCall* Get(Node* ob);
    void DestoryAc(Action ac);  ///< runs the one held before
    void ShowAni(Tween, bool) override {}
    void ClearAni(bool needComplate = false) override;
    void OnDestroy() override { ClearAni(); }

private:
    Action mDestory;
};

}  // namespace cr
