/*
 * Checks that observers may come and go while a notification is being posted, and that a scripted
 * clock gathers no rounding error. The first test works on the shared center, so it removes its
 * observers again before it ends. The second switches the clock back to real time halfway, so that
 * later code doesn't inherit the scripted one.
 */
#include <gtest/gtest.h>

#include "engine/Clock.h"
#include "engine/Notifications.h"

using namespace engine;

TEST(NotificationsTest, ObserversComeAndGoDuringAPost) {
    Notifications& center = Notifications::get();
    std::string said;
    int first, second, third;
    auto late = [&] { said += "late "; };
    center.observe(&first, "changed", [&] {
        said += "first ";
        center.remove(&first, "changed");
        center.remove(&second, "changed");
        // Same observer and name, added in the middle of the post: it is first heard in the next
        // one.
        center.observe(&first, "changed", late);
    });
    center.observe(&second, "changed", [&] { said += "second "; });
    center.observe(&third, "changed", [&] {
        said += "third ";
        center.removeAll(&third);
        center.post("other");
    });
    center.observe(&second, "other", [&] { said += "other "; });
    center.post("changed");
    EXPECT_EQ(said, "first third other ");
    said.clear();
    center.post("changed");
    center.post("unknown");
    EXPECT_EQ(said, "late ");
    center.removeAll(&first);
    center.removeAll(&second);
    said.clear();
    center.post("changed");
    center.post("other");
    EXPECT_EQ(said, "");
}

TEST(ClockTest, AScriptedClockMovesWithItsSteps) {
    Clock::setScripted(1000);
    for (int i = 0; i < 30 * 3600; ++i)
        Clock::advance(1.0f / 30);
    // A step is 33333.33 microseconds. Dropping the third each time would lose 36000 over the
    // 108000 steps, far beyond the 200 allowed.
    EXPECT_NEAR(double(Clock::microseconds()), 3600e6 + 1000, 200) << "no rounding adds up";
    Clock::setReal();
    int64_t now = Clock::microseconds();
    // A real clock ignores this: 1000 s would be 1e9 microseconds, ten times the bound below.
    Clock::advance(1000);
    EXPECT_LT(Clock::microseconds() - now, 100000000);
    EXPECT_GT(Clock::localDate().tm_year, 120);
}
