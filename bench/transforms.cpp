// The world transforms of 10,000 nodes that move and turn in every frame, beside the bare calculation.

#include <benchmark/benchmark.h>

#include "engine/Director.h"
#include "engine/Node.h"

using namespace engine;

namespace {

// Both benchmarks work through this many items per iteration, so their times can be compared
// directly.
constexpr int kCount = 10000;

struct Placed {
    Vec2 position;
    float rotation;
    Transform world;
};

void bareLoop(benchmark::State& state) {
    std::vector<Placed> all(kCount);
    const Transform parent{1.5f, 0, 0, 1.5f, 10, 20};
    float time = 0;
    for (auto _ : state) {
        // Time moves on in every round, so no position or angle equals that of the frame before
        // and no earlier result can be reused.
        time += 1;
        for (int i = 0; i < kCount; ++i) {
            Placed& one = all[i];
            one.position = {time + i, time};
            one.rotation = time + i;
            // The factor is pi / 180, from degrees to the radians that std::sin expects: 90
            // becomes about 1.5708.
            float sine = std::sin(one.rotation * 0.0174533f);
            float cosine = std::cos(one.rotation * 0.0174533f);
            one.world = parent * Transform{cosine, -sine, sine, cosine, one.position.x, one.position.y};
        }
        // Nothing reads the results afterwards. These two calls make the compiler treat the array
        // as used and memory as changed, otherwise it could drop the loop's work.
        benchmark::DoNotOptimize(all.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(bareLoop)->Unit(benchmark::kMicrosecond);

void nodes(benchmark::State& state) {
    Ref<Node> parent = Node::create();
    parent->setScale(1.5f);
    std::vector<Node*> all;
    for (int i = 0; i < kCount; ++i) {
        all.push_back(Node::create());
        all.back()->setContentSize({64, 64});
        all.back()->setAnchorPoint({0.5f, 0.5f});
        parent->addChild(all.back());
    }
    // This comes after every node has been added: the plain pointers in the list own nothing and
    // rely on the parent, which the Ref holds for the whole run.
    drainPool();
    Renderer& renderer = Director::get().renderer();
    float time = 0;
    for (auto _ : state) {
        time += 1;
        for (int i = 0; i < kCount; ++i) {
            all[i]->setPosition({time + i, time});
            all[i]->setRotation(time + i);
        }
        // As drawing does it: in order, asking every node.
        parent->visit(renderer);
        for (Node* node : all)
            benchmark::DoNotOptimize(node->getWorldTransform());
    }
}
BENCHMARK(nodes)->Unit(benchmark::kMicrosecond);

}  // namespace
