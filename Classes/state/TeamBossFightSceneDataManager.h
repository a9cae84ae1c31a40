#pragma once

#include <memory>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_Map_DataPacket;

// The battlefield of a team boss fight.
class TeamBossFightSceneDataManager : public PlayerState,
                                      public vestra_win::Singleton<TeamBossFightSceneDataManager> {
public:
    TeamBossFightSceneDataManager();
    ~TeamBossFightSceneDataManager() override;

    void Init();  // reads the map that the server has named
    const PB_Map_DataPacket& getMapDataPacket() const { return *m_map; }

private:
    std::unique_ptr<PB_Map_DataPacket> m_map;
};

inline TeamBossFightSceneDataManager& teamBossScene() {
    return *TeamBossFightSceneDataManager::m_pMySelf;
}
