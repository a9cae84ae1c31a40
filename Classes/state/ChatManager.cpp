#include "state/ChatManager.h"

#include "systems/LoggerSystem.h"

void ChatManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("ChatManager::LoadPlayer is still to be written\n");
}
