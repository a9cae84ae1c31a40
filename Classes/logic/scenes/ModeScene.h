#pragma once

#include <map>

#include "PBForward.h"
#include "logic/frame/BaseScene.h"
#include "logic/hud/BossTopBar.h"

class FighterObject;
struct MonsterItemData;

// What the battles beside the story share: a map with its effects and everybody who waits on it, a camera,
// one of two tunes, and the bars of bosses. A mode says where its map comes from (mapData) and loads its
// fighters.
class ModeScene : public BaseScene {
public:
    using BaseScene::BaseScene;
    ~ModeScene() override;

    BossTopBar* addBossTopBar(int64_t fighterId) override;  // null when he has one, or is none

protected:
    virtual const PB_Map_DataPacket& mapData() const = 0;  // from InitSceneMap on
    struct BossLife {
        int64_t full = 0;
        int64_t now = 0;
    };
    virtual BossLife bossLife(const FighterObject& boss,
                              const MonsterItemData& row) const;  // when he appears

    void InitSceneMap() override;
    void InitSceneEffect() override;
    void InitMapEffect() override;
    SceneCamera* AddSceneCamera() override;
    // What a camera of the mode's own needs to know; answers it.
    SceneCamera* setUpCamera(SceneCamera* camera) const;

    void loadMapFighters();                              // whom the map names, on their buildings
    void playBattleMusic(const char* measuredAs) const;  // the name of a chunk of ProfSystem
    void bossTopBarTick();  // shows the bars of bosses who have come into sight, one below the other
    void removeBossTopBar(int64_t fighterId);

private:
    std::map<int64_t, engine::Ref<BossTopBar>> m_BossTopBarMap;
};
