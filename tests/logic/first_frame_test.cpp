#include <GLES2/gl2.h>
#include <SDL.h>
#include <dlfcn.h>

#include <thread>

#include "Battlefield.h"
#include "engine/Clock.h"
#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/Loading.h"
#include "engine/View.h"

namespace {

// What was on the screen, frame by frame: r where the picture before the battle is seen, . where nothing is,
// b for the battle; first in the sky, then on the ground.
std::vector<std::string> g_shown;

char seenAt(int y) {
    uint8_t pixel[4] = {};
    glReadPixels(30, y, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, pixel);
    if (pixel[0] == 255 && pixel[1] == 0) return 'r';
    return pixel[0] + pixel[1] + pixel[2] == 0 ? '.' : 'b';
}

struct WatchedBattle : Battlefield {
    void TestBody() override {}
    void framesUntil(const std::string& seen) {
        for (int i = 0; i < 100 && (g_shown.empty() || g_shown.back() != seen); ++i) {
            frames();
            std::this_thread::sleep_for(std::chrono::milliseconds(33));
        }
        EXPECT_EQ(g_shown.back(), seen);
    }
};

}  // namespace

// Takes the place of the library's own: here a frame comes onto the screen.
extern "C" void SDL_GL_SwapWindow(SDL_Window* window) {
    static auto* const swap = reinterpret_cast<void (*)(SDL_Window*)>(dlsym(RTLD_NEXT, "SDL_GL_SwapWindow"));
    g_shown.push_back({seenAt(600), seenAt(60)});
    swap(window);
}

// While a worker reads its pictures the player sees what was there before, and then all of it.
TEST(FirstFrame, OfABattleShowsAllOfIt) {
    ASSERT_TRUE(engine::Director::get().openView("test"));
    {
        WatchedBattle battle;
        engine::Director::get().getScene()->addChild(engine::ColorLayer::create({255, 0, 0, 255}, 1136, 640),
                                                     -1);
        engine::Clock::setReal();
        engine::letPicturesFollow();
        battle.framesUntil("rr");
        g_shown.clear();
        battle.begin();
        battle.framesUntil("bb");
        EXPECT_EQ(g_shown.front(), "bb");

        // All pictures have to be read again.
        ASSERT_TRUE(engine::Director::get().getView()->renewContext());
        g_shown.clear();
        battle.scenes.Tick();
        battle.framesUntil("bb");
        EXPECT_EQ(g_shown.front(), "bb");
        engine::letPicturesFollow(false);
    }
    engine::Director::get().closeView();
}
