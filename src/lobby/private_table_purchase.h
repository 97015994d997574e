#pragma once
#include "core/pop_page.h"

namespace cr {

/// Their games and stakes; first, who has no time for them can buy some.
void OpenPrivateTables();

/// What time at private tables costs: a screen in the lobby.
class privateTablePurchase_view : public PageView {
public:
    void OnCreate() override;
    void OnShow(const Args& args) override;
};

/// The same offer, sliding over whatever is shown.
class innerPrivatePurchase_view : public Component {
public:
    static void Open();   ///< nothing when it is open
    static void Close();  ///< nothing when it is not
    void OnCreate() override;

private:
    static constexpr float orgPosY = 300, animationTime = .5f;
};

}  // namespace cr
