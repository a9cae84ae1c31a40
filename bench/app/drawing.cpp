// How many calls the graphics card gets for a frame of the town, of the hero window and of a battle of 40
// fighters, and how long such a frame takes with everything drawn.
#include <benchmark/benchmark.h>

#include "engine/Config.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "sample/play/OwnServer.h"
#include "sample/play/Session.h"
#include "tests/TestPaths.h"
#include "tests/logic/Melee.h"

namespace {

// Without a graphics card the system draws in software. On one thread, others' work blurs the result less.
const int kOneThread = setenv("LP_NUM_THREADS", "0", 0);

template <class Frame>
void measure(benchmark::State& state, Frame frame) {
    for (auto _ : state)
        frame();
    state.counters["draw calls"] = engine::Director::get().renderer().getDrawCalls();
    state.counters["quads"] = engine::Director::get().renderer().getQuads();
}

// Where a player is after the script.
void measureGame(benchmark::State& state, const std::string& script) {
    engine::setLogSink(nullptr);
    const std::string folder = std::string(testpaths::kSource) + "/tests/play/";
    const std::string device = std::string(testpaths::kOutput) + "/device/";
    const std::string file = device + "way.txt";
    engine::Files::removeTree(device);  // a new one
    engine::Files::makeFolder(device);
    engine::Files::get().setWritablePath(device);
    engine::Files::get().alsoReadFrom(folder);
    engine::Files::write(file, script);
    engine::Driver player;
    player.setDrawing(false);
    Session session(player, std::string(testpaths::kBinaries) + "/package/");
    engine::Config::get().set("ConsoleLogMode", "0");  // only figures go to the standard output
    if (!session.start()) return state.SkipWithError("the game does not start");
    OwnServer server(std::string(testpaths::kSource) + "/sample/server/");
    PlayScript way(player, {folder + "states", folder + "replies", testpaths::kOutput}, &server);
    if (!way.run(file)) return state.SkipWithError(way.failure().c_str());
    player.setDrawing(true);
    measure(state, [&] { player.frames(); });
}

void town(benchmark::State& state) {
    measureGame(state, "start town\n");
}
BENCHMARK(town)->Unit(benchmark::kMillisecond)->Iterations(60);

void heroWindow(benchmark::State& state) {
    measureGame(state, "start town\ntap lobby/herobag\nsee herobag/prop/name\nwait 1\n");
}
BENCHMARK(heroWindow)->Unit(benchmark::kMillisecond)->Iterations(60);

// The most calls of all frames count: effects come and go.
void battle(benchmark::State& state) {
    engine::Director::get().openView("bench");
    Melee battle(40);
    engine::setLogSink(nullptr);
    battle.player.setDrawing(false);
    battle.frames(150);
    battle.player.setDrawing(true);
    int most = 0;
    double sum = 0;
    for (auto _ : state) {
        battle.frames();
        const int calls = engine::Director::get().renderer().getDrawCalls();
        most = std::max(most, calls);
        sum += calls;
    }
    state.counters["draw calls"] = sum / double(state.iterations());
    state.counters["at most"] = most;
}
BENCHMARK(battle)->Unit(benchmark::kMillisecond)->Iterations(300);

}  // namespace
