// What a frame costs in which nothing happens: the game in its lobby, without a server, beside the bare
// engine. Drawing is left out: there is a benchmark of its own for that.
#include <benchmark/benchmark.h>

#include "app/QuillonApp.h"
#include "engine/Config.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "tests/TestPaths.h"

namespace {

void frames(benchmark::State& state) {
    for (auto _ : state)
        engine::Director::get().step(1.0f / 60, false);
}

void bareFrame(benchmark::State& state) {
    frames(state);
}

void idleFrame(benchmark::State& state) {
    engine::Files::get().setPackageRoot(std::string(testpaths::kBinaries) + "/package");
    engine::Files::get().setWritablePath(testpaths::kOutput);
    engine::Config::get().load();
    engine::Config::get().set("ConsoleLogMode", "0");
    engine::Config::get().set("FileLogMode", "0");
    QuillonApp app;
    if (!app.applicationDidFinishLaunching()) {
        state.SkipWithError("the game does not start");
        return;
    }
    SetActiveProcedure(Procedure::Lobby);
    for (int i = 0; i < 100; ++i)
        engine::Director::get().step(1.0f / 60, false);
    frames(state);
    app.Destroy();
}

BENCHMARK(bareFrame);
BENCHMARK(idleFrame)->Unit(benchmark::kMicrosecond);

}  // namespace
