#pragma once
#include <array>
#include <map>
#include <set>

#include "boot/pool_init.h"
#include "engine/tween.h"
#include "games/malay/malay_data.h"
#include "table/card_single_get.h"
#include "table/tutorial.h"

namespace cr {

/// The table's cards, from the game's pool.
class MalayCardGet : public CardSingleGet<MalayRyCardSingleGet> {
protected:
    Node* GetCard(int card) override;
    void ResetOb(Node* card) override;
};

/// Lays every card where the record says that it is; one that is elsewhere now goes there. Knows no messages and no
/// moves, so whatever happened between two looks, the table is right.
class MalayRyDeskSystem : public SystemBase {
public:
    explicit MalayRyDeskSystem(MalayRyData& data) : mData(data) {}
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
        float scale = 1;
        bool operator==(const Place&) const = default;
    };
    void Clear();
    void Fresh();
    void LayHand(const MalayCards& hand);
    void LayMelds(const MalayTable& table);
    void Show(const MalayTable& table);
    void LayShown();
    void LayMarks();
    void ShowTargets(const MalayTable& table);
    void Blink();
    void Put(CardValue card, const Place& place, int order);
    void Dress(CardValue card, bool isOnTable);
    Vec3 GetSource() const;  ///< where new cards come from
    float GetHandX(size_t i, size_t count) const;

    void Deal();
    void EndDeal();
    void FlyBoom(const MalayBoom& boom);
    void ShowBoom();

    void OnClick(CardValue card);

    MalayRyData& mData;
    MalayCardGet mCards;
    std::map<CardValue, Place> mPlaces;
    std::array<Rect, kMostMalayMelds> mRects{};  ///< of the melds, and of a new one
    std::set<CardValue> mSeen;                   ///< on the table
    MalayCards mShown;                           ///< just laid: held up for all to see
    Tween mShowing;
    bool mIsLanding = false;    ///< until the last of them lies in its place
    bool mHasComeBack = false;  ///< what lies on the table is no news
    bool mIsDealing = false;
    int mFlying = 0;  ///< what the multiplier will grow by
    bool mIsFingerDown = false;
};

}  // namespace cr
