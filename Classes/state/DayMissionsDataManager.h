#pragma once

#include <memory>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"
#include "tables/GoodsItem.h"

class SC23002;

// The daily missions, and the rewards for the day's activeness.
class DayMissionsDataManager : public PlayerState, public vestra_win::Singleton<DayMissionsDataManager> {
public:
    DayMissionsDataManager();
    ~DayMissionsDataManager() override;

    const SC23002& getPbData() const { return *m_data; }
    void updateDayMissions(const SC23002& reply);
    void cleanData();

    int getAcivienessHasGetId() const { return m_nActivenessReward; }  // the one taken last
    void setAcivenessRewardHasGet(int id);

    static std::vector<GoodsItem> GetMissionRewards(int missionId);  // as the tables say
    static int getEnergyDataByMissionId(int missionId);  // the id of its EnergyData; -1 when it gives none

private:
    std::unique_ptr<SC23002> m_data;
    int m_nActivenessReward = 0;
};

inline DayMissionsDataManager& dayMissions() {
    return *DayMissionsDataManager::m_pMySelf;
}
