/*
 * Sends a monster either to its closest target or, with m_bAfterObjective, to the player's base.
 * The latter kind measures its reach to the base itself; when it is confused, can't use its skill
 * or finds no base, the usual test of the fighter decides.
 */
#include "logic/ai/MonsterAI_TowerDefence.h"

#include "logic/frame/ObjectManager.h"
#include "tables/MediaTables.h"
#include "tables/SkillTable.h"
#include "tables/TowerDefenceTables.h"

static FighterObject* getObjective() {
    return objects().GetPlayerFighterById(TowerDefenceId::kBase);
}

void MonsterAI_TowerDefence::Move() {
    const bool isAfterIt = m_bAfterObjective && !m_pAIHolder->m_bConfused && m_pAIHolder->m_bCanMove;
    if (FighterObject* target = isAfterIt ? getObjective() : SelectClosestUnlockedTarget()) {
        approach(*target, 300);
        startRunning(m_pAIHolder->GetAnimationName(AvatarData::Move));
    } else if (m_pAIHolder->GetFighterState() != FighterObject::eFighterState_Stand) {
        m_pAIHolder->SetFighterState(FighterObject::eFighterState_Stand);
    }
}

bool MonsterAI_TowerDefence::IsInAttackRange() {
    FighterObject& monster = *m_pAIHolder;
    if (!m_bAfterObjective) return monster.IsCanUseSkill();
    const SkillData* skill = monster.GetCurrentSkillData();
    if (!skill) return false;
    // The first skill is the normal attack, known by its address in the vector; it needs
    // m_bCanAttack but not m_bCanUseSkill.
    const bool isNormalAttack = skill == monster.m_Prop.m_vecSkill.data();
    const bool canUseIt = monster.m_bCanAttack && (monster.m_bCanUseSkill || isNormalAttack);
    FighterObject* objective = getObjective();
    if (monster.m_bConfused || !canUseIt || !objective) return monster.IsCanUseSkill();

    const int halves = objective->m_Prop.m_nBodyWidth / 2 + monster.m_Prop.m_nBodyWidth / 2;
    const float distance = monster.getPosition().distance(objective->getPosition());
    // Measures the gap between the bodies: centres 150 apart with widths of 60 and 100 leave 70,
    // which a range of 71 reaches and one of 70 doesn't.
    if (distance - float(halves) >= skill->m_pSkillItem->m_fAttackRange) return false;
    if (monster.m_vecSkillTarget.empty()) monster.m_vecSkillTarget.emplace_back(objective);
    return true;
}
