// A battle of 10, 20, 40 and 80 fighters without drawing: half a minute of frames, in which everybody fights
// by himself and nobody dies. Tells the median and the longest frame and how often a frame asks for memory.
// The label is made of where everybody stands at the end: it changes when fights go another way.
#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdlib>
#include <new>

#include "engine/Log.h"
#include "tests/logic/Battlefield.h"

namespace {

size_t s_allocations = 0;

}  // namespace

void* operator new(size_t size) {
    ++s_allocations;
    if (void* memory = std::malloc(size > 0 ? size : 1)) return memory;
    throw std::bad_alloc();
}
void operator delete(void* memory) noexcept {
    std::free(memory);
}
void operator delete(void* memory, size_t) noexcept {
    std::free(memory);
}

namespace {

struct Battle : Battlefield {
    void TestBody() override {}

    explicit Battle(int fighters) {
        engine::setLogSink(nullptr);
        player.setDrawing(false);
        begin();
        const int heroes[] = {1010, 1020, 1030, 1040, 1050, 1060, 1070, 1080};
        const int monsters[] = {8008, 8010, 1010203, 1010301};
        for (int i = 0; i < fighters; ++i) {
            const float y = 90 + 20 * float(i / 2 % 9);
            const float far = 30 * float(i / 2 % 7);
            add(i % 2 == 0 ? hero(heroes[i / 2 % 8], 500 - far, y)
                           : monster(monsters[i / 2 % 4], 600 + far, y));
        }
        objects.SetIsAuto_MoveAndFight(true, eAutoFighterMode_All);
        fight();
    }
    void add(FighterObject* fighter) {
        fighter->m_Prop.m_nHp = fighter->m_Prop.m_nMaxHp = 100000000;
        everybody.emplace_back(fighter);
    }
    std::string whereTheyStand() const {
        uint64_t hash = 14695981039346656037u;
        const auto mix = [&hash](int64_t value) { hash = (hash ^ uint64_t(value)) * 1099511628211u; };
        for (const auto& one : everybody) {
            mix(int64_t(one->getPositionX() * 100));
            mix(int64_t(one->getPositionY() * 100));
            mix(one->m_Prop.m_nHp);
        }
        char text[17];
        std::snprintf(text, sizeof text, "%016llx", static_cast<unsigned long long>(hash));
        return text;
    }
    std::vector<engine::Ref<FighterObject>> everybody;
};

void battle(benchmark::State& state) {
    using Clock = std::chrono::steady_clock;
    constexpr int kFrames = 900;
    for (auto _ : state) {
        Battle battle(int(state.range(0)));
        battle.frames(60);  // they meet, and everything has been loaded
        std::vector<double> microseconds;
        std::vector<size_t> allocations;
        for (int i = 0; i < kFrames; ++i) {
            const size_t before = s_allocations;
            const auto start = Clock::now();
            battle.frames();
            microseconds.push_back(std::chrono::duration<double, std::micro>(Clock::now() - start).count());
            allocations.push_back(s_allocations - before);
        }
        std::sort(microseconds.begin(), microseconds.end());
        std::sort(allocations.begin(), allocations.end());
        double sum = 0;
        for (double one : microseconds)
            sum += one;
        state.SetIterationTime(sum / kFrames / 1e6);
        state.counters["median us"] = microseconds[kFrames / 2];
        state.counters["longest us"] = microseconds.back();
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
