#pragma once
#include "rummy/gin10/gin10_rummy.h"
#include "rummy/table/center_panel.h"
#include "rummy/table/head_control.h"
#include "rummy/table/rummy_buttons.h"

namespace cr {

/// Two seats: the own one, and the other's opposite.
class Gin10Head : public GinHeadBase {
public:
    GameViewHeadInfo* GetHeadInfoByPos(int pos) const override;
    GameViewHeadInfo* GetHeadInfoById(std::string_view roleId) const override;

protected:
    void posHead() override;
};

class Gin10BtnsListener : public RummyBtnsListener {
public:
    void EnableOnlyRunningBtns(bool enable) override;

protected:
    void OnMsg(eMsg id, const Extra& extra) override;
    void RegistBtnEvent() override;
    void SetBtnText() override;
    void ExitGame() override;
    void GinLockClick() override;
    void SortBtnClick() override;
    void GroupBtnClick() override;
    void SwitchTableBtnClick() override { SwitchTable(); }

private:
    void FreshSwitchBtn();
    /// The melds first, as they lie; then what is left over.
    void Arrange(int (*key)(CardValue));
};

/// The own gold beside the hand.
class Gin10CoinModel : public BusModel {
public:
    Gin10CoinModel() : BusModel({eMsg::eRefreshHeadInfo, eMsg::eBuyGoldSuc}) {}

private:
    void OnInit(game_view& view) override;
    void OnMsg(eMsg id, const Extra& extra) override;
};

/// The stake, the jackpot, and how far both are from the game's end.
class gin10game_center : public CenterPanel, public IMsg {
public:
    gin10game_center() : CenterPanel("gin10game_center", .3f) {}
    void Init(game_view& view) override;
    void Close() override;
    bool HandleMsg(int sender, eMsg id, const Extra& extra) override;

private:
    void Fill(Node* panel) override;
};

}  // namespace cr
