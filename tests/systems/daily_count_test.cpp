#include "systems/DailyCount.h"

#include <gtest/gtest.h>

#include "engine/Clock.h"

using engine::Clock;

// Three attempts a day; one is used up, the other isn't.
TEST(DailyCountTest, ACountOfYesterdayRefusesNobody) {
    Clock::setScripted(1717243200000000);  // noon
    DailyCount left(0), some(2), done(3), few(1);
    Clock::skipTo(23, 59);
    EXPECT_EQ(left.left(3), 0);
    EXPECT_EQ(done.doneOf(3), 3);
    Clock::skipTo(0, 1);
    EXPECT_EQ(left.left(3), 3);
    EXPECT_GT(left.left(), 0);
    EXPECT_EQ(done.doneOf(3), 0);
    // What isn't used up stands until the server says otherwise.
    EXPECT_EQ(some.left(3), 2);
    EXPECT_EQ(few.doneOf(3), 1);
    left = 0;
    EXPECT_EQ(left.left(3), 0);
    // The phone's date was a day ahead, and is put right.
    Clock::setScripted(1717243200000000);
    EXPECT_EQ(left.left(3), 3);
    Clock::setReal();
}
