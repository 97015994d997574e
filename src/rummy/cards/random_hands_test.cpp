/*
 * Deals many random hands and holds the card rules against simple checks written here, which try
 * the possible readings one by one. Dealer supplies hands rich in melds from a fixed seed, and
 * IsSequence(), IsPlainSet() and their neighbours judge the cards. The tests compare these with
 * the live grouping and the judge of single melds, and make sure that sorting and laying out lose
 * no card. Several tests also count how often the interesting case came up, since a loop that
 * never meets it would prove nothing.
 */
#include <gtest/gtest.h>
#include <random>

#include "cards/cards_in_text.h"
#include "rummy/cards/sort_hand.h"

namespace cr {
namespace {

/// Hands in which melds are common: two decks put in some order, or melds side by side with a few jokers.
class Dealer {
public:
    std::vector<CardValue> Deal(int count) { return Below(3) ? DealDecks(count) : DealMelds(count); }
    int Below(int n) { return std::uniform_int_distribution(0, n - 1)(mRandom); }

    // Two packs offer 2 * 4 * 13 = 104 cards, far more than a hand holds, so the search ends.
    CardValue Other(const std::vector<CardValue>& hand) {
        for (;;)
            if (const CardValue card = GinVodiUtil::StackSuitRank2Value(Below(2), 1 + Below(4), 1 + Below(13));
                std::ranges::count(hand, card) == 0)
                return card;
    }
    std::vector<CardValue> DealMelds(int count) {
        std::vector<CardValue> hand;
        while (std::ssize(hand) < count) {
            // The first rank is at most 13 - size: a run of four starts at 9 at the latest and
            // ends at 12.
            const int size = 3 + Below(2), suit = 1 + Below(4), rank = 1 + Below(13 - size);
            const bool isRun = Below(3);
            for (int i = 0; i < size && std::ssize(hand) < count; ++i) {
                CardValue card =
                    isRun ? GinVodiUtil::SuitRank2Value(suit, rank + i) : GinVodiUtil::SuitRank2Value(1 + i, rank);
                if (!Below(12)) card = 1 + Below(2);
                while (std::ranges::count(hand, card)) card += 128;
                // A value already in the hand moves up by 128 for the next copy. From 17 that
                // gives 145, 273 and 401; a fifth copy would be 529 and is dropped, and the outer
                // loop deals on.
                if (card < 512) hand.push_back(card);
            }
        }
        return hand;
    }

private:
    std::vector<CardValue> DealDecks(int count) {
        std::vector<CardValue> deck;
        for (int stack = 0; stack < 2; ++stack) {
            for (int rank : {1, 2}) deck.push_back(GinVodiUtil::StackSuitRank2Value(stack, 0, rank));
            // Few cards make many melds.
            const int suits = Below(2) ? 4 : 2, ranks = Below(2) ? 13 : 6, lowest = 1 + Below(14 - ranks);
            for (int suit = 1; suit <= suits; ++suit)
                for (int rank = lowest; rank < lowest + ranks; ++rank)
                    deck.push_back(GinVodiUtil::StackSuitRank2Value(stack, suit, rank));
        }
        std::ranges::shuffle(deck, mRandom);
        // The smallest deck has 2 * (2 + 2 * 6) = 28 cards, so for the hands of up to 14 asked for
        // here this cuts the deck and never fills it up with zeros.
        deck.resize(count);
        // 0 leaves the deck shuffled, 1 sorts by card without regard to the pack, 2 sorts by rank,
        // and 3 sorts the first half alone.
        const int order = Below(4);
        if (order == 1) std::ranges::sort(deck, {}, GinVodiUtil::RemoveStack);
        if (order == 2) std::ranges::sort(deck, {}, GinVodiUtil::GetRank);
        if (order == 3) std::sort(deck.begin(), deck.begin() + count / 2);
        for (int swaps = Below(4); swaps; --swaps) std::swap(deck[Below(count)], deck[Below(count)]);
        return deck;
    }

