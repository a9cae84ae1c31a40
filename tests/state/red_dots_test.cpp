/*
 * Starts a TestGame with a few table rows, changes the player's state and asks isDue() which red
 * dots are lit. The state is shared by the managers of the running game, so a test first adds its
 * own rows, then calls start(), and sets levels, items or reminders after that. The last test
 * calls explain() instead and compares the log with the conditions behind a dot.
 */
#include "state/RedDots.h"

#include "TestGame.h"
#include "records/Common.pb.h"
#include "records/Corps.pb.h"
#include "state/CorpsDataManager.h"
#include "state/FunctionOpen.h"
#include "state/HeroDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "tables/ItemTables.h"

namespace {

struct RedDotsTest : testing::Test {
    TestGame game;

    // The world boss opens at level 20.
    void start() {
        // The level alone holds this function back: at level 20 it opens with -1 in the other two
        // columns.
        game.row("function_open", {{"id", std::to_string(FunctionId::WorldBoss)},
                                   {"level", "20"},
                                   {"journeyId", "-1"},
                                   {"stageSwitch", "-1"}});
        // Item 1 is the chest, and its useParameter names item 2 as the key.
        game.row("item", {{"id", "1"}, {"type", "1"}, {"funcType", "4"}, {"useParameter", "2"}});
        game.row("item", {{"id", "2"}, {"type", "1"}});
        game.start();
    }
    // The amount is the new total and isn't added to the old one, so give(1, 0) takes the chest
    // away.
    static void give(int item, int amount) {
        items().UpdateItemAmount(
            message<PB_Item>("templateId: " + std::to_string(item) + " amount: " + std::to_string(amount)));
    }
};

}  // namespace

TEST_F(RedDotsTest, AreBehindTheirFunctionWhereTheyBelongToIt) {
    start();
    // Level 1 is below the 20 of the table row, so the boss is there but his function is still
    // closed.
    localPlayer().SetPlayerLevel(1);
    localPlayer().getHeartUpdateTag().hasWorldBoss = true;
    EXPECT_FALSE(isDue(RedDot::WorldBoss));
    EXPECT_TRUE(isDue(RedDot::Expeditions));  // the lobby tells of him before
    localPlayer().SetPlayerLevel(20);
    EXPECT_TRUE(isDue(RedDot::WorldBoss));
}

// How far the hall of his corps has grown is only known when he has looked in.
TEST_F(RedDotsTest, MirrorsShineUntilTheHallIsKnownToBeTooSmall) {
    game.row("function_open", {{"id", std::to_string(FunctionId::MirrorSpace)},
                               {"level", "-1"},
                               {"journeyId", "-1"},
                               {"stageSwitch", "-1"}});
    start();
    localPlayer().setArmyName("The Lamplighters");
    EXPECT_FALSE(isDue(RedDot::Corps));
    // The reminder alone lights the dot as long as no board has told the level of the hall.
    corps().setRemindForFunctions(MirrorSpaceDataManager::kReminder, true);
    EXPECT_TRUE(isDue(RedDot::Corps));
    // The same reminder stands in both rounds. Level 2 puts the dot out and level 3 lights it
    // again, so the answer follows the newest board.
    for (int level : {2, 3}) {
        corps().UpdateCorpsBroadData(
            message<PB_ArmyGroupBoard>("armyGroup { hallLevel: " + std::to_string(level) + " }"));
        EXPECT_EQ(isDue(RedDot::Corps), level == 3) << level;
    }
}

TEST_F(RedDotsTest, ChestsWantTheirKey) {
    start();
    give(1, 1);
    EXPECT_FALSE(isDue(RedDot::ItemBag));
    give(2, 1);
    EXPECT_TRUE(isDue(RedDot::ItemBag));
    // The key is still there, but without a chest it opens nothing.
    give(1, 0);
    EXPECT_FALSE(isDue(RedDot::ItemBag));
}

TEST_F(RedDotsTest, WhatThePlayerHasSeenStaysOutInHisNextSession) {
    game.row("function_open", {{"id", std::to_string(FunctionId::FragmentDecompose)},
                               {"level", "-1"},
                               {"journeyId", "-1"},
                               {"stageSwitch", "-1"}});
    start();
    // Begins a session: Reset() drops the state of the one before, and the items are given again
    // because of that. The player's id has to be set before anything that is remembered per player
    // is asked for.
    auto enter = [](int64_t player) {
        StateManagers::m_pMySelf->Reset();
        localPlayer().SetPlayerId(player);
        give(2, 50);
    };
    enter(7);
    EXPECT_TRUE(heroes().SetHeroFragmentDecompseClick());
    // The same player comes back after a reset, so what keeps the dot out must have been stored
    // outside the state that Reset() clears.
    enter(7);
    EXPECT_FALSE(isDue(RedDot::FragmentDecompose));
    // Another player on the same device hasn't clicked yet. The click of player 7 must not count
    // for him.
    enter(8);
    EXPECT_TRUE(isDue(RedDot::FragmentDecompose));
}

TEST_F(RedDotsTest, TheLogSaysWhy) {
    start();
    localPlayer().SetPlayerLevel(1);
    // One of the two conditions behind the missions dot holds and the other doesn't, so the log
    // has to show a yes and a no.
    localPlayer().getHeartUpdateTag().hasAchievement = true;
    std::vector<std::string> said;
    engine::setLogSink([&](const std::string& line) { said.push_back(line); });
    explain(RedDot::Missions, "lobby/daymiss/tishi");
    explain(RedDot::WorldBoss, "Button_4");
    // The sink writes to a local vector through a reference, so it has to go before the test ends.
    engine::setLogSink(nullptr);
    // There is one line per explained dot, with its conditions in order. A closed function turns
    // the answer to no although the boss is here, and the line names that function.
    EXPECT_THAT(said,
                testing::ElementsAre("red dot lobby/daymiss/tishi: no: a reward of daily missions is ready, "
                                     "yes: a reward of achievements is ready",
                                     "red dot Button_4: no: the world boss is here (function 30 is closed)"));
}
