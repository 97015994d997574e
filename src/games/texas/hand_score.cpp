/*
 * Takes apart a score packed into 64 bits: the hand type at bit 56, and below it five ranks of one
 * byte each, down to bit 16. CountMain splits those ranks into the ones that make the hand and the
 * kickers. Comparing hands and finding the cards to show both rest on that split.
 */
#include "games/texas/hand_score.h"

#include <algorithm>

#include "engine/log.h"

namespace cr {

bool TexasScore::IsValid() const {
    if (GetType() < HIGH_CARD || GetType() > ROYAL_FLUSH) return false;
    for (int i = 0; i < 5; ++i)
        if (GetRank(i) < 1 || GetRank(i) > 13) return false;
    return true;
}

int TexasScore::GetRank(int card) const {
    const int rank = static_cast<int>(mScore >> (48 - 8 * card) & 255);
    return rank == 14 ? 1 : rank;
}

int TexasScore::CountMain() const {
    constexpr int kMain[] = {0, 1, 2, 4, 3, 5, 5, 5, 4, 5, 5};
    return GetType() <= ROYAL_FLUSH ? kMain[GetType()] : 0;
}

bool TexasScore::IsSameMain(const TexasScore& other) const {
    // Shifts out the kickers and the 16 bits below the ranks, so that the type and the main ranks
    // remain: a pair shifts by 40.
    const int others = 8 * (5 - CountMain()) + 16;
    return mScore >> others == other.mScore >> others;
}

std::vector<CardValue> TexasScore::GetMainCards(std::span<const CardValue> five) const {
    std::vector<CardValue> left(five.begin(), five.end()), found;
    for (int i = 0; i < CountMain(); ++i) {
        const auto card = std::ranges::find(left, GetRank(i), GinVodiUtil::GetRank);
        if (card == left.end()) {
            LogError("寻找高亮牌出错");
            continue;
        }
        found.push_back(*card);
        // Without this, the second rank of a pair would find the same card again.
        left.erase(card);
    }
    return found;
}

std::vector<CardValue> TexasScore::GetDecidingKickers(std::span<const CardValue> five,
                                                      std::span<const TexasScore> lost) const {
    std::vector<CardValue> kickers;
    auto ties = [&](const TexasScore& other) { return IsSameMain(other); };
    if (std::ranges::none_of(lost, ties)) return kickers;
    for (int i = CountMain(); i < 5; ++i) {
        const auto card = std::ranges::find(five, GetRank(i), GinVodiUtil::GetRank);
        if (card == five.end())
            LogError("寻找不到对应的牌");
        else
            kickers.push_back(*card);
        auto isEqual = [&](const TexasScore& other) { return ties(other) && other.GetRank(i) == GetRank(i); };
        // Stops at the first rank that no tied loser shares: A K Q against A K J gives the king,
        // then the queen.
        if (std::ranges::none_of(lost, isEqual)) break;
    }
    return kickers;
}

}  // namespace cr
