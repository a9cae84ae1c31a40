/*
 * Checks the replies about the world boss and the team boss: who may enter, how a battle ends,
 * what is paid out and how the board is kept. The tests send replies in text form through a
 * TestServer, then compare its diary and the public state of the two data managers. Much of the
 * outcome depends on fields that the tests set beforehand, such as the selected battle or the
 * result already known, so these have to be set before the reply is received.
 */
#include "messages/Session.pb.h"
#include "messages/TeamBoss.pb.h"
#include "messages/WorldBoss.pb.h"
#include "state/TeamBossFightDataManager.h"
#include "state/WorldBossSceneDataManager.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;

namespace {

struct WorldBoss : testing::Test {
    TestServer server;
    WorldBossSceneDataManager& boss() { return *WorldBossSceneDataManager::m_pMySelf; }
    void SetUp() override { server.start(); }
};

}  // namespace

// A refusal gives only a tip, while a permission sends the request CS23611. The first SC23612 then
// brings events 466 and 78 besides 454; the second brings 454 alone, so an update doesn't lead him
// there again.
TEST_F(WorldBoss, ABoardLeadsToHimOnce) {
    server.receive<SC23602>("canEntryScene: false");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "tip "));
    server.receive<SC23602>("canEntryScene: true heroReviveCountdown: 60000");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "CS23611", "event 111"));
    // Needed for the entry: the next test leaves it out and gets a tip in place of events 466 and
    // 78.
    server.provideScenes();
    server.receive<SC23612>("bossInfo { bossHp: 5 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 466", "event 78", "event 454"));
    EXPECT_TRUE(boss().m_HeroRevive.isRunning());
    // A boss without health ends the revival countdown at once, although it was given 60000.
    server.receive<SC23612>("bossInfo { bossHp: 0 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 454"));
    EXPECT_TRUE(boss().m_HeroRevive.takeEnd());  // he revives now
}

