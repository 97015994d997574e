#pragma once
#include <compare>
#include <map>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "rummy/cards/strategy_util.h"

/// The melds of Malay rummy: two packs, aces below the two or above the king. A joker on the table carries the card
/// that it stands for. The server judges with these same rules.
namespace cr {

using MalayCards = std::vector<CardValue>;

enum class eMalayRyTabGroupEnum { eSequence, eSet, eNull };

/// Whether it is a card of the packs, with or without another one on its back. Cards come from servers.
bool IsMalayCard(CardValue card);

/// The same for the same cards, in any order and whatever their jokers stand for.
struct TabItemUniID {
    explicit TabItemUniID(std::span<const CardValue> cards = {});
    auto operator<=>(const TabItemUniID&) const = default;

    uint64_t mOneCode = 0, mTwoCode = 0;  ///< cards of the first pack, and of others
    uint64_t mJokerCode = 0;
};

/// What lies together on the table, or could. A sequence runs from its lowest card to its highest.
class MalayRyTableItem {
public:
    MalayRyTableItem() = default;
    /// Cards that a server calls a meld: a set when all have one rank, else a sequence.
    MalayRyTableItem(MalayCards cards, int index, std::string role = {});

    const MalayCards& GetDatas() const { return mCards; }
    int GetEleCount() const { return static_cast<int>(mCards.size()); }
    int GetGroupIndex() const { return mIndex; }
    const std::string& GetRoleID() const {
        return mRole;
    }  ///< who laid the last of it; empty: it is no more than an idea
    eMalayRyTabGroupEnum GetGroupType() const { return mType; }
    const TabItemUniID& GetUniqueKey() const { return mKey; }
    int GetEleSuit() const;  ///< of a sequence; -1 without cards
    int GetEleRank() const;  ///< of a set; -1 without cards

protected:
    MalayRyTableItem(MalayCards cards, int index, std::string role, eMalayRyTabGroupEnum type);

private:
    MalayCards mCards;
    int mIndex = -1;
    std::string mRole;
    eMalayRyTabGroupEnum mType = eMalayRyTabGroupEnum::eNull;
    TabItemUniID mKey;
};

struct MalayRySequence : MalayRyTableItem {
    MalayRySequence(MalayCards cards, int index, std::string role = {})
        : MalayRyTableItem(std::move(cards), index, std::move(role), eMalayRyTabGroupEnum::eSequence) {}
};

struct MalayRySet : MalayRyTableItem {
    MalayRySet(MalayCards cards, int index, std::string role = {})
        : MalayRyTableItem(std::move(cards), index, std::move(role), eMalayRyTabGroupEnum::eSet) {}
};

/// The melds by their places on the table.
using MalayTable = std::map<int, MalayRyTableItem>;

constexpr int kMostMalayMelds = 24, kLongestMalaySequence = 13;

/// Where a new meld goes; kMostMalayMelds: the table is full.
int GetNewGroupIndex(const MalayTable& table);

/// What is sent to bring a meld into being: the cards that it has more than what lies in its place. They keep what
/// their jokers stand for.
struct MalayStick {
    MalayStick(const MalayTable& table, const MalayRyTableItem& meld);

    MalayCards cards;
    bool isLeft = false;  ///< they go before the first card
};

}  // namespace cr
