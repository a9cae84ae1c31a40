#include "state/CorpsDungeonFightManager.h"

CorpsDungeonFightManager::CorpsDungeonFightManager() : m_map(std::make_unique<PB_Map_DataPacket>()) {}
CorpsDungeonFightManager::~CorpsDungeonFightManager() = default;
