/*
 * Gives buffers to the fighters that a skill selects or, through AddBuff, to one given target.
 * Activate gathers a group for each entry of the skill's buffer selection, then serves the living
 * ones; both ways end in give, which reads the values for the level and entry.
 */
#include "logic/effects/EffectBuff.h"

#include "engine/Log.h"
#include "logic/effects/EffectFactory.h"
#include "logic/fighters/BufferObject.h"

int EffectBuff::GetEffectType() const {
    return eEffectType_Buff;
}

bool EffectBuff::Activate() {
    if (m_nEffectPhases != 0 || !fetchSkillData()) {
        finish();
        return false;
    }
    // All of them are found before the first gets a buffer, and each search begins with what the skill gave.
    const auto preset = m_vecTargets;
    const engine::Vec2 position = m_vEffectPos;
    std::vector<Fighters> groups;
    for (const SkillItemData::TargetSelectData& select : row().m_vecBuffTargetSelect) {
        m_vecTargets = preset;
        m_vEffectPos = position;
        const bool found = IEffect::Activate(
            select.m_nCampRelation == SkillItemData::SideOfSkill ? row().m_stTargetSelect : select);
        groups.push_back(found ? targets() : Fighters());
    }
    bool gaveSome = false;
    // The index of a group is also its entry, which is why empty groups are kept: without them,
    // later targets would get the buffers of other entries.
    for (size_t i = 0; i < groups.size(); ++i) {
        for (FighterObject* target : groups[i]) {
            if (target->IsDead()) continue;
            give(*m_pSource, *target, row(), m_SkillData.m_nLevel, int(i));
            gaveSome = true;
        }
    }
    finish();
    return gaveSome;
}

// A level of -1 takes the row's own level. Source and target must not be null once the skill is
// found.
void EffectBuff::AddBuff(FighterObject* source, FighterObject* target, int skillId, int level) {
    const SkillItemData* row = SkillDataManager::m_pMySelf->GetSkillById(skillId);
    if (row)
        give(*source, *target, *row, level == -1 ? row->m_nLevel : level, 0);
    else
        engine::log("AddBuff: there is no skill %d", skillId);
}

void EffectBuff::give(FighterObject& source, FighterObject& target, const SkillItemData& row, int level,
                      int entry) {
    const auto value = [&row, level, entry](int kind) {
        return SkillDataManager::GetSkillLevelUpProp(row, level, kind, entry);
    };
    const int bufferId = int(value(SkillItemData::BuffId));
    if (bufferId < 1) return;
    const std::vector<int>& hitTypes = row.m_vecBuffHitType;
    if (hitTypes.empty()) {
        engine::log("The skill %d doesn't say how its buffers hit", row.m_nId);
        return;
    }
    // Entries beyond the list share its last hit type: with 2 and 5, entry 0 gets 2, entries 1 and
    // 3 get 5.
    const int hitType = size_t(entry) < hitTypes.size() ? hitTypes[entry] : hitTypes.back();
    BufferObject* buffer =
        target.m_pBufferManager->addBuffer(hitType, value(SkillItemData::BuffHitValue), bufferId, level);
    if (!buffer) return;
    buffer->setSourceId(source.GetObjectId());
    buffer->setDuration(value(SkillItemData::BuffDuration));
    // Comes last, when the buffer already has its source and duration.
    buffer->acvity();
}
