#pragma once

#include <cstdint>
#include <map>
#include <utility>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_Player;
class SC21004;

// An activity that opens and closes at times the server has announced, in seconds since the epoch.
struct ActivityOpenTime {
    enum State { New, Announced, Open, Dismissed };
    int m_nId = 0;           // a FunctionOpenTimeData
    int m_nFunctionId = -1;  // must be open for the player
    int64_t m_llLeadTime = 0;
    int64_t m_llStart = 0;
    int64_t m_llEnd = 0;
    int64_t m_llInstance = 0;  // tells one run from the next
    State m_eState = New;
    int64_t m_llRemaining = 0;  // seconds until it starts or ends
};

namespace ActivityId {
constexpr int Shop = 1;
constexpr int WorldBoss = 2;
constexpr int TeamBossMonsters = 3;
constexpr int TeamBoss = 4;
constexpr int LeagueSignUp = 5;
constexpr int LeagueMatch = 6;
constexpr int SecondShop = 7;
}  // namespace ActivityId

// Which activity the lobby announces: an open one before one that is still to come, the earliest first.
class ActivityOpenTimeDataManager : public PlayerState,
                                    public vestra_win::Singleton<ActivityOpenTimeDataManager> {
public:
    // The same times again change nothing, nor does the same instance of a team boss.
    void setActivityOpenTimeData(int id, int64_t start, int64_t end, int64_t instance);
    void removeActivityOpenTimeDataById(int id) { m_mapActivity.erase(id); }
    ActivityOpenTime* getActivityOpenTimeDataById(int id);  // null when it isn't announced
    ActivityOpenTime* getCurrentActivityOpenTimeData();     // likewise

    void LoadPlayer(const PB_Player& player) override;
    void LoadHeartbeat(const SC21004& reply) override;
    void Tick() override;

private:
    void logicTick();
    void openShopsToday();

    // From and until what time of every day the two shops are open: 930 is half past nine.
    std::vector<std::pair<int, int>> m_vecShopHours;
    int m_nShopDay = -1;  // of the year, that their times are those of
    std::map<int, ActivityOpenTime> m_mapActivity;
    int m_nCurrentId = -1;
    int m_nFrame = 0;
};

inline ActivityOpenTimeDataManager& openingHours() {
    return *ActivityOpenTimeDataManager::m_pMySelf;
}
