/*
 * Lays the cards of a result in one or two lines with a staggered entrance, and words the headline
 * above a result. The step between cards is worked out for one line first, and again with smaller
 * cards if that would be too tight.
 */
#include "table/result_cards.h"

#include <algorithm>

#include "core/localization.h"
#include "engine/image.h"
#include "engine/tween.h"

namespace cr {

float LayResultCards(Node* area, Node* badge, const std::vector<CardValue>& cards) {
    constexpr Vec2 kCard{105, 152};
    constexpr float kEdge = 8, kBetween = .05f, kComes = .2f;
    constexpr float kLeast = 18;  // of a card beside the next one: its rank
    size_t line = cards.size();
    float scale = .62f;
    // Reads line and scale by reference, so the second call below sees the values for two lines.
    // At .62 a card is 65.1 wide and the step at most 33.9.
    const auto getStep = [&] {
        const float width = kCard.x * scale,
                    room = area->GetSize().x - 2 * kEdge - width - (badge ? badge->GetSize().x : 0);
        return std::min(.52f * width, room / std::max(1.f, static_cast<float>(line) - 1));
    };
    const bool isLong = getStep() < kLeast;
    if (isLong) {
        // Rounds up, so the upper line gets the odd card: 13 become 7 and 6.
        line = (line + 1) / 2;
        scale = .46f;
    }
    const float step = getStep(), up = isLong ? (area->GetSize().y - kCard.y * scale) / 2 - kEdge : 0;
    float laid = 0;
    for (size_t i = 0; i < cards.size(); ++i) {
        const GinVodiData data(cards[i]);
        Node* card = Node::CreateRect("card", area, kCard);
        card->SetLayer(area->GetLayer());
        auto* face = card->Add<Image>();
        face->SetTakesTouches(false);
        face->SetSprite(GinVodiData::GetPokerSprite(data.mSuit, data.mRank));
        const float left = area->GetRect().x + kEdge + kCard.x * scale / 2;
        card->SetLocalPosition({left + step * static_cast<float>(i % line), i < line ? up : -up, 0});
        card->SetLocalScale(0);
        ScaleTo(card, Vec3(scale), kComes).SetDelay(kBetween * laid++).SetEase(eEase::eOutBack);
    }
    if (badge) ScaleTo(badge, Vec3(1), kComes).SetDelay(kBetween * laid);
    // Ten cards take .05 * 10 + .2 = .7 seconds, with or without a badge.
    return kBetween * laid + kComes;
}

void ShowRoundTitle(Text* title, bool hasWon, std::string_view otherwise) {
    if (!title) return;
    title->SetText(Localization::GetStr(hasWon ? "JS_ROUND_WON" : otherwise));
    title->SetColor(Color::Hex(hasWon ? 0xffe49a : 0xfff6e2));
}

}  // namespace cr
