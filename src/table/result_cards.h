#pragma once
#include <vector>

#include "cards/card_value.h"
#include "engine/node.h"

namespace cr {

/// Cards in a row of a result: small, side by side, each coming a moment after the one before; then the badge with
/// what they count, which keeps its width free at the right. Returns the seconds until all of it lies there.
float LayResultCards(Node* area, Node* badge, const std::vector<CardValue>& cards);

}  // namespace cr
