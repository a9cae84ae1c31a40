/*
 * Keeps the player's achievements as plain structs, so that readers of the list need no protobuf
 * header, and remembers one id beside them.
 */
#pragma once

#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"

class PB_AchieveDetail;

class AchievementDataManager : public PlayerState, public vestra_win::Singleton<AchievementDataManager> {
public:
    struct Achievement {
        int m_nId = 0;
        int m_nProcess = 0;
        int m_nRewardState = 0;  // 1 not reached, 2 can be taken, 3 taken
    };
    // The next updatePbData replaces the elements, so pointers to them must not be kept across it.
    const std::vector<Achievement>& getPbData() const { return m_vecAchievement; }
    void updatePbData(const google::protobuf::RepeatedPtrField<PB_AchieveDetail>& details);
    int getCurrentGetId() const { return m_nCurrentId; }  // whose reward was taken last
    void setCurrentGetId(int id) { m_nCurrentId = id; }

private:
    std::vector<Achievement> m_vecAchievement;
    int m_nCurrentId = 0;
};

inline AchievementDataManager& achievements() {
    return *AchievementDataManager::m_pMySelf;
}
