#pragma once

#include <map>
#include <vector>

#include "logic/scenes/ModeScene.h"

struct ArenaHero;

// The player's line-up against another one: arena, mirror space, space ruins and hero league. In the clone
// battle, five players' heroes fight a boss. The kind of the fight says who stands where and what follows.
class ArenaScene : public ModeScene {
public:
    ArenaScene() : ModeScene(eSceneType_Arena) {}
    static ArenaScene* create(eSceneSubType subType) { return engine::make<ArenaScene>(subType); }
    bool Init(eSceneSubType subType) override;  // false for a kind that isn't one of these

    // Those whom the player fights, as the server has sent them; none in the clone battle.
    std::vector<ArenaHero> getRivals() const;
    int64_t GetObjIdByTemplateId(int templateId) const;  // of the rival's hero; 0 for nobody

    // Of the player's own side. Clones fight under ids that are made for the fight; others keep theirs.
    int64_t getFighterId(int64_t heroId) const;

    BossTopBar* addBossTopBar(int64_t fighterId) override;
    void DeadCallFun(int64_t fighterId) override;
    void ShowWin() override;
    void OnFinish() override;

    struct Kind;

protected:
    const PB_Map_DataPacket& mapData() const override;
    BossLife bossLife(const FighterObject& boss, const MonsterItemData& row) const override;
    void InitSceneData() override;
    SceneLogic* AddSceneLogic() override;
    IControlLayer* AddControlLayer() override;
    void LoadMonsterData() override { loadMapFighters(); }
    void LoadHeroData() override;
    void OnEnter() override;

private:
    void loadRivals();
    void loadCloneBoss();
    void loadParty();
    FighterObject* createFriend(int64_t heroId) const;  // null for one who is gone

    const Kind* m_pKind = nullptr;
    std::map<int, int64_t> m_TemplateObjectMap;
    std::map<int64_t, int64_t> m_mapFighterId;  // by hero id
};
