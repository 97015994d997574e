#pragma once
#include "core/ui_base.h"

namespace cr {

/// Who is here, and how well the lobby is reached.
class lobby_view_v2 : public UIBase {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
    void OnUpdate() override;

private:
    int mQuality = -1;  ///< shown
};

}  // namespace cr
