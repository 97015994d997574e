/*
 * Checks card values and works out what a meld is from the cards in it. The type and the key of a
 * meld are set in its constructor, from the cards that it is given. MalayStick compares a wished
 * meld with the one at the same index of the table and keeps the cards that are new.
 */
#include "games/malay/rules/malay_meld.h"

#include <algorithm>

namespace cr {

using namespace strategyUtil;

bool IsMalayCard(CardValue card) {
    const auto isNormal = [](CardValue c) {
        const int rank = GinVodiUtil::GetRank(c), suit = GinVodiUtil::GetSuit(c);
        return c >= 0 && c < 512 && rank >= 1 && rank <= 13 && suit >= 1 && suit <= 4;
    };
    if (card < 0) return false;
    if (GinVodiUtil::GetSuit(card)) return isNormal(card);
    const CardValue as = GetExtensionData(card);
    return GinVodiUtil::GetRank(card) <= 2 && (!as || isNormal(as));
}

TabItemUniID::TabItemUniID(std::span<const CardValue> cards) {
    // A normal card's bit runs from 14 (suit 1, rank 1) to 65 (suit 4, rank 13). The last two wrap
    // round to bits 0 and 1, which no other card uses, so 52 cards fit one word.
    for (CardValue card : cards) {
        const int rank = GinVodiUtil::GetRank(card), suit = GinVodiUtil::GetSuit(card);
        const int pack = GinVodiUtil::GetStack(card);
        // The jokers of two packs look alike, and yet a meld may have one or both.
        if (!suit)
            mJokerCode |= uint64_t{1} << (rank + 16 * pack);
        else
            (pack ? mTwoCode : mOneCode) |= uint64_t{1} << (rank + 13 * suit) % 64;
    }
}

MalayRyTableItem::MalayRyTableItem(MalayCards cards, int index, std::string role)
    : MalayRyTableItem(std::move(cards), index, std::move(role), eMalayRyTabGroupEnum::eSequence) {
    const auto isOther = [this](CardValue card) { return GetRealRank(card) != GetEleRank(); };
    if (mCards.size() >= 3 && std::ranges::none_of(mCards, isOther)) mType = eMalayRyTabGroupEnum::eSet;
}

MalayRyTableItem::MalayRyTableItem(MalayCards cards, int index, std::string role, eMalayRyTabGroupEnum type)
    : mCards(std::move(cards)), mIndex(index), mRole(std::move(role)), mType(type), mKey(mCards) {}

int MalayRyTableItem::GetEleSuit() const {
    return mCards.empty() ? -1 : GetRealSuit(mCards.front());
}

int MalayRyTableItem::GetEleRank() const {
    return mCards.empty() ? -1 : GetRealRank(mCards.front());
}

int GetNewGroupIndex(const MalayTable& table) {
    int index = 0;
    while (index < kMostMalayMelds && table.contains(index)) ++index;
    return index;
}

MalayStick::MalayStick(const MalayTable& table, const MalayRyTableItem& meld) : cards(meld.GetDatas()) {
    const auto old = table.find(meld.GetGroupIndex());
    if (old == table.end() || cards.empty() || !old->second.GetEleCount()) return;
    const MalayCards& laid = old->second.GetDatas();
    // This must come before the erasing, while the first card is still there. With 5h 6h 7h laid
    // and 4h 5h 6h 7h wished, the first cards differ, so 4h goes to the left.
    isLeft = cards.front() != laid.front();
    std::erase_if(cards, [&](CardValue card) { return std::ranges::count(laid, card) > 0; });
}

}  // namespace cr
