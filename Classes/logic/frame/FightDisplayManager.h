#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/Singleton.h"
#include "state/HeroData.h"

// The heroes who fight in the scripted battle before the first login, strong as they will be one day. It
// exists from the opening video to the end of that battle.
class FightDisplayManager : public vestra_win::Singleton<FightDisplayManager> {
public:
    FightDisplayManager();

    int64_t GetMainHeroID() const { return m_vecFormation.front(); }
    const std::vector<int64_t>& GetFormation() const {
        return m_vecFormation;
    }                                                // in the order of their arrival
    int GetHeroTemplateId(int64_t id) const;         // 0 for everybody else
    const HeroData* GetDataByUId(int64_t id) const;  // null for everybody else

private:
    std::map<int64_t, HeroData> m_HeroDataMap;
    std::vector<int64_t> m_vecFormation;
};
