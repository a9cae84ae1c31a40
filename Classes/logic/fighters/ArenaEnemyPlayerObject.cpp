/*
 * Sets up a rival's lead fighter from a hero record, numbers him from a running static id, and
 * holds back an automatic skill while another is being cast.
 */
#include "logic/fighters/ArenaEnemyPlayerObject.h"

int64_t ArenaEnemyPlayerObject::ms_llArenaPlayerUId = 102000;

bool ArenaEnemyPlayerObject::Init(const ArenaHero& hero) {
    // InitPassiveSkill reads this copy, so it is filled before any other set-up runs.
    m_ArenaHero = hero;
    return InitRival(hero, ms_llArenaPlayerUId++, eFighterFace_Left);
}

void ArenaEnemyPlayerObject::InitPassiveSkill(const std::vector<int>& skillIds) {
    AddRivalPassiveSkills(skillIds, m_ArenaHero);
}

bool ArenaEnemyPlayerObject::ActiveSkillAttack() {
    return !IsSkillCasting() && PlayerObject::ActiveSkillAttack();
}
