#pragma once

#include <map>
#include <vector>

#include "protobuf/RepeatedPtrField.h"

class PB_ArenaFormationHeroView;
class PB_ArenaHero;

// Heroes of other players, in lists and in battle.

// A hero in a line-up that is only looked at.
struct HeroView {
    int m_nTemplateId = 0;  // of a lead: the hero that stands for his role and awakening level
    int m_nLevel = 0;
    int m_nStarLevel = 0;
    int m_nAdvLevel = 0;
    int m_nAwakeLevel = 0;
    bool m_bMainHero = false;
    int m_nRoleType = 0;
};
// The lead first, the others as they come.
std::vector<HeroView> toHeroViews(
    const google::protobuf::RepeatedPtrField<PB_ArenaFormationHeroView>& heroes);

// A hero that the player's own fight against.
struct ArenaHero {
    struct Skill {
        int m_nSkillId = 0;
        int m_nLevel = 0;
        int m_nConfigType = 0;  // a PB_SkillConfigType
    };
    int m_nTemplateId = 0;
    std::map<int, float> m_mapProperty;  // see HeroProperty
    std::vector<Skill> m_vecSkill;
    std::vector<Skill> m_vecAdvSkill;
    bool m_bMainHero = false;

    int getSkillLevelById(int skillId) const;  // 0 for one that he doesn't have
};
ArenaHero toArenaHero(const PB_ArenaHero& hero);
std::vector<ArenaHero> toArenaHeroes(const google::protobuf::RepeatedPtrField<PB_ArenaHero>& heroes);
