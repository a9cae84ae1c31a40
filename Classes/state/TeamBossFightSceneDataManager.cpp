#include "state/TeamBossFightSceneDataManager.h"

TeamBossFightSceneDataManager::TeamBossFightSceneDataManager()
    : m_map(std::make_unique<PB_Map_DataPacket>()) {}
TeamBossFightSceneDataManager::~TeamBossFightSceneDataManager() = default;
