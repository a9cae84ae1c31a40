/*
 * Loads the lead's skills, starts his strokes and casts, and keeps the buttons in step with what
 * he may do. UseSkill sends button 4 to ActiveSkillAttack and the others to PassiveSkillAttack,
 * which needs two calls: one breaks the running cast and notes the index, the next pays and
 * strikes. m_arrSkillReady is shared ground: casts, states and buffs write it, while the automatic
 * use and the button check read it. When a skill ends, OnSkillFinish frees the slots and may start
 * the next skill.
 */
#include "logic/fighters/PlayerObject.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "logic/skills/PhasedComboSkill.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/PassiveSkillTables.h"
#include "tables/RoleTable.h"
#include "tables/SkillTable.h"

// The lead's normal attack and his skills: the one that belongs to his role, and three that the player has
// chosen.

namespace {

// Serves as the exclusive end of the slots 1 to 3 as well, and as the length of the round in
// AutoReleasePassiveSkill.
constexpr int kRoleSkill = 4;  // its button

}  // namespace

void PlayerObject::LoadFighterData(const HeroData& hero) {
    const HeroItemData& row = *hero.getHeroModel();
    LoadTemplate(row);
    LoadProperties(hero.GetProperties());
    LoadNormalAttack(row, hero.GetSkillLevel(row.m_arrSkillId[0]));

    const SkillDataManager& skills = *SkillDataManager::m_pMySelf;
    // Nobody has chosen anything before the first login.
    const HeroData::SkillCells chosen = isDemoFight()
                                            ? HeroData::SkillCells{row.m_arrSkillId[1], row.m_arrSkillId[2],
                                                                   row.m_arrSkillId[3], row.m_nRoleSkillId}
                                            : battleSkills(hero);
    // Slot n has to land at m_vecSkill[n], with the normal attack at 0, because PassiveSkillAttack
    // and StartCombo index the vector that way. So LoadNormalAttack must run before this loop
    // appends anything.
    for (int slot = 1; slot < kRoleSkill; ++slot) {
        const int id = chosen[slot - 1];
        // A slot that is still closed is appended with a null item instead of being left out;
        // otherwise the later slots would move down by one. Whoever uses a slot must test
        // m_pSkillItem first.
        const bool isOpen = SkillDataManager::IsSkillOpen(m_Prop.m_nAdvance, slot, m_nHeroId);
        m_Prop.m_vecSkill.push_back(
            {isOpen ? skills.GetSkillById(id) : nullptr, hero.GetSkillLevel(id), false, slot});
    }
    const int roleSkill = chosen[kRoleSkill - 1];
    // The role skill is kept apart from the vector and isn't tested for being open here.
    m_Prop.m_ActiveSkill = {skills.GetSkillById(roleSkill), hero.GetSkillLevel(roleSkill), true};
}

// --- Normal attack ---

void PlayerObject::onAttack(int64_t heroId) {
    if (!m_bIsActive || IsDead() || IsSkillCasting() || !m_bCanAttack ||
        m_eFighterState == eFighterState_InAir)
        return;
    // The wish is noted even while a combo is running; a new combo starts just when none is under
    // way, so repeated presses don't stack.
    m_bClickAttack = true;
    if (!m_bInCommonAttack) StartCombo();
    DetectAttackGuide();
}

void PlayerObject::StartCombo() {
    const HeroItemData* row = heroes().GetDataById(m_Prop.m_nTemplateId);
    if (!row || SkillComboDataManager::m_pMySelf->GetDataById(row->m_arrSkillId[0]).empty())
        return Attack(&m_Prop.m_vecSkill[0]);  // he has a single stroke, as other heroes

    // The combo is an object of its own: it is registered first, then given its targets, and the
    // cast begins last. If it can't be created, nothing starts, but the wish to attack stays set.
    PhasedComboSkill* combo = PhasedComboSkill::create(row->m_arrSkillId[0]);
    if (!combo) return;
    objects().InsertObject(combo);
    combo->SetSkillTarget(TakeSkillTargets());
    BeginCast(*combo);
}

// --- Skills ---

