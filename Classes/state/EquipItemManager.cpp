#include "state/EquipItemManager.h"

#include "systems/LoggerSystem.h"

void EquipItemManager::LoadPlayer(const PB_Player& player) {
    LoggerSystem::LogWaring("EquipItemManager::LoadPlayer is still to be written\n");
}

void EquipItemManager::setEquipData(const google::protobuf::RepeatedPtrField<PB_Equipment>& equipments) {
    if (!equipments.empty()) LoggerSystem::LogWaring("Equipment can't be kept yet\n");
}

void EquipItemManager::refreshEquipData() {}

bool EquipItemManager::isHeroEquipNeedDoSomeThing() const {
    return false;
}
