/*
 * Turns three cards into one number, so that hands compare as integers, and ranks a hand by its
 * place among all 22,100.
 */
#include "standin/patti_hand.h"

namespace cr::standin {

PattiHand::PattiHand(std::span<const CardValue> cards) {
    std::array<int, 3> ranks{};
    for (size_t i = 0; i < 3; ++i) {
        const int rank = GinVodiUtil::GetRank(cards[i]);
        // An ace counts 14 also in 14 3 2, which isLowest picks out after the sort.
        ranks[i] = rank == 1 ? 14 : rank;
    }
    std::ranges::sort(ranks, std::greater());
    auto [a, b, c] = ranks;
    const int suit = GinVodiUtil::GetSuit(cards[0]);
    const bool isColor = suit == GinVodiUtil::GetSuit(cards[1]) && suit == GinVodiUtil::GetSuit(cards[2]);
    const bool isLowest = a == 14 && b == 3 && c == 2;
    const bool isSequence = (a == b + 1 && b == c + 1) || isLowest;
    // 14 5 5 becomes 5 5 14, so that the pair's rank weighs more than the odd card.
    if (a != b && b == c) std::swap(a, c);  // the pair first
    type = a == c       ? eSet
           : isSequence ? (isColor ? ePureSequence : eSequence)
           : isColor    ? eColor
           : a == b     ? ePair
                        : eHighCard;
    // Among sequences, ace, two, three comes right after ace, king, queen, as 14 3 2 does.
    score = (type << 12) + (a << 8) + (b << 4) + c;
}

double PattiHand::GetRank() const {
    // Built once, on the first call.
    static const std::vector<int> kAll = [] {
        std::vector<int> all;
        std::vector<CardValue> pack;
        for (int suit = 1; suit <= 4; ++suit)
            for (int rank = 1; rank <= 13; ++rank) pack.push_back(GinVodiUtil::SuitRank2Value(suit, rank));
        for (size_t i = 0; i < pack.size(); ++i)
            for (size_t j = 0; j < i; ++j)
                for (size_t k = 0; k < j; ++k) all.push_back(PattiHand(std::array{pack[i], pack[j], pack[k]}).score);
        std::ranges::sort(all);
        return all;
    }();
    // Equal hands don't count as worse: three aces get 22096 / 22100, and the weakest hand gets 0.
    return static_cast<double>(std::ranges::lower_bound(kAll, score) - kAll.begin()) / static_cast<double>(kAll.size());
}

}  // namespace cr::standin
