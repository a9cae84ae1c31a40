#pragma once

#include "logic/scenes/ModeScene.h"

struct TowerDefenceData;

// Wave after wave runs against the player's base. His heroes and buildings keep their wounds; between two
// waves a window (TowerDefenceConfigWindow) lets him mend them, and then begins the next one here. How
// everybody came out of the last wave stands in TowerDefenceSceneDataManager.
class TowerDefenceScene : public ModeScene {
public:
    TowerDefenceScene() : ModeScene(eSceneType_TowerDefence) {}
    static TowerDefenceScene* create(eSceneSubType subType) {
        return engine::make<TowerDefenceScene>(subType);
    }

    // He is back on his feet, or it stands again, by the state's record. Whoever stood there before goes.
    void addHero(int64_t heroId);
    void addBuiding(int64_t buildingId);
    void ReshowHeroData();  // the heroes' buttons

    void FightBegin() override;  // the next wave
    void FightEnd(int64_t fighterId, int result, bool slowMotion, std::function<void()> onDone) override;
    void ShowWin() override;
    void ShowFailed() override;
    void onHurt(const FighterObject& fighter, int amount) override;
    void DeadCallFun(int64_t fighterId) override;

    bool isWaveComing() const { return m_bWaveComing; }  // some of its monsters aren't there yet

protected:
    void InitSceneData() override;
    SceneCamera* AddSceneCamera() override;
    SceneLogic* AddSceneLogic() override;
    void LoadMonsterData() override { loadMapFighters(); }
    void LoadHeroData() override;
    void OnEnter() override;
    void LogicTick(float dt) override;

private:
    void showEnterReward();
    void showConfig();
    void ReShowBuildingData();
    void addMonster();
    void addMonsterIn();
    FighterObject* createHero(int64_t heroId);

    const TowerDefenceData* m_pTowerDefenceData = nullptr;  // null when the table lacks it
    int64_t m_llNextMonsterId = 101000;
    size_t m_nSpawnIndex = 0;
    bool m_bWaveComing = false;
};