bool PlayerObject::UseSkill(int index) {
    return index == kRoleSkill ? ActiveSkillAttack() : PassiveSkillAttack(index);
}

// The buttons go dark only after the base class has accepted the cast; a refused one leaves them
// as they were.
bool PlayerObject::ActiveSkillAttack() {
    if (!HeroObject::ActiveSkillAttack()) return false;
    setControlButtonState(false);
    return true;
}

// True means that the skill was really cast. With 500 energy and a cost of 300, the first call for
// index 2 clears m_arrSkillReady[1], breaks the cast and returns false with the energy untouched;
// the second leaves 200, strikes and returns true. The energy is tested in both calls.
bool PlayerObject::PassiveSkillAttack(int index) {
    SkillData* skill = index >= 1 && index < kRoleSkill ? &m_Prop.m_vecSkill[index] : nullptr;
    if (IsDead() || !skill || !skill->m_pSkillItem ||
        float(m_Prop.m_nEnergy) < skill->m_pSkillItem->m_fEnergyCost) {
        m_bPassiveSkillPending = false;  // he may have lost the energy meanwhile
        m_nPendingPassiveIndex = -1;
        return false;
    }
    setControlButtonState(false);
    m_arrSkillReady[index - 1] = false;
    if (!m_bPassiveSkillPending) {
        BreakCast();
        m_nPendingPassiveIndex = index;
        m_bPassiveSkillPending = true;
        return false;
    }
    m_nCurrentSkillIndex = index;
    // The fraction is cut off after the subtraction: 500 less 120.5 leaves 379.
    m_Prop.m_nEnergy = int(float(m_Prop.m_nEnergy) - skill->m_pSkillItem->m_fEnergyCost);
    AddEnergy(0);  // tells bars and buttons
    Attack(skill);
    m_nPendingPassiveIndex = -1;
    m_bPassiveSkillPending = false;
    return true;
}

// While one of the slots 1 to 3 is being cast, the data comes from the running skill object;
// without such a cast the base class answers.
SkillData* PlayerObject::GetCurrentSkillData() {
    if (m_nCurrentSkillIndex != -1 && GetCurSkill()) return GetCurSkill()->GetSkillData();
    return HeroObject::GetCurrentSkillData();
}

void PlayerObject::OnSkillFinish(SkillData* skill) {
    if (IsDead() || m_bInCommonAttack) return;  // the strokes of his normal attack are no skills
    FighterObject::OnSkillFinish(skill);
    // Just the slots 1 to 3 set m_nCurrentSkillIndex, so the role skill has nothing to reset here.
    if (skill->m_nSlotIndex >= 1 && skill->m_nSlotIndex < kRoleSkill) {
        m_nCurrentSkillIndex = -1;
        SetSkillReady(true);
    }
    // Comes after the reset above, since AutoReleasePassiveSkill refuses a skill whose ready flag
    // is still down. A pending active skill goes first.
    if (m_bAutoReleaseSkill && !IsSkillCasting() && !m_bActiveSkillPending) AutoReleasePassiveSkill();
    DetectSkillGuides(*skill);
}

// --- What he may do now ---

void PlayerObject::SetFighterState(eFighterState state) {
    if (IsDead()) return;
    HeroObject::SetFighterState(state);
    // Overwrites the four flags together, so a change of state also frees a slot that
    // PassiveSkillAttack has blocked, unless he is in the air or casting.
    SetSkillReady(state != eFighterState_InAir && !IsSkillCasting());
}

void PlayerObject::DetectBuffState() {
    if (IsDead()) return;
    HeroObject::DetectBuffState();
    // In the air with nothing else against it, neither branch applies and the flags stay as
    // SetFighterState left them.
    if (!m_bCanAttack || !m_bCanUseSkill || IsSkillCasting())
        SetSkillReady(false);
    else if (m_eFighterState != eFighterState_InAir)
        SetSkillReady(true);
}

// With none of the three ready the buttons go off, even during a cast. With one ready they go on,
// but not while he casts: then they are left alone. The role skill's flag isn't looked at.
void PlayerObject::DetectPassiveSkillCDTime() {
    const bool isAnyReady = m_arrSkillReady[0] || m_arrSkillReady[1] || m_arrSkillReady[2];
    if (!isAnyReady || !IsSkillCasting()) setControlButtonState(isAnyReady);
}

