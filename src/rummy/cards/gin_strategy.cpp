/*
 * Finds melds in a hand by trying several orders and keeping the try with the least deadwood.
 * Marking works on a copy of the row and gives each meld a tag, with 0 for a loose card; Offer
 * compares the tries, and SetTag carries the winning tags back into the caller's list. Begin has
 * to come first, then Sort, because the gin and knock checks read the tags in the list and the
 * discard is read from the best try. A list that is no valid hand is not bound, and Sort then does
 * nothing. The static checks of CalcResult need only tagged cards.
 */
#include "rummy/cards/gin_strategy.h"

#include "engine/log.h"

namespace cr {
namespace {

using enum eVodiConnectType;

int RankOf(CardValue value) {
    return GinVodiUtil::GetRank(value);
}
int SuitOf(CardValue value) {
    return GinVodiUtil::GetSuit(value);
}

/// Marks melds of three neighbours in a row of cards, each with a tag of its own.
class Marking {
public:
    explicit Marking(VodiList row) { mResult.mMarkedData = std::move(row); }

    // Takes threes from left to right that step by one rank, all up or all down, in one suit.
    // Longer sequences come from joining: 4 5 6 and 7 8 9 of hearts become one meld.
    void MarkTHS() {
        VodiList& row = mResult.mMarkedData;
        for (size_t i = 0; i + 2 < row.size(); ++i) {
            const VodiData &a = row[i], &b = row[i + 1], &c = row[i + 2];
            const int step = b.Rank() - a.Rank();
            if (a.mTag || b.mTag || c.mTag || std::abs(step) != 1 || c.Rank() - b.Rank() != step) continue;
            if (a.Suit() != b.Suit() || a.Suit() != c.Suit()) continue;
            Mark(i);
            i += 2;
        }
        auto& melds = mResult.mLis;
        // After a join the index stays, so the longer meld can also take the next one. The cards
        // get the surviving tag before the joined meld is erased, or their tag would lead to no
        // meld.
        for (size_t i = 0; i + 1 < melds.size();) {
            if (!melds[i].UnionInnerData(melds[i + 1])) {
                ++i;
                continue;
            }
            for (VodiData& card : row)
                if (card.mTag == melds[i + 1].mTag) card.mTag = melds[i].mTag;
            melds.erase(melds.begin() + i + 1);
        }
    }

    // Counts equal ranks in a row; at the third card, the set began one place before j. With Q Q Q
    // Q the count reaches 3 at j = 1, so places 0 to 2 are marked, and the fourth queen is left
    // for the laying off.
    void MarkSame() {
        const VodiList& row = mResult.mMarkedData;
        int count = 1;
        for (size_t j = 0; j + 1 < row.size(); ++j) {
            const bool isPair = !row[j].mTag && !row[j + 1].mTag && row[j].Rank() == row[j + 1].Rank();
            count = isPair ? count + 1 : 1;
            if (count < 3) continue;
            Mark(j - 1);
            count = 1;
        }
    }

    /// Loose cards join the meld of their left neighbour.
    void Union() {
        // A card that joins becomes the tagged neighbour of the next one, so 7 and then 8 follow 4
        // 5 6. Only right ends grow here. Find gives a meld for each tag in the row, since joining
        // rewrites the tags.
        VodiList& row = mResult.mMarkedData;
        for (size_t i = 1; i < row.size(); ++i)
            if (!row[i].mTag && row[i - 1].mTag && mResult.Find(row[i - 1].mTag)->RightUnion(row[i].mValue))
                row[i].mTag = row[i - 1].mTag;
    }

    /// Puts the loose cards in order behind the melds.
    void SortLoose(void (*sort)(VodiList&)) {
        // Loose cards that a meld kept apart become neighbours this way, so the next marking can
        // find them.
        VodiList melded, loose;
        for (const VodiData& card : mResult.mMarkedData) (card.mTag ? melded : loose).push_back(card);
        sort(loose);
        melded.insert(melded.end(), loose.begin(), loose.end());
        mResult.mMarkedData = std::move(melded);
    }

