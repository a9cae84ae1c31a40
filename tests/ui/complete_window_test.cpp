#include <GLES2/gl2.h>
#include <SDL.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include <thread>

#include "engine/Actions.h"
#include "engine/Clock.h"
#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/Loading.h"
#include "engine/Texture2D.h"
#include "tests/ui/SmallGame.h"

using namespace engine;

namespace {

constexpr int kShowCard = 1001;

// What was on the screen, frame by frame: the colours of two places.
std::vector<std::string> g_shown;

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
    for (int i = 0; i < size * size; ++i)
        pixels.insert(pixels.end(), {color.r, color.g, uint8_t(i * 7 % 50), 255});
    ASSERT_TRUE(writePng(path, size, size, pixels));
}

}  // namespace

// Takes the place of the library's own: here a frame comes onto the screen.
extern "C" void SDL_GL_SwapWindow(SDL_Window* window) {
    static auto* const swap = reinterpret_cast<void (*)(SDL_Window*)>(dlsym(RTLD_NEXT, "SDL_GL_SwapWindow"));
    g_shown.push_back({colorAt(100, 100), colorAt(600, 300)});
    swap(window);
}

TEST(CompleteWindow, IsNeverSeenWithoutItsPictures) {
    ASSERT_TRUE(Director::get().openView("test"));
    {
        SmallGame game("complete");
        writePicture(game.package.folder + "/red.png", 200, {255, 0, 0, 255});
        writePicture(game.package.folder + "/green.png", 400, {0, 255, 0, 255});
        game.layout("CardWindow", R"({"root": {"class": "Panel", "size": [1136, 640], "children": [
            {"class": "ImageView", "name": "frame", "position": [100, 100]},
            {"class": "ImageView", "name": "picture", "position": [700, 300]}]}})");
        game.add<CardWindow>();
        game.start();
        const Ref<Texture2D> known = TextureCache::get().load("red.png");
        Clock::setReal();
        letPicturesFollow();
        g_shown.clear();
        game.frames(3);
        UISystem::PushEvent(kShowCard);
        EXPECT_TRUE(game.isVisible("frame"));  // at once for everybody but the player's eyes
        for (int i = 0; i < 100 && (g_shown.empty() || g_shown.back() != "rg"); ++i) {
            game.frames();
            std::this_thread::sleep_for(std::chrono::milliseconds(33));
        }
        letPicturesFollow(false);
    }
    Director::get().closeView();
    ASSERT_FALSE(g_shown.empty());
    EXPECT_EQ(g_shown.back(), "rg");
    EXPECT_EQ(std::count(g_shown.begin(), g_shown.end(), "r."), 0);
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
        SDL_HideWindow(window);
        auto* layer = ColorLayer::create({255, 0, 0, 255}, 1136, 640);
        Director::get().getScene()->addChild(layer);
        EXPECT_EQ(drawn(), 0u);
        SDL_ShowWindow(window);
        EXPECT_EQ(drawn(), 1u);
        EXPECT_EQ(g_shown.back(), "rr");
        layer->runAction(moveBy(1, {5, 0}));
        EXPECT_EQ(drawn(), 5u);
    }
    Director::get().closeView();
}
