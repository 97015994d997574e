/*
 * Checks a lay and carries it out. Lay works on copies of the hand and the meld, so a refusal
 * returns nothing and leaves everything as it was; table, hand and multiplier change together
 * after the last check. The sequence and set tests read the card a joker stands for, while IsJoker
 * looks at the joker itself.
 */
#include "games/malay/rules/malay_game.h"

#include <algorithm>

namespace cr {
namespace {

using namespace strategyUtil;

bool IsSequence(const MalayCards& cards) {
    if (std::ssize(cards) > kLongestMalaySequence) return false;
    for (size_t i = 1; i < cards.size(); ++i) {
        const int rank = GetRealRank(cards[i]), before = GetRealRank(cards[i - 1]);
        // An ace follows a king only as the last card: Q K A passes, K A 2 does not.
        const bool isHighAce = rank == 1 && before == 13 && i + 1 == cards.size();
        if (GetRealSuit(cards[i]) != GetRealSuit(cards[0]) || (rank != before + 1 && !isHighAce)) return false;
    }
    return GetRealSuit(cards[0]) > 0;
}

bool IsSet(const MalayCards& cards) {
    const int rank = GetRealRank(cards[0]);
    return rank > 0 && std::ranges::all_of(cards, [&](CardValue c) { return GetRealRank(c) == rank; });
}

bool IsJoker(CardValue card) {
    return !GinVodiUtil::GetSuit(card);
}

}  // namespace

int MalayGame::GetPoints(const MalayCards& cards) {
    int points = 0;
    for (CardValue card : cards) {
        const int rank = GinVodiUtil::GetRank(card);
        points += IsJoker(card) ? 20 : rank == 1 ? 10 : std::min(rank, 10);
    }
    return points;
}

int MalayGame::GetBoom(const MalayCards& meld) {
    if (std::ranges::any_of(meld, IsJoker)) return 0;
    // Four of a kind give 4 - 3 = 1; a sequence of three gives -1, raised to 0.
    return std::max(0, static_cast<int>(meld.size()) - (IsSet(meld) ? 3 : 4));
}

std::optional<int> MalayGame::Lay(MalayHand& hand, const std::string& role, int index, const MalayCards& cards,
                                  bool isLeft) {
    const auto old = table.find(index);
    const bool isNew = old == table.end();
    if (cards.empty() || cards.size() > hand.cards.size()) return {};
    if (isNew ? index != GetNewGroupIndex(table) || index >= kMostMalayMelds : hand.isFirst) return {};
    MalayCards rest = hand.cards, all = cards;
    // Erasing returns 0 for a card that is not in the hand or is named twice, which refuses the
    // lay.
    for (CardValue card : cards)
        if (!IsMalayCard(card) || !std::erase(rest, RemoveExtensionData(card))) return {};
    if (!isNew) {
        const MalayCards& laid = old->second.GetDatas();
        all.insert(isLeft ? all.end() : all.begin(), laid.begin(), laid.end());
    }
    const bool isSequence = all.size() >= 3 && IsSequence(all);
    // A player's first lay must be a sequence; sets are open only afterwards.
    if (!isSequence && (hand.isFirst || all.size() < 3 || !IsSet(all))) return {};
    if (isNew && std::ranges::count_if(all, std::not_fn(IsJoker)) < (isSequence ? 2 : 1)) return {};
    const int more = isNew ? GetBoom(all) : 0;
    table[index] = MalayRyTableItem(std::move(all), index, role);
    hand.cards = std::move(rest);
    hand.isFirst = false;
    boom += more;
    return more;
}

}  // namespace cr
