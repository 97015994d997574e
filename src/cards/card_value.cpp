/*
 * Checks hands of cards and turns single cards into paths, sprites, points and text. Both forms of
 * IsGinHand pass through the same two checks, one for the size and one for each card, which log
 * the reason for a refusal. The face lookup builds a path first and asks the engine's assets only
 * if there is one.
 */
#include "cards/card_value.h"

#include <unordered_map>

#include "engine/assets.h"
#include "engine/engine.h"
#include "engine/log.h"

namespace cr {
namespace {

bool IsSizeRefused(size_t count) {
    if (count <= kMaxGinHand) return false;
    LogError("a hand of {} cards is refused", count);
    return true;
}

bool IsCardRefused(CardValue value) {
    const int rank = GinVodiUtil::GetRank(value);
    // The masks can't yield negative numbers, but suit can reach 7 and rank 15, so both need an
    // upper limit. Value 17 (suit 1, rank 1) passes; 30 (suit 1, rank 14) is refused.
    if (GinVodiUtil::GetSuit(value) <= GinVodiData::Heart && rank >= 1 && rank <= 13) return false;
    LogError("a hand with the card {} is refused", value);
    return true;
}

template <class Texts>
std::string TextAt(const Texts& texts, int i) {
    // An index past the table is shown as a number: rank 14 becomes "14", as the rank texts end at
    // 13.
    return i < static_cast<int>(texts.size()) ? texts[i] : std::to_string(i);
}

}  // namespace

const GinVodiData& GinVodiData::GetUniqueGinVodiData(CardValue value) {
    // References into an unordered_map stay valid when it grows, so callers may keep what they are
    // given.
    static std::unordered_map<CardValue, GinVodiData> mGinVodiDatas_;
    return mGinVodiDatas_.try_emplace(value, value, -1).first->second;
}

std::string GinVodiData::GetPokerPath(int suit, int rank) {
    if (suit == Joker) rank = 0;                                                   // both printed jokers have one face
    const bool isCard = suit >= Club && suit <= Heart && rank >= 1 && rank <= 14;  // some games have the ace at 14
    if (suit == Joker || isCard) return fmt::format("ui_atlas/cards/{}{}", mSuitStrs[suit], rank);
    LogError("{}:{}没有对应的图片", suit, rank);
    return {};
}

SpritePtr GinVodiData::GetPokerSprite(int suit, int rank) {
    const std::string path = GetPokerPath(suit, rank);
    return path.empty() ? nullptr : Engine::Get().GetAssets().GetSprite(path);
}

int GinVodiData::GetPoint() const {
    if (IsJoker()) return 0;
    // An ace costs 10 and the court cards 11 to 13 are capped at 10; a 7 costs 7.
    return mRank == 1 ? 10 : std::min(10, mRank);
}

std::string GinVodiData::ToString() const {
    return TextAt(mSymbolStrs, mSuit) + ":" + TextAt(mRankStrs, mRank);
}

std::optional<GinVodiData> GinVodiUtil::GetVodiData(std::string_view suitName, int rank, int stack) {
    static constexpr std::array<std::string_view, 5> kNames{"Joker", "Club", "Diamond", "Spade", "Heart"};
    // The order of the names must match eSuitType, because the index becomes the suit: "Spade" and
    // "3" both give 3.
    for (int suit = 0; suit < static_cast<int>(kNames.size()); ++suit)
        if (suitName == kNames[suit] || suitName == std::to_string(suit))
            return GinVodiData(StackSuitRank2Value(stack, suit, rank));
    LogError("no suit is called {}", suitName);
    return std::nullopt;
}

bool IsGinHand(std::span<const CardValue> cards) {
    // Size comes first, so an oversized hand is refused without looking at its cards; none_of then
    // stops at the first bad card.
    return !IsSizeRefused(cards.size()) && std::ranges::none_of(cards, IsCardRefused);
}

bool IsGinHand(CardSpan cards) {
    return !IsSizeRefused(cards.size()) && std::ranges::none_of(cards, IsCardRefused, &GinVodiData::mValue);
}

}  // namespace cr
