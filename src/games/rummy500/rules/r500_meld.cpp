/*
 * Holds the rules for what is a run or a set. Read judges finished melds, whose jokers already
 * carry a card. Connect and ConnectNew judge a selection with bare jokers and answer with an
 * R500Fit; its GetPlaces lists where spare jokers may stand, and its Stamp writes the choice into
 * them. The stamped cards can then go through Read.
 */
#include "games/rummy500/rules/r500_meld.h"

#include <algorithm>

namespace cr {
namespace {

using namespace strategyUtil;
using GinVodiUtil::GetRank;
using GinVodiUtil::GetSuit;

constexpr int kLowest = 1, kHighest = 13, kClub = 1;
// Index 0 stays unused, so that a rank is its own index; -1 is a missing rank.
constexpr RankArray kNoRanks{-1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1, -1};

bool IsNormal(CardValue card) {
    return card > 0 && card < 128 && GetSuit(card) >= 1 && GetSuit(card) <= 4 && GetRank(card) >= kLowest &&
           GetRank(card) <= kHighest;
}

/// The one answer for all cards; 0: they differ, or there are none.
int GetCommon(const R500Cards& cards, int (*get)(CardValue)) {
    if (cards.empty()) return 0;
    const int first = get(cards[0]);
    return std::ranges::all_of(cards, [&](CardValue c) { return get(c) == first; }) ? first : 0;
}

int RealRank(CardValue card) {
    return GetRealRank(card);
}
int RealSuit(CardValue card) {
    return GetRealSuit(card);
}

R500Fit FitRun(const RummySeleData& cards, int suit, const RankArray& linked) {
    R500Fit fit;
    RankArray all = kNoRanks;
    // Suit 0 means that the cards share no suit. Otherwise the selection is joined with the ranks
    // already on the table, and min and max span both.
    if (!suit || !SetRankArray(all, linked, cards.mNormals, fit.min, fit.max)) return {};
    CheckInnerEmpty(all, fit.gaps);
    // Each hole inside the run costs a joker: 5h 8h lacks two ranks, so one joker is not enough.
    if (cards.mJokers.size() < fit.gaps.size()) return {};
    fit.type = eLinkedType::eRun;
    fit.suit = suit;
    return fit;
}

R500Fit FitSet(int rank) {
    R500Fit fit;
    if (rank) fit.type = eLinkedType::eSet;
    fit.rank = rank;
    return fit;
}

}  // namespace

bool IsR500Card(CardValue card) {
    if (IsNormal(card)) return true;
    const CardValue joker = RemoveExtensionData(card), as = GetExtensionData(card);
    return card > 0 && (joker == 1 || joker == 2) && (!as || IsNormal(as));
}

RummySeleData::RummySeleData(std::span<const CardValue> cards) {
    // Jokers lose the card they stood for, so a selection can be fitted anew.
    for (CardValue card : cards) (GetSuit(card) ? mNormals : mJokers).push_back(RemoveExtensionData(card));
}

R500Cards RummySeleData::GetDatas() const {
    R500Cards all = mNormals;
    all.insert(all.end(), mJokers.begin(), mJokers.end());
    return all;
}

std::array<R500Cards, R500Fit::kMostPlaces> R500Fit::GetPlaces(const RummySeleData& cards) const {
    std::array<R500Cards, kMostPlaces> places;
    const int spare = static_cast<int>(cards.mJokers.size()) - static_cast<int>(gaps.size());
    if (type != eLinkedType::eRun || spare <= 0) return places;
    // The index is the number of spare jokers above the run; the rest go below. For 2h 3h with two
    // spare jokers, index 0 would need a rank under the ace and stays empty, 1 gives Ah 4h and 2
    // gives 4h 5h.
    for (int above = 0; above <= spare && above < static_cast<int>(kMostPlaces); ++above) {
        if (min - (spare - above) < kLowest || max + above > kHighest) continue;
        auto& place = places[static_cast<size_t>(above)];
        for (int rank = min - (spare - above); rank < min; ++rank)
            place.push_back(GinVodiUtil::SuitRank2Value(suit, rank));
        for (int rank = max + 1; rank <= max + above; ++rank) place.push_back(GinVodiUtil::SuitRank2Value(suit, rank));
    }
    return places;
}

void R500Fit::Stamp(RummySeleData& cards, const R500Cards& place) const {
    // The jokers get their cards in this order, first those of the place, then the gaps.
    R500Cards as = place;
    for (int rank : gaps) as.push_back(GinVodiUtil::SuitRank2Value(suit, rank));
    // In a set only the rank counts, so each joker becomes the club of that rank, even if that
    // club is in the set itself.
    if (type == eLinkedType::eSet) as.assign(cards.mJokers.size(), GinVodiUtil::SuitRank2Value(kClub, rank));
    for (size_t i = 0; i < cards.mJokers.size(); ++i) {
        cards.mJokers[i] = RemoveExtensionData(cards.mJokers[i]);
        if (i < as.size()) cards.mJokers[i] = AddExtensionData(cards.mJokers[i], as[i]);
    }
}

std::optional<R500Meld> R500Meld::Read(R500Cards cards) {
    R500Meld meld;
    if (cards.size() < 3 || !std::ranges::all_of(cards, IsR500Card)) return {};
    meld.mRanks = kNoRanks;
    // Both are 0 when the cards differ; a joker counts as the card it stands for.
    meld.mSuit = GetCommon(cards, RealSuit);
    meld.mRank = GetCommon(cards, RealRank);
    std::ranges::stable_sort(cards, {}, RealRank);
    // After sorting, each card must be exactly one rank above the last, so a gap or a rank held
    // twice makes it no run. An ace is 1 and does not follow the king.
    const bool isRun = meld.mSuit && std::ranges::adjacent_find(cards, [](CardValue a, CardValue b) {
                                         return RealRank(b) != RealRank(a) + 1;
                                     }) == cards.end();
    if (!isRun && !meld.mRank) return {};
    meld.mType = isRun ? eLinkedType::eRun : eLinkedType::eSet;
    // Connect reads these ranks for runs only; in a set the cards share one index and the last one
    // stays.
    for (CardValue card : cards) meld.mRanks[static_cast<size_t>(RealRank(card))] = card;
    meld.mCards = std::move(cards);
    return meld;
}

R500Fit R500Meld::Connect(const RummySeleData& cards) const {
    if (cards.mNormals.empty() && cards.mJokers.empty()) return {};
    // Jokers alone go with a set, or at the ends of a run.
    const bool isLone = cards.mNormals.empty();
    if (mType == eLinkedType::eSet)
        return isLone || GetCommon(cards.mNormals, RealRank) == mRank ? FitSet(mRank) : R500Fit();
    if (!isLone && GetCommon(cards.mNormals, RealSuit) != mSuit) return {};
    return FitRun(cards, mSuit, mRanks);
}

R500Fit R500Meld::ConnectNew(const RummySeleData& cards) {
    if (cards.mNormals.size() + cards.mJokers.size() < 3) return {};
    // A run is tried first, so 7h with two jokers becomes a run and not a set of sevens.
    if (auto run = FitRun(cards, GetCommon(cards.mNormals, RealSuit), kNoRanks)) return run;
    return FitSet(GetCommon(cards.mNormals, RealRank));
}

}  // namespace cr
