/*
 * Draws single cards and recycles their objects. GetSingleCard returns the live card for a value
 * or takes an idle one from the cache, which creates one when it has none left. Add2Cache is the
 * way back: it stops the card's animations, clears its colours, parks it under a hidden holder and
 * takes it off the live list. The live list in GinVodiMonoUtil is shared by both sides, so a card
 * must leave it when it becomes idle.
 */
#include "table/card_widget.h"

#include "boot/pool_init.h"
#include "core/animation_holder.h"
#include "core/event_listener.h"
#include "core/xlua_mgr.h"
#include "engine/log.h"

namespace cr {
namespace {

Color ToColor(const GroupColor& c) {
    return {c[0], c[1], c[2], c[3]};
}

}  // namespace

const ViewNodes<GinVodiMono::Nodes> GinVodiMono::kNodes("card", {{"Card", &Nodes::face},
                                                                 {"joker", &Nodes::joker},
                                                                 {"topColor", &Nodes::topColor},
                                                                 {"circle", &Nodes::circle}});

void GinVodiMono::OnCreate() {
    mNodes = kNodes.Find(GetNode());
}

// The joker mark is shown by scale, 1 or 0, and only when the suit isn't 0 and the rank equals the
// joker's rank held in the data.
void GinVodiMono::SetData(const GinVodiData& data) {
    mData = data;
    value = data.mValue;
    if (auto face = GinVodiData::GetPokerSprite(data.mSuit, data.mRank)) {
        if (mNodes.face) mNodes.face->SetSprite(face);
    } else {
        LogError("传入的卡牌找不到sprite{}:{}:{}", data.mSuit, data.mRank, data.mValue);
    }
    if (mNodes.joker) mNodes.joker->GetNode()->SetLocalScale(data.mSuit != 0 && data.mRank == data.mJoker ? 1.f : 0.f);
}

// Hides the mark after SetData, which may just have shown it.
void GinVodiMono::SetPureData(const GinVodiData& data) {
    SetData(data);
    if (mNodes.joker) mNodes.joker->GetNode()->SetLocalScale(0.f);
}

// Affects only cards whose data makes them jokers; for others the call changes nothing, even with
// show set.
void GinVodiMono::EnableJoker(bool show) {
    if (mNodes.joker && mData.mSuit != 0 && mData.mRank == mData.mJoker)
        mNodes.joker->GetNode()->SetLocalScale(show ? 1.f : 0.f);
}

void GinVodiMono::SetGroupColor(const GroupColor& color) {
    // Alpha is forced to 1, so the face stays opaque whatever the group colour says. The circle
    // and the top colour keep the alpha they are given. The result is saved because ShowBlink
    // returns to it.
    mSavedGroupCol_ = ToColor(color).WithAlpha(1);
    if (mNodes.face) mNodes.face->SetColor(mSavedGroupCol_);
}

void GinVodiMono::SetCircleColor(const GroupColor& color) {
    if (mNodes.circle) mNodes.circle->SetColor(ToColor(color));
}

void GinVodiMono::SetTranseColor() {
    SetGroupColor(CardColors::mTranseColor);
    SetCircleColor(CardColors::mTranseColor);
    if (mNodes.topColor) mNodes.topColor->SetColor(ToColor(CardColors::mTranseColor));
}

void GinVodiMono::ShowBlink(bool show) {
    // Killed before anything else, so two endless tweens never work on the same face.
    mTween_.Kill();
    mTween_ = {};
    if (!mNodes.face) return;
    // A stopped blink can leave the face between two colours, so the saved one is painted again.
    if (!show) return mNodes.face->SetColor(mSavedGroupCol_);
    const auto& looks = XLuaMgr::Instance()->mViewEffect;
    const Vec3 c = looks.GetVector3("throwCardBlinkCol");
    mTween_ = ColorTo(mNodes.face.Get(), {c.x, c.y, c.z, looks.GetFloat("throwCardBlinkAlpha")}, .3f)
                  .SetLoops(-1, eLoop::eYoyo);
}

void GinVodiMono::SetPosScaleRotateOri() {
    GetNode()->SetAnchoredPosition(Vec2(0));
    const Vec3 at = GetNode()->GetLocalPosition();
    // The anchored position covers only x and y, so depth is cleared separately, with x and y read
    // back after the move.
    GetNode()->SetLocalPosition({at.x, at.y, 0});
    SetScaleRotateOri();
}

void GinVodiMono::SetScaleRotateOri() {
    GetNode()->SetLocalScale(1.f);
    GetNode()->SetLocalRotation(Quat(1, 0, 0, 0));
}

GinVodiMono* GinVodiMono::CreateCard(const GinVodiData& data) {
    Node* card = PrefabPreLoad::Make("prefab/ui/card");
    if (!card) return nullptr;
    auto* made = card->Add<GinVodiMono>();
    made->SetData(data);
    return made;
}

// An entry can outlast its card, so the Ref is tested as well as the key.
bool GinVodiMono::IsContainCard(const GinVodiData& data) {
    auto& live = GinVodiMonoUtil::Instance()->mCards;
    auto i = live.find(data.mValue);
    return i != live.end() && i->second;
}

// Keeps one live card for each value. A live card is only moved to the parent, keeping its data
// and pose; one from the cache is listed, given its data and reset. Without a parent, a card from
// the cache stays under the hidden holder until the caller moves it. Returns null if no card could
// be made.
GinVodiMono* GinVodiMono::GetSingleCard(const GinVodiData& data, Node* parent) {
    auto& live = GinVodiMonoUtil::Instance()->mCards;
    const bool isLive = IsContainCard(data);
    GinVodiMono* card = isLive ? live[data.mValue].Get() : GinVodiCache::Instance()->GetFromCache(data);
    if (!card) return nullptr;
    if (parent && card->GetNode()->GetParent() != parent) card->GetNode()->SetParent(parent);
    if (isLive) return card;
    live[data.mValue] = card;
    card->SetData(data);
    // Comes after the change of parent, so position, scale and rotation are reset relative to the
    // new one.
    card->SetPosScaleRotateOri();
    return card;
}

// --- The idle ones

Node* GinVodiCache::mCacheParent() {
    // Made on first use, and again if the earlier holder is gone.
    if (!mCacheParent_) {
        mCacheParent_ = Node::CreateRect("cardCache_", nullptr);
        mCacheParent_->SetActive(false);
        mCacheParent_->KeepAcrossScenes();
    }
    return mCacheParent_.Get();
}

// Starts from the present count, so a repeated call only tops up: with 5 idle cards and a count of
// 8, it makes 3.
void GinVodiCache::InitCache(int count) {
    for (int i = mCache_.Count(); i < count; ++i) Add2Cache(GinVodiMono::CreateCard(GinVodiData(17)));
}

GinVodiMono* GinVodiCache::GetFromCache(const GinVodiData& data) {
    while (mCache_.Count()) {
        GinVodiMono* card = mCache_[mCache_.Count() - 1].Get();
        mCache_.RemoveAt(mCache_.Count() - 1);
        // Cards destroyed while idle are dropped here and the search goes on.
        if (!card) continue;
        card->SetData(data);
        return card;
    }
    return GinVodiMono::CreateCard(data);
}

void GinVodiCache::Add2Cache(GinVodiMono* card) {
    if (!card || !card->IsAlive()) return;
    mCache_.AddUnique(card);
    Node* n = card->GetNode();
    EndAnimations(n);  // nothing may move or turn it in its next life
    if (auto* listener = n->Get<EventListener>()) listener->Destroy();
    card->SetTranseColor();
    // Must follow SetTranseColor: it repaints the face with the saved colour, which would
    // otherwise still be that of the last group.
    card->ShowBlink(false);
    n->SetParent(mCacheParent());
    // Loose cards can have the same value as a live one.
    auto& live = GinVodiMonoUtil::Instance()->mCards;
    // Compares the card itself and not just its value, so returning a loose copy doesn't unlist
    // the live one.
    if (auto i = live.find(card->value); i != live.end() && i->second == Ref(card)) live.erase(i);
}

void GinVodiCache::AddSingleCard2Cache() {
    // The list is emptied first, because Add2Cache erases from it and would disturb a loop running
    // over it.
    for (auto& [value, card] : std::exchange(GinVodiMonoUtil::Instance()->mCards, {})) Add2Cache(card.Get());
}

void GinVodiCache::ReleaseIns() {
    // The holder survives scene changes, so it has to be destroyed explicitly before the singleton
    // goes.
    if (mCacheParent_) mCacheParent_->Destroy();
    Singleton::ReleaseIns();
}

}  // namespace cr
