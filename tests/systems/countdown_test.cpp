/*
 * Checks Countdown against a clock that the tests move by hand, and once against the real one. A
 * countdown isn't ticked: it is asked for what is left, and the answer changes as Clock does.
 */
#include "systems/Countdown.h"

#include <gtest/gtest.h>

#include "engine/Clock.h"

using engine::Clock;

class CountdownTest : public testing::Test {
protected:
    CountdownTest() { Clock::setScripted(1700000000000000); }
    // The clock is shared by the whole program, so it must run normally again for the tests that
    // follow.
    ~CountdownTest() { Clock::setReal(); }
};

TEST_F(CountdownTest, RunsByTheClockAndStopsAtZero) {
    Countdown cooldown(90500);
    // Seconds are rounded down: 90500 milliseconds are 90.
    EXPECT_EQ(cooldown.seconds(), 90);
    Clock::advance(30);
    EXPECT_EQ(cooldown.milliseconds(), 60500);
    EXPECT_TRUE(cooldown.isRunning());
    // Only 60.5 seconds were left, so an hour goes far past the end, and the rest must stay at 0
    // and not turn negative.
    Clock::advance(3600);
    EXPECT_EQ(cooldown.milliseconds(), 0);
    EXPECT_FALSE(cooldown.isRunning());
    EXPECT_EQ(Countdown::ofSeconds(90).milliseconds(), 90000);
}

TEST_F(CountdownTest, TellsItsEndOnce) {
    Countdown refresh(1000);
    EXPECT_FALSE(refresh.takeEnd());
    Clock::advance(1);
    EXPECT_TRUE(refresh.takeEnd());
    EXPECT_FALSE(refresh.takeEnd());

    // A countdown of 0 has an end to tell at once. A negative or an empty one never ran and has
    // none.
    EXPECT_TRUE(Countdown(0).takeEnd());
    EXPECT_FALSE(Countdown(-1).takeEnd());
    EXPECT_FALSE(Countdown().takeEnd());
}

TEST_F(CountdownTest, SurvivesAnyNumberFromTheServer) {
    // Both values are too large to be added to the present time. The second just fits into 64 bits
    // when seconds are turned into milliseconds, and the first doesn't even do that.
    for (int64_t value : {INT64_MAX, INT64_MAX / 1000}) {
        EXPECT_TRUE(Countdown(value).isRunning());
        EXPECT_TRUE(Countdown::ofSeconds(value).isRunning());
        EXPECT_LE(Countdown(value).seconds(), INT32_MAX);
    }
    for (int64_t value : {INT64_MIN, int64_t(-5)}) {
        EXPECT_FALSE(Countdown(value).isRunning());
        EXPECT_FALSE(Countdown::ofSeconds(value).isRunning());
    }
}

// The device's own clock: nothing is scripted here.
TEST(Countdown, RunsInRealTime) {
    Clock::setReal();
    Countdown countdown(10000);
    // The wide margin leaves room for a slow machine.
    EXPECT_GT(countdown.milliseconds(), 5000);
    EXPECT_LE(countdown.milliseconds(), 10000);
}
