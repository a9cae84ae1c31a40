/*
 * Checks which stages, chapters, chests and functions are open to a player as his progress, level
 * and stars change. The fixture sets up small tables and a player of level 9 whose next normal
 * stage is 102. Its two helpers then send single progress and star messages, as a running game
 * would get them. Progress names the next stage to play, not the last one passed, and nearly every
 * expectation below rests on that difference.
 */
#include "state/JourneySceneDataManager.h"

#include "messages/Journey.pb.h"
#include "records/Player.pb.h"
#include "state/FunctionOpen.h"
#include "tables/JourneyTables.h"
#include "tests/state/TestGame.h"

using testing::ElementsAre;

namespace {

// Two normal chapters of two stages (101, 102; 201, 202), the second from level 10 on, and an elite one
// (301).
struct Journey : testing::Test {
    TestGame game;
    Journey() {
        // Only stage 202 asks for a level of its own, 12, so that the stage's demand can be told
        // from the one of its chapter, 10.
        for (const char* id : {"101", "102", "201", "202", "301", "401"})
            game.row("journey_single", {{"id", id}, {"level", id == std::string("202") ? "12" : "1"}});
        // Two stages give at most six stars. The empty chestReward3 means that this chapter has no
        // third chest, which matters once all six are won.
        game.row("journey_group_normal", {{"id", "1"},
                                          {"chapter", "1"},
                                          {"level", "1"},
                                          {"stageId", "101;102"},
                                          {"chestReward1", "1|0|10"},
                                          {"chestReward2", "1|0|20"},
                                          {"chestReward3", ""}});
        game.row("journey_group_normal",
                 {{"id", "2"}, {"chapter", "2"}, {"level", "10"}, {"stageId", "201;202"}});
        // Chapters are numbered within their mode: this group has id 3 but is chapter 1 of the
        // elite mode.
        game.row("journey_group_elite", {{"id", "3"}, {"chapter", "1"}, {"level", "1"}, {"stageId", "301"}});
        game.row("journey_group_trial", {{"id", "4"}, {"stageId", "401"}});
        game.row("function_open", {{"id", "1"}, {"journeyId", "102"}, {"level", "5"}});
        // With -1 for both conditions, this function depends on neither stage nor level.
        game.row("function_open", {{"id", "6"}, {"stageSwitch", "-1"}, {"level", "-1"}});
        game.start();
        // Stage 101 is passed with three stars and 102 comes next. The status also names stage 9,
        // which has no row in the tables.
        localPlayer().InitPlayerData(message<PB_Player>(
            "playerId: 7 roleProperties { type: level value: 9 }"
            " journeyHistory { progress { data { journeyType: common nextJourneyId: 102 } }"
            " progress { data { journeyType: elite nextJourneyId: 301 } }"
            " status { journeyType: common dataList { journeyId: 101 starLevel: 3 } dataList { journeyId: 9 "
            "} } }"));
        game.takeDiary();
    }
    // Sends progress for the normal mode only; -1 stands for a mode with no stage left to play.
    void progress(int id, int guideStatus = 1) {
        journey().setJourneySingleProgress(
            message<PB_JourneyProgressData>("journeyType: common nextJourneyId: " + std::to_string(id) +
                                            " guideStatus: " + std::to_string(guideStatus)));
    }
    void stars(int id, int stars) {
        journey().setJourneySingState(message<PB_JourneyStatusData>("journeyId: " + std::to_string(id) +
                                                                    " starLevel: " + std::to_string(stars)));
    }
};

}  // namespace

