#pragma once
#include "rummy/table/bus_model.h"

namespace cr {

/// Keeps the look of the own hand: its groups are found anew after every change, tinted, and told to the server when
/// the player has rearranged them.
class Gin13ViewHandleModel : public BusModel {
public:
    Gin13ViewHandleModel();

private:
    void OnMsg(eMsg id, const Extra& extra) override;
    bool IsSameHand(bool& upload);
    void FreshGroupRes(bool showGinLock);
    void FreshGroupCol();
    void ShowGin();
    void SelfPickCardClick(int pile);
    void PrepareThrowCardEffect();
    void ShowFailDeclaring();

    CardList mPreCard_;  ///< the hand when it was last grouped
};

/// What the view tells of the hand goes on to who draws it.
class Gin13CardGroupFunctionModel : public IGameViewFunctionModel, public IGroupCardFunc {
public:
    void Init(game_view&) override {}
    void Close() override {}
    void PickCard(const GinVodiData& card) override;
    void ForceDiscardCard(const GinVodiData& card) override { DiscardCard(card); }
    void DiscardCard(const GinVodiData& card) override;
    void DestoryAll() override {}
};

}  // namespace cr
