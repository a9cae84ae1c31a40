#pragma once

#include "logic/scenes/SharedBossScene.h"

// The fight against a boss of the corps dungeon. He has the wounds that the corps has made so far, and
// whoever comes back from him brings something along, however it has ended.
class CorpsDungeonFightScene : public SharedBossScene {
public:
    CorpsDungeonFightScene() : SharedBossScene(eSceneType_CorpsDungeon) {}
    static CorpsDungeonFightScene* create(eSceneSubType subType) {
        return engine::make<CorpsDungeonFightScene>(subType);
    }
    void FightBegin() override;

protected:
    SceneLogic* AddSceneLogic() override;
    void OnEnter() override;
};
