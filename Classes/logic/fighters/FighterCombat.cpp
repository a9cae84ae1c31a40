/*
 * Turns attack commands into casts. The handler and _TickAttack let the attack interval pass,
 * TimeAttack chooses between the active skill and the next one in turn, and Attack makes the cast
 * and gives it to BeginCast. The active skill takes two calls: the first breaks off the present
 * cast and leaves m_bActiveSkillPending set, the second takes the energy and casts. Skills in turn
 * follow an opening order and then a loop, whose positions CastNextSkill moves on. The last part
 * fills the lists of skills and passive skills that the rest draws on.
 */
#include <algorithm>
#include <climits>

#include "logic/frame/ObjectManager.h"
#include "logic/skills/BaseSkillObject.h"
#include "logic/skills/PassiveSkillObject.h"
#include "logic/skills/SkillFactory.h"
#include "logic/skills/SkillManager.h"
#include "state/HeroDataManager.h"
#include "systems/TimeSystem.h"
#include "tables/HeroStepTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"

// How a fighter attacks: the rhythm of his normal skills, the active skill that takes his energy, and what he
// can do besides.

namespace {

// Reaches fighters whom others can't attack.
bool reachesAll(const SkillData* skill) {
    return skill && skill->m_pSkillItem && skill->m_pSkillItem->reachesAll();
}

}  // namespace

int FighterObject::GetAttackInterval() const {
    const float attacksPerSecond = GetCommonProp(eProp_AttackSpeed);
    const float frames = float(TimeSystem::GetFPS()) / attacksPerSecond;
    // INT_MAX stands for never: it covers a speed of zero or less and results too big for an int.
    // The fraction is dropped, so 30 frames at 0.8 attacks a second give 37.
    return attacksPerSecond > 0 && frames < float(INT_MAX) ? int(frames) : INT_MAX;
}

void FighterObject::OnAttackCommandHandler(void* payload) {
    if (!m_bIsActive || m_bDizzy || IsDead()) return;
    if (m_eFighterState == eFighterState_Cast || m_eFighterState == eFighterState_Wait ||
        m_eFighterState == eFighterState_BeHit)
        return;
    const bool hasWalked = m_eFighterState == eFighterState_Move;
    SetFighterState(eFighterState_Wait);
    PlayStand();

    if (!m_bInAttack) {
        m_bInAttack = true;
        const bool isReached = reachesAll(GetCurrentSkillData()) || !m_pTarget || m_pTarget->m_bCanBeAttacked;
        // The first blow doesn't wait for the interval. If it isn't possible now, the later ones
        // come through _TickAttack as usual.
        if (m_bCanAttack && isReached) TimeAttack(0);
        return;
    }
    if (hasWalked && m_eObjectType == eObjectType_Hero) m_llTickCount = 65535;  // he has waited long enough
    // This is the second call for a pending active skill, the one that casts it.
    if (m_bActiveSkillPending)
        ActiveSkillAttack();
    else if (m_bPassiveSkillPending)
        PassiveSkillAttack(m_nPendingPassiveIndex);
    // Makes up for the one that _TickAttack adds first, so this extra look doesn't shorten the
    // interval.
    --m_llTickCount;
    _TickAttack();
}

// Also lets go of a dead target. Having no target is no obstacle here, and a skill that reaches
// all passes over both flags below.
bool FighterObject::IsAttackAllowed() {
    if (m_pTarget && m_pTarget->IsDead()) m_pTarget = nullptr;
    if (!m_pTarget || reachesAll(GetCurrentSkillData())) return true;
    return m_bCanAttack && m_pTarget->m_bCanBeAttacked;
}

void FighterObject::_TickAttack() {
    ++m_llTickCount;
    // While no attack is allowed the count runs on, so the blow falls as soon as it is.
    if (m_llTickCount < GetAttackInterval() || !IsAttackAllowed()) return;
    const bool isWaiting = m_eFighterState == eFighterState_Wait || m_eFighterState == eFighterState_BeHit;
    if (m_bSkillCasting || !isWaiting) {
        --m_llTickCount;  // again in the next frame
        return;
    }
    if (IsCanUseSkill())
        TimeAttack(std::exchange(m_llTickCount, 0));
    else if (!IsInCommonAttack())
        SetFighterState(eFighterState_Stand);  // nobody is in reach
}