TEST_F(WorldBoss, WithoutHisPlaceTheTownStaysOpen) {
    server.receive<SC23602>("canEntryScene: true");
    server.takeDiary();
    server.receive<SC23612>("bossInfo { bossHp: 5 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "tip ", "event 454"));
}

TEST_F(WorldBoss, OneReplyAnswersEntryReportsAndResult) {
    using Boss = WorldBossSceneDataManager;
    server.runScene(IScene::eSceneSubType_WorldBossBattle);
    // What SC23604 means depends on whether the player is entering and on the result already
    // known. An end countdown of -1 with no result reports a loss before the scene is lost; with a
    // result it only closes the scene. The health of 5000000000 doesn't fit into 32 bits, so the
    // first case also fails if it is narrowed on the way.
    struct {
        bool isEntering;
        Boss::Result result;
        const char* reply;
        std::vector<std::string> effects;
    } cases[] = {
        {false, Boss::None, "bossInfo { bossHp: 5000000000 }", {"scene boss 5000000000"}},
        {false, Boss::Won, "activityEndCountdown: -1", {"scene won"}},
        {false, Boss::Lost, "", {"scene lost"}},
        {false, Boss::None, "activityEndCountdown: -1", {"scene report lost", "scene lost"}},
        {true, Boss::None, "activityEndCountdown: -1", {"event 454"}},  // too late to begin
        {true, Boss::None, "bossInfo { bossHp: 0 }", {"event 454"}},
    };
    for (const auto& it : cases) {
        // Both fields are set for each case, so that none inherits the state of the one before.
        boss().m_bEnteringBattle = it.isEntering;
        boss().m_eResult = it.result;
        server.receive<SC23604>(it.reply);
        std::vector<std::string> effects = it.effects;
        effects.insert(effects.begin(), "event 113");
        EXPECT_EQ(server.takeDiary(), effects);
        // The result is used up by the reply, so it can't decide the next battle.
        EXPECT_EQ(boss().m_eResult, Boss::None);
        EXPECT_NE(GetActiveProcedure(), Procedure::WorldBoss);
    }
    boss().m_bEnteringBattle = true;
    server.receive<SC23604>("bossInfo { bossHp: 7 }");
    EXPECT_EQ(GetActiveProcedure(), Procedure::WorldBoss);
    server.miss<SC23604>();
    // The diary wasn't taken after the entry, so it holds one event 113 for the reply and one for
    // the miss. A miss during the battle reports a loss.
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 113", "scene report lost"));
}

namespace {

struct TeamBoss : testing::Test {
    TestServer server;
    TeamBossFightDataManager& fights() { return *TeamBossFightDataManager::m_pMySelf; }
    // Puts a board in place and drops its diary entries, so that a test sees only what comes
    // after.
    void board(const std::string& monsters) {
        server.receive<SC22220>("board { " + monsters + " }");
        server.takeDiary();
    }
    // The ids in the order in which the manager keeps the monsters, so the tests can check sorting
    // and removal together.
    std::vector<int> battles() {
        std::vector<int> ids;
        for (const auto& monster : fights().getMonsters())
            ids.push_back(monster.m_nBattleId);
        return ids;
    }
};

}  // namespace

TEST_F(TeamBoss, BossesThatThePlayerHasForHimselfComeFirst) {
    server.start();
    board(
        "monster { battleId: 1 } monster { battleId: 2 status: hasReward exclusiveCountdown: 9000 }"
        " monster { battleId: 3 exclusiveCountdown: 9000 } monster { battleId: 4 exclusiveCountdown: 999 }");
    // Only 3 moves to the front. 2 has the same countdown but already has a reward, and the 999 of
    // 4 isn't enough; these two and 1 keep the order in which they were sent.
    EXPECT_THAT(battles(), ElementsAre(3, 1, 2, 4));
}

TEST_F(TeamBoss, OnlyTheBossWhoseEndItIsLeavesTheBoard) {
    server.start();
    // The reply SC22212 names no battle; the one selected here is the one that leaves the board.
    fights().m_nSelectedBattleId = 2;
    board("monster { battleId: 3 } monster { battleId: 2 monsterTemplateId: 20 } monster { battleId: 1 }");
    struct {
        const char* reply;
        const char* popUp;
    } cases[] = {
        {"rankRewards {} killRewards { amount: 120 } joinRewards {}", "event 323 5 20"},
        {"rankRewards {} killRewards {}", "event 323 3 0"},  // twice: the others stay
        {"rankRewards {} joinRewards {}", "event 323 4 0"},
        {"joinRewards {}", "event 323 2 0"},
    };
    // The order of the cases matters. The first removes battle 2, and its pop-up carries 20, the
    // template id from the board; the later ones find him gone and carry 0. The number before it
    // changes with the rewards present: 5 for kill and join, 3 for kill alone, 4 for join alone, 2
    // without a rank reward.
    for (const auto& it : cases) {
        server.receive<SC22212>(it.reply);
        EXPECT_THAT(server.takeDiary(), testing::Contains(it.popUp));
        EXPECT_THAT(battles(), ElementsAre(3, 1));
    }
}

TEST_F(TeamBoss, MoreBattlePointsLeadOnToTheBattle) {
    server.start();
    struct {
        int battle, points, has;
        std::vector<std::string> steps;
    } cases[] = {
        {-1, 3, 6, {"event 324 1"}},
        {7, 3, 2, {"event 323 13"}},
        {7, 3, 3, {"CS22205 battleId: 7 bp: 3", "event 111", "event 324 1"}},
        {7, 4, 4, {"CS22425 battleId: 7", "event 111", "event 326"}},
    };
    // Without a battle (-1) the points only lead to event 324. With battle 7 and a price of 3,
    // having 2 gives pop-up 13 and having 3 sends the request. A price of 4 takes another request,
    // CS22425.
    for (const auto& it : cases) {
        fights().m_nBattleId = it.battle;
        fights().m_nSelectedBattlePoint = it.points;
        localPlayer().SetPlayerBP(it.has);
        // Drops whatever setting the points may have written.
        server.takeDiary();
        server.receive<SC22424>();
        std::vector<std::string> diary = server.takeDiary();
        // Keeps only the end of the diary, as long as the expected steps: of five entries and
        // three steps the first two go. The min keeps the iterator from running before the
        // beginning when the diary is shorter.
        diary.erase(diary.begin(), diary.end() - std::min(diary.size(), it.steps.size()));
        EXPECT_EQ(diary, it.steps);
    }
}

TEST_F(TeamBoss, ACancelledBattleGivesNothing) {
    server.start();
    server.runScene(IScene::eSceneSubType_TeamBoss);
    // Both rounds send a reward of 9 and have the boss marked as killed, so the result type alone
    // makes the difference: cancelling loses the scene and leaves the score at 0.
    for (bool isCancelled : {true, false}) {
        fights().m_bBossKilled = true;
        server.receive<SC22210>(std::string("bpRewards { amount: 9 } battleResultType: ") +
                                (isCancelled ? "boss_activity_cancel" : "boss_activity_win"));
        EXPECT_THAT(server.takeDiary(), testing::Contains(isCancelled ? "scene lost" : "scene won"));
        EXPECT_EQ(fights().m_nBattleRewardScore, isCancelled ? 0 : 9);
    }
    server.miss<SC22206>();  // refused: the board is asked for again, at no cost
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "CS22203", "event 111"));
}

