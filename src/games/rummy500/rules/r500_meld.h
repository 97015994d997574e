#pragma once
#include <array>
#include <optional>
#include <span>
#include <vector>

#include "rummy/cards/strategy_util.h"

/// The melds of Rummy 500: one pack with two jokers, aces below the two. A joker on the table carries the card that it
/// stands for. The server judges with these same rules.
namespace cr {

enum class eLinkedType { eNone, eRun, eSet };

using R500Cards = std::vector<CardValue>;

/// Whether it is a card of the pack, with or without another one on its back. Cards come from servers.
bool IsR500Card(CardValue card);

/// What a player wants to lay down.
struct RummySeleData {
    explicit RummySeleData(std::span<const CardValue> cards);
    R500Cards GetDatas() const;  ///< the normal cards, then the jokers

    R500Cards mNormals, mJokers;
};

/// How a selection goes together, alone or with a meld on the table. Good for that selection only.
struct R500Fit {
    static constexpr size_t kMostPlaces = 3;

    eLinkedType type = eLinkedType::eNone;  ///< none: it does not
    int suit = 0, rank = 0;                 ///< of the run, of the set
    std::vector<int> gaps;                  ///< ranks that only jokers can fill
    int min = 0, max = 0;                   ///< of the whole run

    explicit operator bool() const { return type != eLinkedType::eNone; }
    /// The cards that the spare jokers would stand for: from all of them below the run to all above it. An empty list
    /// is no choice.
    std::array<R500Cards, kMostPlaces> GetPlaces(const RummySeleData& cards) const;
    /// Gives the jokers their cards: of this place, and of the gaps.
    void Stamp(RummySeleData& cards, const R500Cards& place) const;
};

/// What lies together on the table.
class R500Meld {
public:
    /// None: these are no meld.
    static std::optional<R500Meld> Read(R500Cards cards);

    eLinkedType GetType() const { return mType; }
    int GetSuit() const { return mSuit; }
    const R500Cards& GetInfo() const { return mCards; }  ///< a run from its lowest card on

    R500Fit Connect(const RummySeleData& cards) const;
    static R500Fit ConnectNew(const RummySeleData& cards);

private:
    eLinkedType mType = eLinkedType::eNone;
    int mSuit = 0, mRank = 0;
    R500Cards mCards;
    strategyUtil::RankArray mRanks{};
};

/// The melds by their places on the table; an empty one is free.
using R500Melds = std::vector<std::optional<R500Meld>>;

}  // namespace cr
