#include "state/DayMissionsDataManager.h"

DayMissionsDataManager::DayMissionsDataManager() : m_data(std::make_unique<SC23002>()) {}
DayMissionsDataManager::~DayMissionsDataManager() = default;
