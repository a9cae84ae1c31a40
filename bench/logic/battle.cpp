// A battle of 10, 20, 40 and 80 fighters without drawing: half a minute of frames, in which everybody fights
// by himself and nobody dies. Tells the median and the longest frame, in time of the processor, and how often
// a frame asks for memory. The label is made of where everybody stands at the end: it changes when fights go
// another way.
#include <benchmark/benchmark.h>
#include <malloc.h>

#include <cstdlib>
#include <ctime>
#include <new>

#include "engine/Clock.h"
#include "engine/Loading.h"
#include "engine/Log.h"
#include "tests/logic/Melee.h"

namespace {

size_t s_allocations = 0;

}  // namespace

void* operator new(size_t size, const std::nothrow_t&) noexcept {
    ++s_allocations;
    return std::malloc(size > 0 ? size : 1);
}
void* operator new(size_t size) {
    if (void* memory = operator new(size, std::nothrow)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace {

// Of this thread: whatever else runs on the machine doesn't count.
double microseconds() {
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e6 + double(time.tv_nsec) / 1e3;
}

// So that no frame waits for the system to give it fresh pages.
void keepMemoryReady() {
    constexpr size_t kEnough = 256 << 20;
    mallopt(M_MMAP_THRESHOLD, 1 << 30);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
    void* memory = std::malloc(kEnough);
    benchmark::DoNotOptimize(std::memset(memory, 1, kEnough));
    std::free(memory);
}

void battle(benchmark::State& state) {
    keepMemoryReady();
    constexpr int kFrames = 900;
    for (auto _ : state) {
        Melee battle(int(state.range(0)));
        engine::setLogSink(nullptr);
        battle.player.setDrawing(false);
        engine::Files::get().gather();  // by now the game has long done so
        engine::Clock::setReal();       // and a worker brings the pictures
        engine::letPicturesFollow();
        battle.frames(60);  // they meet, and everything has been loaded
        std::vector<double> times;
        std::vector<size_t> allocations;
        for (int i = 0; i < kFrames; ++i) {
            const size_t before = s_allocations;
            const double start = microseconds();
            battle.frames();
            times.push_back(microseconds() - start);
            allocations.push_back(s_allocations - before);
        }
        std::sort(times.begin(), times.end());
        std::sort(allocations.begin(), allocations.end());
        double sum = 0;
        for (double one : times)
            sum += one;
        state.SetIterationTime(sum / kFrames / 1e6);
        state.counters["median us"] = times[kFrames / 2];
        state.counters["longest us"] = times.back();
        state.counters["allocations"] = double(allocations[kFrames / 2]);
        state.SetLabel(battle.whereTheyStand());
    }
}
BENCHMARK(battle)
    ->ArgName("fighters")
    ->Arg(10)
    ->Arg(20)
    ->Arg(40)
    ->Arg(80)
    ->Iterations(1)
    ->UseManualTime()
    ->Unit(benchmark::kMicrosecond);

}  // namespace
