#pragma once
#include "rummy/table/rummy_buttons.h"

namespace cr {

/// The buttons of the 13-card tables.
class Gin13BtnsListener : public RummyBtnsListener {
public:
    void EnableOnlyRunningBtns(bool enable) override;

protected:
    void OnMsg(eMsg id, const Extra& extra) override;
    void RegistBtnEvent() override;
    void SetBtnText() override;
    void OnTableInfoOpens() override;

    /// The text that asks before leaving; {0}: what it costs.
    virtual const char* GetExitQuestion() const { return "EXIT_tips_1"; }
    virtual std::string GetViewAfterExit() const { return {}; }

private:
    void ExitGame() override;
    void SwitchTableBtnClick() override;
    void GinLockClick() override;
    void SortBtnClick() override;
    void GroupBtnClick() override;

    int mAskedPoints = 0;  ///< what leaving cost when the player was asked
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
