#pragma once
#include <random>

#include "cards/card_value.h"

namespace cr {

/// Whole packs shuffled together, by default those of the 13-card game: two, each with its two printed jokers.
std::vector<CardValue> ShuffledPacks(std::mt19937_64& random, int packs = 2, int jokers = 2);

}  // namespace cr
