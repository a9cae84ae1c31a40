// A layout of 300 widgets: loaded in both formats, a name found in it, a label changed. Each stands beside a
// loop that does only what must be done.

#include <benchmark/benchmark.h>
#include <rapidjson/document.h>

#include "bench/LargeLayout.h"
#include "engine/Director.h"
#include "engine/Files.h"
#include "engine/Find.h"
#include "engine/Layout.h"
#include "engine/Text.h"

using namespace engine;

namespace {

// The game finds its font in the package.
const bool kHasFont = [] {
    // The initializer runs with the other globals of this file, ahead of the BENCHMARK
    // registrations below, so the font is set before any of these loops starts.
    Files::get().setPackageRoot("/usr/share/fonts/truetype/dejavu");
    Director::get().setDefaultFont("DejaVuSans.ttf", 20);
    return true;
}();

// The least that a loader can do: read the values and make an object with a name for each widget.
struct BareWidget {
    std::string name;
    Vec2 position;
    Size size;
    // Each widget owns its children, so dropping the root frees the whole tree.
    std::vector<std::unique_ptr<BareWidget>> children;
};

// Calls itself for each child, parents before children. A member that is absent leaves the field
// at its default.
std::unique_ptr<BareWidget> makeBare(const rapidjson::Value& json) {
    auto widget = std::make_unique<BareWidget>();
    // RapidJSON asserts when operator[] is given a name that isn't there, so HasMember has to come
    // first.
    if (json.HasMember("name")) widget->name = json["name"].GetString();
    if (json.HasMember("position"))
        widget->position = {json["position"][0].GetFloat(), json["position"][1].GetFloat()};
    if (json.HasMember("size")) widget->size = {json["size"][0].GetFloat(), json["size"][1].GetFloat()};
    if (json.HasMember("children"))
        for (const auto& child : json["children"].GetArray())
            widget->children.push_back(makeBare(child));
    return widget;
}

std::unique_ptr<BareWidget> loadBare(const std::string& text) {
    rapidjson::Document document;
    document.Parse(text.data(), text.size());
    // The names are copied into std::string, so the tree stays valid after the document is gone.
    return makeBare(document["root"]);
}

void bareLoad(benchmark::State& state) {
    std::string text = makeLargeLayout();
    for (auto _ : state)
        benchmark::DoNotOptimize(loadBare(text));
}
BENCHMARK(bareLoad)->Unit(benchmark::kMicrosecond);

void load(benchmark::State& state) {
    std::string bytes = makeLargeLayout();
    // Converted once, before the clock runs: 0 loads the text, 1 the binary form of the same
    // layout.
    if (state.range(0)) bytes = layout::toBinary(bytes, "bench");
    for (auto _ : state) {
        if (!layout::loadFromBytes(bytes, "bench")) state.SkipWithError("damaged");
        drainPool();
    }
}
BENCHMARK(load)->ArgName("binary")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

// Depth first, a widget before its children. The first match ends the search; null means that the
// name is nowhere below. The pointer is good only as long as the tree.
const BareWidget* findBare(const BareWidget* widget, const std::string& name) {
    if (widget->name == name) return widget;
    for (const auto& child : widget->children)
        if (const BareWidget* found = findBare(child.get(), name)) return found;
    return nullptr;
}

void bareFind(benchmark::State& state) {
    auto root = loadBare(makeLargeLayout());
    for (auto _ : state)
        benchmark::DoNotOptimize(findBare(root.get(), "count_49"));
}
BENCHMARK(bareFind);

void findName(benchmark::State& state) {
    Ref<Widget> root = layout::loadFromBytes(makeLargeLayout(), "bench");
    for (auto _ : state)
        benchmark::DoNotOptimize(findNode(root, "count_49"));
}
BENCHMARK(findName);

void bareChange(benchmark::State& state) {
    std::string text;
    int value = 100000;
    for (auto _ : state) {
        // Counting up first makes each text differ from the one before: 100001, then 100002.
        text = std::to_string(++value);
        benchmark::DoNotOptimize(text.data());
    }
}
BENCHMARK(bareChange);

void changeLabel(benchmark::State& state) {
    Ref<Widget> root = layout::loadFromBytes(makeLargeLayout(), "bench");
    Text* label = find<Text>(root, "count_49");
    // The same start as in bareChange, so both make equally long texts, and the label never gets
    // the text that it already shows.
    int value = 100000;
    for (auto _ : state)
        label->setString(std::to_string(++value));
}
BENCHMARK(changeLabel);

}  // namespace
