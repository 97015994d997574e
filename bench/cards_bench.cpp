#include <benchmark/benchmark.h>

#include "cards/cards_in_text.h"
#include "rummy/cards/hand_groups.h"

namespace cr {
namespace {

// Hands that keep the search busy: many anchors, many jokers, nothing to find.
const char* const kHands[] = {
    "4h 5h 6h 8c 9c 10c Qs Qd Qh 2d 2c 2s 2h",
    "3h 4h 5h 5h 5h 6h 7h 8h 8h 8h 9h 10h 4s",
    "* 7h * Ah * 7d * 9s * 7c Kd * 7s",
    "Ah Kh Jd 9c 8s 6d 4c 2s Qc 10d 5s 3h Kd",
};

/// What runs at every change of a 13-card hand. It may take 20 microseconds.
void GroupHand(benchmark::State& state) {
    WildRank seven(7);
    const CardList hand = Hand(kHands[state.range(0)]);
    GinJokerInfinite rules;
    GinVodiGroups groups(true, 0);
    for (auto _ : state) {
        rules.GetCardsGroups(hand);
        groups.SetGroupData(hand, rules.GetGroupInfo(), false);
        groups.CalcResult();
        benchmark::DoNotOptimize(groups.InvalidNum());
    }
}
BENCHMARK(GroupHand)->DenseRange(0, std::size(kHands) - 1)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace cr
