#pragma once
#include "core/android_back.h"

namespace cr {

/// While its view is shown, the phone's back key does what the view's cross does. The view on top is asked first.
class BackKey : public Component, public IMsg {
public:
    static void Set(Node* view, Action close) { view->GetOrAdd<BackKey>()->mClose = std::move(close); }

    void OnEnable() override { AndroidBackInvoke::Regist(this); }
    void OnDisable() override { AndroidBackInvoke::Unregist(this); }
    bool HandleMsg(int, eMsg, const Extra&) override {
        mClose();
        return true;
    }

private:
    Action mClose;
};

}  // namespace cr
