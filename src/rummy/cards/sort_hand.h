#pragma once
#include "rummy/cards/hand_groups.h"

namespace cr {

/// The melds of a 13-card hand first, as they lie; then what is left over, by value.
CardList SortHand(const GinVodiGroups& hand);

}  // namespace cr