TEST_F(TeamBoss, WithoutTablesThereIsNoPeriod) {
    server.start();
    EXPECT_EQ(fights().GetCurrentPeriodId(), 0);
}

TEST_F(TeamBoss, TablesOfThePeriod) {
    for (const char* id : {"1", "2", "3"})
        server.row("boss_plus", {{"id", id}});
    server.row("boss_monster_reward",
               {{"id", "1"}, {"periodId", "2"}, {"monsterId", "20"}, {"killReward", "8|0|5"}});
    server.row("boss_monster_reward",
               {{"id", "2"}, {"periodId", "1"}, {"monsterId", "20"}, {"killReward", "8|0|6"}});
    server.start();
    struct {
        const char* match;
        int period, killScore;
    } cases[] = {
        {"activityId: 7 activityTemplateId: 9", 1, 6},
        {"activityId: 6 activityTemplateId: 2", 2, 5},
        {"activityId: 6", 3, -1},
    };
    // The score is the last number of killReward in the row for both the period and the monster.
    // In period 2 monster 20 has "8|0|5", which gives 5, and in period 1 it gives 6. Period 3 has
    // no such row, so the answer is -1.
    for (const auto& it : cases) {
        server.receive<SC22202>(std::string("board { match { ") + it.match + " } }");
        EXPECT_EQ(fights().GetCurrentPeriodId(), it.period);
        EXPECT_EQ(fights().GetScoreForKillReward(20), it.killScore);
    }
    fights().m_BossResult.m_nKillScore = 120;  // of one that has ended: the others keep theirs
    EXPECT_EQ(fights().GetScoreForKillReward(20), -1);
}

TEST_F(TeamBoss, TheMatchBoardTellsWhetherHeIsInAMatch) {
    server.start();
    server.receive<SC22202>("board { match { matchId: 3 status: during } }");
    EXPECT_TRUE(fights().m_bInMatch && fights().IsRunningOfTheMatch());
    EXPECT_TRUE(fights().getMatch().m_End.isRunning());  // no second left and still on: asked for again soon
    // A board without a match has to clear what the one before has set.
    server.receive<SC22202>("board { activityId: 2 }");
    EXPECT_TRUE(!fights().m_bInMatch && fights().IsNoJoinTheMatch());
}

TEST_F(TeamBoss, AHeartbeatBeginsTheNextSection) {
    server.start();
    // A heartbeat that carries only the number of the current section.
    const auto hear = [this](int section) {
        SC21004 heartbeat;
        heartbeat.mutable_bossactivityinfo()->set_curactivitysectionid(section);
        fights().LoadHeartbeat(heartbeat);
    };
    hear(3);
    server.receive<SC22202>(
        "board { match { matchId: 7 activitySectionId: 4 status: during endTime: 300 } }");
    fights().LoadHeartbeat({});  // not every one speaks of sections
    // The same section as on the board, so its countdown goes on; only the 5 below ends it early.
    hear(4);
    EXPECT_TRUE(fights().getMatch().m_End.isRunning());
    hear(5);
    EXPECT_FALSE(fights().getMatch().m_End.isRunning());
    // The end is taken from a copy, so the match itself keeps its countdown unchanged.
    EXPECT_TRUE(Countdown(fights().getMatch().m_End).takeEnd());  // the window asks for the next board
    EXPECT_EQ(fights().getMatch().m_nActivitySectionId, 4);       // its number comes with the board
}
