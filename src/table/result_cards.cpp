#include "table/result_cards.h"

#include <algorithm>

#include "core/localization.h"
#include "engine/image.h"
#include "engine/tween.h"

namespace cr {

float LayResultCards(Node* area, Node* badge, const std::vector<CardValue>& cards) {
    constexpr Vec2 kCard{105, 152};
    constexpr float kScale = .62f, kEdge = 8, kStep = 34, kBetween = .05f, kComes = .2f;
    const float width = kCard.x * kScale,
                room = area->GetSize().x - 2 * kEdge - width - (badge ? badge->GetSize().x : 0);
    const float step = std::min(kStep, room / std::max(1.f, static_cast<float>(cards.size()) - 1));
    float laid = 0;
    for (CardValue value : cards) {
        const GinVodiData data(value);
        Node* card = Node::CreateRect("card", area, kCard);
        card->SetLayer(area->GetLayer());
        auto* face = card->Add<Image>();
        face->SetTakesTouches(false);
        face->SetSprite(GinVodiData::GetPokerSprite(data.mSuit, data.mRank));
        card->SetLocalPosition({area->GetRect().x + kEdge + width / 2 + step * laid, 0, 0});
        card->SetLocalScale(0);
        ScaleTo(card, Vec3(kScale), kComes).SetDelay(kBetween * laid++).SetEase(eEase::eOutBack);
    }
    if (badge) ScaleTo(badge, Vec3(1), kComes).SetDelay(kBetween * laid);
    return kBetween * laid + kComes;
}

void ShowRoundTitle(Text* title, bool hasWon, std::string_view otherwise) {
    if (!title) return;
    title->SetText(Localization::GetStr(hasWon ? "JS_ROUND_WON" : otherwise));
    title->SetColor(Color::Hex(hasWon ? 0xffe49a : 0xfff6e2));
}

}  // namespace cr
