/*
 * Regroups a valid hand that has as many cards as the previous grouping: it is split into four
 * suits and the jokers, and melds are taken out step by step. Each step erases the cards it uses,
 * so a later one sees only what is left, and the order in Run decides where a contested card goes.
 * Pure runs come first, then runs with one joker, sets, and runs with two jokers. The rules object
 * judges the candidates and gives the finished melds their final form, and what fits nowhere
 * becomes one last group.
 */
#include "engine/log.h"
#include "rummy/cards/meld_rules.h"

namespace cr {
namespace {

/// Takes melds out of a hand, the ones that a declaration needs most first.
class Combination {
public:
    Combination(const GinVodiRuleBase& rules, CardSpan hand) : mRules(rules) {
        // The suit of a card that is no joker must be 1 to 4, as it picks the list.
        for (const GinVodiData& card : hand) (card.IsJoker() ? mJokers : mSuits[card.mSuit - 1]).push_back(card);
        for (CardList& suit : mSuits) Order(suit);
    }

    // Good for a single call, since it uses up the suits and jokers and moves the melds out.
    std::vector<CardList> Run() {
        for (CardList& suit : mSuits) TakePureRuns(suit);
        ExtendRuns();
        TakeRunsWithJoker();
        ExtendRuns();
        TakeSets();
        TakeRunsWithTwoJokers();
        SpendJokers();

        for (CardList& meld : mMelds) {
            bool isInvalid;
            meld = mRules.GroupCalc(meld, isInvalid);
        }
        CardList rest;
        for (CardList& suit : mSuits) {
            // Plain rank puts the aces last again. After the reversal below, jokers stand first
            // and each suit rises: K 4 of the first suit, a 9 of the second and a joker come out
            // as joker, 9, 4, K.
            std::ranges::stable_sort(suit, std::greater(), &GinVodiData::mRank);
            rest.insert(rest.end(), suit.begin(), suit.end());
        }
        rest.insert(rest.end(), mJokers.begin(), mJokers.end());
        std::ranges::reverse(rest);
        if (!rest.empty()) mMelds.push_back(std::move(rest));
        return std::move(mMelds);
    }

private:
    /// Highest first, but aces in front, next to the king, and repeated cards out of the way at the end.
    static void Order(CardList& suit) {
        const auto place = [](const GinVodiData& card) { return card.mRank == 1 ? 14 : card.mRank; };
        std::ranges::stable_sort(suit, std::greater(), place);
        // A repeated card would part the neighbours: K Q Q J has no three in a row that fit, K Q J
        // Q has.
        CardList repeated;
        for (size_t i = 1; i < suit.size();) {
            if (suit[i].mRank != suit[i - 1].mRank) {
                ++i;
                continue;
            }
            repeated.push_back(suit[i]);
            suit.erase(suit.begin() + i);
        }
        suit.insert(suit.end(), repeated.begin(), repeated.end());
    }

    /// Makes a meld of the cards at these places of a suit and of some jokers.
    void Take(CardList& suit, std::vector<size_t> places, size_t jokers) {
        CardList meld;
        // The places at the back go first, because erasing a card shifts those behind it.
        std::ranges::sort(places, std::greater());
        for (size_t i : places) {
            meld.push_back(suit[i]);
            suit.erase(suit.begin() + i);
        }
        mMelds.push_back(std::move(meld));
        for (; jokers; --jokers) GiveJoker(mMelds.back());
    }

    // There must be a joker left; the callers check that.
    void GiveJoker(CardList& meld) {
        meld.push_back(mJokers.front());
        mJokers.erase(mJokers.begin());
    }

    static std::optional<size_t> Find(const CardList& suit, int rank) {
        const auto card = std::ranges::find(suit, rank, &GinVodiData::mRank);
        if (card == suit.end()) return std::nullopt;
        return card - suit.begin();
    }

    void TakePureRuns(CardList& suit) {
        for (size_t i = 0; i + 3 <= suit.size();) {
            if (mRules.Calc(CardSpan(suit).subspan(i, 3)).mIsPure)
                Take(suit, {i, i + 1, i + 2}, 0);
            else
                ++i;
        }
        // The ace stands in front, away from the 2, so the window above can miss A 2 3. Repeated
        // cards may give a second one, and the places are looked up anew because Take shifts them.
        for (int twice = 0; twice < 2; ++twice) {
            const auto ace = Find(suit, 1), two = Find(suit, 2), three = Find(suit, 3);
            if (ace && two && three) Take(suit, {*ace, *two, *three}, 0);
        }
    }

