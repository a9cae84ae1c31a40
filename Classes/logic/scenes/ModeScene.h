#pragma once

#include <map>

#include "logic/frame/BaseScene.h"
#include "logic/hud/BossTopBar.h"
#include "logic/scenes/BattleModes.h"

class FighterObject;
class PB_Map_DataPacket;

// What all battles share: a map with its effects and everybody who waits on it, a camera,
// one of two tunes, the bars of bosses, and where the player is afterwards. The mode's row says how.
class ModeScene : public BaseScene {
public:
    using BaseScene::BaseScene;
    ~ModeScene() override;

    // Of the player's own side. Guests fight under ids that are made for the fight; others keep theirs.
    int64_t getFighterId(int64_t heroId) const;

    BossTopBar* addBossTopBar(int64_t fighterId) override;  // null when he has one, or is none
    void OnFinish() override;
    void Destroy() override;

protected:
    void OnEnter() override;
    virtual const PB_Map_DataPacket& mapData() const;

    void InitSceneData() override;
    void InitSceneMap() override;
    void InitSceneEffect() override;
    void InitMapEffect() override;
    SceneCamera* AddSceneCamera() override;
    IControlLayer* AddControlLayer() override;
    // What a camera of the mode's own needs to know; answers it.
    SceneCamera* setUpCamera(SceneCamera* camera) const;

    // The template of a monster that the map names.
    virtual int monsterFor(int64_t objectId, int monsterId) const { return monsterId; }
    void loadMapFighters();  // whom the map names, on their buildings
    void loadParty();
    FighterObject* loadBoss();  // null when there is none
    // Shows the bars of bosses who have come into sight, one below the other, and answers whose are shown.
    std::vector<int64_t> bossTopBarTick();
    void removeBossTopBar(int64_t fighterId);

private:
    std::map<int64_t, engine::Ref<BossTopBar>> m_BossTopBarMap;
    std::map<int64_t, int64_t> m_mapFighterId;  // by hero id
};
