#include "state/ArenaSceneDataManager.h"

#include "systems/LoggerSystem.h"

struct ArenaSceneDataManager::Messages {};

ArenaSceneDataManager::ArenaSceneDataManager() : m_messages(std::make_unique<Messages>()) {}
ArenaSceneDataManager::~ArenaSceneDataManager() = default;

void ArenaSceneDataManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("ArenaSceneDataManager::LoadPlayer is still to be written\n");
}
