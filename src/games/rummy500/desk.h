#pragma once
#include <map>

#include "boot/pool_init.h"
#include "core/event_listener.h"
#include "engine/routine.h"
#include "engine/tween.h"
#include "games/rummy500/rummy500_data.h"
#include "table/card_single_get.h"
#include "table/tutorial.h"

namespace cr {

/// The table's cards, from the game's pool.
class R500CardGet : public CardSingleGet<RummyCardSingleGet> {
protected:
    Node* GetCard(int card) override;
    void ResetOb(Node* card) override;
};

/// Lays every card where the record says that it is; one that is elsewhere now goes there. Knows no messages and no
/// moves, so whatever happened between two looks, the table is right.
class Rummy500DeskSystem : public SystemBase {
public:
    explicit Rummy500DeskSystem(Rummy500Data& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

    /// For lessons.
    Node* FindCard(CardValue card) { return mPlaces.contains(card) ? mCards.GetSingleCard(card) : nullptr; }
    GuidedGroup mGuided;

private:
    struct Place {
        Ref<Node> layer;
        Vec2 at{0};
        float turn = 0, scale = 1;
        bool operator==(const Place&) const = default;
    };
    void Fresh();
    void LayHand(const R500Cards& hand);
    void LayPile(const R500Cards& pile);
    void LayMelds(const R500Melds& melds);
    void ShowTargets();
    void Put(CardValue card, const Place& place, int order);
    void Dispatch(CardValue card);  ///< to the player who has taken it
    void Move(Node* card, const Place& to);
    Vec3 GetSource() const;  ///< where new cards come from
    void ShowKind(int slot);
    void Search();

    void Deal();
    void EndDeal();
    void FlyBack(int pos);

    void OnClick(CardValue card);
    void OnDrag(CardValue card, PointerEvent& e);
    void OnDragEnd(CardValue card);

    Rummy500Data& mData;
    R500CardGet mCards;
    std::map<CardValue, Place> mPlaces;
    std::array<Rect, Rummy500Data::kMostMelds + 1> mRects{};  ///< of the melds, and of a new one
    int mDealt = -1;                                          ///< cards of the hand that have come; -1: all
    Tween mDeal;
    RoutineRef mSearch;
    CardValue mDragged = 0;
    bool mHasComeBack = false;  ///< the replay has ended: no card flies
    size_t mGap = 0;            ///< where it would go
};

}  // namespace cr
