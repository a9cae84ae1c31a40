/*
 * Checks when the mirror space shows its red dots and when a battle result changes its progress.
 * Both tests run a table of cases against one server, so what a reply stores is still there when
 * the next case begins.
 */
#include "messages/MirrorSpace.pb.h"
#include "state/CorpsDataManager.h"
#include "state/MirrorSpaceDataManager.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;

TEST(MirrorSpace, ItsDotShowsWhatIsLeftToDo) {
    TestServer server;
    server.start();
    // Finished runs open reward positions from 0 on: with 3 finished and 0 and 2 received,
    // position 1 is left and the dot shows. A player not yet invited gets it without any run. The
    // huge count still has to be answered at once.
    struct {
        const char* panel;
        bool dot, helpDot;
    } cases[] = {
        {"invited: 1 progress { finishNum: 3 receivedRewardPositions: 0 receivedRewardPositions: 2 }", true,
         false},
        {"invited: 1 progress { finishNum: 2 receivedRewardPositions: 0 receivedRewardPositions: 1 }", false,
         false},
        {"invited: 1 progress { finishNum: 2 }", true, false},
        {"invited: 1 progress { finishNum: 0 }", false, false},
        {"progress { finishNum: 0 }", true, false},
        {"invited: 1 progress { remainAssistTimes: 1 invitationSize: 2 }", true, true},
        {"invited: 1 progress { finishNum: 9000000000000000000 }", true, false},
    };
    for (const auto& it : cases) {
        server.receive<SC23502>(it.panel);
        const CorpsDataManager& dots = corps();
        EXPECT_EQ(dots.getRemindForFunctions(MirrorSpaceDataManager::kReminder), it.dot) << it.panel;
        EXPECT_EQ(dots.getRemindForFunctions(MirrorSpaceDataManager::kHelpReminder), it.helpDot) << it.panel;
    }
}

TEST(MirrorSpace, OnlyAcceptedVictoriesCount) {
    TestServer server;
    server.start();
    server.runScene(IScene::eSceneSubType_MirrorSpace);
    const MirrorSpaceDataManager& mirrors = *MirrorSpaceDataManager::m_pMySelf;
    server.receive<SC23502>("progress { finishNum: 1 }");
    server.takeDiary();
    // The server must accept the result and the battle must be won. The first two cases fail one
    // condition each and leave the progress at 1, so their order before the success matters.
    struct {
        const char* result;
        const char* page;
        int finished;
    } cases[] = {
        {"validateResultType: failed battleResultType: win progress { finishNum: 2 }", "scene lost", 1},
        {"validateResultType: success battleResultType: failed progress { finishNum: 2 }", "scene lost", 1},
        {"validateResultType: success battleResultType: win progress { finishNum: 2 }", "scene won", 2},
    };
    for (const auto& it : cases) {
        server.receive<SC23508>(it.result);
        EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", it.page));
        EXPECT_EQ(mirrors.getProgress().m_llFinishNum, it.finished);
    }
}
