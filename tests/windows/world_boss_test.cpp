// The other players on the world boss's beach.
#include <gtest/gtest.h>

#include <algorithm>

#include "windows/adventure/WorldBossMainWindow/WBoss_Fighter.h"

namespace {

// The rules are mostly pairs of a least and a greatest value, in seconds or in points. The tests
// check the fighters against these bounds, since the exact moments vary.
struct Beach : testing::Test {
    static constexpr float kBarrier = 640, kBoss = 980, kFrame = 1 / 30.0f;
    WorldBossRobotData rules;
    Beach() {
        rules.m_BornArea = {80, 80, 340, 180};
        rules.m_vecIdleTime = {1, 5};
        rules.m_vecWalkDistance = {40, 160};
        rules.m_vecLine = {int(kBarrier), int(kBoss)};
        rules.m_vecReturnTime = {2, 4};
        rules.m_vecReturnY = rules.m_vecChargeY = {80, 260};
        rules.m_vecChargeDelay = {0, 4};
        rules.m_vecAttackTime = {8, 25};
        rules.m_vecFirstAttackTime = rules.m_vecFirstGhostTime = {0, 20};
    }
    // Until this is so; answers the seconds, or -1 when it never is. Nobody ever leaves the ground.
    float waitFor(WBoss_Fighter& fighter, bool isFightOpen, bool (*isSo)(const WBoss_Fighter&),
                  float atMost) {
        // The place is checked after every step, not just at the end: y within 80 to 260 with a
        // point to spare, x from 0 to the boss, and a ghost never beyond the barrier. The answer
        // is the time before the step that made it so, hence 0 if the first step does.
        for (float time = 0; time < atMost; time += kFrame) {
            fighter.tick(kFrame, isFightOpen);
            const engine::Vec2 place = fighter.getPosition();
            EXPECT_TRUE(place.y > 79 && place.y < 261 && place.x >= 0 && place.x <= kBoss)
                << place.x << ", " << place.y;
            if (fighter.isGhost()) EXPECT_LE(place.x, kBarrier);
            if (isSo(fighter)) return time;
        }
        return -1;
    }
};

bool strikes(const WBoss_Fighter& fighter) {
    // An exact comparison works because 980 is a whole number that a float holds exactly, and a
    // fighter stops right on it.
    return fighter.getPosition().x == Beach::kBoss;
}

bool hasFallen(const WBoss_Fighter& fighter) {
    return fighter.isGhost();
}

}  // namespace

TEST_F(Beach, NobodyPassesTheLineBeforeTheFight) {
    WBoss_Fighter fighter(rules);
    EXPECT_EQ(waitFor(fighter, false, strikes, 60), -1);
    // He doesn't just stay where he began: after a minute he waits within 111 points of the
    // barrier, between 529 and 640.
    EXPECT_TRUE(fighter.getPosition().x > kBarrier - 111 && fighter.getPosition().x <= kBarrier);
}

TEST_F(Beach, TheyChargeFallWanderAndComeBack) {
    for (int i = 0; i < 20; ++i) {
        WBoss_Fighter fighter(rules, i);
        // The same fighter goes on through all rounds, so from the second round on he begins as a
        // ghost and has to come back first.
        for (int round = 0; round < 3; ++round) {
            const float charged = waitFor(fighter, true, strikes, 90);
            ASSERT_GE(charged, 0);
            if (round > 0) EXPECT_GE(charged, 58) << "a ghost fights";
            const float struck = waitFor(fighter, true, hasFallen, 60);
            // The attack lasts 8 to 25 seconds by the rules; a second is allowed on either side
            // for the steps and the way back.
            EXPECT_TRUE(struck >= 7 && struck < 26) << struck;
        }
    }
}

TEST_F(Beach, WhoHasFallenBeforeStartsAsAGhost) {
    // Both start in the middle of things: one as a ghost who must still reach the boss within a
    // minute, the other at the boss from the first moment, with no tick needed.
    WBoss_Fighter fallen(rules), fighting(rules, 4);
    fallen.beginAsGhost();
    fighting.beginAtBoss();
    EXPECT_TRUE(fallen.isGhost());
    EXPECT_TRUE(strikes(fighting));
    EXPECT_GE(waitFor(fallen, true, strikes, 60), 0);
}
