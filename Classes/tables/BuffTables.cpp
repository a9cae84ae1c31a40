/*
 * Describes the columns of buffs and of their growth, and works out a buff's values at a level.
 * getLevelUpFinalData copies the level 1 values from the buff's own row, then adds the steps of
 * its growth rows, one range of levels after another. getLevelUpdaSimpleData runs that whole
 * calculation and returns one number of it. The result also points to the buff's row, so it
 * depends on that row staying loaded.
 */
#include "tables/BuffTables.h"

#include "tables/FieldText.h"

// Three numbers are a colour; anything else leaves the fighter in his own.
static bool readColor(BufferData& row, std::string_view text, int) {
    std::vector<int> parts;
    std::string_view piece;
    while (fieldText::nextPiece(text, ';', piece)) {
        fieldText::number(piece, parts.emplace_back());
        // Clamped before the cast to uint8_t, where 256 would turn into 0: "300;-5;10" becomes
        // 255, 0, 10.
        parts.back() = std::clamp(parts.back(), 0, 255);
    }
    if (parts.size() == 3)
        row.m_Color = engine::Color3B(uint8_t(parts[0]), uint8_t(parts[1]), uint8_t(parts[2]));
    return true;
}

TABLE(BufferData, "buff") {
    COLUMN(m_nId);
    COLUMN(m_strName);
    COLUMN(m_vecEffectId).link("effect").optional();
    COLUMN(m_vecEffectMode).optional();
    COLUMN(m_vecEffectBone).optional();
    COLUMN(m_bEffectOnAvatar);
    COLUMN(m_szFlyOutPic).optional();
    // Keeps the place of a field that isn't stored. Columns match fields by position, so without
    // it those behind would shift.
    SKIPPED_NUMBER("unused");
    COLUMN(m_nFriendType);
    COLUMN(m_nBuffGroup);
    COLUMN(m_nPlayAction);
    COLUMN(m_nAvatarChangeId).link("avatar");
    COLUMN_READ("color", readColor, 0);
    COLUMN(m_fAlpha);
    COLUMN(m_vecFixedAttr).optional();
    COLUMN(m_vecFixedValue).optional();
    COLUMN(m_vecRatioAttr).optional();
    COLUMN(m_vecRatioValue).optional();
    COLUMN(m_nHitEffectId).link("effect");
    COLUMN(m_nHitEffectMode);
    COLUMN(m_szHitEffectBone);
    COLUMN(m_bMustHit);
    COLUMN(m_bMustCrit);
    COLUMN(m_bMustArp);
    COLUMN(m_vecPerSecondKind).optional();
    COLUMN(m_vecPerSecondValue).optional();
    COLUMN(m_bCanUseSkill);
    COLUMN(m_bCanAttack);
    COLUMN(m_bCanAttacked);
    COLUMN(m_bCanInjured);
    COLUMN(m_bCanMove);
    COLUMN(m_bInjuredDel);
    COLUMN(m_bConfused);
    COLUMN(m_bPhysicalImmunity);
    COLUMN(m_bMagicImmunity);
    COLUMN(m_bBreakSkill);
    COLUMN(m_nHpShieldType);
    COLUMN(m_fHpShieldValue);
    COLUMN(m_fHpShieldRecoverPercent);
    COLUMN(m_vecImmuneFriendType).optional();
    COLUMN(m_vecImmuneGroup).optional();
    COLUMN(m_nPerSecondSkill);
    COLUMN(m_nPerSecondSkillId).link("skill");
}

TABLE(BufferLevelUpData, "buff_levelup") {
    COLUMN(m_nId).optional();
    COLUMN(m_nBufferId).key().link("buff");
    COLUMN(m_nMaxLevel).key();
    COLUMN(m_vecFixedValue);
    COLUMN(m_vecRatioValue);
    COLUMN(m_vecPerSecondValue);
    COLUMN(m_fHpShieldValue);
    COLUMN(m_fHpShieldRecoverPercent);
    // Has to follow the columns, as it changes those already added. Index 3 is fixedValue, so the
    // growth values may be left empty, but the buff's id and the level may not.
    table.optionalBehind(3);
}

static void grow(std::vector<float>& values, const std::vector<float>& steps, int levels) {
    // Stops at the shorter list: a value without a step stays, and a step without a value is
    // ignored.
    for (size_t i = 0; i < values.size() && i < steps.size(); i++)
        values[i] += steps[i] * levels;
}

BufferLevelUpFinalData BufferLevelUpDataManager::getLevelUpFinalData(int bufferId, int level) const {
    BufferLevelUpFinalData data;
    data.m_nBufferId = bufferId;
    data.m_nLevel = level;
    const auto* buffers = TDataManager<BufferData>::m_pMySelf;
    data.m_pBufferData = buffers ? buffers->GetDataByID(bufferId) : nullptr;
    if (!data.m_pBufferData) return data;

    data.m_vecFixedValue = data.m_pBufferData->m_vecFixedValue;
    data.m_vecRatioValue = data.m_pBufferData->m_vecRatioValue;
    data.m_vecPerSecondValue = data.m_pBufferData->m_vecPerSecondValue;
    data.m_fHpShieldValue = data.m_pBufferData->m_fHpShieldValue;
    data.m_fHpShieldRecoverPercent = data.m_pBufferData->m_fHpShieldRecoverPercent;

    // The copied values belong to level 1. With rows up to 10 and 20, level 15 takes 9 steps from
    // the first and 5 from the second; beyond 20 nothing more is added.
    int reached = 1;
    for (const BufferLevelUpData* row : GetGroup(bufferId)) {
        int upTo = std::min(level, row->m_nMaxLevel);
        // Skips a row whose levels are already covered, and so the whole growth when level is 1 or
        // less. The rows must therefore rise by m_nMaxLevel.
        if (upTo <= reached) continue;
        int levels = upTo - reached;
        grow(data.m_vecFixedValue, row->m_vecFixedValue, levels);
        grow(data.m_vecRatioValue, row->m_vecRatioValue, levels);
        grow(data.m_vecPerSecondValue, row->m_vecPerSecondValue, levels);
        data.m_fHpShieldValue += row->m_fHpShieldValue * levels;
        data.m_fHpShieldRecoverPercent += row->m_fHpShieldRecoverPercent * levels;
        reached = upTo;
    }
    return data;
}

float BufferLevelUpDataManager::getLevelUpdaSimpleData(int bufferId, int level, int kind, int index) const {
    BufferLevelUpFinalData data = getLevelUpFinalData(bufferId, level);
    if (kind == 3) return data.m_fHpShieldValue;
    if (kind == 4) return data.m_fHpShieldRecoverPercent;
    // The order is that of kind 0, 1 and 2.
    const std::vector<float>* lists[] = {&data.m_vecFixedValue, &data.m_vecRatioValue,
                                         &data.m_vecPerSecondValue};
    if (kind < 0 || kind > 2 || index < 0 || size_t(index) >= lists[kind]->size()) return 0;
    return (*lists[kind])[index];
}
