/*
 * Binds the columns of the monster and behaviour tables, and checks a monster's skills before its
 * row is kept. LoadData reads a line into a row of its own, examines skills and orders there, and
 * then passes the same line to the base class. The skill table has to be there first, because
 * without its manager monsters are taken unchecked.
 */
#include "tables/MonsterTables.h"

#include "engine/Log.h"
#include "tables/FieldText.h"
#include "tables/SkillOrders.h"
#include "tables/SkillTable.h"

static bool readSkill(MonsterItemData& row, std::string_view text, int slot) {
    // Writes straight into the place, so the slot must stay within the four that the row starts
    // with. Text that is no number gives false.
    return fieldText::number(text, row.m_vecSkillId[slot]);
}

TABLE(MonsterItemData, "monster") {
    COLUMN(m_nId);
    COLUMN(m_strName);
    COLUMN(m_nLevel);
    COLUMN(m_nQuality);
    COLUMN(m_nStar);
    SKIPPED("unused1");
    COLUMN(m_nProfession);
    COLUMN(m_nAvatarId).link("avatar");
    COLUMN(m_fScale);
    COLUMN(m_bSkeletonFlag);
    COLUMN(m_fEffectScale);
    COLUMN(m_nEnterEffectId).link("effect");
    COLUMN(m_nTopBarHeight);
    COLUMN(m_bShowEnergyBar);
    COLUMN(m_nHpBarNumber);
    COLUMN(m_nDeathKind);
    COLUMN(m_nDeathParam);
    COLUMN(m_bActiveAtStart);
    COLUMN(m_nBossKind);
    COLUMN(m_strBossIcon);
    COLUMN(m_nFighterKind);
    COLUMN(m_nAiConfigId).link("monsterai");
    COLUMN(m_vecImmuneBuffKind).closed();
    COLUMN(m_vecImmuneBuffGroup).closed();
    COLUMN(m_vecKnockResist).closed();
    COLUMN(m_bImmovable);
    COLUMN(m_nDiscoverRange);
    COLUMN(m_nChaseRange);
    COLUMN(m_nHomeRange);
    COLUMN(m_llHp);
    // From here the column's name is spelled out wherever the field has just a number for a name.
    COLUMN_AS("attack", m_nAttr1);
    COLUMN_AS("defend", m_nAttr2);
    COLUMN_AS("magicAttack", m_nAttr3);
    COLUMN_AS("magicDefend", m_nAttr4);
    COLUMN_AS("hit", m_nAttr5);
    COLUMN_AS("dodge", m_nAttr6);
    COLUMN_AS("crit", m_nAttr7);
    COLUMN_AS("tenacity", m_nAttr8);
    COLUMN_AS("sunder", m_nAttr9);
    COLUMN_AS("parry", m_nAttr10);
    COLUMN(m_fFirstAttackDelay);
    COLUMN_AS("attackSpeed", m_fAttr12);
    COLUMN(m_nMoveSpeed);
    COLUMN(m_nRoleSkillId).link("skill");
    // Columns count from 1 and places from 0: "skillId1" fills place 0, the normal attack. The
    // link names two tables because a slot may hold an active or a passive skill.
    for (int slot = 0; slot < 4; slot++)
        COLUMN_READ("skillId" + std::to_string(slot + 1), readSkill, slot)
            .numeric()
            .link("skill,skill_passivity");
    COLUMN(m_vecOpeningOrder).closed();
    COLUMN(m_vecLoopOrder).closed();
    SKIPPED("unused2");
    SKIPPED("unused3");
    COLUMN(m_strDescription).size(256);
    table.optionalBehind(1);
}

TABLE(AiConfigData, "monsterai") {
    COLUMN(m_nId);
    COLUMN(m_nAiType);
    COLUMN(m_fValue1);
    COLUMN(m_fValue2);
    COLUMN(m_fValue3);
    COLUMN(m_vecPoint).closed().optional();
    COLUMN(m_fValue4);
}

int MonsterDataManager::LoadData(char* line, unsigned int length) {
    MonsterItemData monster;
    // This row serves the checks alone and is gone when the method returns.
    if (!ReadRow(MonsterItemData::table(), line, length, &monster)) return 0;
    if (SkillDataManager::m_pMySelf) {
        // -1 is an empty slot. An unknown skill is just logged here and doesn't by itself refuse
        // the monster, unlike a fault in the orders below.
        for (int skillId : monster.m_vecSkillId)
            if (skillId != -1 && !isKnownSkill(skillId, false))
                engine::log("monsterID = %d, skillId = %d can not be found", monster.m_nId, skillId);
        std::vector<std::string> faults =
            checkSkillOrders("monsterId = " + std::to_string(monster.m_nId), monster.m_vecSkillId,
                             monster.m_vecOpeningOrder, monster.m_vecLoopOrder);
        if (!faults.empty()) {
            // One fault is enough to refuse the row, so the first is given as the reason and the
            // others are dropped.
            RefuseBecause(faults[0]);
            return 0;
        }
    }
    // The line is read a second time here, so the first reading must have left it as it was.
    return TDataManager<MonsterItemData>::LoadData(line, length);
}
