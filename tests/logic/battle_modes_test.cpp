// The rows of the battle modes.
#include "logic/scenes/BattleModes.h"

#include "state/FormationManager.h"
#include "tests/logic/WholeBattle.h"

namespace {

struct BattleModes : WholeBattle {};

}  // namespace

// A row in the wrong place would play another mode's battle.
TEST_F(BattleModes, EachSubTypeHasItsRow) {
    for (int i = IScene::eSceneSubType_JourneyCommon; i <= IScene::eSceneSubType_HeroLeague; ++i) {
        const BattleMode& mode = battleMode(IScene::eSceneSubType(i));
        EXPECT_EQ(mode.subType, i);
        EXPECT_NE(mode.sceneType, IScene::eSceneType_None) << i;
        EXPECT_TRUE(mode.map) << i;
    }
    EXPECT_EQ(battleMode(IScene::eSceneSubType_None).sceneType, IScene::eSceneType_None);
}

TEST_F(BattleModes, SayWhoFightsAndWhere) {
    party(500, 10, {FormationType::Main, FormationType::TowerDefence});
    const std::vector<int64_t> all = battleMode(IScene::eSceneSubType_JourneyCommon).getParty();
    EXPECT_EQ(all.size(), 3u);
    EXPECT_EQ(battleMode(IScene::eSceneSubType_TowerDefence).getParty(), all);
    EXPECT_EQ(battleMode(IScene::eSceneSubType_Awaken).getParty(), std::vector<int64_t>{101});
    EXPECT_EQ(battleMode(IScene::eSceneSubType_None).getParty(), std::vector<int64_t>());

    // A map that names fewer places than there are heroes, or none.
    for (auto subType : {IScene::eSceneSubType_TeamBoss, IScene::eSceneSubType_CorpsDungeon}) {
        const BattleMode::Places places = battleMode(subType).places();
        EXPECT_EQ(places.size(), all.size()) << subType;
    }
}
