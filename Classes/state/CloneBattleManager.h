#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "state/LineUp.h"
#include "state/PlayerState.h"
#include "state/RivalHeroes.h"
#include "tables/GoodsItem.h"

class PB_ClonePanel;
class SC21004;

// The clone battle: five players make a team, each stands for a hero, and the team fights a boss.
class CloneBattleManager : public PlayerState, public vestra_win::Singleton<CloneBattleManager> {
public:
    struct _CloneBattleTeamHeroData_ {
        int64_t m_llRoleId = 0;
        std::string m_strRoleName;
        int m_nHeroId = 0;  // template
        int m_nHeroLevel = 0;
        int m_nStarLevel = 0;
        int m_nAwakeLevel = 0;
        int m_nTimes = 0;
    };

    int m_nStatus = 0;  // 1 without a team, 2 in one
    bool m_bInTeam = false;
    std::vector<int> m_vecCandidateHero;
    int m_nOpenBoxCost = 0;
    std::vector<GoodsItem> m_vecBoxReward;

    // The team's panel
    const std::vector<_CloneBattleTeamHeroData_>& getTeam() const { return m_vecTeam; }
    // Who was in the team before the last panel, by role id.
    const std::map<int64_t, _CloneBattleTeamHeroData_>& getPreviousTeam() const { return m_mapPreviousTeam; }
    bool m_bRewardOk = false;
    int m_nRewardTarget = 0;
    std::vector<GoodsItem> m_vecReward;
    bool m_bAuto = false;
    int m_nMaxTarget = 0;
    int m_nHeroId = 0;
    void InitPanelData(const PB_ClonePanel& panel);

    // The battle. Its heroes get ids of their own.
    void setHeroData(std::vector<ArenaHero> heroes);
    const ArenaHero* getArenaHeroDataByUId(int64_t id) const;  // null for an unknown one
    std::vector<int64_t> GetFormationList() const;             // by attack distance
    const ArenaHero& getEnemyHeroData() const { return m_boss; }
    void setEnemyHeroData(ArenaHero boss) { m_boss = std::move(boss); }
    std::map<int64_t, engine::Vec2> getMineStandPos() const;
    std::map<int64_t, engine::Vec2> getEnemyStandPos() const;  // the boss is 0

    void LoadHeartbeat(const SC21004& reply) override;

private:
    std::vector<_CloneBattleTeamHeroData_> m_vecTeam;
    std::map<int64_t, _CloneBattleTeamHeroData_> m_mapPreviousTeam;
    std::map<int64_t, ArenaHero> m_mapBattleHero;
    ArenaHero m_boss;
};

inline CloneBattleManager& clones() {
    return *CloneBattleManager::m_pMySelf;
}

// The next ids of fighters that aren't the player's own: the battle counts them on when it makes one.
extern int64_t ms_llArenaPlayerUId;
extern int64_t ms_llArenaHeroUId;
