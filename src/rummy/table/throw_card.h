#pragma once
#include "rummy/table/game_view.h"
#include "rummy/table/hand.h"

namespace cr {

/// The card that ends the round flies from its player past the camera onto the pile. Made for one show; EndNow, or its
/// end, leaves the card on the pile.
class ThrowCardAni : public Component {
public:
    struct Show {
        std::string mThrowRoleId;
        CardValue mThrowCard = -1;
        bool mIsWiner = false;           ///< the own player wins: chooses the sound
        bool mTellsWinner = true;        ///< else nothing is heard at the end: who won is still to be counted
        bool mNeedHideHandCard = true;   ///< the own hand goes down after the own show
        bool mThrowCardIsInHand = true;  ///< else it comes from the stock
    };
    void DoAni(Show show, Action down = {});
    void DownAni();

private:
    GinVodiMono* TakeCard();
    void DeskBounce();
    void MoveCameras(float along);
    Scene3dPosWarpItem GetDeskPlace() const;
    Routine FollowHeads();

    Show mShow;
    Action mDownFunc;
    double mBeginTime = 0;
    Ref<game_view> mView;
    Ref<Node> mShade;  ///< behind the card
    Ref<GinVodiMono> mFlyCard;
    float mCameras = 0;
};

/// While a card is dragged over the table: the nearer to the pile, the flatter it lies.
class ThrowCardRange : public IDiscardRange {
public:
    ThrowCardRange(game_view& view, Camera* camera);
    void SetPos(Node* card) override;
    bool isInThrowRange(const Node* card) const override;

private:
    Vec3 GetProjection(const Node* card) const;
    float GetDistance(Vec3 onTable) const;  ///< from the pile
    Ref<Camera> mCam;
    Scene3dPosWarpItem mPile;
    float mEffectRange, mThrowRange;
};

}  // namespace cr
