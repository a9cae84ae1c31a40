/*
 * Checks opening hours to the minute, with both ends included and two shops whose hours overlap.
 */
#include <gtest/gtest.h>

#include "windows/shop/ShopSelectWindow.h"

TEST(ShopHoursTest, AShopIsOpenFromItsFirstMinuteToItsLast) {
    const ShopSelectWindow::TimeLimitData morning{9, 0, 11, 30}, noon{10, 30, 13, 0};
    struct Case {
        int hour, minute;
        bool isMorning, isNoon;
    };
    // At 11:10 the minute is below noon's opening 30, but the shop has been open since 10:30: hour
    // and minute count together, not each alone.
    for (const Case& c : {Case{8, 59, false, false}, Case{9, 0, true, false}, Case{10, 15, true, false},
                          Case{11, 10, true, true}, Case{11, 30, true, true}, Case{11, 31, false, true},
                          Case{13, 0, false, true}, Case{13, 1, false, false}}) {
        std::tm time = {};
        time.tm_hour = c.hour;
        time.tm_min = c.minute;
        EXPECT_EQ(morning.isOpenAt(time), c.isMorning) << c.hour << ":" << c.minute;
        EXPECT_EQ(noon.isOpenAt(time), c.isNoon) << c.hour << ":" << c.minute;
    }
}
