#pragma once
#include "rummy/table/bus_model.h"
#include "rummy/table/rummy_game.h"

namespace cr {

/// Keeps the look of the own hand: its groups are found anew after every change, tinted, and told to the server when
/// the player has rearranged them. A game says what a group looks like, and when the hand can be shown.
class HandLook : public BusModel {
protected:
    /// calced: what is posted once the groups are known. uploadsPicks: the server also wants the groups after a pick.
    HandLook(MsgWith<void> calced, bool uploadsPicks, const std::vector<eMsg>& more);
    void OnMsg(eMsg id, const Extra& extra) override;

    virtual void FreshGroupCol() = 0;
    virtual void ShowGin() = 0;
    virtual int GetPoints() const = 0;                  ///< that the hand costs
    virtual bool MayClickPile() const { return true; }  ///< else the player was told why not
    static void Tip(const char* key);

private:
    bool IsSameHand(bool& upload);
    void FreshGroupRes(bool showGinLock);
    void SelfPickCardClick(int pile);
    void PrepareThrowCardEffect();

    const MsgWith<void> mCalced;
    const bool mUploadsPicks;
    CardList mPreCard_;  ///< the hand when it was last grouped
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
