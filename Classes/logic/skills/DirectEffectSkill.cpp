/*
 * Does a whole cast within one call of Run(): it picks the targets, makes the effects and shows
 * the extra picture, while the callbacks of the caster's figure are passed over.
 */
#include "logic/skills/DirectEffectSkill.h"

#include "logic/frame/BaseScene.h"
#include "tables/SkillTable.h"

bool DirectEffectSkill::Init(const SkillData& skill) {
    // No animation will report its end, so it counts as over from the start and only the effects
    // are waited for.
    m_bSkeletonAniFinished = true;
    return BaseSkillObject::Init(skill);
}

bool DirectEffectSkill::Run() {
    const bool hasTargets = SkillSelectTarget();
    const auto present = targets();
    // The references keep the targets in existence until the loop is through, even if a strike
    // removes one of them.
    const std::vector<engine::Ref<FighterObject>> kept(present.begin(), present.end());
    engine::Vec2 point;
    findAimPoint(point);
    passTurnWithoutStroke();
    beginStrikes();
    // Without targets there is still one strike, at the point.
    if (present.empty()) strike(nullptr, point, 0);
    for (FighterObject* target : present)
        strike(target, {}, 0);
    showExtraEffect();
    endStrikes();
    return hasTargets;
}

void DirectEffectSkill::showExtraEffect() {
    const SkillItemData& row = *GetRow();
    if (!m_pSource) return;
    if (row.m_nExtraEffectMode == SkillItemData::OnCaster)
        if (engine::Node* node = makeEffectNode(row.m_nExtraEffectId, true))
            m_pSource->AddEffect(node, "-1", 1, true);
    if (row.m_nExtraEffectMode == SkillItemData::OnTargets)
        for (FighterObject* target : targets())
            if (engine::Node* node = makeEffectNode(row.m_nExtraEffectId, true))
                target->AddEffect(node, "-1", 1, true);
    engine::Vec2 point;
    if (row.m_nExtraEffectMode != SkillItemData::AtAimPoint || !currentBattle() || !findAimPoint(point))
        return;
    if (engine::Node* node = makeEffectNode(row.m_nExtraEffectId, true)) {
        node->setPosition(point);
        currentBattle()->AddObject(node);
    }
}
