#pragma once

#include <map>
#include <vector>

#include "PBForward.h"

// What the server tells of a hero in a rival's line-up.
struct RivalRecord {
    struct Skill {
        int id = -1;
        int level = 0;
    };

    RivalRecord() = default;
    explicit RivalRecord(const PB_ArenaHero& hero);

    double getPropertyByType(int type) const;  // 0 for one that he doesn't have, as the next one
    int getSkillLevelById(int skillId) const;
    const std::map<int, float>& getCommonProp() const { return m_mapProperty; }

    int m_nTemplateId = 0;
    std::map<int, float> m_mapProperty;  // as HeroData has them
    int64_t m_nMaxHp = 0;                // a float is too coarse for it
    std::vector<Skill> m_vecSkill;       // the active skill first
    std::vector<int> m_vecAdvSkill;      // that his advancement and his stars have opened
};
