/*
 * Declares how three kinds of table answer the same buttons: the pool listener changes the 13-card
 * one, and the tournament listener builds on the pool's, so each override can call its base first.
 */
#pragma once
#include "rummy/table/rummy_buttons.h"

namespace cr {

/// The buttons of the 13-card tables.
class Gin13BtnsListener : public RummyBtnsListener {
public:
    void EnableOnlyRunningBtns(bool enable) override;

protected:
    void RegistBtnEvent() override;
    void SetBtnText() override;
    void OnTableInfoOpens() override;

    // The view opened after a leave that cost something; empty means none.
    virtual std::string GetViewAfterExit() const { return {}; }

private:
    void ExitGame() override;
    void SwitchTableBtnClick() override;
    void GinLockClick() override;
    void SortBtnClick() override;
    void GroupBtnClick() override;
};

class ginPoolBtnListner : public Gin13BtnsListener {
public:
    void EnableOnlyRunningBtns(bool enable) override;

protected:
    void ClickEmptySeat() override;
};

class ginPRIXBtnListner : public ginPoolBtnListner {
public:
    void EnableOnlyRunningBtns(bool enable) override;

protected:
    void RefOlRewardsState() override;
    std::string GetViewAfterExit() const override { return "dailyPrix_view1"; }
};

}  // namespace cr
