/*
 * Moves cards to and from the discard pile, keeps the pile short, and reports a click on its top
 * card as a pick. A discard goes through TakeCard, ThrowCardPrepare and DoCardAni;
 * CheckTableFirstCard later brings the pile into line with the face-up card of the turn. The order
 * of the pile node's children is the order of the cards: the first lies lowest, the last on top.
 * During a replay cards are placed without flight, and trimming waits for its end. The glow at the
 * end is a separate model.
 */
#include "rummy/table/pile.h"

#include "boot/pool_init.h"
#include "contracts/game_rummy.pb.h"
#include "contracts/game_table.pb.h"
#include "core/animation_holder.h"
#include "core/audio_mgr.h"
#include "core/event_listener.h"
#include "core/xlua_mgr.h"
#include "engine/engine.h"
#include "engine/log.h"
#include "table/flight.h"

namespace cr {

GinTableModel::GinTableModel() : BusModel({eMsg::eRebuildGameBegin, eMsg::eRebuildGameEnd}) {}

GinVodiMono* GinTableModel::TakeCard(const GinVodiData& card) {
    // A configured sound of -1 means silence.
    if (const int sound = XLuaMgr::Instance()->mViewEffect.GetAudioInt("discard"); sound != -1) PlaySound(sound);
    GinVodiMono* widget = GinVodiMono::GetSingleCard(card);
    if (!widget) return nullptr;
    widget->SetTranseColor();
    if (card.IsJoker()) widget->SetBackGray();
    return widget;
}

void GinTableModel::SelfDiscardCard(CardValue value) {
    GinVodiMono* card = TakeCard(IGameData::MakeCard(value));
    if (!card) return;
    ThrowCardPrepare(card);
    DoCardAni(card);
}

// The card starts from the place of the player's cards, unlike an own discard, which flies from
// wherever its widget already is.
void GinTableModel::RivalDiscardCard(const GinVodiData& data, std::string_view roleId) {
    GinVodiMono* card = TakeCard(data);
    if (!card) return;
    auto* game = IGameData::Get();
    auto player = game ? game->GetPlayerById(roleId) : nullptr;
    if (!player) {
        LogError("游戏中没有对应的角色:{}", roleId);
        // The widget has been taken already, so it must go back to the cache.
        return GinVodiCache::Instance()->Add2Cache(card);
    }
    card->GetNode()->SetParent(mView->mNodes.ThrowCardParent_tr.Get(), false);
    // Must come before SetWorldPos, or the reset would undo the starting place.
    card->SetPosScaleRotateOri();
    if (auto* head = mView->mGameHead()->GetHeadInfoByPos(player->GetPos()))
        GameViewUtil::SetWorldPos(head->mCardPos, card->GetNode());
    ThrowCardPrepare(card);
    DoCardAni(card);
}

void GinTableModel::ThrowCardPrepare(GinVodiMono* card) {
    Node* pile = mView->mNodes.ThrowCardParent_tr.Get();
    card->GetNode()->SetParent(pile);
    card->GetNode()->SetAsLast();
    // Trimming now could remove a card that a later recorded pick needs. OnMsg trims and sets the
    // listener when the replay ends.
    if (auto* game = IGameData::Get(); game && game->isRebuild()) return;  // some are still to be picked up again
    DropOldest();
    ListenToTop(card->GetNode());
}

// Takes from the bottom: with 6 cards and kMost 4, i runs through 6 and 5, so two go and four
// stay.
void GinTableModel::DropOldest() {
    Node* pile = mView->mNodes.ThrowCardParent_tr.Get();
    for (int i = pile->GetChildCount(); i > kMost; --i)
        GinVodiCache::Instance()->Add2Cache(pile->GetChild(0)->Get<GinVodiMono>());
}

void GinTableModel::DoCardAni(GinVodiMono* card) {
    // Nobody lays a card exactly on another, nor over what stands beside the pile.
    auto& engine = Engine::Get();
    Node* n = card->GetNode();
    const Quat pile = n->GetParent()->GetRotation();
    const float turn = glm::radians(static_cast<float>(engine.Random(-8, 9)));
    // The rotation is local to the pile. Multiplied by the pile's own it gives turn * pile, so the
    // card turns about the world's vertical axis, however the pile is tilted.
    const Scene3dPosWarpItem to{Vec3(engine.Random(-8, 9), engine.Random(-8, 9), 0),
                                glm::conjugate(pile) * glm::angleAxis(turn, Vec3(0, 1, 0)) * pile};
    if (auto* game = IGameData::Get(); game && game->isRebuild()) {
        n->SetLocalPosition(to.pos);
        n->SetLocalRotation(to.rot);
        return n->SetLocalScale(1);
    }
    engine.GetInput().Arrives(mView->mNodes.Table_tr.Get());  // another card lies there
    constexpr float kFlight = .5f;
    Sequence flight;
    flight.Append(FlyTo(n, to, kFlight, true)).Join(ScaleTo(n, Vec3(1), kFlight));
    SingleAnimation::Get(n)->ShowAni(flight);
    CastShadow(n, kFlight);
}

void GinTableModel::RivalPickCard() {
    auto* game = IGameData::Get();
    auto* pick = game ? game->GetRivalPickCard() : nullptr;
    if (!pick) return;
    auto player = game->GetPlayerById(pick->id());
    if (!player) {
        LogError("游戏中没有对应的角色：{}", pick->id());
        return;
    }
    // A negative card is one that the player may not see: a pooled back then flies from the stock.
    // Otherwise the widget of the card itself flies.
    const bool isFaceDown = pick->card() < 0;
    Node* card = nullptr;
    if (isFaceDown) {
        card = GameObjectPool<PileCard>::Get();
        if (!card) return;
        card->SetParent(mView->mNodes.backCardParent_tr.Get());
        card->SetLocalScale(1);
        GameViewUtil::SetWorldPos(PlaceOf(mView->mNodes.pileCard_tr.Get()), card);
        card->SetActive(true);
    } else if (auto* widget = GinVodiMono::GetSingleCard(IGameData::MakeCard(pick->card()))) {
        card = widget->GetNode();
    }
    if (!card) return;
    // Backs and widgets come from different stores and must return to their own. The Ref lets a
    // card that was destroyed in flight be skipped.
    auto arrive = [isFaceDown, card = Ref(card)] {
        if (!card) return;
        if (isFaceDown)
            GameObjectPool<PileCard>::Release(card.Get());
        else
            GinVodiCache::Instance()->Add2Cache(card->Get<GinVodiMono>());
    };
    auto* head = mView->mGameHead()->GetHeadInfoByPos(player->GetPos());
    // In a replay, or with no head to fly to, the card is put away at once.
    if (game->isRebuild() || !head) return arrive();
    SingleAnimation::Get(card)->ShowAni(FlyTo(card, head->mCardPos, .5f).OnComplete(arrive));
    CastShadow(card, .5f);
}

void GinTableModel::CheckTableFirstCard(CardValue value) {
    if (value <= 0) return;
    GinVodiMono* card = GinVodiMono::GetSingleCard(IGameData::MakeCard(value));
    if (!card) return;
    Node *n = card->GetNode(), *pile = mView->mNodes.ThrowCardParent_tr.Get();
    auto remove = [](Node* other) { GinVodiCache::Instance()->Add2Cache(other->Get<GinVodiMono>()); };
    // A card that is not on the pile yet is laid on top without flight; nothing then lies above it
    // to be removed.
    if (n->GetParent() != pile) {
        ThrowCardPrepare(card);
        card->SetPosScaleRotateOri();
    }
    // What lay above has gone, whoever took it.
    while (pile->GetChildren().back() != n) remove(pile->GetChildren().back());
    ListenToTop(n);
    // The stock had run out: the rest of the pile was turned over for it.
    const int stock = IGameData::Get()->GetRemainCardNum();
    // exchange stores the new count whatever the outcome. From 20 to 19 nothing happens; from 0 to
    // 20 the cards below the top one go. The first call can't clear them, as mStock starts at the
    // largest int.
    if (stock <= std::exchange(mStock, stock)) return;
    while (pile->GetChild(0) != n) remove(pile->GetChild(0));
}

// Only the top card may answer clicks, so the listeners of all the others are removed first.
void GinTableModel::ListenToTop(Node* card) {
    for (Node* n : card->GetParent()->GetChildren())
        if (auto* listener = n->Get<EventListener>()) listener->Destroy();
    EventListener::get(card)->onClick = [this, view = mView] {
        if (view) ClickTop();
    };
}

void GinTableModel::ClickTop() {
    // Ignored clicks set the time too: of clicks at 1.0, 1.3 and 1.6 s only the first counts,
    // since each later gap is .3 s.
    const double now = Engine::Get().GetRealTime(), last = std::exchange(mLastClick, now);
    auto* game = IGameData::Get();
    auto* turn = game ? game->GetTurnData() : nullptr;
    if (now - last <= .4 || !turn) return;
    if (game->SetCachePickCard(pickCardType::mDiscardPile, turn->upcard()))
        Tell(eMsg::ePickCardClick, pickCardType::mDiscardPile);
}

// The start of a replay needs nothing. At its end the work that ThrowCardPrepare left out is done
// once.
void GinTableModel::OnMsg(eMsg id, const Extra&) {
    Node* pile = mView->mNodes.ThrowCardParent_tr.Get();
    if (id != eMsg::eRebuildGameEnd || !pile->GetChildCount()) return;
    DropOldest();
    ListenToTop(pile->GetChildren().back());
}

// --- The glow

void ShowPileAreaModel::ShowAni() {
    Node* glow = mView ? mView->mNodes.circleBlure_tr.Get() : nullptr;
    auto* image = glow ? glow->Get<Image>() : nullptr;
    if (!image) return;
    glow->SetActive(true);
    image->SetAlpha(1);
    // Swings between full and .6 alpha without end, until HideAni clears it.
    SingleAnimation::Get(glow)->ShowAni(FadeTo(image, .6f, 2).SetLoops(-1, eLoop::eYoyo));
}

void ShowPileAreaModel::HideAni() {
    Node* glow = mView ? mView->mNodes.circleBlure_tr.Get() : nullptr;
    if (!glow) return;
    SingleAnimation::Get(glow)->ClearAni();
    glow->SetActive(false);
}

}  // namespace cr
