/*
 * Holds a copy of the last reply about the daily missions and looks up mission rewards in the
 * tables.
 */
#include "state/DayMissionsDataManager.h"

#include "messages/Missions.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/MissionTables.h"

static const int kVipMission = 16;  // what it gives depends on the VIP level

DayMissionsDataManager::DayMissionsDataManager() : m_data(std::make_unique<SC23002>()) {}
DayMissionsDataManager::~DayMissionsDataManager() = default;

void DayMissionsDataManager::updateDayMissions(const SC23002& reply) {
    *m_data = reply;
}

void DayMissionsDataManager::cleanData() {
    m_data->Clear();
}

void DayMissionsDataManager::setAcivenessRewardHasGet(int id) {
    // The id is also added to the stored reply, so readers of getPbData see the reward as taken
    // without waiting for a new one. cleanData empties that reply but leaves m_nActivenessReward.
    m_nActivenessReward = id;
    m_data->add_receiveddailyrewards(id);
}

std::vector<GoodsItem> DayMissionsDataManager::GetMissionRewards(int missionId) {
    if (missionId == kVipMission) {
        // Here the row is chosen by VIP level instead of mission id. A level without a row gives
        // no rewards.
        int vipLevel = localPlayer().GetPlayerVIP();
        const DayMissVipGetReward* row = TDataManager<DayMissVipGetReward>::m_pMySelf->GetDataByID(vipLevel);
        return row ? row->m_vecReward : std::vector<GoodsItem>();
    }
    const DayMissionData* mission = TDataManager<DayMissionData>::m_pMySelf->GetDataByID(missionId);
    return mission ? mission->m_vecReward : std::vector<GoodsItem>();
}

int DayMissionsDataManager::getEnergyDataByMissionId(int missionId) {
    const auto& rows = *TDataManager<EnergyData>::m_pMySelf;
    // The first row naming the mission wins.
    for (unsigned i = 0; i < rows.GetDataNumber(); i++)
        if (rows.GetDataByPos(i)->m_nMissionId == missionId) return rows.GetDataByPos(i)->m_nId;
    return -1;
}
