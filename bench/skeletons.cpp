// 200 figures of 30 bones, each beside a loop that does only what must be done: every bone is turned by its
// two nearest keys, placed in its parent, and carries one picture.

#include <benchmark/benchmark.h>

#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/Renderer.h"
#include "engine/Skeleton.h"
#include "tests/TestPaths.h"

using namespace engine;

namespace {

constexpr int kFigures = 200;
constexpr int kBones = 30;
constexpr float kFrame = 1.0f / 60;

int parentOf(int bone) {
    // Bones 6, 12, 18 and 24 hang on bone 0, the others on the one before: 7 on 6, 8 on 7. A
    // parent has a smaller number than its child, so one pass upwards meets parents first. Bone 0
    // would get itself, so callers treat it apart.
    return bone % 6 == 0 ? 0 : bone - 1;  // limbs of six bones
}

struct BareBone {
    Vec2 at;
    // The two angles, in radians, between which the bone swings.
    float from, to;
    Vec2 corners[4];
};

void bareLoop(benchmark::State& state) {
    std::vector<BareBone> bones(kBones, {{0, 20}, -0.4f, 0.5f, {{-8, -8}, {8, -8}, {-8, 8}, {8, 8}}});
    std::vector<Transform> world(kBones);
    // 200 * 30 * 4 = 24,000 vertices, allocated before the clock runs. The pointer below walks
    // through all of them in each turn.
    std::vector<Vertex> vertices(size_t(kFigures) * kBones * 4);
    float time = 0;
    for (auto _ : state) {
        time += kFrame;
        // The part of the current second that has passed: 2.25 gives 0.25, so the movement starts
        // anew every second.
        float share = time - std::floor(time);
        Vertex* vertex = vertices.data();
        for (int figure = 0; figure < kFigures; ++figure) {
            Transform place;
            place.tx = float(figure);
            for (int i = 0; i < kBones; ++i) {
                const BareBone& bone = bones[size_t(i)];
                // With -0.4, 0.5 and a share of 0.25 the angle is -0.4 + 0.9 * 0.25 = -0.175.
                float angle = bone.from + (bone.to - bone.from) * share;
                float cosine = std::cos(angle), sine = std::sin(angle);
                Transform local{cosine, sine, -sine, cosine, bone.at.x, bone.at.y};
                // The array is used again for each figure. The parent's entry already belongs to
                // this figure, because it was written earlier in the same pass.
                world[size_t(i)] = (i == 0 ? place : world[size_t(parentOf(i))]) * local;
                for (Vec2 corner : bone.corners) {
                    Vec2 at = world[size_t(i)].apply(corner);
                    *vertex++ = {at.x, at.y, 0, 0, {}};
                }
            }
        }
        benchmark::DoNotOptimize(vertices.data());
        // The compiler must assume that the memory is read here, so it can't leave out the writes.
        benchmark::ClobberMemory();
    }
}
BENCHMARK(bareLoop)->Unit(benchmark::kMicrosecond);

// Writes a picture, an atlas and a skeleton into the output folder, then loads them. The files
// must be there before the two load calls at the end.
SkeletonData* makeData() {
    std::string folder = std::string(testpaths::kOutput) + "/bench/";
    Files::makeFolder(folder);
    Files::get().alsoReadFrom(folder);
    writePng(folder + "figure.png", 32, 32, std::vector<uint8_t>(32 * 32 * 4, 255));
    Files::write(folder + "figure.atlas",
                 "<plist><dict><key>frames</key><dict><key>part</key><string>0 0 16 "
                 "16</string></dict></dict></plist>");
    std::string bones, parts, pictures, keys;
    for (int i = 0; i < kBones; ++i) {
        // An empty comma for the first entry keeps the JSON lists valid.
        std::string name = "\"" + std::to_string(i) + "\"", comma = i > 0 ? "," : "";
        // Bone 0 gets no parent, since parentOf would name the bone itself.
        bones += comma + "{\"name\":" + name + ",\"at\":[0,20]" +
                 (i > 0 ? ",\"parent\":\"" + std::to_string(parentOf(i)) + "\"" : "") + "}";
        parts += comma + "{\"name\":" + name + ",\"bone\":" + name + "}";
        pictures += comma + name + ":{\"picture\":\"part\"}";
        // The last key equals the first, so the repeated animation has no jump at its end.
        keys += comma + name + ":{\"rotation\":[[0,-20],[0.25,30],[0.5,-20],[0.75,30],[1,-20]]}";
    }
    Files::write(folder + "figure.json", "{\"bones\":[" + bones + "],\"parts\":[" + parts +
                                             "],\"skins\":{\"s\":{" + pictures +
                                             "}},\"animations\":{\"run\":{\"bones\":{" + keys + "}}}}");
    return SkeletonData::load(folder + "figure.json", SkeletonAtlas::load(folder + "figure.atlas"));
}

void figures(benchmark::State& state) {
    Director& director = Director::get();
    Ref<Node> scene = Node::create();
    // One set of data serves all figures.
    Ref<SkeletonData> data = makeData();
    for (int i = 0; i < kFigures; ++i) {
        Skeleton* figure = Skeleton::create(data.get());
        figure->setPosition(float(i * 5), 100);
        figure->setAnimation(0, "run", true);
        scene->addChild(figure);
    }
    director.runScene(scene);
    // Comes after the scene has been handed over, so that the figures have an owner when the pool
    // lets go of them.
    drainPool();
    bool draws = state.range(0) != 0;
    for (auto _ : state)
        director.step(kFrame, draws);
    // Takes the scene away from the Director, so the next benchmark doesn't carry these figures
    // along.
    director.runScene(nullptr);
}
BENCHMARK(figures)->ArgName("drawn")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
