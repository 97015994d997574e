#pragma once
#include <map>

#include "core/system_base.h"
#include "engine/tween.h"
#include "table/card_single_get.h"
#include "table/tutorial.h"

namespace cr {

/// A table's cards, from the game's pool, with their faces drawn.
template <class Tag>
class FacedCardGet : public CardSingleGet<Tag> {
protected:
    Node* GetCard(int card) override {
        Node* made = CardSingleGet<Tag>::GetCard(card);
        if (made) CardObjects::InitCard(made, "Card", card);
        return made;
    }
};

/// Lays every card where a game's record says that it is; one that is elsewhere now goes there. Knows no messages and
/// no moves, so whatever happened between two looks, the table is right.
template <class CardGet>
class CardDesk : public SystemBase {
public:
    /// For lessons.
    Node* FindCard(CardValue card) { return mPlaces.contains(card) ? mCards.GetSingleCard(card) : nullptr; }
    GuidedGroup mGuided;

protected:
    struct Place {
        Ref<Node> layer;
        Vec2 at{0};
        float scale = 1, turn = 0;
        bool operator==(const Place&) const = default;
    };

    /// The card's object goes to that place, unless it lies there or is on its way.
    void Move(Node* card, CardValue value, const Place& to, int order, float seconds) {
        if (!card || !to.layer) return;
        if (card->GetParent() != to.layer.Get()) card->SetParent(to.layer.Get());
        if (card->GetSiblingIndex() != order) card->SetSiblingIndex(order);
        if (std::exchange(mPlaces[value], to) == to) return;
        KillTweens(card);
        if (mHasComeBack) {
            card->SetLocalPosition(Vec3(to.at, 0));
            card->SetLocalScale(to.scale);
            return card->SetLocalEuler({0, 0, to.turn});
        }
        MoveLocalTo(card, Vec3(to.at, 0), seconds).SetEase(eEase::eOutCubic);
        ScaleTo(card, Vec3(to.scale), seconds);
        RotateShortTo(card, {0, 0, to.turn}, seconds);
    }
    void ReleaseCards() {
        mCards.ReleaseAllCard();
        mPlaces.clear();
    }

    CardGet mCards;
    std::map<CardValue, Place> mPlaces;
    bool mHasComeBack = false;  ///< a replay has ended: the player has seen the cards fly
};

}  // namespace cr
