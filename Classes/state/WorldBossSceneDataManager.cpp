#include "state/WorldBossSceneDataManager.h"

WorldBossSceneDataManager::WorldBossSceneDataManager() : m_map(std::make_unique<PB_Map_DataPacket>()) {}
WorldBossSceneDataManager::~WorldBossSceneDataManager() = default;