TEST_F(Journey, ProgressNeverLeadsBack) {
    EXPECT_EQ(journey().getJourneySingleId(), 102);  // the next one is selected
    EXPECT_TRUE(journey().isJourneyHasPass(101));
    EXPECT_FALSE(journey().isJourneyHasPass(102));
    // The status of a stage that the tables don't know is not kept.
    EXPECT_EQ(journey().getJourneySingState(9), nullptr);

    // 101 lies behind 102, so a late or repeated message changes nothing and starts no unveiling.
    progress(101);
    EXPECT_EQ(journey().getMaxJourneyId(JourneyType::Normal), 102);
    EXPECT_FALSE(journey().getNormalNeedUnlockAction());

    progress(201);  // a new chapter: the player stays where he is until it was unveiled
    EXPECT_EQ(journey().getMaxJourneyId(JourneyType::Normal), 201);
    EXPECT_EQ(journey().getJourneySingleId(), 102);
    EXPECT_TRUE(journey().getNormalNeedUnlockAction());

    // Once the player has moved into the new chapter himself, progress within it takes the
    // selection along, from 201 to 202.
    journey().setJourneySingleId(201);
    progress(202);
    EXPECT_EQ(journey().getJourneySingleId(), 202);
    progress(-1);
    EXPECT_TRUE(journey().isAllPass(JourneyType::Normal));
}

TEST_F(Journey, StagesOpenByProgressAndLevel) {
    EXPECT_TRUE(journey().isJourneyCanChallenge(101));
    // The next stage can be played as well as those already passed; 201 lies beyond it.
    EXPECT_TRUE(journey().isJourneyCanChallenge(102));
    EXPECT_FALSE(journey().isJourneyCanChallenge(201));
    EXPECT_FALSE(journey().isJourneyCanChallenge(301));  // elite mode opens behind stage 102
    EXPECT_FALSE(journey().isJourneyCanChallenge(401));
    EXPECT_FALSE(journey().isJourneyCanChallenge(999));

    progress(202);
    // Stage 201 counts as passed here, yet the chapter's level still shuts it. Progress, the
    // chapter's level and the stage's own level all have to allow a stage.
    EXPECT_FALSE(journey().isJourneyCanChallenge(201));  // level 9: its chapter asks for 10
    EXPECT_EQ(journey().getAvailableMaxChapter(JourneyType::Normal), 1);
    EXPECT_TRUE(journey().isJourneyCanChallenge(301));
    localPlayer().SetPlayerLevel(11);
    EXPECT_TRUE(journey().isJourneyCanChallenge(201));
    EXPECT_FALSE(journey().isJourneyCanChallenge(202));  // itself asks for 12
    EXPECT_EQ(journey().getAvailableMaxChapter(JourneyType::Normal), 2);
}

TEST_F(Journey, FunctionsOpenBehindTheirStage) {
    using UtilityHelpFunction::isFunctionOpen;
    EXPECT_FALSE(isFunctionOpen(1));  // its stage is reached, not passed
    // Now 102 is passed, and level 9 meets the 5 that the function asks for.
    progress(201);
    EXPECT_TRUE(isFunctionOpen(1));
    EXPECT_TRUE(isFunctionOpen(6));
    // A function without a row stays closed.
    EXPECT_FALSE(isFunctionOpen(77));
}

TEST_F(Journey, ChestsOpenForStars) {
    EXPECT_TRUE(
        journey().isChapterHasReward(1, JourneyType::Normal, 1));  // 3 stars of 6: the first asks for 2
    EXPECT_FALSE(journey().isChapterHasReward(1, JourneyType::Normal, 2));
    journey().setJourneyGroupState(message<PB_JourneyGroupStatusData>(
        "journeyType: common journeyGroupId: 1 receivedChestTypes: starType1"));
    // With -1 the question is about whichever chest is left. The first has been taken, and three
    // stars are too few for the second.
    EXPECT_FALSE(journey().isChapterHasReward(1, JourneyType::Normal, -1));
    // 3 + 1 = 4 stars, enough for the second chest.
    stars(102, 1);
    EXPECT_TRUE(journey().isChapterHasReward(1, JourneyType::Normal, -1));
    // The neighbours are counted from the chapter passed in: before 2 lies chapter 1 with its open
    // chest, after 1 lies chapter 2, which has no stars. An unknown chapter such as 9 has no
    // reward either.
    EXPECT_TRUE(journey().isPreChapterHasReward(2, JourneyType::Normal, -1));
    EXPECT_FALSE(journey().isNextChapterHasReward(1, JourneyType::Normal, -1));
    EXPECT_FALSE(journey().isChapterHasReward(9, JourneyType::Normal, -1));

    stars(102, 3);  // all six, and this chapter has no third chest
    journey().setJourneyGroupState(message<PB_JourneyGroupStatusData>(
        "journeyType: common journeyGroupId: 1 receivedChestTypes: starType1 receivedChestTypes: starType2"));
    // Without a look at the empty reward, six stars would promise a chest that can't be fetched.
    EXPECT_FALSE(journey().isChapterHasReward(1, JourneyType::Normal, -1));
}

