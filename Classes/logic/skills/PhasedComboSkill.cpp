/*
 * Plays a combo as a chain of separate skills. Run() makes the skill of the present phase and lets
 * it act; the handlers pass the figure's callbacks on to it. When its animation completes, the
 * next phase, a closing animation or the end of the combo follows. finishCombo() frees the lead
 * and ends the cast.
 */
#include "logic/skills/PhasedComboSkill.h"

#include "logic/fighters/PlayerObject.h"
#include "logic/skills/SkillFactory.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"

bool PhasedComboSkill::init(int comboId) {
    m_nComboId = comboId;
    m_nPhaseCount = int(SkillComboDataManager::m_pMySelf->GetDataById(comboId).size());
    return true;
}

PlayerObject* PhasedComboSkill::lead() const {
    // Unchecked: the source has to be a PlayerObject. It may be null once he is gone.
    return static_cast<PlayerObject*>(m_pSource.get());
}

bool PhasedComboSkill::Run() {
    const SkillComboData* phase =
        SkillComboDataManager::m_pMySelf->GetDataByIdAndPhases(m_nComboId, m_nPhase);
    m_SkillData = {};
    if (phase) m_SkillData.m_pSkillItem = SkillDataManager::m_pMySelf->GetSkillById(phase->m_nSkillId);
    m_bStarted = false;
    lead()->SetIsCommonAttack(true);
    m_pPhaseSkill = SkillFactory::CreateSkill(&m_SkillData);
    if (!m_pPhaseSkill) {
        finishCombo();
        return false;
    }
    m_pPhaseSkill->SetSource(lead());
    m_bFirstHitPending = m_pPhaseSkill->Run();
    m_bClosing = false;
    // Uses up the tap that led here; the next phase needs a new one, made during this phase.
    lead()->SetIsClickAttack(false);
    return true;
}

void PhasedComboSkill::runNextPhase() {
    ++m_nPhase;
    // Leads back to Run(), now with the higher phase number.
    lead()->BeginCast(*this);
}

void PhasedComboSkill::SetSkillBeBreak(bool broken) {
    BaseSkillObject::SetSkillBeBreak(broken);
    if (m_pPhaseSkill) m_pPhaseSkill->SetSkillBeBreak(broken);
}

void PhasedComboSkill::OnSkeletonStartCommandHandler(void* payload) {
    if (m_pPhaseSkill) m_pPhaseSkill->PushCommand(FighterObject::eCommand_AniStart, payload);
    m_bStarted = true;
}

void PhasedComboSkill::OnSkeletonEventCommandHandler(void* payload) {
    if (!m_pPhaseSkill || !m_bStarted) return;
    m_pPhaseSkill->PushCommand(FighterObject::eCommand_AniEvent, payload);
    if (!m_bFirstHitPending || !m_pSource) return;
    m_bFirstHitPending = false;
    // With an energy property of 0.5, phase 1 gives int(3 * 1.5) = 4 and phase 3 gives 6.
    const int energy = m_nPhase == 1 || m_nPhase == 2 ? 3 : m_nPhase == 3 ? 4 : 0;
    m_pSource->AddEnergy(
        int(float(energy) * (m_pSource->GetCommonProp(FighterObject::eProp_EnergyGain) + 1)));
}

void PhasedComboSkill::OnSkeletonCompleteCommandHandler(void* payload) {
    if (!m_bStarted || !lead()) return;
    if (!m_bClosing && m_pPhaseSkill)
        m_pPhaseSkill->PushCommand(FighterObject::eCommand_AniComplete, payload);
    m_pPhaseSkill = nullptr;

    const bool isLast = m_nPhase >= m_nPhaseCount;
    const FighterObject* target = lead()->m_pTarget;
    if (lead()->IsAuto_CommonFight() && !isLast && target && !target->IsDead()) return runNextPhase();
    if (isLast) return finishCombo();
    if (lead()->IsClickAttack()) return runNextPhase();

    const SkillComboData* phase =
        SkillComboDataManager::m_pMySelf->GetDataByIdAndPhases(m_nComboId, m_nPhase);
    if (m_bClosing || !phase || !lead()->IsHaveSkeletonAnimation(phase->m_strFinishAni)) return finishCombo();
    // Set before the new animation starts, so that the end of the old one, which this brings
    // about, doesn't finish the combo.
    m_bClosing = true;
    lead()->PlayAnimation(phase->m_strFinishAni, false);
}

void PhasedComboSkill::OnSkeletonEndCommandHandler(void* payload) {
    if (!m_bStarted || (m_bClosing && !m_bSkillBeBreak)) return;
    if (m_pPhaseSkill) m_pPhaseSkill->PushCommand(FighterObject::eCommand_AniEnd, payload);
    m_pPhaseSkill = nullptr;
    finishCombo();
}

void PhasedComboSkill::finishCombo() {
    // From here on the handlers pass over whatever the figure still reports.
    m_bStarted = false;
    m_bSkeletonAniFinished = true;
    if (PlayerObject* caster = lead()) {
        caster->EndCast(*this);
        caster->SetIsCommonAttack(false);
    }
    OnSkillFinish();
}