    // Going down, each card taken opens the place for the next: 9 8 7 takes the 6, then the 5. The
    // ace comes before the 2, so with both in the suit a second pass is needed: 3 4 5 takes the 2
    // first and the ace after it.
    void ExtendRuns() {
        for (CardList& suit : mSuits)
            for (int pass = Find(suit, 1) && Find(suit, 2) ? 2 : 1; pass; --pass)
                std::erase_if(suit, [&](const GinVodiData& card) {
                    return std::ranges::any_of(mMelds, [&](CardList& meld) { return Extend(meld, card); });
                });
    }

    bool Extend(CardList& meld, const GinVodiData& card) const {
        const auto isNext = [&](const GinVodiData& c) {
            // Ranks 12 apart are ace and king.
            const int apart = std::abs(c.mRank - card.mRank);
            return !c.IsJoker() && c.mSuit == card.mSuit && (apart == 1 || apart == 12);
        };
        if (std::ranges::none_of(meld, isNext)) return false;
        const MeldKind before = mRules.Calc(meld);
        meld.push_back(card);
        const MeldKind after = mRules.Calc(meld);
        // The card stays only if the run remains a run and as pure as it was; otherwise it is
        // taken off again.
        if (after.mIsRun && after.mIsPure == before.mIsPure) return true;
        meld.pop_back();
        return false;
    }

    /// Every pair of neighbours that these jokers complete.
    void TakePairs(CardList& suit, size_t jokers) {
        // After a take the place stays the same, since the following cards have moved up to it.
        for (size_t i = 0; i + 2 <= suit.size() && mJokers.size() >= jokers;) {
            CardList meld{suit[i], suit[i + 1]};
            meld.insert(meld.end(), mJokers.begin(), mJokers.begin() + jokers);
            if (mRules.Calc(meld).mIsRun)
                Take(suit, {i, i + 1}, jokers);
            else
                ++i;
        }
    }

    void TakeRunsWithJoker() {
        std::array<CardList*, 4> bySize{&mSuits[0], &mSuits[1], &mSuits[2], &mSuits[3]};
        // The longest suit gets the first pick of the jokers. The array holds pointers, so the
        // suits themselves shrink.
        std::ranges::stable_sort(bySize, std::greater(), &CardList::size);
        for (CardList* suit : bySize) {
            TakePairs(*suit, 1);
            const auto ace = Find(*suit, 1), two = Find(*suit, 2);
            if (ace && two && !mJokers.empty()) Take(*suit, {*ace, *two}, 1);
        }
    }

    void TakeSets() {
        for (size_t suits : {3, 2})  // with two suits, a joker makes the third
            for (int rank = 1; rank <= 13; ++rank) {
                // The first round takes the rank from each suit that has it, so a set can have
                // four cards without a joker.
                const auto has = [&](const CardList& suit) { return Find(suit, rank).has_value(); };
                const size_t count = std::ranges::count_if(mSuits, has);
                if (count < suits || (suits == 2 && (count > 2 || mJokers.empty()))) continue;
                CardList meld;
                for (CardList& suit : mSuits)
                    if (const auto i = Find(suit, rank)) {
                        meld.push_back(suit[*i]);
                        suit.erase(suit.begin() + *i);
                    }
                if (suits == 2) GiveJoker(meld);
                mMelds.push_back(std::move(meld));
            }
    }

    void TakeRunsWithTwoJokers() {
        // Pairs come before lone cards, since a pair gets more cards out of the hand for the same
        // two jokers.
        for (CardList& suit : mSuits) TakePairs(suit, 2);
        for (CardList& suit : mSuits)
            if (!suit.empty() && mJokers.size() >= 2) Take(suit, {suit.size() - 1}, 2);
    }

    /// Jokers left over go where they do no harm: a set of three, then the last meld that is not pure.
    void SpendJokers() {
        for (CardList& meld : mMelds)
            if (!mJokers.empty() && meld.size() <= 3 && mRules.Calc(meld).mIsSet) GiveJoker(meld);
        // The first impure meld from the back takes all remaining jokers, as it stays impure. With
        // none, Run puts them among the loose cards.
        for (size_t i = mMelds.size(); i-- > 0;)
            while (!mJokers.empty() && !mRules.Calc(mMelds[i]).mIsPure) GiveJoker(mMelds[i]);
    }

    const GinVodiRuleBase& mRules;
    std::array<CardList, 4> mSuits;
    CardList mJokers;
    std::vector<CardList> mMelds;
};

}  // namespace

std::vector<CardList> GinJokerInfinite::CombineCards(CardSpan hand, const std::vector<CardList>& previous) const {
    if (!IsGinHand(hand)) return previous;
    size_t count = 0;
    for (const CardList& group : previous) count += group.size();
    // Only the number of cards is compared. On a mismatch the old grouping goes back unchanged.
    if (count != hand.size()) {
        LogInfo("{} {}", hand.size(), count);
        LogError("数据数量错误错误");
        return previous;
    }
    return Combination(*this, hand).Run();
}

}  // namespace cr
