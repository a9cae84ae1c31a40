#pragma once

#include "logic/scenes/ModeScene.h"

// The beach on which everybody waits for the world boss. The player's lead walks up to her; who reaches her
// line asks the server for the battle. The boss and the other players belong to WorldBossMainWindow.
class WorldBossScene : public ModeScene {
public:
    WorldBossScene() : ModeScene(eSceneType_WorldBoss) {}
    static WorldBossScene* create(eSceneSubType subType) { return engine::make<WorldBossScene>(subType); }

protected:
    SceneLogic* AddSceneLogic() override;
    void LoadMonsterData() override { loadMapFighters(); }
    void LoadHeroData() override { loadParty(); }
    void OnEnter() override;
};

// Who may go how far: until the fight is open, and as a ghost, nobody passes the barrier.
class WorldBossLogic : public SceneLogic {
public:
    explicit WorldBossLogic(BaseScene* scene);

    void Tick(float dt) override;

private:
    void hold(FighterObject& fighter);
    void sendMessage();

    bool m_bEntrySent = false;
    float m_fBarrierX = 0;
    float m_fEntryX = 0;
};
