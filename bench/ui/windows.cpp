// A window of 300 widgets opened and closed, beside making and dropping the same widgets; a frame in which
// five such windows are open and nothing happens; an effect file shown again and again.

#include <benchmark/benchmark.h>

#include "bench/LargeLayout.h"
#include "engine/Director.h"
#include "engine/EffectFile.h"
#include "engine/Files.h"
#include "engine/Layout.h"
#include "tests/ui/SmallGame.h"
#include "ui/AnimationEx.h"

using namespace engine;

namespace {

constexpr int kShow = 1001, kClose = 1002;

template <int number>
struct Rows : IWindow {
    Rows() : IWindow("Rows" + std::to_string(number)) {
        handle({{kShow + 10 * number, Opens}, {kClose + 10 * number, WhileOpen, [this] { Destroy(); }}});
    }
    void onLoad() override {
        for (int i = 0; i < 50; ++i)
            part("row_" + std::to_string(i)).bindClick("take", [] {});
    }
};

struct Game : SmallGame {
    Game() : SmallGame("bench") {
        setLogSink(nullptr);
        player.setDrawing(false);
        Files::get().setSearchPaths({"/usr/share/fonts/truetype/dejavu/"});
        Director::get().setDefaultFont("DejaVuSans.ttf", 20);
        for (int i = 0; i < 5; ++i)
            layout("Rows" + std::to_string(i), makeLargeLayout());
        add<Rows<0>>();
        add<Rows<1>>();
        add<Rows<2>>();
        add<Rows<3>>();
        add<Rows<4>>();
        package.table("effect", {"1\t3\t-1\tflash.effect\t1\t0\tflash"});
        package.file("ql_resource/effect/image/flash.effect", makeEffect());
        start();
    }

    // Ten parts that grow and fade for a second.
    static std::string makeEffect() {
        EffectFile effect;
        effect.sequences = {{1, "play", 0, -1, {}, {}}};
        effect.autoPlayId = 0;
        effect.root.className = "Node";
        for (int i = 0; i < 10; ++i) {
            EffectFile::Part part;
            part.className = "Sprite";
            EffectFile::Track growth{0, "scale", EffectType::Scale, {}};
            growth.keys = {{0, 0, 0, {{0, 0}, {}}}, {1, 0, 0, {{1, 1}, {}}}};
            EffectFile::Track fade{0, "opacity", EffectType::Byte, {}};
            fade.keys = {{0, 0, 0, {{255}, {}}}, {1, 0, 0, {{0}, {}}}};
            part.tracks = {growth, fade};
            effect.root.children.push_back(part);
        }
        return effect.write();
    }
};

void bareWidgets(benchmark::State& state) {
    Game game;
    std::string text = makeLargeLayout();
    for (auto _ : state) {
        Ref<Widget> root = layout::loadFromBytes(text, "bench");
        Director::get().getScene()->addChild(root);
        root->removeFromParent();
        root = nullptr;
        drainPool();
    }
}
BENCHMARK(bareWidgets)->Unit(benchmark::kMicrosecond);

void openAndClose(benchmark::State& state) {
    Game game;
    for (auto _ : state) {
        UISystem::PushEvent(kShow);
        UISystem::PushEvent(kClose);
        drainPool();
    }
}
BENCHMARK(openAndClose)->Unit(benchmark::kMicrosecond);

void idleFrame(benchmark::State& state) {
    Game game;
    for (int i = 0; i < int(state.range(0)); ++i)
        UISystem::PushEvent(kShow + 10 * i);
    game.frames(60);
    for (auto _ : state)
        game.frames();
}
BENCHMARK(idleFrame)->ArgName("windows")->Arg(0)->Arg(5)->Unit(benchmark::kMicrosecond);

// The same with everything drawn. The rows lie on top of each other: most of the time goes into their pixels.
void drawnFrame(benchmark::State& state) {
    if (!Director::get().openView("bench")) return state.SkipWithError("no drawing context");
    {
        Game game;
        for (int i = 0; i < int(state.range(0)); ++i)
            UISystem::PushEvent(kShow + 10 * i);
        game.player.setDrawing(true);
        game.frames(60);
        for (auto _ : state)
            game.frames();
        state.counters["draw calls"] = Director::get().renderer().getDrawCalls();
    }
    Director::get().closeView();
}
BENCHMARK(drawnFrame)->ArgName("windows")->Arg(0)->Arg(5)->Unit(benchmark::kMicrosecond);

// A second of a fight: each of its 60 frames shows one or two effects, which leave by themselves.
void hundredEffects(benchmark::State& state) {
    Game game;
    Node* scene = Director::get().getScene();
    for (auto _ : state)
        for (int i = 0; i < 100; ++i) {
            if (!CreateEffectBodyEx(1, scene, 0, {100, 100}, false, true)) state.SkipWithError("no effect");
            if (i % 5 < 3) game.player.frames();
        }
}
BENCHMARK(hundredEffects)->Unit(benchmark::kMillisecond);

}  // namespace
