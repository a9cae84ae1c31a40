/*
 * Steps the engine by hand in frames of a twentieth of a second and checks when scheduled
 * functions, updates and actions get their time. The fixture puts a node into the running scene
 * and offers a function that counts its calls; a test schedules something, asks the driver for
 * frames and compares the count, the time or the position. Further tests change schedules from
 * inside a call, pause whole trees, slow the scheduler down and take a single very long step.
 */
#include <gtest/gtest.h>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Driver.h"
#include "engine/Node.h"

using namespace engine;

namespace {

constexpr float kFrame = 0.05f;

struct SchedulerTest : testing::Test {
    // Members are made in this order and destroyed in reverse, so the driver is there before the
    // node and outlives it.
    Driver driver{kFrame};
    Ref<Node> node = Node::create();
    int calls = 0;
    std::function<void(float)> count = [this](float) { ++calls; };

    void SetUp() override { Director::get().getScene()->addChild(node); }
};

// Adds up the time its updates are given, which shows both whether it ran and how fast its time
// went.
struct Ticker : Node {
    static Ticker* create() { return make<Ticker>(); }
    void update(float dt) override { time += dt; }
    float time = 0;
};

}  // namespace

TEST_F(SchedulerTest, CallsComeInTime) {
    struct Case {
        const char* what;
        float interval;
        int repeat;
        float delay;
        std::vector<int> frames;  // those of the first 40 in which the call comes
    };
    // Frames are 0.05 s long. In the first row 0.3 s is frame 6 and 0.8 s are 16 more, giving 22
    // and 38; the last two calls fall beyond frame 40. In the last row the calls are due at 0.12,
    // 0.24, 0.36, 0.48 and 0.6 s, and each comes in the first frame that reaches its time: 3, 5,
    // 8, 10 and 12.
    const Case cases[] = {
        {"five rows, 0.3 s after the start and 0.8 s apart", 0.8f, 4, 0.3f, {6, 22, 38}},
        {"repeat n gives n + 1 calls", 0.1f, 2, 0, {2, 4, 6}},
        {"once, in the next frame", 0, 0, 0, {1}},
        {"once, after half a second", 0, 0, 0.5f, {10}},
        {"once in every frame", 0, 3, 0, {1, 2, 3, 4}},
        {"never twice in a frame", 0.001f, 3, 0, {1, 2, 3, 4}},
        {"an interval between frames keeps its rate", 0.12f, 4, 0, {3, 5, 8, 10, 12}},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.what);
        std::vector<int> frames;
        int frame = 0;
        float passed = 0;
        node->schedule(
            "case",
            [&](float dt) {
                frames.push_back(frame);
                passed += dt;
            },
            c.interval, c.repeat, c.delay);
        for (frame = 1; frame <= 40; ++frame)
            driver.frames();
        EXPECT_EQ(frames, c.frames);
        // What the calls are told has passed adds up to the time of the last one, the delay
        // included.
        EXPECT_NEAR(passed, frames.back() * kFrame, 1e-4);
        // The next row uses the same name, and scheduling a name that is still there would change
        // no more than its interval.
        node->unschedule("case");
    }
}

TEST_F(SchedulerTest, SchedulingAgainOnlyChangesTheInterval) {
    node->schedule("step", count, 0.4f);
    driver.frames(6);
    EXPECT_EQ(calls, 0);
    // The first function stays and this one is dropped, so its failure must not come. With an
    // interval shorter than a frame there is one call in each of the three.
    node->schedule(
        "step", [](float) { FAIL(); }, 0.001f);  // the player is in a hurry
    driver.frames(3);
    EXPECT_EQ(calls, 3);
}

TEST_F(SchedulerTest, FunctionsComeAndGoWhileOthersRun) {
    // The first ends itself, the second and the node's siblings, and begins something new.
    Ref<Node> sibling = Node::create();
    Director::get().getScene()->addChild(sibling);
    node->schedule("first", [&](float) {
        node->unschedule("first");
        node->unschedule("second");
        sibling->removeFromParent();
        node->scheduleOnce("next", count, 0);
    });
    node->schedule("second", [](float) { FAIL(); });
    sibling->schedule("of the sibling", [](float) { FAIL(); });
    // All three were due in this frame, but what the first has ended must not run any more. What
    // it began waits for the next frame, even without a delay.
    driver.frames(1);
    EXPECT_EQ(calls, 0);
    EXPECT_FALSE(node->isScheduled("first"));
    driver.frames(3);
    EXPECT_EQ(calls, 1);

    // A one-shot may ask for itself once more.
    std::function<void(float)> again = [&](float) {
        if (++calls < 4) node->scheduleOnce("again", again, 0);
    };
    node->scheduleOnce("again", again, 0);
    driver.frames(10);
    EXPECT_EQ(calls, 4);

    // The last reference to a node, held by its own function.
    node->scheduleOnce(
        "keeps its node", [held = node](float) { held->removeFromParent(); }, 0);
    Weak<Node> weak = node;
    node = nullptr;
    // After the removal the function's own copy is the last to hold the node. The node must last
    // until the call returns and then go together with the function.
    driver.frames(2);
    EXPECT_FALSE(weak);
}

