/*
 * Shows the last card of a round flying up to the camera and down onto the pile, and helps with
 * dragging cards there. DoAni plays the flight, DeskBounce takes over at the landing and calls the
 * given action when the bounce is done, and DownAni cuts all this short and lays the card in
 * place. ThrowCardRange draws a dragged card towards the table near the pile and tells whether it
 * is close enough to be thrown.
 */
#include "rummy/table/throw_card.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/small_widgets.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "lobby/role_info.h"
#include "table/flight.h"

namespace cr {
namespace {

constexpr float kUp = 1.5f, kDown = .1f;
constexpr float kPush = .8f;  ///< the cameras move this far towards the table
const Vec3 kNearPlace{-10, -7, -903}, kNearTurn{-26.317f, 26.41f, 3.095f};

}  // namespace

void ThrowCardAni::DoAni(Show show, Action down) {
    mShow = std::move(show);
    mDownFunc = std::move(down);
    mBeginTime = Engine::Get().GetRealTime();
    mView = game_view::mIns;
    mShade = mView ? mView->mNodes.throwBack_img.Get() : nullptr;
    GinVodiMono* card = mView ? TakeCard() : nullptr;
    if (!card) return mDownFunc();  // the round goes on
    mShade->SetActive(true);
    Node* n = card->GetNode();
    n->SetLocalScale(1);
    StartRoutine(FollowHeads());

    auto cameras = [this](float from, float to, float seconds) {
        return ValueTo(from, to, seconds,
                       [self = Ref(this)](float along) {
                           if (self) self->MoveCameras(along);
                       })
            .SetOwner(GetNode());
    };
    auto play = [](int sound) { return [sound] { PlaySound(sound); }; };
    Sequence s;
    // The card comes near while the cameras push in from 0 to 1.5 seconds; both go back until 1.6,
    // when the card lands. The rest follows at 2.6, as the one-second bounce ends.
    s.Call(play(eSound::eLastCardFlies));
    s.Insert(0, cameras(0, kPush, kUp));
    s.Insert(0, FlyTo(n, {kNearPlace, FromEuler(kNearTurn)}, kUp, true).SetEase(eEase::eOutCubic));
    s.Insert(kUp, FlyTo(n, GetDeskPlace(), kDown).SetEase(eEase::eInCubic));
    s.Insert(kUp, cameras(kPush, 0, kDown));
    s.CallAt(kUp + kDown, {this, &ThrowCardAni::DeskBounce});
    s.CallAt(kUp + kDown + 1, [self = Ref(this)] {
        if (!self || !self->mView) return;
        const Show& show = self->mShow;
        if (show.mNeedHideHandCard && RoleInfo::Instance()->isSelfId(show.mThrowRoleId))
            self->mView->HideHandCard(false);
        if (show.mTellsWinner) PlaySound(show.mIsWiner ? eSound::eWon : eSound::eLost);
    });
    MultiAnimation::Get(GetNode())->ShowAni(s);
}

// Makes the card once and hands out the same one afterwards, so DoAni and DownAni can both call
// it. Needs mView and mShow to be set.
GinVodiMono* ThrowCardAni::TakeCard() {
    if (mFlyCard) return mFlyCard.Get();
    GinVodiMono* card = GinVodiMono::GetSingleCard(IGameData::MakeCard(mShow.mThrowCard), mShade.Get());
    if (!card) return nullptr;
    mFlyCard = card;
    card->ShowBlink(false);
    card->SetTranseColor();
    auto* head = mView->mGameHead()->GetHeadInfoById(mShow.mThrowRoleId);
    if (!head) {
        LogError("牌局中没有这个人的头像:{}", mShow.mThrowRoleId);
        // An unknown thrower doesn't stop the show: the card then starts from the head at place 0.
        head = mView->mGameHead()->GetHeadInfoByPos(0);
    }
    if (!mShow.mThrowCardIsInHand)
        GameViewUtil::SetWorldPos(PlaceOf(mView->mNodes.pileCard_tr.Get()), card->GetNode());
    else if (head)
        GameViewUtil::SetWorldPos(head->mCardPos, card->GetNode());
    return card;
}

void ThrowCardAni::MoveCameras(float along) {
    // Remembered for FollowHeads, which reads it on every frame.
    mCameras = along;
    Node* rig = SceneUIInfoMgr::Instance()->mRoot();
    if (!rig) return;
    for (const char* name : {"Main Camera", "UICamera"})
        if (Node* camera = rig->Find(name)) camera->SetLocalPosition({0, 0, along});
}

// Keeps the heads in step while the cameras are away from 0. It does nothing once they are back,
// which is why DeskBounce and DownAni set the heads a last time themselves.
Routine ThrowCardAni::FollowHeads() {
    while (mView) {
        if (mCameras != 0) mView->SetHeadSrcPos();
        co_await NextFrame();
    }
}

// The first card on the pile gives the place; an empty pile gives its own.
Scene3dPosWarpItem ThrowCardAni::GetDeskPlace() const {
    const Node* pile = mView->mNodes.ThrowCardParent_tr.Get();
    return PlaceOf(pile->GetChildCount() ? pile->GetChild(0) : pile);
}

/// The cards of the pile jump when it lands, and fall back to their places.
void ThrowCardAni::DeskBounce() {
    if (!mView || !mFlyCard) return;
    Node *pile = mView->mNodes.ThrowCardParent_tr.Get(), *back = mShade.Get();
    // Joins the pile before the loop below, so that the thrown card jumps with the others.
    mFlyCard->GetNode()->SetParent(pile);
    auto* curves = back->Get<AnimationCurveRepositor>();
    const auto curve = curves && !curves->mCurves.empty() ? curves->mCurves.front() : nullptr;
    back->SetActive(false);
    mView->SetHeadSrcPos();
    Sequence all;
    for (int k = 0; k < pile->GetChildCount(); ++k) {
        Node* card = pile->GetChild(k);
        const Vec3 begin = card->GetLocalPosition();
        // Later children jump higher: the first goes to -100 along z, the third to -200.
        const float up = -100 - 50 * static_cast<float>(k);
        all.Insert(0, ValueTo(0, 1, 1, [=, card = Ref(card)](float t) {
                          if (!card) return;
                          // Without a curve on the shade, half a sine wave serves: 0 at the start,
                          // full height at t = .5, and 0 again at the end.
                          const float jump = curve ? curve->At(t) : std::sin(glm::pi<float>() * t);
                          card->SetLocalPosition(begin + Vec3(0, 0, up * jump));
                      }).SetOwner(card));
    }
    // Holds its own copies of the action and the start time, so it doesn't depend on this object's
    // members.
    all.CallAt(1, [down = mDownFunc, begin = mBeginTime] {
        down();
        LogWarning("DeclareTime is :{}", Engine::Get().GetRealTime() - begin);
    });
    MultiAnimation::Get(GetNode())->ShowAni(all);
}

void ThrowCardAni::DownAni() {
    // Stopped before anything is put in place, or a running step could move the card or the
    // cameras again.
    MultiAnimation::Get(GetNode())->ClearAni();
    StopAllRoutines();
    MoveCameras(0);
    if (!mView) return;
    mView->SetHeadSrcPos();
    mShade->SetActive(false);
    Node* pile = mView->mNodes.ThrowCardParent_tr.Get();
    GinVodiMono* card = TakeCard();
    // A card whose parent is the pile has already landed and needs no placing.
    if (!card || card->GetNode()->GetParent() == pile) return;
    // Read before the card joins the pile. On an empty pile the card would become the first child,
    // and GetDeskPlace would return the card's own place.
    const Scene3dPosWarpItem place = GetDeskPlace();
    card->GetNode()->SetParent(pile);
    card->GetNode()->SetLocalScale(1);
    GameViewUtil::SetWorldPos(place, card->GetNode());
}

// --- Dragging

ThrowCardRange::ThrowCardRange(game_view& view, Camera* camera)
    : mCam(camera),
      mPile(PlaceOf(view.mNodes.ThrowCardParent_tr.Get())),
      mEffectRange(XLuaMgr::Instance()->mViewEffect.GetFloat("effectRange")),
      mThrowRange(XLuaMgr::Instance()->mViewEffect.GetFloat("throwRange")) {}

/// Where the line from the camera through the card meets the table.
Vec3 ThrowCardRange::GetProjection(const Node* card) const {
    const Vec3 at = card->GetPosition(), way = at - mCam->GetNode()->GetPosition();
    // With the camera at height 10, the card at 4 and the table at 1, the factor is (1 - 4) / -6 =
    // .5, so the point lies half the way again beyond the card. A nearly level line has no usable
    // meeting point, and the card's own place is returned.
    return std::abs(way.y) < 1e-4f ? at : at + way * ((mPile.pos.y - at.y) / way.y);
}

float ThrowCardRange::GetDistance(Vec3 onTable) const {
    return glm::distance(Vec2(onTable.x, onTable.z), Vec2(mPile.pos.x, mPile.pos.z));
}

void ThrowCardRange::SetPos(Node* card) {
    // A range of 0 or less turns the pull off and would also spoil the division below.
    if (!mCam || mEffectRange <= 0) return;
    const Vec3 on = GetProjection(card);
    // The share that the hand keeps: 1 from the edge of the range outwards, 0 right over the pile.
    // With a range of 4 and a distance of 1 it is .25, so the card goes three quarters of the way
    // to the table.
    const float held = std::min(1.f, GetDistance(on) / mEffectRange);
    card->SetPosition(glm::mix(on, card->GetPosition(), held));
    card->SetRotation(glm::slerp(mPile.rot, card->GetRotation(), held));
}

// Measures the projected point, not the card. SetPos moves the card along the same line from the
// camera, so the answer doesn't depend on whether it ran before.
bool ThrowCardRange::isInThrowRange(const Node* card) const {
    return mCam && GetDistance(GetProjection(card)) < mThrowRange;
}

}  // namespace cr
