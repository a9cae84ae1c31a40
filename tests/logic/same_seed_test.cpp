#include "tests/logic/Melee.h"

// Nothing but the seed decides how a fight goes: not where things lie in memory, and not what has been looked
// up before.
TEST(Fights, GoTheSameWayWithTheSameSeed) {
    const auto fight = [](long seed) {
        Melee melee(20, seed);
        melee.wait(15);
        return melee.whereTheyStand();
    };
    const std::string first = fight(1);
    EXPECT_NE(fight(2), first);
    EXPECT_EQ(fight(1), first);
}
