#pragma once
#include <algorithm>
#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace cr {

struct Sprite;

/// A card as one integer, the same on the wire: rank in bits 0-3, suit in 4-6, deck copy in 7-8. From bit 9 on, a
/// joker laid in a meld carries the card that it stands for.
using CardValue = int32_t;

namespace GinVodiUtil {

inline constexpr int MASKRANK = 15;
inline constexpr int MASKSUIT = 112;
inline constexpr int MASKSTACK = 384;
inline constexpr int REMOVESTACK = 127;

constexpr CardValue SuitRank2Value(int suit, int rank) {
    return suit * 16 + rank;
}
constexpr CardValue StackSuitRank2Value(int stack, int suit, int rank) {
    return stack * 128 + suit * 16 + rank;
}
constexpr int GetSuit(CardValue value) {
    return (value & MASKSUIT) >> 4;
}
constexpr int GetRank(CardValue value) {
    return value & MASKRANK;
}
constexpr int GetStack(CardValue value) {
    return (value & MASKSTACK) >> 7;
}
constexpr CardValue RemoveStack(CardValue value) {
    return value & REMOVESTACK;
}

}  // namespace GinVodiUtil

/// A card unpacked, with the wild rank that it is judged by.
struct GinVodiData {
    enum eSuitType { Joker, Club, Diamond, Spade, Heart };

    /// For records that are given no wild rank: tools, and faces that nobody judges. At a table the round hands over
    /// its own (IGameData::MakeCard), so it doesn't matter when a card was made.
    static inline int mDefalutJokerV = 0;

    static constexpr std::array<const char*, 5> mSuitStrs{"Jokers", "Clubs", "Diamonds", "Spades", "Hearts"};
    static constexpr std::array<const char*, 5> mSymbolStrs{"Jokers", "♣", "♦", "♠", "♥"};
    static constexpr std::array<const char*, 14> mRankStrs{"0", "A", "2", "3",  "4", "5", "6",
                                                           "7", "8", "9", "10", "J", "Q", "K"};

    int mJoker = 0;
    CardValue mValue = 0;
    int mSuit = 0;
    int mRank = 0;
    int mStack = 0;
    CardValue mValueNoStack = 0;

    GinVodiData() = default;
    explicit GinVodiData(CardValue value, int joker = -1)
        : mJoker(joker < 0 ? mDefalutJokerV : joker),
          mValue(value),
          mSuit(GinVodiUtil::GetSuit(value)),
          mRank(GinVodiUtil::GetRank(value)),
          mStack(GinVodiUtil::GetStack(value)),
          mValueNoStack(GinVodiUtil::RemoveStack(value)) {}

    /// One record a value, with the wild rank of its first request.
    static const GinVodiData& GetUniqueGinVodiData(CardValue value);
    /// The path of a card's face; empty, and logged, when there is none.
    static std::string GetPokerPath(int suit, int rank);
    /// The face itself, or none.
    static std::shared_ptr<const Sprite> GetPokerSprite(int suit, int rank);

    bool IsJoker() const { return mSuit == Joker || mRank == mJoker; }
    bool IsPureJoker() const { return mSuit == Joker; }
    /// What the card costs in 13-card rummy when it is left over.
    int GetPoint() const;
    std::string ToString() const;

    /// The same card, whatever wild rank each was read with.
    friend bool operator==(const GinVodiData& a, const GinVodiData& b) { return a.mValue == b.mValue; }
};

using CardList = std::vector<GinVodiData>;
using CardSpan = std::span<const GinVodiData>;

namespace GinVodiUtil {

/// The card of a suit given by its `eSuitType` name or number; none, and logged, for any other word.
std::optional<GinVodiData> GetVodiData(std::string_view suitName, int rank, int stack);

}  // namespace GinVodiUtil

/// The 13-card game's hand after a pick; no hand of the 10-card game is larger.
inline constexpr int kMaxGinHand = 14;

/// Whether these can be (part of) a hand of the 13- or the 10-card game; logs what is wrong. Hands come from servers,
/// and the rules index by rank. Other games have other cards, so this is asked of hands, never of a card.
bool IsGinHand(std::span<const CardValue> cards);
bool IsGinHand(CardSpan cards);

}  // namespace cr

template <>
struct std::hash<cr::GinVodiData> {
    size_t operator()(const cr::GinVodiData& card) const { return std::hash<cr::CardValue>()(card.mValue); }
};
