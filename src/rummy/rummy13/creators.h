/*
 * Declares a set of makers, one for each part that may differ between the 13-card games. Init
 * hands over to SetFunction, which calls them, so a new kind of table overrides a maker and leaves
 * the assembly alone.
 */
#pragma once
#include "rummy/table/game_view.h"

namespace cr {

/// What the table of a 13-card game is put together from: the points game, and what the others make in their own way.
class Gin13GameViewCreator : public IGameViewCreator {
public:
    void Init(game_view& view) override { SetFunction(view); }
    HeadInfos CreateHead(const HeadParents& parents) override;

protected:
    using Part = std::shared_ptr<IGameViewFunctionModel>;
    // An override should call this one first, as the tournament does, and then replace parts in
    // the filled view.
    virtual void SetFunction(game_view& view);
    virtual Part CreateHeadControl();
    virtual Part CreateBtnListener();
    virtual Part CreateDropModel();
    virtual Part CreateDropDeclareShow();
    virtual Part CreateGameCenter();
    virtual Part CreateShowPop();
    virtual Part CreateCoins();
    // Null here: a countdown is the tournament's alone.
    virtual Part CreateCountdownModel() { return nullptr; }
};

class GinPool13GameViewCreator : public Gin13GameViewCreator {
public:
    HeadInfos CreateHead(const HeadParents& parents) override;

protected:
    Part CreateHeadControl() override;
    Part CreateBtnListener() override;
    Part CreateDropModel() override;
    Part CreateDropDeclareShow() override;
    Part CreateGameCenter() override;
};

// Built on the points game, not the pool, so its drop button and its chips for losses are
// inherited from there.
class GinPRIX13GameViewCreator : public Gin13GameViewCreator {
public:
    HeadInfos CreateHead(const HeadParents& parents) override;

protected:
    void SetFunction(game_view& view) override;
    Part CreateGameCenter() override;
    Part CreateBtnListener() override;
    Part CreateShowPop() override;
    Part CreateCoins() override;
    Part CreateCountdownModel() override;
};

}  // namespace cr
