#pragma once
#include <map>

#include "rummy/table/head_control.h"
#include "rummy/table/heads.h"

namespace cr {

/// With the player's money and a sign across the head.
class GameView13HeadInfo : public GameViewHeadInfo {
public:
    explicit GameView13HeadInfo(Node* root);
    void SetHead(WarpPlayer* player) override;

    Ref<Node> mObserver;  ///< only watches
    Ref<Node> mPlate;     ///< below name and coins
};

using GameViewPRIX13HeadInfo = GameView13HeadInfo;

/// With the points of the pool.
class GameViewPool13HeadInfo : public GameViewHeadInfo {
public:
    explicit GameViewPool13HeadInfo(Node* root);
    void SetHead(WarpPlayer* player) override;

    Ref<Node> pointRoot;
    Ref<Text> pointTxt, mLostPointTxt;
};

/// The ribbons across the heads: dropped, declaring, declared, the winner.
class HeadState {
public:
    enum eState { eNone, eDrop, eWiner, eDeclaring, eDeclared };
    static eState GetPlayerState(const WarpPlayer& player);
    void SetState(GameViewHeadInfo& head, const WarpPlayer& player);

private:
    std::map<std::string, eState> mHeadStateShow;  ///< by player: one that is there already stands still
};

/// The seats of the pool, and what the other 13-card games share with it.
class GinPoolHead : public GinHeadBase, public IHeadStateFresh {
public:
    void FreshHeadState() override;

protected:
    using GinHeadBase::GinHeadBase;
    void FreshOtherInfo() override { FreshHeadState(); }
    virtual void ShowPoints(GameViewHeadInfo& head, const WarpPlayer& player);

private:
    HeadState mHeadState;
};

/// Played for gold: what a drop or a lost round costs is seen at once, and so is what the winner gets.
class Gin13Head : public GinPoolHead {
public:
    Gin13Head();

protected:
    void OnMsg(eMsg id, const Extra& extra) override;
    void ShowPoints(GameViewHeadInfo&, const WarpPlayer&) override {}

private:
    void ShowDropNumber(std::string_view roleId);
    void ShowWinNumberAni();
};

}  // namespace cr
