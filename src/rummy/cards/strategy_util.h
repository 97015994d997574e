#pragma once
#include "cards/card_value.h"

/// What the table rummies share: jokers that carry the card they stand for, and run searches over arrays indexed by
/// rank. Such an array holds a card value at each rank, or a negative number; index 0 is not read.
namespace cr::strategyUtil {

using RankArray = std::array<int, 14>;
using IntLists = std::vector<std::vector<int>>;

/// Scratch shared by the run searches.
inline RankArray mRankArr{};

constexpr CardValue AddExtensionData(CardValue value, CardValue ex) {
    return value | ex << 9;
}
constexpr CardValue GetExtensionData(CardValue value) {
    return value >> 9;
}
constexpr CardValue RemoveExtensionData(CardValue value) {
    return value & 511;
}
/// Strips every card in place and returns the same list.
std::vector<CardValue>& RemoveExtensionDatas(std::vector<CardValue>& values);

/// The card itself, or the one that a printed joker stands for (0 for none).
constexpr CardValue GetRealPreData(CardValue value) {
    return GinVodiUtil::GetSuit(value) ? value : GetExtensionData(value);
}
constexpr int GetRealRank(CardValue value) {
    return GinVodiUtil::GetRank(GetRealPreData(value));
}
constexpr int GetRealSuit(CardValue value) {
    return GinVodiUtil::GetSuit(GetRealPreData(value));
}
inline GinVodiData GetRealPreVodiData(const GinVodiData& card) {
    return GinVodiData(GetRealPreData(card.mValue));
}
inline int GetRealRank(const GinVodiData& card) {
    return GetRealRank(card.mValue);
}
inline int GetRealSuit(const GinVodiData& card) {
    return GetRealSuit(card.mValue);
}

/// One bit for each card of a single deck; 0, and logged, for any other card.
uint64_t GetCardMoveMask(CardValue value);
/// The same for the same cards, whatever their order and repeats.
uint64_t GetListId(std::span<const CardValue> values);

/// Appends each unbroken run of at least minLength cards to runs.
void GetLinked(std::span<const int> ranks, IntLists& runs, int minLength);
/// The sets of count empty ranks where jokers would lengthen a run, highest rank first. Valid until the next call.
const IntLists& Insert2Empty(std::span<const int> ranks, int count);
/// Appends the empty ranks between filled ones.
std::vector<int>& CheckInnerEmpty(std::span<const int> ranks, std::vector<int>& list);
/// Lays a meld and more cards into one array, with the lowest and highest rank; false once a rank is taken.
bool SetRankArray(std::span<int> ranks, std::span<const int> linked, std::span<const CardValue> cards, int& min,
                  int& max);
void ReleaseListListInnerList(IntLists& lists);

}  // namespace cr::strategyUtil
