#pragma once

#include <cstdint>
#include <memory>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_Map_DataPacket;

// The battle against a boss of the corps dungeon.
class CorpsDungeonFightManager : public PlayerState, public vestra_win::Singleton<CorpsDungeonFightManager> {
public:
    CorpsDungeonFightManager();
    ~CorpsDungeonFightManager() override;

    int m_nOutcome = -1;  // 1 won; 0 lost, or its result has come; -1 there was none
    int m_nBossId = 0;
    int64_t m_llBossHp = 0;

    void init();  // reads the map
    const PB_Map_DataPacket& getMapData() const { return *m_map; }

private:
    std::unique_ptr<PB_Map_DataPacket> m_map;
};

inline CorpsDungeonFightManager& corpsDungeonFight() {
    return *CorpsDungeonFightManager::m_pMySelf;
}
