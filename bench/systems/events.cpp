#include <benchmark/benchmark.h>

#include "systems/EventSystem.h"

// How many events a second can be pushed, beside the least that delivering one can cost: a direct call with
// parameters of its own.

namespace {

size_t received = 0;

void handler(int, const std::string&, EventParams& params) {
    received += params.size();
}

void directCall(benchmark::State& state) {
    const std::string tag = "HeroWindow";
    for (auto _ : state) {
        for (int i = 0; i < state.range(0); ++i) {
            EventParams params{_to_event_param_(7)};
            handler(146, tag, params);
        }
    }
    benchmark::DoNotOptimize(received);
    state.SetItemsProcessed(state.iterations());
}

void push(benchmark::State& state) {
    EventSystem events;
    for (int id = 1; id <= 600; ++id)
        events.RegisterEventHandler(id, handler, "HeroWindow");
    for (int i = 1; i < state.range(0); ++i)
        events.RegisterEventHandler(146, handler, "HeroWindow");
    for (auto _ : state)
        events.PushEvent(146, _to_event_param_(7));
    benchmark::DoNotOptimize(received);
    state.SetItemsProcessed(state.iterations());
}

void pushDelayed(benchmark::State& state) {
    EventSystem events;
    events.RegisterEventHandler(146, handler, "HeroWindow");
    for (auto _ : state) {
        events.PushEvent2(146, _to_event_param_(7));
        events.Tick();
    }
    state.SetItemsProcessed(state.iterations());
}

}  // namespace

// The number is that of the event's handlers.
BENCHMARK(directCall)->Arg(1)->Arg(10);
BENCHMARK(push)->Arg(1)->Arg(10);
BENCHMARK(pushDelayed);
