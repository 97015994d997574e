#pragma once
#include "rummy/table/bus_model.h"
#include "rummy/table/rummy_game.h"

namespace cr {

/// Keeps the look of the own hand: its groups are found anew after every change, tinted, and told to the server. A game
/// says what a group looks like, and when the hand can be shown.
class HandLook : public BusModel {
protected:
    /// calced: what is posted once the groups of a new hand are known.
    HandLook(MsgWith<void> calced, const std::vector<eMsg>& more);
    void OnMsg(eMsg id, const Extra& extra) override;

    virtual void FreshGroupCol() = 0;
    virtual void ShowGin() = 0;
    virtual int GetPoints() const = 0;                  ///< that the hand costs
    virtual bool MayClickPile() const { return true; }  ///< else the player was told why not
    static void Tip(const char* key);

private:
    void FreshGroupRes();
    void SelfPickCardClick(int pile);
    void PrepareThrowCardEffect();

    const MsgWith<void> mCalced;
    CardList mPreCard_;  ///< the hand when its groups were last told
};

/// What the view tells of the hand goes on to who draws it.
class CardGroupFunctionModel : public IGameViewFunctionModel, public IGroupCardFunc {
public:
    void Init(game_view&) override {}
    void Close() override {}
    void PickCard(const GinVodiData& card) override;
    void ForceDiscardCard(const GinVodiData& card) override { DiscardCard(card); }
    void DiscardCard(const GinVodiData& card) override;
    void DestoryAll() override {}
};

}  // namespace cr
