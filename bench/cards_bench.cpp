#include <benchmark/benchmark.h>

#include <chrono>

#include "cards/cards_in_text.h"
#include "games/rummy500/rules/r500_hints.h"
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

/// Nothing lies on the table yet, and the player has both jokers. Hints may take 2 ms of a frame.
struct R500Table {
    R500Cards hand{1, 2}, pile;
    R500Melds melds;
    R500Table() {
        for (int suit = 1; suit <= 4; ++suit)
            for (int rank = 1; rank <= 13; ++rank)
                (rank % 2 ? hand : pile).push_back(GinVodiUtil::SuitRank2Value(suit, rank));
    }
};

void R500Hints(benchmark::State& state) {
    const R500Table table;
    for (auto _ : state) benchmark::DoNotOptimize(FindHints(table.hand, table.melds));
}
BENCHMARK(R500Hints)->Unit(benchmark::kMillisecond);

/// The slowest of the steps, of which each frame does one.
void R500PileStep(benchmark::State& state) {
    const R500Table table;
    for (auto _ : state) {
        R500PileSearch search(table.hand, table.pile, table.melds);
        double slowest = 0;
        for (bool goesOn = true; goesOn;) {
            const auto begin = std::chrono::steady_clock::now();
            goesOn = search.Step();
            slowest =
                std::max(slowest, std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count());
        }
        state.SetIterationTime(slowest);
    }
}
BENCHMARK(R500PileStep)->UseManualTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace cr
