#pragma once
#include "core/ui_base.h"

namespace cr {

/// The one view above all others; toasts and the tables' panels have their places in it.
class top_view : public UIBase {
public:
    /// A new child that covers the whole view.
    Node* GetNewChildRoot(std::string_view name);
    ViewType GetViewType() const override { return ViewType::Top; }
    void OnRelease() override;
};

}  // namespace cr
