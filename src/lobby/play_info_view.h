#pragma once
#include <array>

#include "core/ui_base.h"
#include "lobby/lobby_types.h"

namespace cr {

class GameDetailBase;

/// The choice of a stake: one more tap, and the player is on the way to a table. Opened with the game's type; with
/// Play_Private it offers private tables.
class PlayInfo_view : public UIBase {
public:
    static constexpr std::array types{PlayMethodType::Play_13, PlayMethodType::Play_MalayRy_4, PlayMethodType::Play_Gin,
                                      PlayMethodType::Play_Texas, PlayMethodType::Play_TeenPatti};

    void OnShow(const Args& args) override;
    void OnHide() override;
    ViewType GetViewType() const override { return ViewType::Pop; }

private:
    void OnSwitchTab(int index);
    void MarkTab(int index);
    Ref<GameDetailBase> _Base;
};

}  // namespace cr