TEST_F(SchedulerTest, OnlyRunningNodesHaveTime) {
    Ref<Ticker> ticker = Ticker::create();
    ticker->scheduleUpdate();
    ticker->schedule("count", count);
    // Takes 100 s, so it can't end by itself during the test.
    ticker->runAction(moveBy(100, {100, 0}));
    // Runs one frame and returns whether the node had time in it. The update, the action and the
    // scheduled function have to agree.
    auto runs = [&] {
        float time = ticker->time;
        float x = ticker->getPositionX();
        int before = calls;
        driver.frames();
        bool moved = ticker->getPositionX() > x;
        EXPECT_EQ(moved, ticker->time > time);
        EXPECT_EQ(moved, calls > before);
        return moved;
    };
    EXPECT_FALSE(runs()) << "never on screen";
    node->addChild(ticker);
    EXPECT_TRUE(runs());
    node->setVisible(false);
    EXPECT_TRUE(runs()) << "invisible";
    node->removeChild(ticker, false);
    EXPECT_FALSE(runs()) << "taken off the screen";
    node->addChild(ticker);
    EXPECT_TRUE(runs()) << "actions and schedules survive that";
    node->removeChild(ticker, true);
    node->addChild(ticker);
    EXPECT_FALSE(runs()) << "but not a removal with clean-up";
}

TEST_F(SchedulerTest, WindowObjectsRunOutsideTheScene) {
    Ref<Node> window = Node::create();
    // Entered and set running by hand, without a parent: that is enough for its functions and
    // actions to get time.
    window->onEnter();
    window->setRunning(true);
    window->schedule("count", count);
    window->runAction(moveTo(0.1f, {5, 5}));
    driver.frames(3);
    EXPECT_EQ(calls, 3);
    EXPECT_EQ(window->getPosition(), Vec2(5, 5));
    window->setRunning(false);
    driver.frames(3);
    EXPECT_EQ(calls, 3);
}

TEST_F(SchedulerTest, ANodeNeverOnScreenGetsItsNextFrame) {
    Ref<Node> loading = Node::create();
    loading->scheduleOnce("complete", count, 0);
    // Due after two frames, but without a place on the screen just the call without a delay is
    // made.
    loading->scheduleOnce(
        "later", [](float) { FAIL(); }, 0.1f);
    driver.frames(5);
    EXPECT_EQ(calls, 1);
}

TEST_F(SchedulerTest, PausingStopsWholeTrees) {
    Ref<Ticker> fighter = Ticker::create();
    fighter->scheduleUpdate();
    node->addChild(Node::create());
    node->getChildren()[0]->addChild(fighter);
    Ref<Ticker> elsewhere = Ticker::create();
    elsewhere->scheduleUpdate();
    Director::get().getScene()->addChild(elsewhere);

    node->pause();
    Ref<Ticker> late = Ticker::create();
    late->scheduleUpdate();
    // Added after the pause, it must stand still like the rest of the tree.
    node->addChild(late);
    driver.frames(2);
    EXPECT_EQ(fighter->time, 0);
    EXPECT_EQ(late->time, 0);
    EXPECT_GT(elsewhere->time, 0);

    fighter->pause();
    // Also wakes the fighter two levels below, although it was paused on its own as well.
    node->resume();
    driver.frames(2);
    EXPECT_GT(fighter->time, 0);
    EXPECT_GT(late->time, 0);

    // All actions there are, whatever their node; later ones run.
    fighter->runAction(moveBy(1, {100, 0}));
    Director::get().scheduler().pauseRunningActions();
    fighter->runAction(moveBy(1, {0, 100}));
    driver.frames();
    // The held action would have moved it along x. The later one has done 0.05 s of its second,
    // which is 5 of 100.
    EXPECT_EQ(fighter->getPosition(), Vec2(0, 5));
    Director::get().scheduler().resumeRunningActions();
    driver.frames();
    EXPECT_EQ(fighter->getPosition(), Vec2(5, 10));

    // Out of a paused tree into a living one.
    node->pause();
    Director::get().getScene()->addChild(fighter);
    // It takes on the state of its new parent, without a resume() of its own.
    EXPECT_FALSE(fighter->isPaused());
}

TEST_F(SchedulerTest, SlowMotionSlowsAllButTheTick) {
    struct App : Application {
        bool applicationDidFinishLaunching() override { return true; }
        void tick(float dt) override { time += dt; }
        float time = 0;
    } app;
    app.setRunningFlag(true);
    Ref<Ticker> ticker = Ticker::create();
    ticker->scheduleUpdate();
    node->addChild(ticker);

    Scheduler& scheduler = Director::get().scheduler();
    bool over = false;
    // At a scale of 0.2 the delay of 0.4 s takes 2 s of real time. The sequence sets the scale
    // back itself, as the scheduler is shared.
    node->runAction(sequence({call([&] { scheduler.setTimeScale(0.2f); }), delay(2.0f * 0.2f), call([&] {
                                  scheduler.setTimeScale(1);
                                  over = true;
                              })}));
    driver.frames();
    // The driver's waiting counts real time: not over after 1.9 s, over within the next 0.2 s. The
    // application's tick sees about 2 s meanwhile, the ticker about 0.4 s.
    EXPECT_FALSE(driver.waitUntil([&] { return over; }, 1.9f));
    EXPECT_TRUE(driver.waitUntil([&] { return over; }, 0.2f));
    EXPECT_NEAR(app.time, 2, 0.11f);
    EXPECT_NEAR(ticker->time, 0.4f, 0.06f);
}

TEST_F(SchedulerTest, WhatBeganInALongFrameIsNotOverInTheNext) {
    node->runAction(moveBy(0.2f, {100, 0}));
    node->scheduleOnce("soon", count, 0.2f);
    // Longer than the action and the delay, which both began just before. Counted in full it would
    // finish them at once; a position below 50 means that less than 0.1 s was counted.
    Director::get().step(0.7f);
    EXPECT_GT(node->getPositionX(), 0);
    EXPECT_LT(node->getPositionX(), 50);
    EXPECT_EQ(calls, 0);
}
