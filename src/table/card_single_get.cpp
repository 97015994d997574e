/*
 * Centres a card object's anchors, draws its face and notes its value on it.
 */
#include "table/card_single_get.h"

#include "engine/image.h"

namespace cr {

void CardObjects::ResetAnchor(Node* card) {
    card->SetAnchors(Vec2(.5f), Vec2(.5f));
}

void CardObjects::InitCard(Node* card, std::string_view face, int value) {
    const GinVodiData data(value);
    if (auto* image = card->Find<Image>(face)) image->SetSprite(GinVodiData::GetPokerSprite(data.mSuit, data.mRank));
    auto* known = card->Get<IGinVodiData>();
    // A reused object may already carry its value holder, so one is added only when missing.
    if (!known) known = card->Add<CardValueMono>();
    known->CardValue(value);
}

}  // namespace cr
