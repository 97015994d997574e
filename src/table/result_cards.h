#pragma once
#include <vector>

#include "cards/card_value.h"
#include "engine/text.h"

namespace cr {

/// Cards in a row of a result: small, side by side, each coming a moment after the one before, and in two lines where
/// one would hide their ranks; then the badge with what they count, which keeps its width free at the right. Returns
/// the seconds until all of it lies there.
float LayResultCards(Node* area, Node* badge, const std::vector<CardValue>& cards);

/// The headline of a round's result, gold for who has won it; otherwise: the key of what the others read.
void ShowRoundTitle(Text* title, bool hasWon, std::string_view otherwise);

}  // namespace cr
