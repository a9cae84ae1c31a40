/*
 * Loads the battlefield of a team boss fight by the name in TeamBossFightDataManager's
 * m_strMapData, which must be set before Init is called.
 */
#include "state/TeamBossFightSceneDataManager.h"

#include "PBMapDataPacket.pb.h"
#include "state/TeamBossFightDataManager.h"
#include "systems/LoggerSystem.h"
#include "tables/MapData.h"

TeamBossFightSceneDataManager::TeamBossFightSceneDataManager()
    : m_map(std::make_unique<PB_Map_DataPacket>()) {}
// Defined here because the unique_ptr needs the complete map type to delete it.
TeamBossFightSceneDataManager::~TeamBossFightSceneDataManager() = default;

void TeamBossFightSceneDataManager::Init() {
    const std::string& name = teamBoss().m_strMapData;
    // Emptied first, so that a refused name leaves no map of an earlier battle.
    m_map->Clear();
    if (name.find_first_of("/\\") != std::string::npos)  // it comes from the server: no paths
        LoggerSystem::LogWaring("A team boss stands on no map of the game\n");
    else
        *m_map = UtilityHelpFunction::loadMapdataPacket(name);
}
