#include "rummy/cards/sort_hand.h"

namespace cr {

CardList SortHand(const GinVodiGroups& hand) {
    CardList given, sorted, others;
    for (const GinVodiGroup& group : hand.GetGroups()) {
        CardList& to = group.isValid() ? sorted : others;
        to.insert(to.end(), group.mPokes.begin(), group.mPokes.end());
        given.insert(given.end(), group.mPokes.begin(), group.mPokes.end());
    }
    std::ranges::stable_sort(others, {}, &GinVodiData::mValueNoStack);
    sorted.insert(sorted.end(), others.begin(), others.end());
    // Side by side, melds with many jokers can take cards from each other: no hand gets dearer by being sorted.
    return GinVodiGroups::AsHeld(sorted).InvalidNum() <= GinVodiGroups::AsHeld(given).InvalidNum() ? sorted : given;
}

}  // namespace cr
