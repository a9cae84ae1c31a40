#pragma once

#include <cstdint>
#include <vector>

#include "base/Singleton.h"

// The heroes who fight in the scripted battle before the first login. It exists from the opening video to the
// end of that battle.
class FightDisplayManager : public vestra_win::Singleton<FightDisplayManager> {
public:
    int64_t GetMainHeroID() const { return m_nMainHeroId; }
    const std::vector<int64_t>& GetFormation() const { return m_vecFormation; }

private:
    int64_t m_nMainHeroId = -1;
    std::vector<int64_t> m_vecFormation;
};
