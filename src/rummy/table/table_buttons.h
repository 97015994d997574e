#pragma once
#include "core/event_listener.h"
#include "rummy/table/bus_model.h"

namespace cr {

class WarpTransePress;

/// The buttons that every rummy table has. A game's own listener adds those of the game.
class GinBtnsListenerBase : public BusModel, public Tracked {
public:
    struct Nodes {
        Ref<Node> throwTouch_tr, TableBtn_tr, Ol_rewards_tr, BtnDown_tr, switchSound_tr, switchVib_tr, BtnStore_tr,
            btnBack_tr, Ol_rewards_win_tr, trusteeship_tr, trusteCancel_tr;
        Ref<Text> Ol_rewards_schedule_txt;
    };

    /// The menu, the discards or the rewards. False: none was open.
    bool ClosePanel();

protected:
    using BusModel::BusModel;
    void OnInit(game_view& view) override;

    virtual void RegistBtnEvent();
    virtual void RefOlRewardsState();
    virtual void SetBtnText() = 0;
    virtual void OnTableInfoOpens() {}
    bool IsTableInfoOpen() const;
    void Exit2LobbyClick();  ///< asks the game, which may ask the player

    Nodes mNodes;

    /// With a click sound, or with that of the view's own button.
    void Bind(const Ref<Node>& button, PointerCall click, int sound = 2);

private:
    void BindPanels();
    void ShowMenu(bool show);
    void ShowTableInfo(bool show);
    void ShowRewards(bool show);

    void PickFromPile();
    void PickFromStock();
    void Pick(int pickType, int clicked, double& last);

    Ref<WarpTransePress> mPanels;
    double mPileClick = -1, mStockClick = -1;
};

}  // namespace cr
