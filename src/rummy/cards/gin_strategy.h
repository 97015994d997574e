#pragma once
#include "cards/card_value.h"

namespace cr {

/// A card of the 10-card game. There are no jokers and one deck, so the value goes without deck copy.
struct VodiData {
    GinVodiData mGinVodiData;
    CardValue mValue = 0;
    int mTag = 0;  // the meld that the card is in, 0 for deadwood
    int mTag1 = 0;

    static constexpr std::array<const char*, 5> mSuitStrs{"", "♣", "♦", "♠", "♥"};
    static constexpr std::array<const char*, 14> mRankStrs{"0", "1", "2", "3",  "4",  "5",  "6",
                                                           "7", "8", "9", "10", "11", "12", "13"};

    VodiData() = default;
    explicit VodiData(const GinVodiData& card) : mGinVodiData(card), mValue(card.mValueNoStack) {}
    explicit VodiData(CardValue value) : VodiData(GinVodiData(value)) {}

    int Rank() const { return GinVodiUtil::GetRank(mValue); }
    int Suit() const { return GinVodiUtil::GetSuit(mValue); }
    /// What the card costs as deadwood.
    int Points() const { return std::min(10, Rank()); }

    static CardValue suitRank2Value(int suit, int rank) { return std::clamp(rank, 1, 13) | suit << 4; }

    friend bool operator==(const VodiData& a, const VodiData& b) { return a.mValue == b.mValue; }
    friend bool operator==(const VodiData& a, CardValue value) { return a.mValue == value; }
};

using VodiList = std::vector<VodiData>;

/// The last card of a row that lies in no meld; -1: all do. The row was judged by a strategy.
CardValue GetLastLoose(const VodiList& row);

enum class eVodiConnectType { eNone, eSame, eConnect };

/// A meld in the making: a set, or a sequence that runs up or down.
struct VodiInnerData {
    std::vector<CardValue> mPokes;
    int mTag = 0;

    eVodiConnectType Type() const;
    bool isPreLittle() const { return Type() == eVodiConnectType::eConnect && LeftValue() < RightValue(); }
    CardValue LeftValue() const { return mPokes.front(); }
    CardValue RightValue() const { return mPokes.back(); }

    /// Each takes the card when it continues the meld there.
    bool LeftUnion(CardValue value);
    bool RightUnion(CardValue value);
    /// Takes a whole sequence that continues this one.
    bool UnionInnerData(const VodiInnerData& right);
};

namespace VodiUtil {

/// The meld tag shares a value with its card: it lies where other games keep the deck copy.
inline constexpr int GETTAG = GinVodiUtil::MASKSTACK;
inline constexpr int REMOVETAG = ~GETTAG;

constexpr CardValue EncodeTag(CardValue value, int tag) {
    return (value & REMOVETAG) | (tag << 7 & GETTAG);
}
constexpr int DecodeTag(CardValue& value, bool removeTag) {
    const int tag = (value & GETTAG) >> 7;
    if (removeTag) value &= REMOVETAG;
    return tag;
}

}  // namespace VodiUtil

/// One way to meld a hand.
struct CalcResult {
    std::vector<VodiInnerData> mLis;
    VodiList mMarkedData;  // the hand in the order of this try

    VodiInnerData* Find(int tag);
    /// The points of the deadwood.
    int GetMax() const;

    /// The checks of the offline table.
    static bool isGen(const VodiList& cards);
    static bool isKike(const VodiList& cards, int& points, int& highest);
    /// The dearest discard, from a meld of more than three when there is no deadwood; false below 11 cards.
    static bool ThrowCard(std::vector<VodiInnerData>& melds, const VodiList& cards, CardValue& discard,
                          bool removeFromMeld);
};

/// Melds a 10-card hand and judges gin and knock. Begin binds the caller's list until End.
class VodiStrategy {
public:
    /// The limit is the deadwood that a knock may keep; 0 allows gin only.
    explicit VodiStrategy(int canKikeVal) : mCanKikeVal(canKikeVal) {}
    virtual ~VodiStrategy() = default;

    /// Writes the melds into the tags of the hand; with moveToLeft the melded cards also go in front.
    virtual void Sort(bool moveToLeft) = 0;
    void Begin(VodiList& hand);
    bool isGen() const;
    /// Points: the deadwood, less the discard when a knock is possible. Highest: the points of the dearest card.
    bool isKike(int& points, int& highest) const;
    void End() { mData = nullptr; }
    /// The card to give up with gin or a knock; an empty record when there is none.
    GinVodiData GetGinOrKikeDiscardCard() const;

    static void SortValue(VodiList& cards);
    static void SortRank(VodiList& cards);

protected:
    /// Keeps the result with the least deadwood, the first of equals.
    void Offer(CalcResult result);
    void SetTag(bool moveToLeft);

    VodiList* mData = nullptr;
    std::optional<CalcResult> mBestResult;

private:
    int mCanKikeVal;
};

/// Reads the melds from the row as the player arranged it.
class PosVodiStrategy final : public VodiStrategy {
public:
    using VodiStrategy::VodiStrategy;
    void Sort(bool moveToLeft) override;
};

/// Arranges the hand itself; the melded cards always go in front.
class AutoVodiStrategy final : public VodiStrategy {
public:
    using VodiStrategy::VodiStrategy;
    void Sort(bool moveToLeft) override;

    /// Lays unmelded cards off onto the melds, sequences first. They take the meld's tag and stay in their list.
    static void UnionNoConnectVodi(std::span<VodiData> cards, std::vector<VodiInnerData>& melds);
};

}  // namespace cr