TEST_F(Journey, DiamondsWaitForTheirChapter) {
    // The value goes from 0 for a chapter not yet reached, over 1, to 2 once it has been set.
    // Chapter 1 already has 1 while its last stage is unplayed.
    EXPECT_EQ(journey().getJourneyGroupDiamond(1), 1);
    EXPECT_EQ(journey().getJourneyGroupDiamond(2), 0);
    progress(-1);
    // Only progress counts here: the player is level 9, and chapter 2 asks for 10.
    EXPECT_EQ(journey().getJourneyGroupDiamond(2), 1);
    journey().setJourneyGroupDiamond(2);
    EXPECT_EQ(journey().getJourneyGroupDiamond(2), 2);
    EXPECT_EQ(journey().getJourneyGroupDiamond(77), 0);
}

TEST_F(Journey, KnowsTheStageBefore) {
    // The stage before the first of a chapter is the last of the chapter before, so 201 leads to
    // 102.
    EXPECT_EQ(journey().getPreSingleIdInMap(201, JourneyType::Normal), 102);
    EXPECT_EQ(journey().getPreSingleIdInMap(101, JourneyType::Normal), -1);
    // Here -1 means the present progress: with 102 next, the stage before is 101, and when all is
    // passed it is the last stage, 202. getPreSingeleId makes no such exception and answers -1.
    EXPECT_EQ(journey().getPreSingleIdInMap(-1, JourneyType::Normal), 101);
    EXPECT_EQ(journey().getPreSingeleId(-1), -1);
    progress(-1);
    EXPECT_EQ(journey().getPreSingleIdInMap(-1, JourneyType::Normal), 202);
}

TEST_F(Journey, NewStagesAreMarkedUntilSeen) {
    EXPECT_TRUE(journey().getJourneyTip());
    // What has been seen is stored per account under the player's id. The mark equals the present
    // progress, so nothing is new; elite stage 301 doesn't count yet, because 102 isn't passed.
    VariableSystem::m_pMySelf->SetVariable(VariableSystem::ConfigType::Account, "7", "maxNormalIdTip", 102);
    EXPECT_FALSE(journey().getJourneyTip());
    progress(201);
    EXPECT_FALSE(journey().getJourneyTip(JourneyType::Normal));  // he can't play it yet
    // Passing 102 has opened the elite mode, and its stage 301 has not been seen.
    EXPECT_TRUE(journey().getJourneyTip(JourneyType::Elite));
}

TEST_F(Journey, ABattleBringsRewardsAndProgress) {
    auto results = message<SC21410>(
        "journeyEndResult { journeyRewards { type: item rewardValue: 5 amount: 2 }"
        " dropRewards { type: hero rewardValue: 1010 amount: 1 }"
        " rewardsResult { roleProperties { type: gold value: 70 } } roleProperties { type: exp value: 8 }"
        " progressData { journeyType: common nextJourneyId: 201 } statusData { journeyId: 102 starLevel: 2 } "
        "}"
        "journeyEndResult { rewardsResult { roleProperties { type: gold value: 90 } } }");
    // The results are applied in their order, so the gold of the second, 90, replaces the 70 of
    // the first. Progress and stars come only in the first and must outlast the second: 3 for
    // stage 101 and 2 for 102 make 5.
    journey().setFastResult(results.journeyendresult());
    EXPECT_EQ(localPlayer().GetPlayerGold(), 90);
    EXPECT_EQ(journey().getMaxJourneyId(JourneyType::Normal), 201);
    EXPECT_EQ(journey().getGroupStarNum(1, JourneyType::Normal), 5);
    // Both results are kept apart with their rewards, so that they can be shown one by one.
    ASSERT_EQ(journey().getFastResult().size(), 2);
    EXPECT_EQ(journey().getFastResult()[0].journeyrewards(0).amount(), 2);
    EXPECT_EQ(journey().getFastResult()[0].droprewards(0).rewardvalue(), 1010);
}
