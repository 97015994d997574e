#include "rummy/cards/sort_hand.h"

namespace cr {
namespace {

int GetPoints(CardSpan hand) {
    GinJokerInfinite rules;
    rules.GetCardsGroups(hand);
    GinVodiGroups groups(true, 0);
    groups.SetGroupData(hand, rules.GetGroupInfo(), false);
    groups.CalcResult();
    return groups.InvalidNum();
}

}  // namespace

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
    return GetPoints(sorted) <= GetPoints(given) ? sorted : given;
}

}  // namespace cr
