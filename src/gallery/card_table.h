#pragma once
#include <optional>
#include <vector>

#include "cards/card_value.h"
#include "engine/input.h"
#include "engine/node.h"
#include "engine/routine.h"

namespace cr {

class Camera;
class CardTable;
class Image;

/// A card on its way to where it belongs. That place may move meanwhile: the card follows.
class TableCard : public Component, public IPointerClick, public IDragBegin, public IDrag, public IDragEnd {
public:
    struct Pose {
        Vec3 place{0};  ///< in the parent's space; towards the viewer is -z
        float turn = 0;
        float size = 1;
        bool faceUp = true;
        bool operator==(const Pose&) const = default;
    };

    void Init(CardTable* table, GinVodiData card);
    const GinVodiData& GetCard() const { return mCard; }
    Pose target;
    /// Flies there in an arc, however far it is, and turns over on the way.
    void Fly(float seconds, float height, float spin = 0);
    bool IsFlying() const { return mTime < mSeconds; }
    void Follow(float seconds);
    void DropShadow();
    /// Where its shadow falls to, in design pixels for each one that the card is lifted.
    static constexpr Vec2 kShadow{.22f, -.3f};

    void OnPointerClick(PointerEvent& e) override;
    void OnDragBegin(PointerEvent& e) override;
    void OnDrag(PointerEvent& e) override;
    void OnDragEnd(PointerEvent& e) override;

private:
    void Place(Vec3 place, const Quat& turn, float size);
    Ref<CardTable> mTable;
    GinVodiData mCard;
    Ref<Node> mShadow;
    Vec3 mFromPlace{0};
    Quat mFromTurn{1, 0, 0, 0};
    std::optional<Pose> mRest;  ///< it lies there: nothing to do, and nothing to draw again
    float mFromSize = 1, mTime = 0, mSeconds = 0, mHeight = 0, mSpin = 0;
};

/// A table in perspective with a hand of thirteen cards to play with: drag them into another order, tap one to pick
/// it, throw one on the pile. The hand lies on a canvas that stands in the world.
class CardTable : public Component {
public:
    static constexpr int kHand = 13;

    /// Fills a page.
    static void Make(Node* page);

    void Deal();  ///< collects what lies about first
    bool IsDealing() const { return mDealing.IsRunning(); }
    const std::vector<Ref<TableCard>>& GetHand() const { return mHand; }
    const std::vector<Ref<TableCard>>& GetPile() const { return mPile; }
    TableCard* GetPicked() const { return mPicked.Get(); }

    void OnCreate() override;
    void OnEnable() override;
    void OnUpdate() override;
    void OnDisable() override;
    void OnDestroy() override;

private:
    friend class TableCard;
    void Tap(TableCard* card);
    void Lift(TableCard* card, Vec2 finger);
    void Carry(TableCard* card, Vec2 finger);
    void Drop(TableCard* card, Vec2 finger);
    void Throw(TableCard* card, float spin);

    void MakeTable();
    void MakeSeats();
    void FitCamera();
    void ShowDeck();
    void Arrange();  ///< who lies over whom in the hand
    TableCard::Pose GetSlot(size_t index) const;
    TableCard* Draw(Node* to, CardValue value);
    void FlyToSeat(size_t seat, int card);
    Routine DealHand();

    Ref<Node> mStage, mPlane, mHandRoot, mDeckRoot, mPileRoot, mGlow;
    Ref<Camera> mCamera;
    std::vector<Ref<Node>> mSeats;  ///< where their cards lie
    std::vector<Ref<TableCard>> mHand, mPile, mOthers;
    std::vector<CardValue> mDeck;
    Ref<TableCard> mPicked, mCarried;
    Vec2 mGrip{0}, mFinger{0};
    float mSway = 0;
    bool mLeaving = false;  ///< the carried card is over the table
    RoutineRef mDealing;
};

}  // namespace cr
