/*
 * Sets up a rival's hero from his ArenaHero record, facing right, with an id from a running
 * counter.
 */
#include "logic/fighters/ArenaEnemyHeroObject.h"

int64_t ArenaEnemyHeroObject::ms_llArenaHeroUId = 200000;

bool ArenaEnemyHeroObject::Init(const ArenaHero& hero) {
    // InitPassiveSkill reads this copy, so it is stored before the rest.
    m_ArenaHero = hero;
    return InitRival(hero, ms_llArenaHeroUId++, eFighterFace_Right);
}

void ArenaEnemyHeroObject::InitPassiveSkill(const std::vector<int>& skillIds) {
    AddRivalPassiveSkills(skillIds, m_ArenaHero);
}
