/*
 * Turns protobuf records into the plain values behind the wanted missions window: the player
 * record brings only the remaining number, the panel also the costs, the total and the list.
 */
#include "state/WantedMissionManager.h"

#include "records/Player.pb.h"
#include "records/WantedMissions.pb.h"
#include "state/FunctionOpen.h"
#include "state/Goods.h"

void WantedMissionManager::InitPanelData(const PB_WantedPanel& panel) {
    m_nRefreshCost = panel.refreshecost();
    m_nRemainTimes = panel.refreshelast();
    m_nTotalTimes = panel.refreshetotal();
    // The new panel replaces the whole list, so references to earlier missions are invalid from
    // here on.
    m_vecMission.clear();
    for (const PB_WantedMissionPanel& mission : panel.missionpanel())
        m_vecMission.push_back({mission.journeyid(), mission.journeyicontype(), mission.star(),
                                mission.swapcost(), toGoods(mission.rewards())});
}

// Before the first panel the total is still 0 and getRemainTimes() counts with 1, so a used-up
// count of an earlier day is enough for a tip.
bool WantedMissionManager::IsHaveTip() const {
    return getRemainTimes() > 0 && UtilityHelpFunction::isFunctionOpen(FunctionId::WantedMissions);
}

void WantedMissionManager::LoadPlayer(const PB_Player& player) {
    m_nRemainTimes = player.wantedmissiontimes();
}
