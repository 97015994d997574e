#pragma once
#include <initializer_list>

#include "core/android_back.h"

namespace cr {

/// The one way out of a page or panel: the back key while it lies on top, its cross and the ground beside it all do
/// the same, and nothing once it is closing.
class BackKey : public Component, public IMsg {
public:
    /// The buttons are silent: closing has a sound of its own.
    static void Set(Node* page, Action close, std::initializer_list<Ref<Node>> buttons = {});
    /// For a panel that is only switched off.
    static void Hides(Node* panel, std::initializer_list<Ref<Node>> buttons = {});

    /// From now on, and while it is still seen, keys end at the page, and it takes no touches: they are meant for what
    /// lies below. False: it was closing already.
    static bool BeginClosing(Node* page);
    static void EndClosing(Node* page);  ///< it has gone, or comes back

    /// What is being dragged meanwhile would be let go behind the page: the drag ends without effect.
    void OnEnable() override;
    void OnDisable() override { AndroidBackInvoke::Unregist(this); }
    bool HandleMsg(int, eMsg, const Extra&) override;

private:
    Action mClose;
};

}  // namespace cr
