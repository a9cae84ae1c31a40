// The rows of the battle modes.
#include "logic/scenes/BattleModes.h"

#include "state/FormationManager.h"
#include "state/Places.h"
#include "tests/logic/WholeBattle.h"

namespace {

struct BattleModes : WholeBattle {};

}  // namespace

// What a new mode still lacks has a name here.
TEST_F(BattleModes, EachIsComplete) {
    for (int i = 0; i < IScene::eSceneSubType_Count; ++i) {
        const BattleMode& mode = battleMode(IScene::eSceneSubType(i));
        // The row is looked up by number and must carry that same number, which catches a row that
        // stands in the wrong place.
        EXPECT_EQ(mode.subType, i) << "would play another mode's battle";
        EXPECT_NE(mode.sceneType, IScene::eSceneType_None) << i;
        EXPECT_TRUE(mode.map) << i;
        // Fighters come either from a function of the mode's own or from a formation with a number
        // above 0.
        EXPECT_TRUE(mode.party || mode.formation > 0)
            << i << " has nobody who fights";
        EXPECT_STRNE(mode.measuredAs, "") << i;
        // The story's battles have their own state; the beach and the team's camp run theirs where they are.
        const bool runsElsewhere = mode.isStory || mode.isPeaceful || i == IScene::eSceneSubType_TeamBoss;
        // This and the next check work both ways: a mode that runs elsewhere must have neither a
        // procedure nor a way out, and any other mode must have both.
        EXPECT_EQ(mode.state.procedure == Procedure::None, runsElsewhere) << i << " can't be entered";
        EXPECT_EQ(mode.state.leaves.empty(), runsElsewhere) << i << " never ends";
        const bool isDuel = mode.sceneType == IScene::eSceneType_Arena;
        const bool isSharedBoss = mode.sceneType == IScene::eSceneType_TeamBoss ||
                                  mode.sceneType == IScene::eSceneType_WorldBossBattle ||
                                  mode.sceneType == IScene::eSceneType_CorpsDungeon;
        // "!a || b" reads as "if a, then b", so modes that are neither duels nor shared bosses
        // pass these checks.
        EXPECT_TRUE(!isDuel || mode.rivals || mode.boss) << i << " has nobody to fight against";
        EXPECT_TRUE(!isSharedBoss || mode.boss) << i << " has no boss";
        EXPECT_TRUE(isDuel ? mode.report != nullptr : !isSharedBoss || mode.reportBoss)
            << i << " tells the server nothing";
        EXPECT_TRUE(mode.place == Place::Town || rowOf(mode.place).left.section)
            << i << " leads back to a place without a mark";
    }
    // Asking for no mode gives an empty row instead of failing. The loop above doesn't reach this
    // value.
    EXPECT_EQ(battleMode(IScene::eSceneSubType_None).sceneType, IScene::eSceneType_None);
}

TEST_F(BattleModes, SayWhoFightsAndWhere) {
    party(500, 10, {FormationType::Main, FormationType::TowerDefence});
    const std::vector<int64_t> all = battleMode(IScene::eSceneSubType_JourneyCommon).getParty();
    EXPECT_EQ(all.size(), 3u);
    // party() put the same three heroes into both formations, so equal lists show that each mode
    // found its own formation filled.
    EXPECT_EQ(battleMode(IScene::eSceneSubType_TowerDefence).getParty(), all);
    // Three heroes are in the line-up, but this mode takes the lead alone.
    EXPECT_EQ(battleMode(IScene::eSceneSubType_Awaken).getParty(), std::vector<int64_t>{101});
    EXPECT_EQ(battleMode(IScene::eSceneSubType_None).getParty(), std::vector<int64_t>());

    // A map that names fewer places than there are heroes, or none.
    for (auto subType : {IScene::eSceneSubType_TeamBoss, IScene::eSceneSubType_CorpsDungeon}) {
        // There must be one place for each of the three heroes, whatever the map names.
        const BattleMode::Places places = battleMode(subType).places();
        EXPECT_EQ(places.size(), all.size()) << subType;
    }
}
