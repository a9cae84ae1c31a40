/*
 * Replaces the whole list with the given records; achievements missing from them are gone
 * afterwards.
 */
#include "state/AchievementDataManager.h"

#include "records/Missions.pb.h"

void AchievementDataManager::updatePbData(
    const google::protobuf::RepeatedPtrField<PB_AchieveDetail>& details) {
    m_vecAchievement.clear();
    for (const PB_AchieveDetail& detail : details)
        m_vecAchievement.push_back({detail.achieveid(), detail.process(), detail.rewardstate()});
}
