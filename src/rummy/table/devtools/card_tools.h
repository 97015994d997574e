#pragma once
#include <vector>

#include "cards/card_value.h"
#include "engine/node.h"

// To put on any node of a canvas while working on cards. They answer in the log.

namespace cr {

class CardOperator;
class TextField;

/// A hand to try things with.
struct SaveDataX {
    int joker = 0;
    std::vector<CardValue> mCard;
};

struct TestInitCard : Component {
    SaveDataX mData;
};

/// Groups a typed hand as the table would: "joker:5 cards:1:A 1:2 1:3 4:10", each card by its suit and rank.
class NewGroupTest : public Component {
public:
    void OnCreate() override;

private:
    void Group();
    Ref<TextField> mField;
};

/// Cards to their values, and a value back to its card.
class GenerateCardOrgData : public Component {
public:
    struct Card {
        int stack = 0, suit = 0, rank = 0;
    };
    std::vector<Card> handCards, strickCards;
    CardValue codeCard = 0;
    void OnCreate() override;

private:
    void Generate();
    void RevertCards();
};

/// Another way to show a tap in the hand: the card grows, and its neighbours a little. None of the hand: the first.
void UpdateScaleFactorWhenClick(const CardOperator* card);

}  // namespace cr
