/*
 * Keeps the stock, the pile and the melds of one round and judges each move against them. A round
 * starts with Begin and Deal; in a turn Pick comes first, then Lay as often as wished, then
 * Discard. The flags in R500Hand carry that order from call to call: hasPicked opens Lay and
 * Discard, must holds back Discard. A refused move leaves hand and table as they were.
 */
#include "games/rummy500/rules/r500_game.h"

#include <algorithm>
#include <cstdlib>

namespace cr {

using strategyUtil::RemoveExtensionData;

int R500Game::GetPoints(const R500Cards& cards) {
    int points = 0;
    for (CardValue card : cards) {
        const int rank = GinVodiUtil::GetRank(card);
        // A joker has no suit and counts 15 like an ace; ace, nine and ten make 15 + 5 + 10 = 30.
        points += !GinVodiUtil::GetSuit(card) || rank == 1 ? 15 : rank < 10 ? 5 : 10;
    }
    return points;
}

int R500Hand::GetScore() const {
    return R500Game::GetPoints(laid) - R500Game::GetPoints(cards);
}

void R500Game::Begin(R500Cards pack) {
    stock = std::move(pack);
    pile.clear();
    melds.clear();
}

void R500Game::Deal(R500Hand& hand, size_t cards) {
    // A hand that holds cards gets only the difference, and a stock that runs out leaves it short.
    while (hand.cards.size() < cards && !stock.empty()) {
        hand.cards.push_back(stock.back());
        stock.pop_back();
    }
}

R500Cards R500Game::Pick(R500Hand& hand, CardValue fromPile) {
    R500Cards cards;
    if (hand.hasPicked || (!fromPile && stock.empty())) return {};
    if (fromPile) {
        const auto from = std::ranges::find(pile, fromPile);
        if (from == pile.end() || !FindPileHints(hand.cards, pile, melds).contains(fromPile)) return {};
        // The pile lies oldest first, so it is copied backwards: 4c from 4c 9d 5c gives 5c 9d 4c.
        // The copy must come before the erase.
        cards.assign(std::make_reverse_iterator(pile.end()), std::make_reverse_iterator(from));
        pile.erase(from, pile.end());
        hand.must = fromPile;
    } else {
        cards = {stock.back()};
        stock.pop_back();
    }
    hand.cards.insert(hand.cards.end(), cards.begin(), cards.end());
    hand.hasPicked = true;
    return cards;
}

int R500Game::Lay(R500Hand& hand, int slot, const R500Cards& cards) {
    const bool isNew = slot == R500Lay::kNew;
    if (!hand.hasPicked || cards.empty() || (!isNew && (slot < 0 || slot >= std::ssize(melds)))) return -1;
    if (isNew && melds.size() == kMostMelds) return -1;
    R500Cards rest = hand.cards, all;
    // The moves are tried on a copy of the hand. Erasing takes out each card as it is named, so a
    // card named twice is refused.
    for (CardValue card : cards)
        if (!IsR500Card(card) || !std::erase(rest, RemoveExtensionData(card))) return -1;
    // The card taken from the pile must be among those laid first.
    if (hand.must && std::ranges::count(rest, hand.must)) return -1;
    const auto index = isNew ? melds.size() : static_cast<size_t>(slot);
    if (!isNew) all = melds[index]->GetInfo();
    all.insert(all.end(), cards.begin(), cards.end());
    auto meld = R500Meld::Read(all);
    // Cards added to a meld may not turn a run into a set, or the other way round.
    if (!meld || (!isNew && meld->GetType() != melds[index]->GetType())) return -1;
    if (isNew) melds.emplace_back();
    melds[index] = std::move(meld);
    hand.cards = std::move(rest);
    hand.must = 0;
    // Laid cards are kept without what they stood for, so a joker scores as a joker.
    for (CardValue card : cards) hand.laid.push_back(RemoveExtensionData(card));
    return static_cast<int>(index);
}

bool R500Game::Discard(R500Hand& hand, CardValue card, bool isForced) {
    if (!hand.hasPicked || (hand.must && !isForced) || !std::erase(hand.cards, card)) return false;
    pile.push_back(card);
    return true;
}

// Throws the card with the lowest use, the first of equals. A lone king has -10, a five with
// another five -5 + 20 = 15, and a joker's 1000 keeps it to the last. The hand must not be empty.
CardValue R500Game::ChooseDiscard(const R500Hand& hand) {
    const auto getUse = [&](CardValue card) {
        if (!GinVodiUtil::GetSuit(card)) return 1000;
        int use = -GetPoints({card});
        for (CardValue other : hand.cards) {
            if (other == card) continue;
            const bool isPair = GinVodiUtil::GetRank(other) == GinVodiUtil::GetRank(card);
            const bool isNear =
                GinVodiUtil::GetSuit(other) == GinVodiUtil::GetSuit(card) && std::abs(other - card) <= 2;
            use += isPair || isNear ? 20 : 0;
        }
        return use;
    };
    return *std::ranges::min_element(hand.cards, {}, getUse);
}

}  // namespace cr
