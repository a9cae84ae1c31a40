/*
 * Checks what really reaches the screen, frame by frame. The SDL_GL_SwapWindow defined here runs
 * when a frame is presented, reads two pixels and appends them to g_shown as a string of two
 * letters. The tests clear g_shown, run frames, then look for colours that must not have appeared
 * or count the swaps. The view must be open first, since the pixels come from its GL context.
 */
#include <GLES2/gl2.h>
#include <SDL.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/Actions.h"
#include "engine/Clock.h"
#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/EffectFile.h"
#include "engine/Loading.h"
#include "engine/Texture2D.h"
#include "tests/ui/SmallGame.h"
#include "ui/AnimationEx.h"

using namespace engine;

namespace {

constexpr int kShowCard = 1001;
constexpr int kLight = 1;

// What was on the screen, frame by frame: the colours of two places.
std::vector<std::string> g_shown;

// A channel counts above 200, red before green. Blue is not looked at, so a blue place gives a dot
// like a black one.
char colorAt(int x, int y) {
    uint8_t pixel[4] = {};
    glReadPixels(x, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    return pixel[0] > 200 ? 'r' : pixel[1] > 200 ? 'g' : '.';
}

// A frame that the player knows, and a picture in it that has never been seen.
struct CardWindow : IWindow {
    CardWindow() : IWindow("CardWindow") { handle({{kShowCard, Opens}}); }
    void onLoad() override {
        setImage("frame", "red.png");
        setImage("picture", "green.png");
    }
};

void writePicture(const std::string& path, int size, Color4B color) {
    std::vector<uint8_t> pixels;
    // Blue runs 0, 7, 14 up to 49, then 6 and so on. The pixels differ, yet colorAt still reads
    // plain red or green.
    for (int i = 0; i < size * size; ++i)
        pixels.insert(pixels.end(), {color.r, color.g, uint8_t(i * 7 % 50), 255});
    ASSERT_TRUE(writePng(path, size, size, pixels));
}

std::string makeLight() {
    EffectFile effect;
    effect.sequences = {{0.5f, "play", 0, -1, {}, {}}};
    effect.autoPlayId = 0;
    effect.root.className = "Sprite";
    effect.root.properties = {{"picture", EffectType::Texture, 0, {{}, {"light.png"}}}};
    return effect.write();
}

// As a player sees them, while a worker reads the pictures.
void framesUntil(SmallGame& game, const std::string& colors) {
    // Stops at the first match, or gives up after 100 rounds, at least 3.3 seconds. The sleep
    // gives the worker real time.
    for (int i = 0; i < 100 && (g_shown.empty() || g_shown.back() != colors); ++i) {
        game.frames();
        std::this_thread::sleep_for(std::chrono::milliseconds(33));
    }
    ASSERT_FALSE(g_shown.empty());
    EXPECT_EQ(g_shown.back(), colors);
}

}  // namespace

// Takes the place of the library's own: here a frame comes onto the screen.
extern "C" void SDL_GL_SwapWindow(SDL_Window* window) {
    // RTLD_NEXT finds the library's function behind this one. A call by name would come back here
    // without end.
    static auto* const swap = reinterpret_cast<void (*)(SDL_Window*)>(dlsym(RTLD_NEXT, "SDL_GL_SwapWindow"));
    // Read before the swap, which leaves the back buffer undefined. The two letters make one
    // string, such as "rg".
    g_shown.push_back({colorAt(100, 100), colorAt(600, 300)});
    swap(window);
}

TEST(CompleteWindow, IsNeverSeenWithoutItsPictures) {
    ASSERT_TRUE(Director::get().openView("test"));
    {
        // The block destroys the game before closeView takes the view away.
        SmallGame game("complete");
        writePicture(game.package.folder + "/red.png", 200, {255, 0, 0, 255});
        writePicture(game.package.folder + "/green.png", 400, {0, 255, 0, 255});
        game.layout("CardWindow", R"({"root": {"class": "Panel", "size": [1136, 640], "children": [
            {"class": "ImageView", "name": "frame", "position": [100, 100]},
            {"class": "ImageView", "name": "picture", "position": [700, 300]}]}})");
        game.package.file("ql_resource/effect/image/light.effect", makeLight());
        writePicture(game.package.folder + "/ql_resource/effect/image/light.png", 300, {0, 255, 0, 255});
        game.package.table("effect", {std::to_string(kLight) + "\t3\t-1\tlight.effect\t1\t1\tlight"});
        game.add<CardWindow>();
        game.start();
        // Loaded and held before the window opens, so red.png is known while green.png is still to
        // be read.
        const Ref<Texture2D> known = TextureCache::get().load("red.png");
        Clock::setReal();
        letPicturesFollow();
        g_shown.clear();
        game.frames(3);
        UISystem::PushEvent(kShowCard);
        EXPECT_TRUE(game.isVisible("frame"));  // at once for everybody but the player's eyes
        framesUntil(game, "rg");
        // "r." would be the frame on the screen without its picture.
        EXPECT_EQ(std::count(g_shown.begin(), g_shown.end(), "r."), 0);

        // A second later an effect takes the place of a picture.
        game.wait(1);
        Node* frame = game.player.findVisible("frame");
        ASSERT_TRUE(frame);
        frame->setVisible(false);
        ASSERT_TRUE(CreateEffectNode(kLight, 0, frame->getParent(), frame->getPosition()));
        framesUntil(game, "gg");
        // The screen has to go from "rg" straight to "gg". A ".g" between them would be the red
        // frame gone with the light not yet there.
        EXPECT_EQ(std::count(g_shown.begin(), g_shown.end(), ".g"), 0);
        letPicturesFollow(false);
    }
    Director::get().closeView();
}

TEST(Screen, OnlyWhatIsNewAndCanBeSeenIsDrawn) {
    ASSERT_TRUE(Director::get().openView("test"));
    {
        Driver player;
        SDL_Window* window = SDL_GL_GetCurrentWindow();
        const auto drawn = [&] {
            g_shown.clear();
            player.frames(5);
            return g_shown.size();
        };
        EXPECT_EQ(drawn(), 1u);
        EXPECT_EQ(drawn(), 0u);
        // A change made while the window is hidden costs no swap, but it is drawn once when the
        // window shows again.
        SDL_HideWindow(window);
        auto* layer = ColorLayer::create({255, 0, 0, 255}, 1136, 640);
        Director::get().getScene()->addChild(layer);
        EXPECT_EQ(drawn(), 0u);
        SDL_ShowWindow(window);
        EXPECT_EQ(drawn(), 1u);
        EXPECT_EQ(g_shown.back(), "rr");
        // The move lasts longer than five frames, so each of them has something new.
        layer->runAction(moveBy(1, {5, 0}));
        EXPECT_EQ(drawn(), 5u);
    }
    Director::get().closeView();
}
