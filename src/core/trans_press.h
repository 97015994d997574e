#pragma once
#include <functional>
#include <vector>

#include "core/event_listener.h"
#include "engine/graphic.h"

namespace cr {

/// A transparent layer. The press on it tells its owner, and then goes on to what lies below, as if the layer had not
/// been there.
class TransePress : public Component, public IPointerDown {
public:
    TransePress() = default;
    TransePress(const TransePress& o) : Component(o) {}
    static TransePress* Get(Node* ob);

    PointerCall mFunc;                                      ///< at every press
    std::function<bool(Node*, PointerEvent&)> mNeedTranse;  ///< whether it goes on to this object; none: always
    Action mTranseInvoke, mNoTranseInvoke;                  ///< it goes on; it ends here

    void OnPointerDown(PointerEvent& e) override;
};

/// The panels above a table: one is open at a time, and a press anywhere else closes it. The layer takes touches
/// exactly as long as one is.
class WarpTransePress : public TransePress {
public:
    using HideShow = Delegate<void(bool)>;
    using Check = std::function<bool(Node*, PointerEvent&)>;
    static WarpTransePress* GetTranse(Node* ob);

    /// Panels are known by the button that opens them, if there is one: a press on it closes its panel, and no more.
    void RegistHideShow(Node* panel, HideShow call);
    void RegistTranseCheckAc(Check check);  ///< hears of each press, until one answers true
    void SetShow(Node* panel, bool show);
    void Toggle(Node* panel);  ///< for that button
    bool IsOpen(const Node* panel) const { return panel && mCurrentShow_.Get() == panel; }
    bool IsAnyOpen() const { return static_cast<bool>(mCurrentShow_); }
    void HideAll();
    void OnCreate() override;

private:
    bool CheckTranse(Node* target, PointerEvent& e);
    void SetOpen(Node* panel);
    HideShow Find(const Ref<Node>& panel) const;
    std::vector<std::pair<Ref<Node>, HideShow>> mHideShowAc_;
    std::vector<Check> mTranseChecks_;
    Ref<Node> mCurrentShow_;  ///< the open one
};

}  // namespace cr
