/*
 * Checks what the game does with arena and clone battle replies. Each test passes replies in
 * protobuf's text format to a TestServer and compares its diary, where events, requests and scene
 * calls are written in order, or reads the state managers directly. Taking the diary also empties
 * it, so the helpers take it once to drop what the preparation wrote.
 */
#include "messages/Arena.pb.h"
#include "messages/CloneBattle.pb.h"
#include "records/Player.pb.h"
#include "state/ArenaSceneDataManager.h"
#include "state/CloneBattleManager.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;

namespace {

struct ArenaReplies : testing::Test {
    TestServer server;
    ArenaSceneDataManager& arena() { return *ArenaSceneDataManager::m_pMySelf; }

    void SetUp() override {
        // Each place gets an x of its own, from 1 to 18, which the test of rivals standing apart
        // relies on. Table rows are added before start().
        for (int i = 1; i <= 18; i++)
            server.row("arena_hero_position",
                       {{"id", std::to_string(i)}, {"position", std::to_string(i) + ",0"}});
        server.row("hero", {{"id", "20"}, {"formationRow", "1"}});
        server.start();
        // The same 9 stands in the list that open() sends, which makes that entry the player's
        // own.
        localPlayer().InitPlayerData(message<PB_Player>("playerId: 9"));
        server.takeDiary();
    }
    // Sends a board with one rival, 5, who can be challenged, and the player himself at rank 2.
    void open(int times, int wait) {
        server.receive<SC22402>(
            "remainChallengeTimes: " + std::to_string(times) + " challengeCD: " + std::to_string(wait) +
            " listElement { challenge: true arenaListElement { identification: 5 rank: 1 } }"
            " listElement { arenaListElement { identification: 9 rank: 2 } }");
        server.takeDiary();
    }
};

}  // namespace

TEST_F(ArenaReplies, TheNextStepTowardsABattle) {
    struct {
        int times, wait, choice;
        const char* step;
    } cases[] = {
        {0, 0, 0, "CS22403"},
        {1, 90000, 0, "CS22407"},
        {1, 90000, ArenaSceneDataManager::Sweep, "CS22419"},  // nobody waits for that
        {1, 0, ArenaSceneDataManager::Promotion, "CS22413"},
        {1, 0, 0, "event 344"},
    };
    // The board is sent anew for each case, so none depends on the one before. Without challenges
    // left the step is CS22403; with one left but a wait of 90000 it is CS22407, unless the choice
    // is Sweep. Only the first diary entry is compared.
    for (const auto& it : cases) {
        open(it.times, it.wait);
        arena().autoEnterArenaBattle(it.choice);
        EXPECT_EQ(server.takeDiary()[0], it.step);
    }
    EXPECT_EQ(arena().getEnemyChallengeItem().m_llId, 5);
    EXPECT_EQ(arena().getCurrentRanking(), 2);
}

// With no challenges left the first call only asks for more. The reply that brings one then leads
// to event 344 without a second call, and a refusal because the opponent is fighting ends the
// automatic entry.
TEST_F(ArenaReplies, ABoughtChallengeGoesOnByItself) {
    open(0, 0);
    arena().autoEnterArenaBattle(0);
    server.takeDiary();
    server.receive<SC22406>("remainChallengeTimes: 1");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 355", "event 337", "event 344"));
    server.receive<SC22416>("responseStatus: opponent_in_fighting");
    EXPECT_FALSE(arena().isAutoEntering());
    EXPECT_THAT(server.takeDiary(), testing::Contains("event 333"));
}

TEST_F(ArenaReplies, WhoIsNotInTheNewListHasNoPlaceInIt) {
    open(1, 0);
    // Makes sure that there was a place to lose, or the last check would prove nothing.
    ASSERT_NE(arena().getMineChallengeItem(), nullptr);
    server.receive<SC22402>(
        "listElement { arenaListElement { identification: 5 } }"
        " listElement { arenaListElement { identification: 6 } }");
    EXPECT_EQ(arena().getMineChallengeItem(), nullptr);
}

TEST_F(ArenaReplies, RivalsOfOneKindStandApart) {
    server.receive<SC22416>(
        "responseStatus: success_response arenaHeros { heroTemplateId: 20 }"
        " arenaHeros { heroTemplateId: 20 }");
    auto places = arena().getEnemyStandPos();
    // Both places are read by index below, so a wrong count has to stop the test.
    ASSERT_EQ(places.size(), 2u);
    EXPECT_NE(places[0].x, places[1].x);
}

// The result arrives once before any scene is run and once in a scene that isn't the arena. That
// scene must not be won by it, but the rank is still taken over.
TEST_F(ArenaReplies, LateResultsDisturbNobody) {
    server.receive<SC22418>("isSucceed: true currentRank: 3");
    server.runScene(IScene::eSceneSubType_JourneyCommon);
    server.receive<SC22418>("isSucceed: true currentRank: 3");
    EXPECT_THAT(server.takeDiary(), testing::Not(testing::Contains("scene won")));
    EXPECT_EQ(arena().getCurrentRanking(), 3);
}

TEST_F(ArenaReplies, ACloneTeamOfFiveMayFight) {
    // A reference into the player's state, so each check sees what the latest reply has set.
    bool& dot = localPlayer().getHeartUpdateTag().battleClone;
    std::string four =
        "roleHero { roleId: 1 } roleHero { roleId: 2 } roleHero { roleId: 3 }"
        " roleHero { roleId: 9 times: 1 } maxTargetarget: 2";
    server.receive<SC24202>("status: 2 clonePanel { " + four + " }");
    EXPECT_FALSE(dot);
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "event 549", "event 550", "event 465", "event 249", "event 555"));
    // The fifth role, 4, turns the dot on, yet it must not appear in the previous team.
    server.receive<SC24204>("clonePanel { " + four + " roleHero { roleId: 4 } }");
    EXPECT_TRUE(dot);
    EXPECT_EQ(clones().getPreviousTeam().count(4), 0u);

    server.takeDiary();
    server.miss<SC24216>();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "CS24201", "event 111"));
}
