/*
 * Checks how battle replies act on the player, the running scene and the active procedure. The
 * same reply can mean different things depending on the scene, so the tests send it with no scene,
 * with another kind and with the right one. Where a scene was just started, the diary is mostly
 * cleared first, so that the comparison covers the reply alone.
 */
#include "messages/Journey.pb.h"
#include "messages/WantedMissions.pb.h"
#include "state/JourneySceneDataManager.h"
#include "state/WantedMissionManager.h"
#include "tests/handlers/TestServer.h"

using testing::Contains;
using testing::ElementsAre;

namespace {

struct JourneyReplies : testing::Test {
    TestServer server;
    JourneyReplies() {
        server.row("journey_single", {{"id", "101"}});
        server.row("journey_group_normal", {{"id", "1"}, {"chapter", "1"}, {"stageId", "101"}});
        server.start();
    }
};

}  // namespace

TEST_F(JourneyReplies, ABattleIsGrantedFoughtAndJudged) {
    // The reply ties rewards to monsters by objectId; an id that wasn't sent yields null.
    server.receive<SC21402>(
        "journeyInfo { journeyId: 101 monsters { objectId: 8 dropRewards { type: gold } } }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "explores 0", "guide"));
    EXPECT_NE(journey().getMonsetReward(8), nullptr);
    EXPECT_EQ(journey().getMonsetReward(9), nullptr);

    const char* won = "journeyEndResult { resultType: win roleProperties { type: gold value: 30 } }";
    server.receive<SC21404>(won);  // the player has left the battle: he keeps what it brought
    EXPECT_EQ(localPlayer().GetPlayerGold(), 30);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 1", "event 132"));

    // The gold property is applied again, but the arena scene gets no "scene won".
    server.runScene(IScene::eSceneSubType_Arena);  // nor does it end somebody else's
    server.receive<SC21404>(won);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 1", "event 132"));

    server.runScene(IScene::eSceneSubType_JourneyCommon);
    server.takeDiary();
    server.receive<SC21404>(won);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 1", "scene won", "event 132"));

    // A failed validation outweighs the win inside the same message: the scene is lost, and event
    // 1 for the gold doesn't come.
    server.receive<SC21404>(std::string("validateResultType: failed ") + won);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene lost", "event 132"));
}

TEST_F(JourneyReplies, ASkippedBattleWithoutResultIsLost) {
    server.runScene(IScene::eSceneSubType_JourneyCommon);
    server.takeDiary();
    // No result is included, and the running scene must still be ended, so it counts as lost.
    server.receive<SC21410>("rushType: journey_skip");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene lost"));
    // A sweep carries its journey id and ends no scene, though one was started above.
    server.receive<SC21410>("rushType: journey_sweep journeyId: 101");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 281 101", "event 279", "event 282",
                                                "event 310", "event 313", "event 255"));
}

TEST_F(JourneyReplies, TrialsFollowATrialsBattle) {
    server.receive<SC21420>();
    EXPECT_EQ(GetActiveProcedure(), Procedure::Trial);
    // Set away from Trial so that a second switch would show. While a trial scene runs, the reply
    // finishes that scene and leaves the procedure alone.
    SetActiveProcedure(Procedure::Explore);
    server.runScene(IScene::eSceneSubType_JourneyTrial);
    server.takeDiary();
    server.receive<SC21420>();
    EXPECT_EQ(GetActiveProcedure(), Procedure::Explore);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene finished"));
}

TEST_F(JourneyReplies, WantedMissionsAreJourneyBattlesOfTheirOwn) {
    server.receive<SC24102>("wantedPanel { refresheLast: 2 missionPanel { journeyId: 101 star: 3 } }");
    EXPECT_EQ(wantedMissions().getMissions().at(0).m_nStar, 3);
    // Being granted a wanted mission sets the shared journey state, so its type and id are read
    // from journey() and not from the mission manager.
    server.receive<SC24106>("journeyId: 101");
    EXPECT_EQ(journey().getCurrentJourneyType(), JourneyType::Wanted);
    EXPECT_EQ(journey().getJourneySingleId(), 101);
    server.runScene(IScene::eSceneSubType_Wanted);
    server.takeDiary();

    // The rewards are stored with the journey's battle rewards, and the finished mission leaves
    // the list.
    server.receive<SC24108>("isSucceed: true rewards { type: gold amount: 5 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "scene won", "event 132"));
    EXPECT_EQ(journey().getBattleRewards().m_vecJourney.at(0).m_llAmount, 5);
    EXPECT_TRUE(wantedMissions().getMissions().empty());

    // These rewards are shown directly. Event 545 waits until their window is closed, so it is
    // missing from the first diary.
    server.receive<SC24110>("rewards { type: gold amount: 5 }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "rewards 1|0|5"));
    server.closeRewards();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 545"));
}
