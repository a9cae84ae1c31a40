// A battle of the story from its first frame to the report, with the sample package's stages.
#include "logic/scenes/FightScene.h"
#include "logic/scenes/FightSceneLogic.h"
#include "state/JourneySceneDataManager.h"
#include "tests/logic/WholeBattle.h"

namespace {

struct JourneyFight : WholeBattle {
    FightScene* enter(int stage, int type = JourneyType::Normal) {
        JourneySceneDataManager::m_pMySelf->setCurrentJourneyType(type);
        JourneySceneDataManager::m_pMySelf->setJourneySingleId(stage);
        return run<FightScene>(IScene::eSceneType_Fight, IScene::eSceneSubType(type - 1));
    }
};

}  // namespace

TEST_F(JourneyFight, AStrongPartyWinsAndReportsItsStars) {
    party(50000, 900);
    FightScene* scene = enter(3);
    ASSERT_TRUE(scene);
    scene->getControlLayer()->setAutoAttack(true);
    waitForReport(180);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].substr(0, 7), "CS21403") << sent[0];
    EXPECT_NE(sent[0].find("battleResultType: win starLevel: 3"), std::string::npos) << sent[0];
}
