#include "state/LotteryDataManager.h"

#include "systems/LoggerSystem.h"

struct LotteryDataManager::Messages {};

LotteryDataManager::LotteryDataManager() : m_messages(std::make_unique<Messages>()) {}
LotteryDataManager::~LotteryDataManager() = default;

void LotteryDataManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("LotteryDataManager::LoadPlayer is still to be written\n");
}
