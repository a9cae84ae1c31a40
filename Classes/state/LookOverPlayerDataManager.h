#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/Singleton.h"
#include "state/EquipItemManager.h"
#include "state/HeroData.h"
#include "state/HeroSparDataManager.h"
#include "state/PlayerState.h"
#include "state/RoleInfo.h"

class PB_CachedHero;
class PB_CachedRole;

// Another player whom the player looks at: who he is, and the heroes of his line-up with all that they wear.
// They are ordinary heroes, so that the same windows show them.
class LookOverPlayerDataManager : public PlayerState,
                                  public vestra_win::Singleton<LookOverPlayerDataManager> {
public:
    struct TargetPlayerStruct : RoleInfo {
        struct Formation {
            int m_nType = 1;
            int64_t m_llFighting = -1;
            std::vector<int64_t> m_vecHero;
        };
        std::vector<Formation> m_vecFormations;
    };

    void UpdatePlayerData(const PB_CachedRole& role);
    const TargetPlayerStruct& getPlayerData() const { return m_playerData; }

    // The first line-up, the lead first, then by attack distance.
    const std::vector<int64_t>& GetHeroBagList() const { return m_vecHeroList; }
    const HeroData* GetHeroById(int64_t heroId) const;  // null for who isn't there, as the next ones
    const EquipItem* GetEquipById(int64_t equipId) const;
    const HeroSparInstanceData* GetSparById(int64_t sparId) const;

private:
    void AddHero(const PB_CachedHero& message);

    TargetPlayerStruct m_playerData;
    std::vector<int64_t> m_vecHeroList;
    std::map<int64_t, HeroData> m_mapHeroes;
    std::map<int64_t, EquipItem> m_mapEquips;
    std::map<int64_t, HeroSparInstanceData> m_mapSpars;
};

inline LookOverPlayerDataManager& lookedOverPlayer() {
    return *LookOverPlayerDataManager::m_pMySelf;
}
