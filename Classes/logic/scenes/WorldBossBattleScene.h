#pragma once

#include "logic/scenes/SharedBossScene.h"

// The fight against the world boss, whom the whole server fights at the same time.
class WorldBossBattleScene : public SharedBossScene {
public:
    WorldBossBattleScene() : SharedBossScene(eSceneType_WorldBossBattle) {}
    static WorldBossBattleScene* create(eSceneSubType subType) {
        return engine::make<WorldBossBattleScene>(subType);
    }
    void onRefused() override;
    void OnFinish() override;
    void Destroy() override;

protected:
    void InitSceneData() override;
    SceneLogic* AddSceneLogic() override;
    void OnEnter() override;
    std::string othersNotice() const override { return "WorldBossWindowNotice.LayoutJson"; }
};
