/*
 * Turns the events of the caster's animation into numbered strokes. One event name marks a place,
 * one is ignored, and any other counts as a stroke, which the derived class carries out in
 * OnStroke between beginStrikes and endStrikes. Marks and strokes are counted apart, so that a
 * stroke can find the mark with its own number.
 */
#include "logic/skills/StrokeSkill.h"

#include <cstring>

#include "engine/Log.h"
#include "logic/frame/BaseScene.h"
#include "logic/skills/SkillManager.h"
#include "state/LocalPlayerDataManager.h"
#include "tables/SkillTable.h"

void StrokeSkill::OnSkeletonCompleteCommandHandler(void*) {
    if (!m_bStarted) return;
    m_bSkeletonAniFinished = true;
    OnSkeletonAniFinish();
    // The index starts at -1, so index + 1 is the number of strokes: two strokes with three ratios
    // are logged.
    if (m_nAttackIndex + 1 < int(GetRow()->m_vecSkillHurtRatio.size()))
        engine::log("Real attack-point is less than m_vecSkillHurtRatio's size, skillId = %d",
                    GetRow()->m_nId);
}

void StrokeSkill::OnSkeletonEventCommandHandler(void* payload) {
    BaseSkillObject::OnSkeletonEventCommandHandler(payload);
    const char* event = static_cast<const char*>(payload);
    // Keeps the caster alive through the strokes below.
    const engine::Ref<FighterObject> caster = m_pSource.get();
    if (!event || !caster || std::strcmp(event, "xuli") == 0) return;
    if (std::strcmp(event, "yujing") == 0) return markTarget();
    ++m_nAttackIndex;
    beginStrikes();
    OnStroke();
    endStrikes();
}

void StrokeSkill::markTarget() {
    const auto marked = targets();
    if (!GetRow()->m_bAttackAlert || marked.empty()) return;
    // Moves on only together with a new point, so a mark without a target leaves no gap in the
    // numbers.
    ++m_nAlertIndex;
    const engine::Vec2 place = marked[0]->getPosition();
    m_vecAlertPoint.push_back(place);
    const int effectId = entryOr(GetRow()->m_vecCasterEffect, m_nAlertIndex, -1);
    engine::Node* mark = effectId != -1 ? CreateEffectFromCache(effectId) : nullptr;
    if (!mark || !currentBattle()) return;
    mark->setPosition(place);
    currentBattle()->AddObject(mark);
}

// With fewer marks than strokes the last mark serves again: after two marks the third stroke uses
// the second. Without marks it is the first target's present place, or the caster's own.
engine::Vec2 StrokeSkill::alertPoint() const {
    const auto present = targets();
    const engine::Vec2 unmarked = present.empty() ? m_pSource->getPosition() : present[0]->getPosition();
    return entryOr(m_vecAlertPoint, m_nAttackIndex,
                   m_vecAlertPoint.empty() ? unmarked : m_vecAlertPoint.back());
}

void StrokeSkill::rewardCaster() {
    // The player's lead earns his energy by the phases of his normal attack.
    const bool isLead = m_pSource->GetObjectId() == localPlayer().GetMainHeroID();
    if (!isLead || m_SkillData.m_nSlotIndex != 0) gainEnergy();
    passTurn();
}
