/*
 * Runs whole frames of the engine and checks what comes out, in which order, how fast and with
 * what step length. Tests drive frames through a Driver or the Director's own loop, and several
 * write the calls they receive into one string that is compared as a whole. The ViewTest fixture
 * opens a view first and puts SDL events into SDL's queue, which the next frames() or run() picks
 * up. Director::get() is shared state, so a test that stops the animation or opens a view has to
 * undo that. A loop started with run() needs an end() from inside it or an SDL_QUIT to come back.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <SDL.h>

#include <chrono>
#include <thread>

#include "engine/Director.h"
#include "engine/DrawNodes.h"
#include "engine/Driver.h"
#include "engine/Input.h"
#include "engine/Node.h"
#include "engine/ScrollView.h"
#include "engine/View.h"
#include "tests/TestPaths.h"

using namespace engine;

namespace {

// Each callback adds one word with a trailing space, so a whole frame can be compared as one
// string. tick writes its word before it calls ticking, which puts whatever the handler causes
// after it. An unset ticking has to be tested for, because calling an empty std::function throws.
struct Recorder : Application {
    bool applicationDidFinishLaunching() override {
        said += "launched ";
        return true;
    }
    void applicationDidEnterBackground() override { said += "background "; }
    void applicationWillEnterForeground() override { said += "foreground "; }
    void applicationPaused() override { said += "paused "; }
    void applicationResumed() override { said += "resumed "; }
    void surfaceCreated() override { said += "surface "; }
    void tick(float dt) override {
        said += "tick ";
        if (ticking) ticking(dt);
    }
    std::string said;
    std::function<void(float)> ticking;
};

// Writes down when its frame's parts come.
struct Witness : Node {
    // Keeps a reference and no copy, so the string must outlive the node: even the destructor
    // writes to it.
    explicit Witness(std::string& said) : said(said) {}
    ~Witness() override { said += "deleted "; }
    void update(float) override { said += "update "; }
    void draw(Renderer&) override { said += "draw "; }
    std::string& said;
};

}  // namespace

TEST(DirectorTest, AFrameHasItsOrder) {
    Recorder app;
    // Constructing an Application is enough to make it the current one.
    EXPECT_EQ(Application::get_instance(), &app);
    Driver driver;
    Director& director = Director::get();
    auto* witness = new Witness(app.said);
    keepUntilFrameEnd(witness);
    witness->scheduleUpdate();
    TouchListener* listener = TouchListener::create();
    listener->all = [&](TouchPhase, const std::vector<Touch>&) { app.said += "touch "; };
    witness->addTouchListener(listener);
    director.getScene()->addChild(witness);

    driver.frames();
    EXPECT_EQ(app.said, "update draw ") << "no tick before the running flag is set";
    app.said.clear();
    app.setRunningFlag(true);
    // The press is handled at the start of the next frame: touches first, then updates, then the
    // application's tick, then drawing.
    driver.press({1, 1});
    driver.frames();
    EXPECT_EQ(app.said, "touch update tick draw ");

    app.said.clear();
    // A paused director still draws but neither updates nor ticks. A stopped animation, further
    // down, yields nothing at all in five frames.
    director.pause();
    driver.frames();
    EXPECT_EQ(app.said, "draw ");
    director.resume();
    director.stopAnimation();
    app.said.clear();
    driver.frames(5);
    EXPECT_EQ(app.said, "");
    director.startAnimation();

    // Ticks come before drawing, so a node removed here is missing from this frame's picture, and
    // it is deleted before frames() returns.
    app.ticking = [&](float) { witness->removeFromParent(); };
    driver.frames();
    EXPECT_EQ(app.said, "update tick deleted ");
}

// Sixty ticks at 1/60 s should last about a second, although the fifth alone sleeps 25 ms, longer
// than the 16.7 ms of a frame. If the first tick comes at once, 59 waits remain, 0.983 s, which
// the lower bound of 0.97 allows. The summed dt must agree with the wall clock to 0.2 s.
TEST(DirectorTest, TheLoopKeepsItsPace) {
    struct App : Recorder {
        void tick(float dt) override {
            time += dt;
            if (++ticks == 5) std::this_thread::sleep_for(std::chrono::milliseconds(25));  // a late frame
            if (ticks == 60) Director::get().end();
        }
        int ticks = 0;
        double time = 0;
    } app;
    app.setRunningFlag(true);
    Director& director = Director::get();
    director.setFrameInterval(1.0f / 60);
    EXPECT_GT(director.getFrameRate(), 0);
    auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(app.run(), 0);
    double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    // Generous above: the machine may be busy.
    EXPECT_GT(seconds, 0.97);
    EXPECT_LT(seconds, 5);
    EXPECT_NEAR(app.time, seconds, 0.2);
    EXPECT_GT(director.getFrameRate(), 10);
    EXPECT_LT(director.getFrameRate(), 70);
}

// Drawing for 50 ms takes three frame lengths, so steps must outnumber pictures at least two to
// one: 20 steps allow 10 pictures at most. Steps of 30 ms are themselves longer than a frame, and
// there 20 of them must still bring 15 pictures.
TEST(DirectorTest, OnlyDrawingIsMadeUpFor) {
    struct Slow : Node {
        void update(float) override { std::this_thread::sleep_for(std::chrono::milliseconds(stepping)); }
        void draw(Renderer&) override {
            ++pictures;
            std::this_thread::sleep_for(std::chrono::milliseconds(drawing));
        }
        int stepping = 0, drawing = 0, pictures = 0;
    };
    Recorder app;
    app.setRunningFlag(true);
    Driver driver;
    Director& director = Director::get();
    director.setFrameInterval(1.0f / 60);
    auto* slow = new Slow;
    keepUntilFrameEnd(slow);
    director.getScene()->addChild(slow);
    slow->scheduleUpdate();
    int steps = 0;
    // dt stays at 1/60 however late the frame is. steps is not reset between the runs; the test
    // for multiples of 20 ends the first run at step 20 and the second at step 40.
    app.ticking = [&](float dt) {
        EXPECT_FLOAT_EQ(dt, 1.0f / 60);
        if (++steps % 20 == 0) director.end();
    };
    slow->drawing = 50;
    director.run();
    EXPECT_GE(steps, 2 * slow->pictures);

    slow->drawing = 0;
    slow->stepping = 30;
    slow->pictures = 0;
    director.run();
    EXPECT_GE(slow->pictures, 15) << "a game with slow steps is still seen to move";
}

// A finger moves by the clock, 800 points a second, whatever drawing takes.
TEST(DirectorTest, SlowDrawingWeakensNoFling) {
    // The place depends on the time since the node was made, not on how many updates got through:
    // after 0.15 s y is 50 + 800 * 0.15 = 170. The finger stops at 290 after 0.3 s and lifts, and
    // the loop goes on past 0.6 s to give the list time to glide.
    struct Finger : Node {
        void update(float) override {
            const auto passed = std::chrono::steady_clock::now() - start;
            const float seconds = std::chrono::duration<float>(passed).count();
            TouchDispatcher& touches = Director::get().touches();
            const Vec2 place(300, 50 + 800 * std::min(seconds, 0.3f));
            if (seconds < 0.3f) return touches.moved(0, place);
            touches.ended(0, place);
            if (seconds > 0.6f) Director::get().end();
        }
        void draw(Renderer&) override { std::this_thread::sleep_for(std::chrono::milliseconds(50)); }
        std::chrono::steady_clock::time_point start = std::chrono::steady_clock::now();
    };
    Driver driver;
    Director& director = Director::get();
    director.setFrameInterval(1.0f / 60);
    ScrollView* list = ScrollView::create();
    list->setContentSize({600, 600});
    // The content is 19400 points taller than the list, which leaves the fling plenty of room
    // before it meets an end.
    list->setInnerSize({600, 20000});
    list->setTouchEnabled(true);
    auto* finger = new Finger;
    keepUntilFrameEnd(finger);
    finger->scheduleUpdate();
    director.getScene()->addChild(finger);
    director.getScene()->addChild(list);
    const float before = list->getInnerPosition().y;
    driver.press({300, 50});
    director.run();
    EXPECT_GT(list->getInnerPosition().y - before, 300) << "240 points with the finger, and more without it";
}

namespace {

// Members are built in order, so the application exists before the driver and both before SetUp
// opens the view; TearDown closes it while they are still there. SDL_PushEvent copies the event
// into its queue, so push may hand it the address of a parameter.
struct ViewTest : testing::Test {
    Recorder app;
    Driver driver;
    Director& director = Director::get();

    void SetUp() override { ASSERT_TRUE(director.openView("test")); }
    void TearDown() override { director.closeView(); }

    static void push(SDL_Event event) { SDL_PushEvent(&event); }
    static void push(Uint32 type) {
        SDL_Event event{};
        event.type = type;
        push(event);
    }
};

}  // namespace

// Under ShowAll a square design in a wider window is fitted by height and centred between equal
// bars. With 1136 x 640 pixels it starts at (1136 - 640) / 2 = 248. Pixels count from the top and
// design points from the bottom, so the pixel row at y = height is design y 0.
TEST_F(ViewTest, TheDesignSizeHoldsInEveryWindow) {
    EXPECT_EQ(director.getWinSize(), Size(1136, 640));
    EXPECT_EQ(director.getVisibleSize(), Size(1136, 640));
    const View& view = *director.getView();
    const Size square(1000, 1000);
    float width = view.getPixelWidth(), height = view.getPixelHeight();
    EXPECT_EQ(view.viewport(square, ResolutionPolicy::Stretch), Rect(0, 0, width, height));
    EXPECT_EQ(view.viewport(square, ResolutionPolicy::ShowAll),
              Rect((width - height) / 2, 0, height, height));
    Vec2 corner = view.toDesign({(width - height) / 2, height}, square, ResolutionPolicy::ShowAll);
    EXPECT_EQ(corner, Vec2(0, 0));
}

// Fingers and mouse both end as touches, numbered from 0 as they arrive, so the long SDL id
// becomes 0 and the mouse 1. SDL gives fingers as fractions of the window and the mouse in window
// points, both counted from the top. Hence 0.25, 0.25 arrives as 284, 640 - 160 = 480, and the
// mouse's y of 600 as 40.
TEST_F(ViewTest, FingersMouseAndKeysArrive) {
    std::string said;
    Node* node = Node::create();
    TouchListener* listener = TouchListener::create();
    auto write = [&](const char* what, const Touch& touch) {
        said += what + std::to_string(touch.finger) + "@" +
                std::to_string(int(std::lround(touch.position.x))) + "," +
                std::to_string(int(std::lround(touch.position.y))) + " ";
    };
    listener->began = [&](const Touch& touch) {
        write("b", touch);
        return true;
    };
    listener->moved = [&](const Touch& touch) { write("m", touch); };
    listener->ended = [&](const Touch& touch) { write("e", touch); };
    node->addTouchListener(listener);
    director.getScene()->addChild(node);

    SDL_Event finger{};
    finger.type = SDL_FINGERDOWN;
    finger.tfinger.fingerId = 123456789012;
    finger.tfinger.x = 0.25f;
    finger.tfinger.y = 0.25f;
    push(finger);
    SDL_Event mouse{};
    mouse.type = SDL_MOUSEBUTTONDOWN;
    mouse.button.button = SDL_BUTTON_LEFT;
    mouse.button.x = 568;
    mouse.button.y = 600;
    push(mouse);
    // The same event goes out again with a new type and x. Its y is still 0.25, so the move
    // arrives at 568,480.
    finger.type = SDL_FINGERMOTION;
    finger.tfinger.x = 0.5f;
    push(finger);
    mouse.type = SDL_MOUSEBUTTONUP;
    push(mouse);
    driver.frames();
    EXPECT_EQ(said, "b0@284,480 b1@568,40 m0@568,480 e1@568,40 ");

    Ref<KeyListener> keys =
        KeyListener::create([&](Key key) { said += key == Key::Back ? "back " : "key "; });
    Keyboard::get().addListener(keys, 9999);
    said.clear();
    for (SDL_Keycode code : {SDLK_AC_BACK, SDLK_ESCAPE, SDLK_a}) {
        SDL_Event key{};
        key.type = SDL_KEYDOWN;
        key.key.keysym.sym = code;
        push(key);
    }
    driver.frames();
    // The listener writes to a local string, so it must leave the shared Keyboard before the test
    // ends.
    Keyboard::get().removeListener(keys);
    EXPECT_EQ(said, "back back key ");
}

// The running flag is not set here, so the frame that delivers the five events adds no tick to the
// words.
TEST_F(ViewTest, TheApplicationHearsOfTheSystem) {
    for (Uint32 type : {SDL_APP_WILLENTERBACKGROUND, SDL_APP_DIDENTERBACKGROUND, SDL_APP_WILLENTERFOREGROUND,
                        SDL_APP_DIDENTERFOREGROUND, SDL_RENDER_DEVICE_RESET})
        push(type);
    driver.frames();
    EXPECT_EQ(app.said, "paused background foreground resumed surface ");
    push(SDL_QUIT);
    director.run();  // comes back
}

// On phones the system keeps the program waiting for its next event while the player is away.
TEST_F(ViewTest, AnAbsenceIsNoFrame) {
    // Made after the fixture's application, this one takes its place as the current one and
    // receives the ticks. If the half second asleep counted as a frame, a step far above 1/60
    // would appear among the five. Without startAnimation there would be no third tick, and the
    // loop would not end.
    struct App : Recorder {
        void applicationDidEnterBackground() override {
            Director::get().stopAnimation();
            std::this_thread::sleep_for(std::chrono::milliseconds(500));
        }
        void applicationWillEnterForeground() override { Director::get().startAnimation(); }
    } phone;
    phone.setRunningFlag(true);
    std::vector<float> steps;
    phone.ticking = [&](float dt) {
        steps.push_back(dt);
        if (steps.size() == 2)
            for (Uint32 type : {SDL_APP_DIDENTERBACKGROUND, SDL_APP_WILLENTERFOREGROUND})
                push(type);
        if (steps.size() == 5) director.end();
    };
    director.setFrameInterval(1.0f / 60);
    director.run();
    EXPECT_THAT(steps, testing::Each(testing::FloatEq(1.0f / 60)));
}

TEST_F(ViewTest, PicturesSurviveALostSurface) {
    std::vector<uint8_t> red(4 * 4 * 4);
    // Four bytes a pixel: red and alpha are filled, green and blue stay 0.
    for (size_t i = 0; i < red.size(); i += 4)
        red[i] = red[i + 3] = 255;
    Sprite* sprite = Sprite::createWithTexture(Texture2D::create(4, 4, red));
    sprite->setContentSize({1136, 640});
    sprite->setAnchorPoint({0, 0});
    director.getScene()->addChild(sprite);
    // The first round ends by renewing the drawing context, so the second passes only if the
    // texture has come back. The picture saved after the loop follows yet another renewal.
    for (int round = 0; round < 2; ++round) {
        driver.frames();
        std::vector<uint8_t> pixels = director.capturePixels();
        ASSERT_FALSE(pixels.empty());
        // Row 320, column 568, four bytes a pixel: in a view 1136 pixels wide this is (320 * 1136
        // + 568) * 4 = 1456352.
        size_t middle = (320 * size_t(director.getView()->getPixelWidth()) + 568) * 4;
        EXPECT_EQ(pixels[middle], 255);
        EXPECT_EQ(pixels[middle + 1], 0);
        ASSERT_TRUE(director.getView()->renewContext());
    }
    EXPECT_TRUE(driver.capture(std::string(testpaths::kOutput) + "/lost_surface.png"));
}
