#pragma once
#include <array>
#include <set>

#include "boot/pool_init.h"
#include "core/event_listener.h"
#include "engine/routine.h"
#include "games/rummy500/rummy500_data.h"
#include "table/card_desk.h"

namespace cr {

class R500CardGet : public FacedCardGet<RummyCardSingleGet> {
    void ResetOb(Node* card) override;
};

/// The fan of the hand, the pile and the melds.
class Rummy500DeskSystem : public CardDesk<R500CardGet> {
public:
    explicit Rummy500DeskSystem(Rummy500Data& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
    void Fresh();
    void LayHand(const R500Cards& hand);
    void LayPile(const R500Cards& pile);
    void LayMelds(const R500Melds& melds);
    void ShowTargets();
    Node* Get(CardValue card, Node* layer);  ///< a new one lies at the source, face down
    void Put(CardValue card, const Place& place, int order);
    void Dispatch(CardValue card);  ///< to the player who has taken it
    Vec3 GetSource() const;         ///< where new cards come from
    void ShowKind(int slot);
    void Search();

    void Deal();
    void FlyToRow(CardValue card, float x);
    void EndDeal();
    void FlyBack(int pos);

    void OnClick(CardValue card);
    void OnDrag(CardValue card, PointerEvent& e);
    void OnDragEnd(CardValue card);

    Rummy500Data& mData;
    std::array<Rect, Rummy500Data::kMostMelds + 1> mRects{};  ///< of the melds, and of a new one
    bool mIsDealing = false;
    std::set<CardValue> mUndealt;  ///< on the stock or in the row
    Tween mDeal;
    RoutineRef mSearch;
    CardValue mDragged = 0;
    size_t mHandSize = 0;
    size_t mGap = 0;  ///< where it would go
};

}  // namespace cr
