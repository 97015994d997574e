/*
 * Plays the deal in two strands: a sequence for the pointer, the dealer, the wild card, the first
 * open card and the stock, and a routine that sends out the own cards. The sequence starts the
 * routine and then waits about as long as it deals. Cards start from wherever the stock lies, so
 * the stock moves to its final place last, and after that the caller's end is run. DownDealingAni
 * stops both strands and sets the final state directly, with the values the animations end on.
 */
#include "rummy/table/dealing.h"

#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "rummy/table/hand.h"
#include "table/card_widget.h"
#include "table/flight.h"

namespace cr {
namespace {

// Shared by the animated move and the jump in DownDealingAni, so that both leave the own head at
// the same height.
constexpr float kOwnHeadHeight = 85;

float Time(const char* key) {
    return XLuaMgr::Instance()->mViewEffect.GetFloat(key);
}

}  // namespace

void DealingCardAni::Play(DealingInfo info, Action end) {
    mInfo = std::move(info);
    mView = game_view::mIns;
    if (!mView || mInfo.mCards.empty()) return end();
    const double begin = Engine::Get().GetRealTime();
    auto& nodes = mView->mNodes;
    Sequence s;
    SpinPointer(s);
    ShowDealer(s);
    s.Call([self = Ref(this)] {
        if (self) self->StartRoutine(self->DealCards());
    });
    // The sequence doesn't wait for the routine itself, just for its pauses: 13 cards at 0.1
    // seconds would make 1.3 seconds. DealCards pauses by the same key, so the two have to change
    // together.
    s.Interval(Time("nextSingleCardInter") * static_cast<float>(mInfo.mCards.size()));
    if (mInfo.Joker >= 0) ShowWildCard(s);
    ShowFirstCard(s);
    s.Append(MoveTo(nodes.pileCard_tr.Get(), mView->GetScenePos(e3DPos::pilePos).pos, .3f).SetEase(eEase::eOutBounce));
    s.Interval(.3f);
    s.Call([end, begin] {
        end();
        LogInfo("dealing car use time :{}", Engine::Get().GetRealTime() - begin);
    });
    SingleAnimation::Get(GetNode())->ShowAni(s);
}

/// Lies on the table and turns nearly once, to the dealer's seat.
void DealingCardAni::SpinPointer(Sequence& s) {
    Ref<Node> pointer = mView->mNodes.Pointer_tr;
    auto* heads = mView->mGameHead();
    if (!pointer || !heads) return;
    // Direction from the pointer to a seat, flat on the table. A seat almost under the pointer has
    // no direction to normalize, so it falls back to straight ahead.
    auto way = [&](int pos) {
        auto* head = heads->GetHeadInfoByPos(pos);
        Vec3 to = (head ? head->mCardPos.pos : Vec3(0)) - pointer->GetPosition();
        to.y = 0;
        return glm::length(to) > .001f ? glm::normalize(to) : Vec3(0, 0, 1);
    };
    const Vec3 toDealer = way(mInfo.BankerPosId);
    // The pointer's own z axis looks down into the table and its y axis to the dealer. The spin
    // below turns about that z axis, which keeps it flat.
    const Quat dealer = glm::quatLookAtLH(Vec3(0, -1, 0), toDealer);
    // The random seat decides just the sign of one degree: the turn is -361 or -359 degrees,
    // beginning at the dealer and ending a degree beside him.
    const float angle = (glm::cross(way(Engine::Get().Random(0, 6)), toDealer).y > 0 ? -1.f : 1.f) - 360;
    s.Call([pointer, dealer] {
        if (!pointer) return;
        pointer->SetActive(true);
        pointer->SetRotation(dealer);
    });
    s.Append(ValueTo(0, 1, 1, [=](float t) {
                 if (pointer) pointer->SetRotation(dealer * glm::angleAxis(glm::radians(angle * t), Vec3(0, 0, 1)));
             }).SetEase(eEase::eInOutCubic));
    s.Call([pointer] {
        if (pointer) pointer->SetActive(false);
    });
}

void DealingCardAni::ShowDealer(Sequence& s) {
    auto* head = mView->mGameHead() ? mView->mGameHead()->GetHeadInfoByPos(mInfo.BankerPosId) : nullptr;
    Ref<Node> bar = head ? head->mBar : nullptr;
    s.Call([bar] {
        if (bar) bar->SetLocalScale(3);
    });
    s.Interval(.05f);
    // Without a bar an empty step of the same length stands in, so the joined moves of the own
    // head still have a step to run beside.
    s.Append(bar ? ScaleTo(bar.Get(), Vec3(1), .4f).SetEase(eEase::eOutBounce) : After(.4f, {}));
    if (Node* own = mView->mNodes.Head0_tr.Get()) {
        s.Join(MoveAnchoredTo(own, {0, kOwnHeadHeight}, .4f, eAxis::eY));
        s.Join(ScaleTo(own, Vec3(1), .4f));
    }
}

// Makes the wild card once and hands out the same one afterwards, so ShowWildCard and
// DownDealingAni work on one node. It waits on the stock at scale zero. Null when the game has no
// wild rank or the cache gives no card.
GinVodiMono* DealingCardAni::mJokerCard() {
    if (mJokerCard_ || mInfo.Joker < 0) return mJokerCard_.Get();
    Node* stock = mView->mNodes.pileCard_tr.Get();
    // The deal tells a rank and no suit, so the club of that rank stands for it.
    GinVodiMono* card = GinVodiCache::Instance()->GetFromCache(
        GinVodiData(GinVodiUtil::SuitRank2Value(GinVodiData::Club, mInfo.Joker), mInfo.Joker));
    if (!card) return nullptr;
    mJokerCard_ = card;
    Node* n = card->GetNode();
    n->SetParent(stock->GetParent(), false);
    card->SetPosScaleRotateOri();
    GameViewUtil::SetWorldPos(PlaceOf(stock), n);
    n->SetLocalScale(0);
    // Above the stock while it comes out; the end of ShowFirstCard puts it below.
    n->SetSiblingIndex(stock->GetSiblingIndex() + 1);
    return card;
}

void DealingCardAni::ShowWildCard(Sequence& s) {
    GinVodiMono* card = mJokerCard();
    if (!card) return;
    Ref<Node> n = card->GetNode();
    const Scene3dPosWarpItem& place = mView->GetScenePos(e3DPos::jokePos);
    s.Call([n] {
        if (n) n->SetLocalScale(1);
        PlaySound(eSound::eCardShown);
    });
    s.Append(MoveTo(n.Get(), place.pos, .4f));
    s.Append(FlyTo(n.Get(), place, .1f).SetEase(eEase::eOutBounce));
}

void DealingCardAni::ShowFirstCard(Sequence& s) {
    const GinVodiData first(mInfo.FirstCardId, mInfo.Joker);
    GinVodiMono* card = GinVodiMono::GetSingleCard(first);
    if (!card) return;
    // Reads the wild card's field without making one, so ShowWildCard has to be called before this
    // method.
    Ref<Node> n = card->GetNode(), stock = mView->mNodes.pileCard_tr,
              wild = mJokerCard_ ? mJokerCard_->GetNode() : nullptr;
    n->SetParent(mView->mNodes.ThrowCardParent_tr.Get(), false);  // elsewhere the pile's frame would lie over it
    n->SetLocalScale(0);
    // The stock's place is read when this step runs, not when the sequence is built.
    s.Call([n, stock] {
        PlaySound(eSound::eCardShown);
        if (!n || !stock) return;
        n->SetLocalScale(1);
        GameViewUtil::SetWorldPos(PlaceOf(stock.Get()), n.Get());
    });
    s.Interval(.05f);
    s.Append(MoveTo(n.Get(), mView->mNodes.ThrowCardParent_tr->GetPosition(), .3f));
    s.Call([card = Ref(card), first, wild] {
        if (card && first.IsJoker()) card->SetBackGray();
        if (wild) wild->SetAsFirst();  // the stock lies on it
    });
}

Routine DealingCardAni::DealCards() {
    const float fly = Time("singleCardMove"), turn = Time("singleCardRotate"), slide = Time("singleCardMove2Hand"),
                next = Time("nextSingleCardInter");
    Ref<Node> stock = mView->mNodes.pileCard_tr, line = mView->mNodes.InitCardPos_tr, hand = mView->mNodes.CardPos_tr;
    stock->SetActive(true);
    const int count = static_cast<int>(mInfo.mCards.size());
    for (int i = 0; i < count; ++i) {
        GinVodiMono* card = GinVodiMono::GetSingleCard(mInfo.mCards[static_cast<size_t>(i)], line.Get());
        if (!card) continue;
        Ref<Node> n = card->GetNode();
        card->EnableJoker(false);
        card->SetTranseColor();
        card->SetPosScaleRotateOri();
        // Laid in the line just to read the world pose the flight goes to; it is put on the stock
        // before the next frame. Steps of 50 give -325 for card 0, -275 for card 1 and 325 for
        // card 13, so 14 cards lie centred.
        n->SetLocalPosition({-325.f + 50.f * static_cast<float>(i), 0, 0});
        // Its back shows until it turns into the hand.
        const Scene3dPosWarpItem over{n->GetPosition(), n->GetRotation() * FromEuler({0, 180, 0})};
        GameViewUtil::SetWorldPos({stock->GetPosition(), stock->GetRotation() * FromEuler({0, 180, 0})}, n.Get());
        co_await NextFrame();
        // The card or the table can be gone after a wait, so both are checked before they are used
        // again.
        if (!n || !mView) co_return;
        PlaySound(eSound::eCardDealt);
        const auto slot = CardOperatorManager::GetOrgPosAndRot(i, count);
        Sequence s;
        s.Append(FlyTo(n.Get(), over, fly));
        s.Call([n, hand] {
            if (n && hand) n->SetParent(hand.Get());
        });
        s.Append(RotateShortTo(n.Get(), Vec3(0), turn).SetEase(eEase::eOutCubic));
        s.Append(FlyTo(n.Get(), {slot.place, slot.turn}, slide, true));
        SingleAnimation::Get(n.Get())->ShowAni(s);
        // Waits for the pause between two cards and not for the flight, so several cards can be in
        // the air at once.
        co_await Seconds(next);
        if (!mView) co_return;
    }
}

void DealingCardAni::DownDealingAni() {
    // Both strands are stopped before anything is placed. Clearing the sequence alone would leave
    // the routine dealing further cards.
    SingleAnimation::Get(GetNode())->ClearAni();
    StopAllRoutines();
    if (!mView) return;
    auto& nodes = mView->mNodes;
    nodes.Pointer_tr->SetActive(false);
    if (auto* head = mView->mGameHead() ? mView->mGameHead()->GetHeadInfoByPos(mInfo.BankerPosId) : nullptr)
        if (head->mBar) head->mBar->SetLocalScale(1);
    if (Node* own = nodes.Head0_tr.Get()) {
        own->SetAnchoredPosition({own->GetAnchoredPosition().x, kOwnHeadHeight});
        own->SetLocalScale(1);
    }
    nodes.pileCard_tr->SetActive(true);
    nodes.pileCard_tr->SetPosition(mView->GetScenePos(e3DPos::pilePos).pos);
    // Comes from the same getter as in the sequence, so a wild card already on its way is moved
    // and no second one appears.
    if (GinVodiMono* wild = mJokerCard()) {
        wild->GetNode()->SetLocalScale(1);
        wild->GetNode()->SetAsFirst();
        GameViewUtil::SetWorldPos(mView->GetScenePos(e3DPos::jokePos), wild->GetNode());
    }
    const GinVodiData first(mInfo.FirstCardId, mInfo.Joker);
    if (GinVodiMono* card = GinVodiMono::GetSingleCard(first, nodes.ThrowCardParent_tr.Get())) {
        if (first.IsJoker()) card->SetBackGray();
        card->SetPosScaleRotateOri();
        card->GetNode()->SetAsFirst();
    }
    // The flights run on the cards' own nodes, so clearing this node's animation didn't reach
    // them. Cards the routine had not come to yet are fetched into the hand here as well.
    for (auto& data : mInfo.mCards)
        if (GinVodiMono* card = GinVodiMono::GetSingleCard(data, nodes.CardPos_tr.Get()))
            SingleAnimation::Get(card->GetNode())->ClearAni();
}

}  // namespace cr
