/*
 * Owns the map packet of the boss battle, which stays empty until init has loaded it from
 * \"map_armystage\".
 */
#include "state/CorpsDungeonFightManager.h"

#include "PBMapDataPacket.pb.h"
#include "tables/MapData.h"

CorpsDungeonFightManager::CorpsDungeonFightManager() : m_map(std::make_unique<PB_Map_DataPacket>()) {}
CorpsDungeonFightManager::~CorpsDungeonFightManager() = default;

void CorpsDungeonFightManager::init() {
    *m_map = UtilityHelpFunction::loadMapdataPacket("map_armystage");
}
