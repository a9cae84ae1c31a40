/*
 * Holds the wanted missions as plain values for reading; they change only when a panel or a player
 * record is loaded.
 */
#pragma once

#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"
#include "systems/DailyCount.h"
#include "tables/GoodsItem.h"

class PB_Player;
class PB_WantedPanel;

// Wanted missions: bounties on offer, each a journey stage with a grade and rewards.
class WantedMissionManager : public PlayerState, public vestra_win::Singleton<WantedMissionManager> {
public:
    struct Mission {
        int m_nJourneyId = 0;
        int m_nIconType = 0;  // a WantedMissionTypePicData
        int m_nStar = 0;
        int m_nSwapCost = 0;
        std::vector<GoodsItem> m_vecReward;
    };

    int getRefreshCost() const { return m_nRefreshCost; }
    // Missions left today.
    int getRemainTimes() const { return m_nRemainTimes.left(std::max(m_nTotalTimes, 1)); }
    int getTotalTimes() const { return m_nTotalTimes; }
    const std::vector<Mission>& getMissions() const { return m_vecMission; }

    void InitPanelData(const PB_WantedPanel& panel);
    bool IsHaveTip() const;

    void LoadPlayer(const PB_Player& player) override;

private:
    int m_nRefreshCost = 0;
    // Remembers the day on which it was set: a 0 of today stays 0, while a 0 of another day reads
    // as the full daily number.
    DailyCount m_nRemainTimes;
    // Stays 0 until a panel arrives, since LoadPlayer() doesn't set it. That is why
    // getRemainTimes() takes at least 1 as the daily number.
    int m_nTotalTimes = 0;
    std::vector<Mission> m_vecMission;
};

inline WantedMissionManager& wantedMissions() {
    return *WantedMissionManager::m_pMySelf;
}
