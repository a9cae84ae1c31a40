// A list of 1,000 rows that scrolls, and a label that changes, each beside a loop that does only what must be
// done.

#include <benchmark/benchmark.h>

#include "engine/Button.h"
#include "engine/Director.h"
#include "engine/ListView.h"

using namespace engine;

namespace {

constexpr float kRowHeight = 60;
// 480 / 60 gives the eight rows; while the list stands between two rows, a ninth is partly
// visible.
const Size kView(400, 480);  // eight rows

// Two pictures, three texts and a button, as in a ranking.
Widget* makeRow(int number) {
    Panel* row = Panel::create();
    row->setContentSize({kView.width, kRowHeight});
    row->setBackgroundColor({40, 40, 60, 255});
    Panel* icon = Panel::create();
    icon->setContentSize({50, 50});
    icon->setBackgroundColor({200, 180, 40, 255});
    row->addChild(icon);
    for (int i = 0; i < 3; ++i) {
        Text* text = Text::create("Player " + std::to_string(number));
        text->setPosition(100 + 90 * float(i), 30);
        row->addChild(text);
    }
    Button* button = Button::create();
    button->setContentSize({60, 30});
    button->setTitle("Look");
    button->setPosition(360, 30);
    row->addChild(button);
    return row;
}

void drawFrame(Node* scene) {
    Renderer& renderer = Director::get().renderer();
    renderer.beginFrame({0, 0, 1136, 640}, {1136, 640}, {0, 0, 0, 1});
    scene->visit(renderer);
    renderer.endFrame();
}

// The same number of quads as the visible rows have, moved and written.
void bareQuads(benchmark::State& state) {
    // Nine rows, each with 2 pictures, 3 texts of 8 letters ("Player 7") and the 4 letters of
    // "Look": 9 * 30 = 270 quads, or 1,080 vertices.
    constexpr int kQuads = 9 * (2 + 3 * 8 + 4);
    std::vector<Rect> places(kQuads, Rect(10, 20, 12, 16));
    std::vector<Vertex> vertices(kQuads * 4);
    Transform world;
    for (auto _ : state) {
        // The shift grows in every round, so the corners have to be calculated anew each time.
        world.ty += 0.5f;
        Vertex* vertex = vertices.data();
        for (const Rect& place : places) {
            for (Vec2 corner : {Vec2(place.x, place.y), Vec2(place.right(), place.y),
                                Vec2(place.x, place.top()), Vec2(place.right(), place.top())}) {
                Vec2 point = world.apply(corner);
                *vertex++ = {point.x, point.y, 0, 0, {}};
            }
        }
        benchmark::DoNotOptimize(vertices.data());
        benchmark::ClobberMemory();
    }
}
BENCHMARK(bareQuads)->Unit(benchmark::kMicrosecond);

void scrolledList(benchmark::State& state) {
    Ref<Node> scene = Node::create();
    Director::get().runScene(scene);
    ListView* list = ListView::create();
    list->setContentSize(kView);
    scene->addChild(list);
    for (int i = 0; i < int(state.range(0)); ++i)
        list->pushBackItem(makeRow(i));
    // The size of the inner part is read below, so the rows must have been laid out by then.
    list->refresh();
    drainPool();
    // The inner position at which the list's other end is in view. Ten rows of 60 without gaps are
    // 600 high, which gives -600 + 480 = -120.
    float lowest = -list->getInnerSize().height + kView.height;
    for (auto _ : state) {
        // Moves 7 units per frame towards 0 and jumps back to the lowest place on reaching it, so
        // the scrolling lasts for any number of iterations.
        Vec2 place = list->getInnerPosition() + Vec2(0, 7);
        list->setInnerPosition(place.y < 0 ? place : Vec2(0, lowest));
        Director::get().scheduler().update(1.0f / 60);
        drawFrame(scene);
    }
    // The director outlives this function: it has to let go of the scene here, or the next
    // benchmark would begin with this list still in place.
    Director::get().runScene(nullptr);
    drainPool();
}
BENCHMARK(scrolledList)->Arg(10)->Arg(1000)->Unit(benchmark::kMicrosecond);

// Looks up the letters' widths and writes where they stand.
void bareLabel(benchmark::State& state) {
    // One width for each ASCII code. The text holds digits alone, codes 48 to 57, so the index
    // stays within the table.
    std::vector<float> advances(128, 12);
    std::vector<Glyph> glyphs;
    // Starting at a million keeps the text at seven digits for the next nine million rounds, so
    // each round has the same amount of work.
    int number = 1000000;
    for (auto _ : state) {
        std::string text = std::to_string(++number);
        // clear() keeps the memory, so after the first rounds no allocation for the glyphs is
        // measured.
        glyphs.clear();
        float x = 0;
        for (char letter : text) {
            glyphs.push_back({nullptr, {0, 0, 0.1f, 0.1f}, {x, 0, 10, 20}});
            x += advances[size_t(letter)];
        }
        benchmark::DoNotOptimize(glyphs.data());
        benchmark::DoNotOptimize(x);
    }
}
BENCHMARK(bareLabel)->Unit(benchmark::kNanosecond);

void changedLabel(benchmark::State& state) {
    Ref<Text> text = Text::create();
    int number = 1000000;
    for (auto _ : state) {
        // The number differs every time, so the label never receives the text it already has.
        // Reading the size afterwards includes any layout that is put off until someone asks.
        text->setString(std::to_string(++number));
        benchmark::DoNotOptimize(text->getContentSize());
    }
}
BENCHMARK(changedLabel)->Unit(benchmark::kNanosecond);

}  // namespace
