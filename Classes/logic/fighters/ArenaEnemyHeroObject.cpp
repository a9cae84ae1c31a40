#include "logic/fighters/ArenaEnemyHeroObject.h"

#include "engine/Log.h"
#include "state/HeroDataManager.h"

int64_t ArenaEnemyHeroObject::ms_llArenaHeroUId = 200000;

bool ArenaEnemyHeroObject::Init(const ArenaHero& hero) {
    const HeroItemData* row = heroes().GetDataById(hero.m_nTemplateId);
    if (!row) {
        engine::log("there is no hero %d for a rival", hero.m_nTemplateId);
        return false;
    }
    if (!Init(hero.m_nTemplateId, ms_llArenaHeroUId++)) return false;
    m_ArenaHero = hero;
    LoadTemplate(*row);
    LoadProperties(hero.m_mapProperty);
    LoadRivalSkills(*row, hero);
    ShowUp(*row, m_eFighterCamp, eFighterFace_Right);
    return true;
}

void ArenaEnemyHeroObject::InitPassiveSkill(const std::vector<int>& skillIds) {
    AddPassiveSkills(skillIds);
    for (const ArenaHero::Skill& skill : m_ArenaHero.m_vecAdvSkill)
        AddOpenedSkills({skill.m_nSkillId});
}
