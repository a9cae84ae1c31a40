/*
 * Registers a factory for each battle scene type, so that the scene manager can make a scene from
 * its type and sub type without knowing the classes. The factories capture nothing and pass the
 * sub type on to the class's own create. The manager must exist before provideBattleScenes is
 * called, since its pointer is used unchecked, and a type has no factory from here until this has
 * run.
 */
#include "logic/scenes/BattleScenes.h"

#include "logic/scenes/ArenaScene.h"
#include "logic/scenes/CorpsDungeonFightScene.h"
#include "logic/scenes/FightDisplayScene.h"
#include "logic/scenes/FightScene.h"
#include "logic/scenes/TeamBossFightScene.h"
#include "logic/scenes/TowerDefenceScene.h"
#include "logic/scenes/WorldBossBattleScene.h"
#include "logic/scenes/WorldBossScene.h"

void provideBattleScenes() {
    SceneManager& scenes = *SceneManager::m_pMySelf;
    // The written return type gives all these lambdas one signature; without it each would return
    // a pointer to its own class.
    scenes.ProvideScene(IScene::eSceneType_Fight,
                        [](IScene::eSceneSubType subType) -> IScene* { return FightScene::create(subType); });
    scenes.ProvideScene(IScene::eSceneType_Arena,
                        [](IScene::eSceneSubType subType) -> IScene* { return ArenaScene::create(subType); });
    scenes.ProvideScene(IScene::eSceneType_TowerDefence, [](IScene::eSceneSubType subType) -> IScene* {
        return TowerDefenceScene::create(subType);
    });
    scenes.ProvideScene(IScene::eSceneType_FightDisplay, [](IScene::eSceneSubType subType) -> IScene* {
        return FightDisplayScene::create(subType);
    });
    scenes.ProvideScene(IScene::eSceneType_CorpsDungeon, [](IScene::eSceneSubType subType) -> IScene* {
        return CorpsDungeonFightScene::create(subType);
    });
    scenes.ProvideScene(IScene::eSceneType_WorldBoss, [](IScene::eSceneSubType subType) -> IScene* {
        return WorldBossScene::create(subType);
    });
    scenes.ProvideScene(IScene::eSceneType_WorldBossBattle, [](IScene::eSceneSubType subType) -> IScene* {
        return WorldBossBattleScene::create(subType);
    });
    scenes.ProvideScene(IScene::eSceneType_TeamBoss, [](IScene::eSceneSubType subType) -> IScene* {
        return TeamBossFightScene::create(subType);
    });
}
