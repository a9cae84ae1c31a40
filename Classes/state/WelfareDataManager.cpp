#include "state/WelfareDataManager.h"

WelfareDataManager::WelfareDataManager() : m_data(std::make_unique<SC22902>()) {}
WelfareDataManager::~WelfareDataManager() = default;
