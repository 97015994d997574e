#pragma once
#include <initializer_list>

#include "core/ui_base.h"

namespace cr {

/// A page above the others. It unfolds when it is shown, and folds up by its cross, the ground around it or the back
/// key, once however often one taps. A queued one (StackUIManager) lets the next come.
class PopPage : public UIBase {
public:
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;
    virtual void Close();
    bool IsClosing() const { return mIsClosing; }
    void SetThen(Action then) { mThen = std::move(then); }  ///< once it has closed by itself

protected:
    /// The nodes that close it: "maskBg_tr", "ViewNode_tr/titleNode/btnClose_tr".
    void CloseBy(std::initializer_list<const char*> paths);

private:
    bool mIsClosing = false;
    Action mThen;
};

}  // namespace cr
