#include "engine/Worker.h"

#include <gtest/gtest.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <thread>

using engine::Worker;

// Jobs use what the program's end takes away: it waits for them, also for those of workers that are gone.
TEST(WorkerTest, TheProgramEndsWhenAllIsDone) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    auto end = [] {
        auto say = [](const char* what) {
            return [what] {
                std::this_thread::sleep_for(std::chrono::milliseconds(100));
                std::fputs(what, stderr);
            };
        };
        static Worker stays;
        Worker().add(say("one "));
        stays.add(say("two "));
        stays.add(say("three"));
        std::exit(0);
    };
    EXPECT_EXIT(end(), testing::ExitedWithCode(0), "one .*three|two .*one .*three|two three.*one");
}
