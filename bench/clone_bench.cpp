#include <benchmark/benchmark.h>

#include "engine/engine.h"
#include "engine/widgets.h"

// A copy of a view of 200 nodes, beside the same view made piece by piece. The copy may take a millisecond.

namespace cr {
namespace {

/// 20 rows with a button, a picture and eight texts each; with the view, 201 nodes.
Node* MakeView(Node* parent) {
    Node* view = Node::CreateRect("view", parent);
    for (int i = 0; i < 20; ++i) {
        Node* row = Node::CreateRect("row", view);
        row->Add<Image>();
        row->Add<Button>();
        Node::CreateRect("picture", row)->Add<Image>();
        for (int j = 0; j < 8; ++j) Node::CreateRect("text", row)->Add<Text>()->SetText("Table");
    }
    return view;
}

template <class F>
void Measure(benchmark::State& state, F make) {
    Engine engine;
    Node* original = MakeView(engine.GetPrototypes());
    for (auto _ : state) {
        Node* view = make(original);
        state.PauseTiming();
        view->Destroy();
        engine.Frame(.03);
        state.ResumeTiming();
    }
}

void Clone200(benchmark::State& state) {
    Measure(state, [](Node* original) { return original->Clone(); });
}
BENCHMARK(Clone200)->Unit(benchmark::kMicrosecond);

void PieceByPiece200(benchmark::State& state) {
    Measure(state, [](Node*) { return MakeView(nullptr); });
}
BENCHMARK(PieceByPiece200)->Unit(benchmark::kMicrosecond);

}  // namespace
}  // namespace cr
