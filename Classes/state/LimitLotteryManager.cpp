#include "state/LimitLotteryManager.h"

LimitLotteryManager::LimitLotteryManager() : m_record(std::make_unique<PB_RewardsResult>()) {}
LimitLotteryManager::~LimitLotteryManager() = default;
