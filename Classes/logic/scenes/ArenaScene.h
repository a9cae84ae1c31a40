#pragma once

#include <map>
#include <vector>

#include "logic/scenes/ModeScene.h"

struct ArenaHero;

// The player's line-up against another one: arena, mirror space, space ruins and hero league. In the clone
// battle, five players' heroes fight a boss.
class ArenaScene : public ModeScene {
public:
    ArenaScene() : ModeScene(eSceneType_Arena) {}
    static ArenaScene* create(eSceneSubType subType) { return engine::make<ArenaScene>(subType); }

    // Those whom the player fights, as the server has sent them; none in the clone battle.
    std::vector<ArenaHero> getRivals() const;
    // Of the rival's hero; 0 for nobody. He may have several of a kind: `which` counts them as getRivals
    // does.
    int64_t GetObjIdByTemplateId(int templateId, size_t which = 0) const;

    BossTopBar* addBossTopBar(int64_t fighterId) override;
    void DeadCallFun(int64_t fighterId) override;

protected:
    SceneLogic* AddSceneLogic() override;
    void LoadMonsterData() override { loadMapFighters(); }
    void LoadHeroData() override;
    void OnEnter() override;

private:
    void loadRivals();

    std::map<int, std::vector<int64_t>> m_TemplateObjectMap;
};