void PlayerObject::setControlButtonState(bool on) {
    IControlLayer* controls = GetControlLayer();
    if (m_bShowProtagonistEnergy && controls) controls->setProtagonistSkillEnabled(on);
}

void PlayerObject::AddEnergy(int amount) {
    // A lead whose maximum differs from kLeadEnergy ignores any change, including the call with 0
    // that PassiveSkillAttack makes.
    if (m_Prop.m_nMaxEnergy == kLeadEnergy) FighterObject::AddEnergy(amount);
}

// --- By himself ---

void PlayerObject::TimeAttack(int64_t ticks) {
    if (m_bBeControlled) {
        m_llTickCount = ticks;  // as soon as he is let go
        return;
    }
    // Skills come before the normal attack: if one was used, this turn is spent.
    if (m_bAutoReleaseSkill && AutoReleasePassiveSkill()) return;
    if (m_bAutoCommonFight) onAttack(m_nObjectId);
}

// One after the other: he waits until he has the energy for the next one.
bool PlayerObject::AutoReleasePassiveSkill() {
    if (IsSkillCasting() || !m_bCanAttack || !m_bCanUseSkill || m_eFighterState == eFighterState_InAir)
        return false;
    // Index 0 to 3 stands for button 1 to 4. From 1, with button 2 locked, the turn moves to 2 and
    // button 3 is tried in the same call. A skill that he has but can't pay for ends the search
    // and keeps its turn. After index 3 the turn is 0 again, but the loop itself doesn't wrap.
    for (int index = m_nAutoSkillIndex; index < kRoleSkill; ++index) {
        const int button = index + 1;
        const SkillData& skill = button == kRoleSkill ? m_Prop.m_ActiveSkill : m_Prop.m_vecSkill[button];
        const bool isThere = skill.m_pSkillItem && IsSkillUnlocked(skill.m_pSkillItem->m_nId);
        if (isThere &&
            (float(m_Prop.m_nEnergy) < skill.m_pSkillItem->m_fEnergyCost || !m_arrSkillReady[index]))
            return false;
        m_nAutoSkillIndex = (index + 1) % kRoleSkill;
        if (!isThere) continue;
        // The result is not looked at: a skill of slot 1 to 3 may just have been prepared, and the
        // turn has moved on already.
        UseSkill(button);
        return true;
    }
    return false;
}

// The player's lead learns some of his skills with his advancements.
bool PlayerObject::IsSkillUnlocked(int skillId) const {
    // Without a main hero nothing is locked. Otherwise a skill that opens at advancement 3 is
    // refused at 2 and granted at 3, and one that the role's row doesn't list counts as locked.
    if (localPlayer().GetMainHeroID() <= 0) return true;
    const HeroData* lead = heroes().GetMainHero();
    const RoleData* role =
        RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(), 0);
    if (!lead || !role) return false;
    for (const auto& skill : role->m_vecSkill)
        if (skill.m_nSkillId == skillId)
            return skill.m_nOpenAdvance <= lead->GetIntProperty(HeroProperty::AdvLevel);
    return false;
}

// --- Death ---

void PlayerObject::Die(const SkillItemData* skill, bool uncounted, FighterObject* killer) {
    // A second deadly blow must not run the death again.
    if (IsDead()) return;
    if (m_pPlayerMarkEffect) m_pPlayerMarkEffect->removeFromParent();
    m_pPlayerMarkEffect = nullptr;
    setControlButtonState(false);
    HeroObject::Die(skill, uncounted, killer);
}

void PlayerObject::DeathClean() {
    if (m_bDeathCleaned) return;
    HeroObject::DeathClean();
    ForgetMarks();
    IControlLayer* controls = GetControlLayer();
    if (!m_bShowProtagonistEnergy || !controls) return;
    // The joystick must not go on calling a lead who has been cleaned away.
    controls->setRockerDelegate(nullptr);
    controls->resetProtagonistSkillButton(m_nObjectId);
}
