#pragma once
#include "core/button_warp.h"
#include "rummy/table/table_buttons.h"

namespace gin::game {
class S2CChangeTrusteeShip;
}

namespace cr {

/// The buttons of the 13-card tables, and who is played for by the server.
class Gin13BtnsListener : public GinBtnsListenerBase {
public:
    Gin13BtnsListener();
    /// Some make sense only while a round runs.
    virtual void EnableOnlyRunningBtns(bool enable);

protected:
    void OnInit(game_view& view) override;
    void OnMsg(eMsg id, const Extra& extra) override;
    void RegistBtnEvent() override;
    void SetBtnText() override;
    void OnTableInfoOpens() override;

    virtual void ClickEmptySeat();
    /// The text that asks before leaving; {0}: what it costs.
    virtual const char* GetExitQuestion() const { return "EXIT_tips_1"; }
    virtual std::string GetViewAfterExit() const { return {}; }

private:
    void ExitGame();
    void SwitchTableBtnClick();
    void HeadIconClick(size_t place);
    void RemovePlayerClick(size_t place);
    void StartBtnClick();
    void GinLockClick();
    void SortBtnClick();
    void GroupBtnClick();
    void RefTrusteeshipState(std::string_view roleId, bool on);
    void RefAllHeadTrusteeshipState();

    double mHeadClick = 0;
};

class ginPoolBtnListner : public Gin13BtnsListener {
public:
    void EnableOnlyRunningBtns(bool enable) override;

protected:
    void ClickEmptySeat() override;
    const char* GetExitQuestion() const override { return "EXIT_tips_3"; }
};

class ginPRIXBtnListner : public ginPoolBtnListner {
public:
    void EnableOnlyRunningBtns(bool enable) override;

protected:
    void RefOlRewardsState() override;
    const char* GetExitQuestion() const override { return "PRIX_TIPS_16"; }
    std::string GetViewAfterExit() const override { return "dailyPrix_view1"; }
};

}  // namespace cr
