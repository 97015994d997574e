#pragma once
#include "core/args.h"
#include "engine/node.h"

namespace cr {

/// The layers of views, and where their sorting orders begin.
enum class ViewType { Normal = 10, Pop = 10000, Notice = 15000, Top = 20000 };

/// A screen, panel or dialog: a component on a copy of the template of its name. Overrides call the base first.
///
/// A click, usually: ButtonWarp::Get(GetNode()->Find("sure_btn"), sound)->SetClickFunc({this, &X::OnSure});
/// it has the sound, the grey while disabled, and a word on why. EventListener is for presses, drags, and what is no
/// button. The engine's Button is for rooms that know no core.
///
/// Waiting, usually: StartRoutine for several steps; it ends with the component or when that is switched off. For one
/// thing after a while, After(seconds, …) from tween.h, handed to SingleAnimation::Get(node)->ShowAni when the next one
/// replaces it, else with .SetOwner(node). Without an owner a timer outlives its table: {this, &X::Done} is
/// then no longer called, but a lambda is, so let it hold Refs. TimerNew counts real time, also while the game stands
/// still: for flow, which has no nodes, and which removes its timers itself.
class UIBase : public Component {
public:
    bool isInit = false;
    bool isHide = false;

    virtual bool IsFullScreenView() const { return true; }
    void OnCreate() override;  ///< once, when it is made
    virtual void OnShow(const Args& args);
    virtual void OnHide();
    virtual void OnRelease();
    virtual void SetChildSortingOrder(int rootOrder) {}  ///< for views with canvases inside
    virtual ViewType GetViewType() const { return ViewType::Normal; }
    virtual bool IsAutoDisable() const { return true; }  ///< may be hidden when a full-screen view covers it

    void SetSortOrder();
    int GetSortingOrder() const;
    void ShowOnly();
    void HideOnly();
};

}  // namespace cr