bool FighterObject::IsReadyForActiveSkill() const {
    // Without the first test a fighter who has no energy at all would count as full, since 0 >= 0.
    return m_Prop.m_nMaxEnergy > 0 && m_Prop.m_nEnergy >= m_Prop.m_nMaxEnergy && m_bCanUseSkill &&
           !m_bSkillCasting && !m_bActiveSkillPending && m_Prop.m_ActiveSkill.m_pSkillItem;
}

void FighterObject::TimeAttack(int64_t ticks) {
    if (!m_bIsActive) return;
    // Own fighters that are neither on automatic nor called ones don't start it here. Enemies
    // start theirs in OnSkillFinish.
    const bool releases = m_eFighterCamp == eFighterCamp_Own && (m_bAutoReleaseSkill || m_bIsCalledFighter);
    if (releases && IsReadyForActiveSkill())
        ActiveSkillAttack();
    else
        Attack(GetCurrentSkillData(), true);
}

void FighterObject::Attack(SkillData* skill, bool inTurn) {
    BaseSkillObject* cast = SkillFactory::CreateSkill(skill);
    if (!cast) return;
    cast->SetInTurn(inTurn);
    // Taking the targets empties the list, so it happens only once there is a cast to receive
    // them.
    cast->SetSkillTarget(TakeSkillTargets());
    BeginCast(*cast);
}

std::vector<FighterObject*> FighterObject::TakeSkillTargets() {
    std::vector<FighterObject*> targets;
    // Chosen targets serve for one cast. Those that have gone in the meantime are left out.
    for (const auto& target : std::exchange(m_vecSkillTarget, {}))
        if (target) targets.push_back(target);
    return targets;
}

// What he does is broken off now; the skill itself follows in the next tick.
bool FighterObject::ActiveSkillAttack() {
    if (IsDead() || m_eFighterState == eFighterState_InAir || !m_bCanAttack || !m_bCanUseSkill) return false;
    // On automatic a running skill is not broken off for this one; otherwise it is.
    if (!m_Prop.m_ActiveSkill.m_pSkillItem || (m_bSkillCasting && m_bAutoReleaseSkill)) return false;
    if (!m_bActiveSkillPending) {
        // Set before BreakCast, because that leads through EndCast to OnSkillFinish, which would
        // otherwise find him ready and call this method again.
        m_bActiveSkillPending = true;
        BreakCast();
        return true;
    }
    // The role player pays the price in the table, everybody else all the energy he has.
    const int cost = m_bRolePlayer ? int(m_Prop.m_ActiveSkill.m_pSkillItem->m_fEnergyCost) : m_Prop.m_nEnergy;
    m_Prop.m_nEnergy -= cost;
    AddEnergy(0);  // tells bars and buttons
    Attack(&m_Prop.m_ActiveSkill);
    // Until the cast has begun, GetCurrentSkillData must go on giving the active skill.
    m_bActiveSkillPending = false;
    return true;
}

void FighterObject::OnSkillFinish(SkillData* skill) {
    // EndCast calls this before it clears m_bSkillCasting, so a cast that had set the flag doesn't
    // lead straight into the active skill, while a normal attack can.
    const bool releases = m_bAutoReleaseSkill || m_bIsCalledFighter || m_eFighterCamp == eFighterCamp_Enemy;
    if (!IsDead() && releases && m_eFighterState != eFighterState_InAir && IsReadyForActiveSkill())
        ActiveSkillAttack();
}

