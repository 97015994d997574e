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

    static Node* Cover(Node* page, const char* name);  ///< unseen; taps end at it

    /// From now on, and while it is still seen, keys and taps end at the page. False: it was closing already.
    static bool BeginClosing(Node* page);
    static void EndClosing(Node* page);  ///< it has gone, or comes back

    void OnEnable() override { AndroidBackInvoke::Regist(this); }
    void OnDisable() override { AndroidBackInvoke::Unregist(this); }
    bool HandleMsg(int, eMsg, const Extra&) override;

private:
    Action mClose;
};

}  // namespace cr
