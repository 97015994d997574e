#pragma once
#include <array>
#include <set>

#include "boot/pool_init.h"
#include "games/malay/malay_data.h"
#include "table/card_desk.h"
#include "table/meld_news.h"

namespace cr {

class MalayCardGet : public FacedCardGet<MalayRyCardSingleGet> {
    void ResetOb(Node* card) override;
};

/// The row of the hand, and the melds with their marks.
class MalayRyDeskSystem : public CardDesk<MalayCardGet> {
public:
    explicit MalayRyDeskSystem(MalayRyData& data) : mData(data) {}
    std::span<const eMsg> Hears() const override;
    void UnRegistMsg() override;
    bool HandleMsgSub(int sender, eMsg id, const Extra& extra) override;

private:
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
    void FlyBoom(const MeldNews& meld);
    void Burst(Vec3 at);
    void ShowBoom();

    void OnClick(CardValue card);

    MalayRyData& mData;
    std::array<Rect, kMostMalayMelds> mRects{};  ///< of the melds, and of a new one
    std::set<CardValue> mSeen;                   ///< on the table
    MalayCards mShown;                           ///< just laid: held up for all to see
    Tween mShowing;
    bool mIsLanding = false;  ///< until the last of them lies in its place
    bool mIsDealing = false;
    int mFlying = 0;  ///< what the multiplier will grow by
    bool mIsFingerDown = false;
};

}  // namespace cr
