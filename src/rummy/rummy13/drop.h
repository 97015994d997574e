#pragma once
#include "core/button_warp.h"
#include "core/pop_page.h"
#include "core/view_nodes.h"
#include "rummy/table/bus_model.h"

namespace cr {

/// Gives the round up for what stands on it. While the player can't drop yet it is a switch: the server drops him when
/// his turn comes.
class DropButton : public ButtonWarp {
public:
    enum eDropState { eNormal, eDropped, eWillDrop };  // the server's numbers

    void OnCreate() override;
    void FreshInfo(int state, bool showToggle);
    void SetBtnState(eBtnState state) override;  ///< hidden when disabled

private:
    struct Nodes {
        Ref<Node> set, unset, ground, coin;
        Ref<Text> price;
    } mNodes;
    static const ViewNodes<Nodes> kNodes;
};

class DropBtnModel : public BusModel, public Tracked {
public:
    DropBtnModel();

protected:
    virtual void SetDrop();  ///< asks first, unless the player wants no question
    Ref<UIBase> mQuestion;

private:
    void OnInit(game_view& view) override;
    void OnMsg(eMsg id, const Extra& extra) override;
    void OnClose() override { CloseQuestion(); }
    void DropBtnClick();
    void FreshDropState();
    void CloseQuestion();

    Ref<DropButton> mDropBtn_;
    bool mWasMyTurn = false;
};

class PoolDropBtnModel : public DropBtnModel {
    void SetDrop() override;
};

/// Stops the clock of who has declared, and takes away the own hand. All that the pool shows of it.
class PoolDropDeclareShow : public BusModel {
public:
    explicit PoolDropDeclareShow(std::vector<eMsg> ms = {eMsg::eRivalDeclared, eMsg::eGameDeclarCallBack});

protected:
    void OnMsg(eMsg id, const Extra& extra) override;
    virtual void OnDeclared(const WarpPlayer&, GameViewHeadInfo&) {}

private:
    void ShowDeclared(std::string_view roleId);
};

/// What a drop costs, and whether to ask again.
class dropTipsWindow_view : public PopPage {
public:
    bool IsFullScreenView() const override { return false; }
    ViewType GetViewType() const override { return ViewType::Notice; }
    void OnCreate() override;
    void OnShow(const Args& args) override;

private:
    void OnClickSure();
    void OnClickSetSel();
    bool isSetSel = false;
};

}  // namespace cr
