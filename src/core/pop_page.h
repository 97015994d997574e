#pragma once
#include <initializer_list>
#include <vector>

#include "core/ui_base.h"
#include "engine/tween.h"

namespace cr {

/// A view that the player closes: by its cross, the ground around it or the back key, once however often one taps. A
/// queued one (StackUIManager) lets the next come.
class PageView : public UIBase {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnRelease() override;
    virtual void Close();
    void Dismiss();  ///< without the sound: it goes by itself, or a button of its own has clicked
    bool IsClosing() const { return mIsClosing; }
    void SetThen(Action then) { mThen = std::move(then); }  ///< once it has closed by itself

protected:
    /// The nodes that close it: its cross, the ground around it.
    void CloseBy(std::initializer_list<Ref<Node>> nodes);
    /// How it leaves the screen; here at once.
    virtual void Fold(Action gone) { gone(); }
    virtual bool IsKept() const { return false; }  ///< only hidden, with all that is in it

private:
    /// Of several large pages, one over the other, only the uppermost is seen: no rims and crosses around it.
    static std::vector<PageView*> FindLarge();
    static void ShowUppermost();
    bool IsLarge() const;
    void SetCovered(bool on);

    bool mIsClosing = false, mIsCovered = false;
    Tween mCovering;
    Action mThen;
};

/// A page above the others, which unfolds when it is shown, and folds up.
class PopPage : public PageView {
public:
    ViewType GetViewType() const override { return ViewType::Pop; }
    void OnShow(const Args& args) override;

protected:
    void Fold(Action gone) override;
};

}  // namespace cr
