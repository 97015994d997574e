#pragma once
#include <functional>
#include <vector>

#include "core/event_listener.h"
#include "engine/graphic.h"

namespace cr {

/// On what stakes gold, or gives up what was staked: the touch that closes a panel was not meant for it.
class StakesGold : public Component {
public:
    static void Mark(std::initializer_list<Ref<Node>> nodes);
};

/// A transparent layer above a table. While it catches touches, the first press on it tells its owner and then goes on
/// to what lies below, as if the layer had not been there. Only where it would cost gold, it ends here.
class TransePress : public Component, public IPointerDown {
public:
    TransePress() = default;
    TransePress(const TransePress& o) : Component(o) {}
    static TransePress* Get(Node* ob);

    PointerCall mFunc;                                      ///< at every press
    std::function<bool(Node*, PointerEvent&)> mNeedTranse;  ///< whether it goes on to this object; none: always
    Action mTranseInvoke, mNoTranseInvoke;                  ///< it goes on; it ends here

    void Catch(bool on);
    void OnPointerDown(PointerEvent& e) override;

protected:
    bool mMayStake = false;
};

/// Shows one panel at a time; a press anywhere else hides them all.
class WarpTransePress : public TransePress {
public:
    using HideShow = Delegate<void(bool)>;
    using Check = std::function<bool(Node*, PointerEvent&)>;
    static WarpTransePress* GetTranse(Node* ob);

    void RegistHideShow(Node* panel, HideShow call);
    /// The player reads it to decide on a stake: the touch that closes it may be one.
    void LetStakeBeside(Node* panel) { mReadToStake = panel; }
    void RegistTranseCheckAc(Check check);  ///< hears of each press, until one answers true
    void SetShow(Node* panel, bool show);
    /// The button that closes the panel again asks this: a double click opens.
    bool HasJustOpened() const;
    void HideAll();
    void OnCreate() override;

private:
    bool CheckTranse(Node* target, PointerEvent& e);
    HideShow Find(const Ref<Node>& panel) const;
    std::vector<std::pair<Ref<Node>, HideShow>> mHideShowAc_;
    std::vector<Check> mTranseChecks_;
    Ref<Node> mCurrentShow_, mReadToStake;
    double mOpened = -1;  ///< when the last panel was
};

}  // namespace cr