    CalcResult mResult;

private:
    void Mark(size_t first) {
        VodiInnerData meld;
        meld.mTag = mTag++;
        for (size_t i = first; i < first + 3; ++i) {
            mResult.mMarkedData[i].mTag = meld.mTag;
            meld.mPokes.push_back(mResult.mMarkedData[i].mValue);
        }
        mResult.mLis.push_back(std::move(meld));
    }

    // Starts at 1 because 0 means loose.
    int mTag = 1;
};

struct Deadwood {
    int count = 0;
    int points = 0;
    int highest = 0;

    explicit Deadwood(const VodiList& cards) {
        for (const VodiData& card : cards) {
            if (card.mTag) continue;
            ++count;
            points += card.Points();
            highest = std::max(highest, card.Points());
        }
    }
};

/// The loose card of the highest rank, the first of equals: a king before a queen, though both cost 10.
const VodiData* HighestLoose(const VodiList& cards) {
    // Stays null when there is no loose card; callers then turn to the melds.
    const VodiData* best = nullptr;
    for (const VodiData& card : cards)
        if (!card.mTag && (!best || card.Rank() > best->Rank())) best = &card;
    return best;
}

}  // namespace

// Judged by the two ends alone, so the cards must already form a meld. Fewer than two cards have
// no type and take no card.
eVodiConnectType VodiInnerData::Type() const {
    if (mPokes.size() < 2) return eNone;
    return RankOf(LeftValue()) == RankOf(RightValue()) ? eSame : eConnect;
}

// A rising sequence grows on the left by the next lower rank, a falling one by the next higher: 4
// 5 6 takes a 3, 6 5 4 takes a 7. The ace counts as 1, so nothing follows a king.
bool VodiInnerData::LeftUnion(CardValue value) {
    const eVodiConnectType type = Type();
    const bool fits = type == eSame ? RankOf(value) == RankOf(LeftValue())
                                    : type == eConnect && SuitOf(value) == SuitOf(LeftValue()) &&
                                          RankOf(value) == RankOf(LeftValue()) + (isPreLittle() ? -1 : 1);
    if (fits) mPokes.insert(mPokes.begin(), value);
    return fits;
}

bool VodiInnerData::RightUnion(CardValue value) {
    const eVodiConnectType type = Type();
    const bool fits = type == eSame ? RankOf(value) == RankOf(RightValue())
                                    : type == eConnect && SuitOf(value) == SuitOf(RightValue()) &&
                                          RankOf(value) == RankOf(RightValue()) + (isPreLittle() ? 1 : -1);
    if (fits) mPokes.push_back(value);
    return fits;
}

// Both must run the same way, and the right one must begin where this one ends. The right one is
// left as it is, so the caller has to drop it.
bool VodiInnerData::UnionInnerData(const VodiInnerData& right) {
    if (Type() != eConnect || right.Type() != eConnect || isPreLittle() != right.isPreLittle()) return false;
    if (SuitOf(LeftValue()) != SuitOf(right.LeftValue())) return false;
    if (RankOf(right.LeftValue()) != RankOf(RightValue()) + (isPreLittle() ? 1 : -1)) return false;
    mPokes.insert(mPokes.end(), right.mPokes.begin(), right.mPokes.end());
    return true;
}

// The pointer holds only until the list of melds changes.
VodiInnerData* CalcResult::Find(int tag) {
    const auto meld = std::ranges::find(mLis, tag, &VodiInnerData::mTag);
    return meld == mLis.end() ? nullptr : &*meld;
}

CardValue GetLastLoose(const VodiList& row) {
    const auto loose = std::find_if(row.rbegin(), row.rend(), [](auto& card) { return !card.mTag; });
    return loose == row.rend() ? -1 : loose->mGinVodiData.mValue;
}

int CalcResult::GetMax() const {
    return Deadwood(mMarkedData).points;
}

// One loose card is allowed because it can be the discard from 11 cards.
bool CalcResult::isGen(const VodiList& cards) {
    return cards.size() >= 11 && Deadwood(cards).count < 2;
}

// The limit is fixed at 10 here, and the points keep the discard in: loose cards of 5 and 8 give
// 13 and 8, and 13 - 8 = 5 passes. Fewer than two loose cards do not count as a knock.
bool CalcResult::isKike(const VodiList& cards, int& points, int& highest) {
    const Deadwood deadwood(cards);
    points = deadwood.points;
    highest = deadwood.highest;
    return deadwood.count >= 2 && points - highest <= 10;
}

bool CalcResult::ThrowCard(std::vector<VodiInnerData>& melds, const VodiList& cards, CardValue& discard,
                           bool removeFromMeld) {
    if (cards.size() < 11) return false;
    if (const VodiData* loose = HighestLoose(cards)) {
        discard = loose->mValue;
        return true;
    }
    // Only a meld of more than three can spare a card. In a sequence the highest rank is at an
    // end, so the rest stays whole; of equal ranks the first is taken. The card list is not
    // changed, only the meld, and that on request.
    VodiInnerData* from = nullptr;
    for (VodiInnerData& meld : melds) {
        if (meld.mPokes.size() <= 3) continue;
        for (CardValue value : meld.mPokes)
            if (!from || RankOf(value) > RankOf(discard)) {
                from = &meld;
                discard = value;
            }
    }
    if (from && removeFromMeld) from->mPokes.erase(std::ranges::find(from->mPokes, discard));
    return from != nullptr;
}

void VodiStrategy::Begin(VodiList& hand) {
    for (VodiData& card : hand) card.mTag = card.mTag1 = 0;
    std::vector<CardValue> values;
    for (const VodiData& card : hand) values.push_back(card.mValue);
    // Without a binding, the checks answer false and Sort leaves the list alone.
    mData = IsGinHand(values) ? &hand : nullptr;
    mBestResult.reset();
}

bool VodiStrategy::isGen() const {
    return mData && CalcResult::isGen(*mData);
}

// With 4, 3 and 9 loose, the deadwood is 16 and the highest 9. A limit of 10 allows 16 - 9 = 7 and
// reports 7; a limit of 6 refuses and reports the full 16. Both outputs are set even when the
// answer is false.
bool VodiStrategy::isKike(int& points, int& highest) const {
    points = highest = 0;
    if (!mData) return false;
    const Deadwood deadwood(*mData);
    points = deadwood.points;
    highest = deadwood.highest;
    if (deadwood.count < 2 || points - highest > mCanKikeVal || mData->size() != 11) return false;
    points -= highest;
    return true;
}

GinVodiData VodiStrategy::GetGinOrKikeDiscardCard() const {
    if (!mBestResult) {
        LogError("当前没有最有解！");
        return {};
    }
    const VodiList& cards = mBestResult->mMarkedData;
    if (const VodiData* loose = HighestLoose(cards)) return loose->mGinVodiData;
    // With no loose card, the first long meld gives up its right end, which keeps a sequence
    // unbroken.
    for (const VodiInnerData& meld : mBestResult->mLis) {
        if (meld.mPokes.size() <= 3) continue;
        const auto card = std::ranges::find(cards, meld.RightValue(), &VodiData::mValue);
        if (card != cards.end()) return card->mGinVodiData;
        LogError("没有找到value：{},在mBestResult.mMarkedData中", meld.RightValue());
    }
    return {};
}

void VodiStrategy::SortValue(VodiList& cards) {
    // The suit lies above the rank in a value, so this groups the suits, each rising by rank.
    std::ranges::stable_sort(cards, {}, &VodiData::mValue);
}

void VodiStrategy::SortRank(VodiList& cards) {
    std::ranges::stable_sort(cards, {}, &VodiData::Rank);
}

void VodiStrategy::Offer(CalcResult result) {
    if (!mBestResult || result.GetMax() < mBestResult->GetMax()) mBestResult = std::move(result);
}

// Needs a bound hand and a best try. The try holds copies in an order of its own, so cards are
// matched by value.
void VodiStrategy::SetTag(bool moveToLeft) {
    VodiList& hand = *mData;
    for (VodiData& card : hand) card.mTag = 0;
    for (const VodiData& marked : mBestResult->mMarkedData)
        for (VodiData& card : hand)
            if (!card.mTag && card == marked) {
                card.mTag = marked.mTag;
                break;
            }
    if (!moveToLeft) return;

    // The melded cards come in the order of the try, the loose ones in the order of the hand.
    VodiList moved;
    for (const VodiData& marked : mBestResult->mMarkedData)
        if (marked.mTag) moved.push_back(marked);
    for (const VodiData& card : hand)
        if (!card.mTag) moved.push_back(card);
    hand = std::move(moved);
}

void PosVodiStrategy::Sort(bool moveToLeft) {
    if (!mData) return;
    mBestResult.reset();
    VodiList row = *mData;
    for (VodiData& card : row) card.mTag = 0;
    // Marking and laying off go from left to right, so the reversed row finds other melds. In 6d
    // 6s 6h 5h 4h 3h it takes 3 4 5 first and leaves the sixes for a set.
    const VodiList reversed(row.rbegin(), row.rend());
    for (bool runsFirst : {true, false})
        for (const VodiList& order : {row, reversed}) {
            // Which kind goes first matters: in 5h 6h 7h 7s 7d the run leaves 14 points, the set
            // only 11.
            Marking marking(order);
            if (runsFirst) marking.MarkTHS();
            marking.MarkSame();
            if (!runsFirst) marking.MarkTHS();
            marking.Union();
            Offer(std::move(marking.mResult));
        }
    SetTag(moveToLeft);
}

// The argument is ignored: the melds go in front in any case.
void AutoVodiStrategy::Sort(bool) {
    if (!mData) return;
    mBestResult.reset();
    VodiList byValue = *mData;
    for (VodiData& card : byValue) card.mTag = 0;
    VodiList byRank = byValue;
    SortValue(byValue);
    SortRank(byRank);
    const VodiList reversed(byValue.rbegin(), byValue.rend());

    const auto finish = [&](Marking& marking) {
        CalcResult& result = marking.mResult;
        UnionNoConnectVodi(result.mMarkedData, result.mLis);
        // The melds go in front, each in its own order.
        VodiList ordered;
        for (const VodiInnerData& meld : result.mLis)
            for (CardValue value : meld.mPokes)
                ordered.push_back(*std::ranges::find(result.mMarkedData, value, &VodiData::mValue));
        for (const VodiData& card : result.mMarkedData)
            if (!card.mTag) ordered.push_back(card);
        result.mMarkedData = std::move(ordered);
        Offer(std::move(result));
    };
    // From 6h 7h 8h 9h the rising order marks 6 7 8, the falling one 9 8 7, which frees the six
    // for a set. The loose cards are then sorted by rank to bring equal ones together.
    for (const VodiList& order : {byValue, reversed}) {
        Marking marking(order);
        marking.MarkTHS();
        marking.SortLoose(SortRank);
        marking.MarkSame();
        finish(marking);
    }
    // The third try gives sets the first choice and builds sequences from what remains.
    Marking marking(byRank);
    marking.MarkSame();
    marking.SortLoose(SortValue);
    marking.MarkTHS();
    finish(marking);
    SetTag(true);
}

void AutoVodiStrategy::UnionNoConnectVodi(std::span<VodiData> cards, std::vector<VodiInnerData>& melds) {
    // Takes the first loose card that fits and reports whether there was one.
    const auto takeOne = [&](VodiInnerData& meld, auto join) {
        for (VodiData& card : cards)
            if (!card.mTag && (meld.*join)(card.mValue)) {
                card.mTag = meld.mTag;
                return true;
            }
        return false;
    };
    for (VodiInnerData& meld : melds) {
        if (meld.Type() != eConnect) continue;
        // Repeated because each card moves the end: 6 5 4 takes the 7 before it can take the 8,
        // wherever these lie in the list.
        while (takeOne(meld, &VodiInnerData::LeftUnion)) {
        }
        while (takeOne(meld, &VodiInnerData::RightUnion)) {
        }
    }
    // One card is enough, as a set of three lacks only one suit in a single deck.
    for (VodiInnerData& meld : melds)
        if (meld.Type() == eSame) takeOne(meld, &VodiInnerData::RightUnion);
}

}  // namespace cr
