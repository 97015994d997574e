/*
 * Times one frame of 200 endless yoyo tweens against a loop that works out a single eased factor
 * and sets the 200 positions itself. The tween side also adds up the allocations of its timed
 * frames and reports an error unless there are none.
 */
#include <benchmark/benchmark.h>

#include <vector>

#include "engine/count_new.h"
#include "engine/engine.h"
#include "engine/tween.h"

// 200 moving nodes, beside the same nodes moved by a plain loop.

namespace cr {
namespace {

constexpr int kCount = 200;

std::vector<Node*> MakeNodes() {
    std::vector<Node*> nodes;
    for (int i = 0; i < kCount; ++i) nodes.push_back(Node::Create("n"));
    return nodes;
}

void Tweens200(benchmark::State& state) {
    Engine engine;
    for (Node* n : MakeNodes()) MoveLocalTo(n, {1, 2, 3}, 1).SetLoops(-1, eLoop::eYoyo);
    // Sixty frames of 1/30 s make two seconds, one whole way there and back of the one-second
    // yoyo, before anything is counted.
    for (int i = 0; i < 60; ++i) engine.GetTweens().Frame(1 / 30.f, 1 / 30.f);
    int allocations = 0;
    for (auto _ : state) allocations += CountNew([&] { engine.GetTweens().Frame(1 / 30.f, 1 / 30.f); });
    state.counters["allocations"] = allocations;
    if (allocations) state.SkipWithError("a steady frame took memory");
}
BENCHMARK(Tweens200);

void PlainLoop200(benchmark::State& state) {
    Engine engine;
    auto nodes = MakeNodes();
    float time = 0;
    for (auto _ : state) {
        time += 1 / 30.f;
        const float t = Ease(eEase::eOutQuad, std::abs(std::fmod(time, 2.f) - 1));
        for (Node* n : nodes) n->SetLocalPosition(Vec3(1, 2, 3) * t);
    }
}
BENCHMARK(PlainLoop200);

}  // namespace
}  // namespace cr
