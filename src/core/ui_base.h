#pragma once
#include "core/args.h"
#include "engine/node.h"

namespace cr {

/// The layers of views, and where their sorting orders begin.
enum class ViewType { Normal = 10, Pop = 10000, Notice = 15000, Top = 20000 };

/// A screen, panel or dialog: a component on a copy of the template of its name. Overrides call the base first.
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
