/*
 * Turns short texts into card values and back, so that tests can state hands and compare results
 * as strings. Row does the parsing and Hand makes records of its values; the InText and
 * GroupsInText functions write values, records and groups in the same spelling.
 */
#pragma once
#include <sstream>

#include "cards/card_value.h"
#include "engine/testing.h"

/// For tests: "5h 10s * Ac" is a row of cards, * a printed joker. The second 5h in a row is the second deck's.
namespace cr {

// A letter's place is its suit number, so h gives 4.
inline constexpr std::string_view kSuitLetters = "*cdsh";

inline std::vector<CardValue> Row(const std::string& text) {
    std::vector<CardValue> row;
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        const int suit = static_cast<int>(kSuitLetters.find(word.back()));
        word.pop_back();
        int rank = 1;
        while (suit && GinVodiData::mRankStrs[rank] != word) ++rank;
        // The first 5h is 4 * 16 + 5 = 69; a second one finds 69 taken and becomes 197.
        CardValue card = GinVodiUtil::SuitRank2Value(suit, rank);
        while (std::ranges::count(row, card)) card += 128;
        row.push_back(card);
    }
    return row;
}

inline CardList Hand(const std::string& text, int wild = -1) {
    CardList hand;
    for (CardValue value : Row(text)) hand.emplace_back(value, wild);
    return hand;
}

// The pack is lost here: 69 and 197 both read 5h. A negative value stands for no card.
inline std::string InText(CardValue value) {
    if (value < 0) return "-";
    const int suit = GinVodiUtil::GetSuit(value);
    return (suit ? GinVodiData::mRankStrs[GinVodiUtil::GetRank(value)] : "") + std::string(1, kSuitLetters[suit]);
}

template <class Cards>
std::string InText(const Cards& cards) {
    std::string text;
    for (const auto& card : cards) {
        if (!text.empty()) text += ' ';
        if constexpr (std::is_same_v<std::decay_t<decltype(card)>, GinVodiData>)
            text += InText(card.mValue);
        else
            text += InText(CardValue{card});
    }
    return text;
}

template <class Groups>
std::string GroupsInText(const Groups& groups) {
    std::string text;
    for (const auto& group : groups) text += (text.empty() ? "" : " | ") + InText(group);
    return text;
}

/// Sets the round's wild rank for one test.
struct WildRank {
    explicit WildRank(int rank) { GinVodiData::mDefalutJokerV = rank; }
    // Goes back to 0, not to the rank set before.
    ~WildRank() { GinVodiData::mDefalutJokerV = 0; }
};

}  // namespace cr
