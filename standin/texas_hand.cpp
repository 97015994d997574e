/*
 * Rates poker hands as single numbers and divides the money of a round by them. RateFive packs
 * kind and ranks into a score that can be compared directly, FindBest tries it on the fives within
 * a larger hand, and SplitPots takes such scores with what was paid, where 0 means out of the
 * round.
 */
#include "standin/texas_hand.h"

#include <algorithm>
#include <bit>

namespace cr::standin {

using namespace GinVodiUtil;

/// Of equal kinds, ranks decide in this order: what there is more of, then what is higher.
uint64_t RateFive(const std::array<CardValue, 5>& cards) {
    std::array<int, 15> counts{};
    for (CardValue card : cards) ++counts[GetRank(card) == 1 ? 14 : GetRank(card)];
    std::array<int, 5> ranks;
    std::ranges::transform(cards, ranks.begin(), [](CardValue c) { return GetRank(c) == 1 ? 14 : GetRank(c); });
    // 9-K-A-9-K becomes K-K-9-9-A, so comparing from the left compares pairs before the odd card.
    std::ranges::sort(ranks, [&](int a, int b) { return counts[a] != counts[b] ? counts[a] > counts[b] : a > b; });

    const bool isFlush = std::ranges::all_of(cards, [&](CardValue c) { return GetSuit(c) == GetSuit(cards[0]); });
    // next is the size of the second group, which starts right after the first: 3 + 2 is a full
    // house. The modulo keeps the index within the array.
    const int most = counts[ranks[0]], next = counts[ranks[most % 5]];
    const bool isWheel = most == 1 && ranks[0] == 14 && ranks[1] == 5;
    // The ace counts as one here and goes last, so 5-4-3-2-A is the lowest straight, and in one
    // suit gets 9 instead of 10.
    if (isWheel) ranks = {5, 4, 3, 2, 14};
    const bool isStraight = isWheel || (most == 1 && ranks[0] - ranks[4] == 4);
    const uint64_t kind = isStraight && isFlush ? (ranks[0] == 14 ? 10 : 9)
                          : most == 4           ? 8
                          : most == 3           ? (next == 2 ? 7 : 4)
                          : isFlush             ? 6
                          : isStraight          ? 5
                          : most == 2           ? (next == 2 ? 3 : 2)
                                                : 1;
    // Kind in the top byte, then a byte per rank: a pair of kings with A, 9, 4 gives
    // 0x020D0D0E09040000. Suits aren't in it, so equal ranks tie.
    uint64_t score = kind << 56;
    for (int i = 0; i < 5; ++i) score |= static_cast<uint64_t>(ranks[i]) << (48 - 8 * i);
    return score;
}

TexasBest FindBest(std::span<const CardValue> cards) {
    TexasBest best;
    // Each bit of set picks a card; seven cards give 21 fives. Fewer than five cards leave best as
    // it was made.
    for (unsigned set = 0; set < 1u << cards.size(); ++set) {
        if (std::popcount(set) != 5) continue;
        std::array<CardValue, 5> five;
        size_t count = 0;
        for (size_t i = 0; i < cards.size(); ++i)
            if (set >> i & 1) five[count++] = cards[i];
        if (const uint64_t score = RateFive(five); score > best.score) best = {score, five};
    }
    return best;
}

std::vector<TexasPot> SplitPots(std::span<const TexasStake> players) {
    int64_t left = 0;
    std::vector<size_t> in;
    for (size_t i = 0; i < players.size(); ++i) {
        left += players[i].paid;
        if (players[i].score) in.push_back(i);
    }
    std::vector<TexasPot> pots;
    // One pot per pass, up to the least that a remaining player has paid. With 100, 300 and 300
    // paid, the first pot is 300 and the second 400.
    for (int64_t from = 0; !in.empty();) {
        int64_t to = players[in[0]].paid;
        uint64_t best = 0;
        for (size_t i : in) {
            to = std::min(to, players[i].paid);
            best = std::max(best, players[i].score);
        }
        int64_t money = 0;
        // from can't exceed to, as clamp demands: whoever is still in has paid more than from.
        for (auto& p : players) money += std::clamp(p.paid, from, to) - from;
        auto stays = [&](size_t i) { return players[i].paid > to; };
        const bool isLast = std::ranges::count_if(in, stays) < 2;
        // Who left may have paid more than all who stayed.
        const int64_t rest = isLast ? left - money : 0;
        const auto top = std::ranges::find_if(in, stays);
        // Nobody is above this level, so what folded players paid beyond it goes into the pot.
        // Otherwise the one player above gets the rest.
        if (isLast && top == in.end()) money = left;

        TexasPot& pot = pots.emplace_back();
        auto hasWon = [&](size_t i) { return players[i].score == best; };
        const int64_t winners = std::ranges::count_if(in, hasWon);
        int64_t odd = money % winners;
        for (size_t i : in) {
            // 100 among three winners is 34, 33, 33: the earlier ones in the list get the odd
            // chips.
            const int64_t won = hasWon(i) ? money / winners + (odd-- > 0) : 0;
            pot.shares.push_back({i, won + (top != in.end() && isLast && i == *top ? rest : 0), hasWon(i)});
        }
        if (isLast) break;
        left -= money;
        from = to;
        std::erase_if(in, [&](size_t i) { return !stays(i); });
    }
    return pots;
}

}  // namespace cr::standin