// The first case that fits wins: the last skill of a dying fighter, the normal attack when skills
// are barred, the pending active skill, then the orders. The result can be null and points into
// his own data, so it must not be kept while skills are added.
SkillData* FighterObject::GetCurrentSkillData() {
    std::vector<SkillData>& skills = m_Prop.m_vecSkill;
    if (m_bDieSkillCast) return m_pCurSkill ? m_pCurSkill->GetSkillData() : nullptr;
    if (!m_bCanUseSkill) return !skills.empty() && skills[0].m_pSkillItem ? &skills[0] : nullptr;
    if (m_bActiveSkillPending) return &m_Prop.m_ActiveSkill;

    const std::vector<int>& opening = m_Prop.m_vecOpeningOrder;
    const std::vector<int>& loop = m_Prop.m_vecLoopOrder;
    // Places marked -1 are passed for good, as the position itself moves.
    while (m_nOpeningPos < int(opening.size()) && opening[m_nOpeningPos] == -1)
        ++m_nOpeningPos;
    int place = -1;
    if (m_nOpeningPos < int(opening.size()))
        place = opening[m_nOpeningPos];
    else if (!loop.empty())
        place = loop[m_nLoopPos % int(loop.size())];

    // In place of a skill that isn't open yet he uses the next one before it.
    for (int i = std::min(place, int(skills.size()) - 1); i >= 0; --i)
        if (skills[i].m_pSkillItem) return &skills[i];
    return nullptr;
}

void FighterObject::CastNextSkill() {
    if (!m_bCanUseSkill || (m_pCurSkill && m_pCurSkill->GetSkillData()->m_bRoleSkill)) return;
    // The opening is gone through once, then the loop position grows without end; the reader wraps
    // it.
    m_nOpeningPos < int(m_Prop.m_vecOpeningOrder.size()) ? ++m_nOpeningPos : ++m_nLoopPos;
}

bool FighterObject::IsCanUseSkill() {
    const SkillData* skill = GetCurrentSkillData();
    return skill && skill->m_pSkillItem && SkillManager::m_pMySelf->IsCanuseSkill(this, skill);
}

bool FighterObject::onClick(int64_t heroId, int index) {
    return ActiveSkillAttack();
}

void FighterObject::InsertAttackMeTarget(FighterObject* attacker) {
    if (attacker && attacker->GetObjectType() != eObjectType_Trap) m_setAttackMe.insert(attacker);
}

void FighterObject::SetBackHome(bool on) {
    // Targets are forgotten only when the value really changes.
    if (std::exchange(m_bBackHome, on) != on) objects().ForgetTargets();
}

// --- What he can do besides ---

void FighterObject::AddPassiveSkills(const std::vector<int>& skillIds) {
    const HeroData* hero = heroes().GetDataByUId(m_nHeroId);
    for (int i = 0; i < int(skillIds.size()); ++i) {
        const int id = skillIds[i];
        if (!IsPassiveSkill(id)) continue;
        if (m_eObjectType == eObjectType_Hero &&
            !SkillDataManager::IsSkillOpen(m_Prop.m_nAdvance, i, m_nHeroId))
            continue;
        m_pPassiveSkillManager->addPassiveSkillObject(id, hero ? hero->GetSkillLevel(id) : 1);
    }
}

void FighterObject::InitPassiveSkill(const std::vector<int>& skillIds) {
    AddPassiveSkills(skillIds);
    // Goes from 0 up to his present step, since each row holds only what that step adds. Stars
    // work the same way below.
    for (int step = 0; step <= m_Prop.m_nAdvance; ++step)
        if (const auto* row =
                HeroAdvLevelUpDataManager::m_pMySelf->GetDataByIdAndAdv(m_Prop.m_nTemplateId, step))
            AddOpenedSkills(row->m_vecSkillId);
    for (int star = 0; star <= m_Prop.m_nStar; ++star)
        if (const auto* row =
                HeroStarLevelUpDataManager::m_pMySelf->GetDataByIdAndStar(m_Prop.m_nTemplateId, star))
            AddOpenedSkills(row->m_vecSkillId);
}

// Known by elimination: an id that is neither a skill nor a combo.
bool FighterObject::IsPassiveSkill(int id) {
    return id != -1 && !SkillDataManager::m_pMySelf->GetSkillById(id) &&
           SkillComboDataManager::m_pMySelf->GetDataById(id).empty();
}

void FighterObject::AddOpenedSkills(const std::vector<int>& skillIds) {
    for (int id : skillIds) {
        if (const SkillItemData* row = SkillDataManager::m_pMySelf->GetSkillById(id))
            m_Prop.m_vecSkill.push_back({row});
        else if (IsPassiveSkill(id))
            m_pPassiveSkillManager->addPassiveSkillObject(id, 1);
    }
}
