/*
 * Supplies the parts of a single flight. IsCanEscape allows it when hp is low, Escape adds up the
 * distance, IsEscapeFinish compares that with the configured one, and UseSkill sets m_bSkillUsed,
 * which rules out a second flight.
 */
#include "logic/ai/AI_Type4.h"

#include "logic/ai/BaseMoveController.h"
#include "logic/frame/BaseScene.h"
#include "tables/MonsterTables.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"

bool AI_Type4::IsCanEscape() const {
    const auto& prop = m_pAIHolder->m_Prop;
    // With 1000 full hp and a value of 0.25 he may flee at 249, but not yet at 250.
    return !m_bSkillUsed && prop.m_nHp < int64_t(double(prop.m_nMaxHp) * m_config.m_fValue1);
}

void AI_Type4::Escape() {
    int direction = BaseMoveController::eDirecton_Right;
    m_pAIHolder->PushCommand(FighterObject::eCommand_Move, &direction);
    startRunning("move");
    // Adds what his speed gives for a frame, not the measured change of position.
    m_fEscapedDistance += m_pAIHolder->GetCommonProp(FighterObject::eProp_MoveSpeed) / battleFrameRate();
    // One effect lasts for the whole flight; if none could be created, the next step tries again.
    if (m_pEscapeEffect) return;
    engine::Action* play = nullptr;
    m_pEscapeEffect = CreateEffectBody(int(m_config.m_fValue4), false, &play);
    if (!m_pEscapeEffect) return;
    m_pAIHolder->AddEffect(m_pEscapeEffect, "buff-t", 1, true);
    if (play) m_pEscapeEffect->runAction(play);
}

bool AI_Type4::IsEscapeFinish() const {
    return m_config.m_fValue2 < m_fEscapedDistance;
}

void AI_Type4::UseSkill() {
    SkillData skill{SkillDataManager::m_pMySelf->GetSkillById(int(m_config.m_fValue3)), 0, true, 0};
    m_pAIHolder->Attack(&skill);
    m_bSkillUsed = true;
    if (m_pEscapeEffect) m_pEscapeEffect->removeFromParent();
    m_pEscapeEffect = nullptr;
}