    // The seed is fixed, so a failing hand comes up again in the next run.
    std::mt19937 mRandom{20240607};
};

/// Whether the cards, as they lie, can be read as a sequence: some first card, upwards or downwards.
bool IsSequence(CardSpan cards, bool jokersStandIn) {
    // 4 suits, 14 first ranks and 2 directions make 112 readings, and one that fits is enough.
    for (int suit = 1; suit <= 4; ++suit)
        for (int first = 1; first <= 14; ++first)
            for (int step : {1, -1}) {
                bool fits = true;
                int rank = first;
                for (const GinVodiData& card : cards) {
                    // An ace fits 1 by its own rank and 14 by the second test. Jokers are held to
                    // 1 to 14 as well, so none can stand beyond the high ace.
                    const bool isIt = card.mSuit == suit && (card.mRank == rank || (card.mRank == 1 && rank == 14));
                    fits &= rank >= 1 && rank <= 14 && (isIt || (jokersStandIn && card.IsJoker()));
                    rank += step;
                }
                if (fits) return true;
            }
    return false;
}

bool IsPlainSet(CardSpan cards) {
    // Two natural cards must share the rank and differ in suit, whichever pair is taken. Jokers
    // are passed over, so jokers alone are a set for this function.
    for (const GinVodiData& a : cards)
        for (const GinVodiData& b : cards)
            if (&a != &b && !a.IsJoker() && !b.IsJoker() && (a.mRank != b.mRank || a.mSuit == b.mSuit)) return false;
    return true;
}

bool IsOneCard(CardSpan cards) {
    return std::ranges::all_of(cards, [&](auto& c) { return c.mValueNoStack == cards[0].mValueNoStack; });
}

bool IsAllPrinted(CardSpan cards) {
    return std::ranges::all_of(cards, &GinVodiData::IsPureJoker);
}

bool IsPlainMeld(int type, CardSpan cards) {
    using Type = eNGroupType;
    if (cards.size() < 3) return false;
    switch (Type::rmSth(type, Type::ePureStay)) {
        case Type::ePureRun:
            return IsSequence(cards, false);
        case Type::ePureJoker:
            return IsAllPrinted(cards);
        case Type::ePureSame:
            return IsOneCard(cards);
        case Type::eSet:
            return IsPlainSet(cards);
        case Type::eRun:  // one card among jokers counts as a sequence, also an ace with a joker on both sides
            return IsSequence(cards, true) ||
                   std::ranges::count_if(cards, &GinVodiData::IsJoker) + 1 == std::ssize(cards);
        default:
            return false;
    }
}

TEST(RandomHands, EveryLiveGroupIsWhatItClaims) {
    Dealer dealer;
    GinJokerInfinite rules;
    GinVodiGroups groups(true, 0);
    int melds = 0, declared = 0;
    for (int i = 0; i < 60000; ++i) {
        // Wild ranks run from 0 to 13. No suited card has rank 0, so that value leaves the printed
        // jokers as the only ones.
        const int wild = dealer.Below(14);
        CardList hand;
        for (CardValue value : dealer.Deal(13 + i % 2)) hand.emplace_back(value, wild);
        std::vector<CardValue> back;
        const std::vector<CardGroup>& shown = rules.GetCardsGroups(hand);
        for (const CardGroup& group : shown) back.insert(back.end(), group.begin(), group.end());
        // The groups put end to end must give the hand again, card by card and in its order.
        ASSERT_TRUE(std::ranges::equal(back, hand, {}, {}, &GinVodiData::mValue)) << InText(hand);
        for (const NGroupData& group : rules.GetGroupInfo()) {
            if (!group.mSeqType) continue;
            ++melds;
            ASSERT_TRUE(IsPlainMeld(group.mSeqType, CardSpan(hand).subspan(group.lIdx, group.Count())))
                << InText(hand) << " at " << group.lIdx << ", type " << group.mSeqType << ", wild " << wild;
        }

        groups.SetGroupData(hand, rules.GetGroupInfo(), false);
        groups.CalcResult();
        if (!groups.CanGin() || hand.size() != kMaxGinHand) continue;
        // A declaration gives one card up. What stays is 13 cards, all in melds, two of them sequences and one of those
        // pure.
        ++declared;
        int cards = 0, sequences = 0, pure = 0;
        for (const GinVodiGroup& group : groups.GetGroups()) {
            CardList left = group.mPokes;
            // Card values are unique in a hand, so this takes at most one card from one group. A
            // group that held nothing else is then empty and skipped.
            std::erase_if(left, [&](auto& c) { return c.mValue == groups.DeclareDiscardCard(); });
            cards += static_cast<int>(left.size());
            if (left.empty()) continue;
            const bool isPure = IsSequence(left, false) || IsOneCard(left) || IsAllPrinted(left);
            pure += isPure;
            sequences += isPure || IsPlainMeld(eNGroupType::eRun, left);
            ASSERT_TRUE(left.size() >= 3 && (isPure || IsSequence(left, true) || IsPlainSet(left))) << InText(hand);
        }
        ASSERT_TRUE(cards == 13 && sequences >= 2 && pure >= 1) << InText(hand);

        std::vector<CardGroup> sent = shown;
        for (CardGroup& group : sent) std::erase(group, groups.DeclareDiscardCard());
        // The same groups without the card given up must also pass the check made on groups as
        // they are sent.
        ASSERT_TRUE(GinVodiGroups::AsSent(sent, wild).CanShow()) << GroupsInText(sent) << ", wild " << wild;
    }
    EXPECT_GT(melds, 10000);
    EXPECT_GT(declared, 100);
}

TEST(RandomHands, WhatLiesReadyCanBeDeclared) {
    Dealer dealer;
    GinJokerInfinite rules;
    GinVodiGroups live(true, 0);
    int ready = 0;
    for (int i = 0; i < 400000; ++i) {
        const int wild = dealer.Below(14);
        // 13 cards in melds as people lay them, and at times the one to give up between two of them
        std::vector<CardGroup> groups;
        const std::vector<CardValue> dealt = dealer.DealMelds(13);
        // Each row adds up to 13, with the group of four in a different position.
        const int sizes[][4] = {{4, 3, 3, 3}, {3, 4, 3, 3}, {3, 3, 4, 3}, {3, 3, 3, 4}};
        auto next = dealt.begin();
        for (int size : sizes[dealer.Below(4)]) {
            groups.emplace_back(next, next + size);
            next += size;
        }
        if (!GinVodiGroups::AsSent(groups, wild).CanShow()) continue;
        ++ready;
        // On odd rounds a 14th card goes in at one of five positions: before, between or after the
        // four groups.
        if (i % 2) groups.insert(groups.begin() + dealer.Below(5), CardGroup{dealer.Other(dealt)});
        CardList hand;
        for (const CardGroup& group : groups)
            for (CardValue card : group) hand.emplace_back(card, wild);
        rules.GetCardsGroups(hand);
        live.SetGroupData(hand, rules.GetGroupInfo(), false);
        live.CalcResult();
        ASSERT_TRUE(live.CanGin()) << GroupsInText(groups) << ", wild " << wild;
    }
    EXPECT_GT(ready, 1000);
}

TEST(RandomHands, TheJudgeAgreesWithTryingEveryPlace) {
    Dealer dealer;
    int runs = 0, sets = 0;
    for (int i = 0; i < 100000; ++i) {
        const int wild = dealer.Below(14);
        CardList cards;
        for (CardValue value : dealer.Deal(3 + dealer.Below(4))) cards.emplace_back(value, wild);
        const int size = static_cast<int>(cards.size());

        // Lay the natural cards into each stretch of ranks; jokers take what stays open.
        const auto fits = [&](int first, int suit, bool jokersStandIn) {
            int taken = 0;
            bool hasRank = false;  // an ace alone is no sequence here
            for (const GinVodiData& card : cards) {
                if (jokersStandIn && card.IsJoker()) continue;
                // A stretch that reaches 14 counts the ace as high: three ranks from 12 give 12 +
                // 3 = 15 > 14. At most six cards are dealt, so no stretch touches both ends.
                const int rank = card.mRank == 1 && first + size > 14 ? 14 : card.mRank;
                if (card.mSuit != suit || rank < first || rank >= first + size || taken >> rank & 1) return false;
                taken |= 1 << rank;
                hasRank |= card.mRank != 1;
            }
            return hasRank;
        };
        const bool isSpecial = IsOneCard(cards) || IsAllPrinted(cards);
        bool isRun = isSpecial, isPure = isSpecial;
        for (int suit = 1; suit <= 4; ++suit)
            for (int first = 1; first + size <= 15; ++first) {
                // The first call passes over jokers. The second makes each card hold its own rank
                // and suit, which is what a pure run asks for.
                isRun |= fits(first, suit, true);
                isPure |= fits(first, suit, false);
            }
        const bool isAllJoker = std::ranges::all_of(cards, &GinVodiData::IsJoker);
        const MeldKind kind = GinJokerInfinite().Calc(cards);
        if (isAllJoker && !isSpecial) isRun = isPure = false;
        ASSERT_EQ(kind.mIsRun, isRun) << InText(cards) << ", wild " << wild;
        ASSERT_EQ(kind.mIsPure, isPure) << InText(cards) << ", wild " << wild;
        // Calc() reports a run before a set, so the set verdict is compared where no run was
        // found. Jokers alone are left out, because IsPlainSet() accepts any of them.
        if (!isRun && !isAllJoker) {
            ASSERT_EQ(kind.mIsSet, IsPlainSet(cards)) << InText(cards) << ", wild " << wild;
        }
        runs += isRun;
        sets += kind.mIsSet;
    }
    EXPECT_GT(runs, 1000);
    EXPECT_GT(sets, 1000);
}

TEST(RandomHands, SortingAndLayingOutLoseNoCard) {
    Dealer dealer;
    const GinJokerInfinite rules;
    for (int i = 0; i < 30000; ++i) {
        const int wild = dealer.Below(14);
        CardList hand;
        for (CardValue value : dealer.Deal(13 + i % 2)) hand.emplace_back(value, wild);
        // Cutting moves no card, so the order must match as well. Combining may move cards, and a
        // permutation is enough there.
        CardList cut;
        for (const CardList& group : rules.NewRuleCombine(hand)) cut.insert(cut.end(), group.begin(), group.end());
        ASSERT_EQ(cut, hand) << InText(hand);

        CardList combined;
        for (const CardList& group : rules.CombineCards(hand, {hand})) {
            combined.insert(combined.end(), group.begin(), group.end());
            bool isInvalid;
            const CardList laid = rules.GroupCalc(group, isInvalid);
            ASSERT_TRUE(std::ranges::is_permutation(laid, group)) << InText(group);
            // A sequence laid out is one for the live hand, too.
            const MeldKind kind = rules.Calc(group);
            // The laid cards are judged in their order. Copies of one card are the exception, as
            // they count as a run without being a sequence.
            ASSERT_TRUE(!kind.mIsRun || IsPlainMeld(eNGroupType::eRun, laid) || IsOneCard(laid)) << InText(laid);
            ASSERT_TRUE(!kind.mIsPure || eNGroupType::isPure(NGroup::GetSeqType(laid))) << InText(laid);
        }
        ASSERT_TRUE(std::ranges::is_permutation(combined, hand)) << InText(hand);
    }
}

TEST(RandomHands, SortingCostsNothing) {
    Dealer dealer;
    int sorted = 0;
    for (int i = 0; i < 30000; ++i) {
        const int wild = dealer.Below(14);
        CardList hand;
        for (CardValue value : dealer.Deal(13 + i % 2)) hand.emplace_back(value, wild);
        const GinVodiGroups before = GinVodiGroups::AsHeld(hand);
        const CardList after = SortHand(before);
        ASSERT_TRUE(std::ranges::is_permutation(after, hand)) << InText(hand);
        // Sorting may leave a hand as it was but not make it worse, by the number that
        // InvalidNum() gives for each order.
        ASSERT_LE(GinVodiGroups::AsHeld(after).InvalidNum(), before.InvalidNum())
            << InText(hand) << " as " << InText(after);
        sorted += after != hand;
    }
    // More than 20000 of the 30000 hands must really change, or a sort that returned the hand
    // untouched would pass.
    EXPECT_GT(sorted, 20000);
}

}  // namespace
}  // namespace cr
