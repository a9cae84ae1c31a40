// 10,000 running actions, each beside a loop that does only what must be done.

#include <benchmark/benchmark.h>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Node.h"

using namespace engine;

namespace {

constexpr int kCount = 10000;
constexpr float kFrame = 1.0f / 60;

// The least state that a linear move needs: the position is from + way * elapsed / duration.
struct Mover {
    Vec2 from;
    Vec2 way;
    double elapsed;
    float duration;
    Vec2 position;
};

void bareLoop(benchmark::State& state) {
    // At 60 frames a second a duration of 1e6 seconds lasts 60 million frames, so no move ends
    // while it is measured.
    std::vector<Mover> movers(kCount, {{3, 4}, {500, 300}, 0, 1e6f, {}});
    for (auto _ : state) {
        for (Mover& mover : movers) {
            mover.elapsed += kFrame;
            mover.position = mover.from + mover.way * float(mover.elapsed / mover.duration);
        }
        // Nobody reads the positions; these two calls keep the compiler from dropping the writes.
        benchmark::DoNotOptimize(movers.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(bareLoop)->Unit(benchmark::kMicrosecond);

// Calls makeAction once for each node, so that no two nodes share an action. The references in
// nodes keep them alive past drainPool and through the measurement.
void run(benchmark::State& state, const std::function<Action*()>& makeAction) {
    std::vector<Ref<Node>> nodes;
    for (int i = 0; i < kCount; ++i) {
        nodes.emplace_back(Node::create());
        // Set by hand, because these nodes are in no scene.
        nodes.back()->setRunning(true);
        nodes.back()->runAction(makeAction());
    }
    drainPool();
    for (auto _ : state)
        Director::get().scheduler().update(kFrame);
}

void moves(benchmark::State& state) {
    run(state, [] { return moveBy(1e6f, {500, 300}); });
}
BENCHMARK(moves)->Unit(benchmark::kMicrosecond);

void easedMovesInSequences(benchmark::State& state) {
    // The delay of 0 takes no time, so what is measured is the eased move inside its sequence.
    run(state, [] { return sequence({delay(0), easeSineInOut(moveBy(1e6f, {500, 300}))}); });
}
BENCHMARK(easedMovesInSequences)->Unit(benchmark::kMicrosecond);

void bobbingForEver(benchmark::State& state) {
    // Up and down take 1.6 seconds, about 96 frames, so this one includes the ends and restarts of
    // moves.
    run(state, [] { return repeatForever(sequence({moveBy(0.8f, {0, 6}), moveBy(0.8f, {0, -6})})); });
}
BENCHMARK(bobbingForEver)->Unit(benchmark::kMicrosecond);

// Nodes with an update but no action, for the cost of the scheduler's calls alone.
void updates(benchmark::State& state) {
    std::vector<Ref<Node>> nodes;
    for (int i = 0; i < kCount; ++i) {
        nodes.emplace_back(Node::create());
        nodes.back()->setRunning(true);
        nodes.back()->scheduleUpdate();
    }
    for (auto _ : state)
        Director::get().scheduler().update(kFrame);
}
BENCHMARK(updates)->Unit(benchmark::kMicrosecond);

}  // namespace
