#pragma once
#include <limits>

#include "rummy/table/bus_model.h"
#include "table/card_widget.h"

namespace cr {

/// The discard pile, and the cards that fly to and from the middle of the table.
class GinTableModel : public BusModel {
public:
    GinTableModel();

    void SelfDiscardCard(CardValue card);
    void RivalDiscardCard(const GinVodiData& card, std::string_view roleId);
    void RivalPickCard();
    void CheckTableFirstCard(CardValue card);  ///< the face-up card of the turn lies on the pile

private:
    void OnMsg(eMsg id, const Extra& extra) override;  ///< the end of a replay
    GinVodiMono* TakeCard(const GinVodiData& card);
    void ThrowCardPrepare(GinVodiMono* card);
    void DoCardAni(GinVodiMono* card);
    void DropOldest();
    void ListenToTop(Node* card);
    void ClickTop();

    static constexpr int kMost = 4;  ///< cards that lie there
    double mLastClick = -1;
    int mStock = std::numeric_limits<int>::max();  ///< its cards in the last turn
};

/// The glow below the pile: here goes the card that the player gives away.
class ShowPileAreaModel : public IGameViewFunctionModel {
public:
    void Init(game_view& view) override { mView = &view; }
    void Close() override {}
    void ShowAni();
    void HideAni();
    void ShowArea(bool show) { show ? ShowAni() : HideAni(); }

private:
    Ref<game_view> mView;
};

}  // namespace cr
