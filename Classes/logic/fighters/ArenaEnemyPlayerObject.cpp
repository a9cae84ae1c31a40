#include "logic/fighters/ArenaEnemyPlayerObject.h"

#include "engine/Log.h"
#include "state/HeroDataManager.h"

int64_t ArenaEnemyPlayerObject::ms_llArenaPlayerUId = 102000;

bool ArenaEnemyPlayerObject::Init(const ArenaHero& hero) {
    const HeroItemData* row = heroes().GetDataById(hero.m_nTemplateId);
    if (!row) {
        engine::log("there is no lead %d for a rival", hero.m_nTemplateId);
        return false;
    }
    if (!Init(hero.m_nTemplateId, ms_llArenaPlayerUId++)) return false;
    m_ArenaHero = hero;
    LoadTemplate(*row);
    LoadProperties(hero.m_mapProperty);
    LoadRivalSkills(*row, hero);
    ShowUp(*row, m_eFighterCamp, eFighterFace_Left);
    return true;
}

void ArenaEnemyPlayerObject::InitPassiveSkill(const std::vector<int>& skillIds) {
    AddPassiveSkills(skillIds);
    for (const ArenaHero::Skill& skill : m_ArenaHero.m_vecAdvSkill)
        AddOpenedSkills({skill.m_nSkillId});
}

bool ArenaEnemyPlayerObject::ActiveSkillAttack() {
    return !IsSkillCasting() && PlayerObject::ActiveSkillAttack();
}
