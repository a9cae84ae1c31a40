/*
 * Checks replies of several game modes: hero suites, awakening, tower defence and the view of
 * another player. Each test starts its own server and follows one piece of state through a few
 * replies. Where a battle ends, runScene() comes first, because the result page belongs to the
 * running scene.
 */
#include "messages/Awakening.pb.h"
#include "messages/HeroSuites.pb.h"
#include "messages/Journey.pb.h"
#include "messages/TowerDefence.pb.h"
#include "state/HeroDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/LookOverPlayerDataManager.h"
#include "tables/AwakeTables.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;
using testing::IsEmpty;

TEST(SuiteReplies, NewHeroesAreRememberedUntilTheyAreShown) {
    TestServer server;
    server.row("special_activity_hero_suit", {{"id", "1"}, {"heroId", "20;30"}});
    server.start();
    localPlayer().InitPlayerData(message<PB_Player>("playerId: 9 heroBag { heroId: 1 heroTemplateId: 20 }"));
    HeroSuiteManager& suites = *HeroSuiteManager::m_pMySelf;
    // Suite 99 has no row in the table and must do no harm. Suite 1 needs templates 20 and 30; the
    // player has 20, so one is missing.
    server.receive<SC24002>("heroSuitEntries { id: 1 } heroSuitEntries { id: 99 }");
    EXPECT_FALSE(suites.IsHaveCacheHero());  // he came with the login
    EXPECT_EQ(suites.GetMaxHeroNumNotGet(), 1);

    // Template 30 comes twice but is remembered once, and 40 belongs to no suite. With 20 and 30
    // owned, suite 1 can be collected.
    for (const char* hero :
         {"heroId: 2 heroTemplateId: 30", "heroId: 3 heroTemplateId: 30", "heroId: 4 heroTemplateId: 40"})
        heroes().InsertHero(message<PB_Hero>(hero));
    EXPECT_THAT(suites.GetCahceHeroData(), ElementsAre(30));
    EXPECT_EQ(suites.GetLotteryRecordHeroSuiteGroupId(), 0);
    EXPECT_TRUE(suites.IsHaveCanGetHeroSuite());

    server.receive<SC24004>("entryId: 1 rewards { type: gold amount: 1 }");
    EXPECT_FALSE(suites.IsHaveCanGetHeroSuite());
    suites.ClearSuiteHeroCache();
    EXPECT_THAT(suites.GetCahceHeroData(), IsEmpty());
}

TEST(AwakeReplies, AWonChallengeIsShownWhereThePlayerIs) {
    TestServer server;
    server.start();
    server.receive<SC22302>("remainChallengeTimes: 2 awakeLevel: 1");
    server.takeDiary();
    const char* won = "isSucceed: true rewards { type: gold amount: 1 }";
    // Outside the awakening scene the rewards are shown directly. Inside it the same reply opens
    // the result page instead. Both wins use up a challenge, so the 2 from the first reply end at
    // 0.
    server.receive<SC22312>(won);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "rewards 1|0|1", "event 164"));
    server.runScene(IScene::eSceneSubType_Awaken);
    server.receive<SC22312>(won);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene won", "event 132"));
    EXPECT_EQ(awakening().m_nRemainChallengeTimes.left(), 0);
}

TEST(TowerDefenceReplies, AWaveEndsWithAResultPage) {
    TestServer server;
    server.start();
    TowerDefenceSceneDataManager& defence = towerDefence();
    server.runScene(IScene::eSceneSubType_TowerDefence);
    server.receive<SC21806>(
        "validateResultType: success battleResultType: win rewardPoint: 3"
        " nextWaveData { wave: 4 point: 50 }");
    EXPECT_EQ(defence.getWaveId(), 4);
    EXPECT_EQ(defence.getRewardPoint(), 3);
    server.takeDiary();
    // A victory the server does not accept is a defeat, and the wave 5 it offers is ignored.
    server.receive<SC21806>("validateResultType: failed battleResultType: win nextWaveData { wave: 5 }");
    EXPECT_THAT(server.takeDiary(), testing::Contains("scene lost"));
    EXPECT_EQ(defence.getWaveId(), 4);
    // Without nextWaveData there is no wave to go on with, which is told by -1.
    server.receive<SC21806>("validateResultType: success battleResultType: win");
    EXPECT_EQ(defence.getWaveId(), -1);  // it was the last one
}

TEST(LookOver, TheLeadStandsFirst) {
    TestServer server;
    server.start();
    // Hero 6 is in the second cell, but his template 1 makes him the lead and puts him before 5.
    // His spar is found both on him and in the other player's data.
    server.receive<SC21418>(
        "cachedRole { simpleRoleInfo { roleName: 'Ada' } detailRoleInfo { formation { fighting: 7"
        " cells { hero { heroId: 5 heroTemplateId: 100 } } cells { hero { heroId: 6 heroTemplateId: 1"
        "   spars { sparId: 9 heroSparPosition: 2 } } } } } }");
    const LookOverPlayerDataManager& other = lookedOverPlayer();
    EXPECT_EQ(other.getPlayerData().m_strRoleName, "Ada");
    EXPECT_THAT(other.GetHeroBagList(), ElementsAre(6, 5));
    EXPECT_EQ(other.GetHeroById(6)->GetHeroSparIdByPos(2), 9);
    ASSERT_NE(other.GetSparById(9), nullptr);
    EXPECT_EQ(heroes().GetDataByUId(6), nullptr);  // not the player's
}
