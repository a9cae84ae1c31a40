/*
 * Turns a row of the monster table into the properties a fighter works with, and hangs the bar
 * over his head. Most numbers are copied from the row, body sizes come from the looks it points
 * to, and skill ids are resolved to skills. The bar reads its height and its energy flag from
 * those properties, so LoadFighterData has to run before addMonsterTopBar.
 */
#include "logic/fighters/MonsterRecord.h"

#include "engine/Config.h"
#include "logic/hud/FighterTopBar.h"
#include "protobuf/Bounds.h"
#include "systems/LoggerSystem.h"
#include "tables/MediaTables.h"
#include "tables/SkillTable.h"

const MonsterItemData* LoadFighterData(FighterObject::FighterProp& prop, int monsterId) {
    const MonsterItemData* row = MonsterDataManager::m_pMySelf->GetDataById(monsterId);
    if (!row) {
        LoggerSystem::LogError("There is no monster %d\n", monsterId);
        return nullptr;
    }
    prop.m_nTemplateId = monsterId;
    prop.m_strName = row->m_strName;
    prop.m_nQuality = row->m_nQuality;
    prop.m_nLevel = row->m_nLevel;
    prop.m_nStar = std::min(row->m_nStar, int(kMostStars));
    prop.m_nProfession = row->m_nProfession;
    prop.m_nAvatarId = row->m_nAvatarId;
    prop.m_fModelScale = row->m_fScale;
    prop.m_fEffectScale = row->m_fEffectScale;
    prop.m_nHp = prop.m_nMaxHp = row->m_llHp;
    prop.m_nEnergy = 0;
    prop.m_nMaxEnergy = 100;

    const engine::Config& config = engine::Config::get();
    // The columns don't follow the order of the properties: 2 is defence and 3 is magic attack.
    // The last three values come from the config and are the same for all monsters. The assignment
    // replaces the whole map, so nothing set earlier survives.
    prop.m_mapProp = {
        {FighterObject::eProp_MaxHp, float(row->m_llHp)},
        {FighterObject::eProp_Attack, float(row->m_nAttr1)},
        {FighterObject::eProp_MagicAttack, float(row->m_nAttr3)},
        {FighterObject::eProp_Defend, float(row->m_nAttr2)},
        {FighterObject::eProp_MagicDefend, float(row->m_nAttr4)},
        {FighterObject::eProp_Hit, float(row->m_nAttr5)},
        {FighterObject::eProp_Dodge, float(row->m_nAttr6)},
        {FighterObject::eProp_Crit, float(row->m_nAttr7)},
        {FighterObject::eProp_Tenacity, float(row->m_nAttr8)},
        {FighterObject::eProp_Sunder, float(row->m_nAttr9)},
        {FighterObject::eProp_Parry, float(row->m_nAttr10)},
        {FighterObject::eProp_AttackSpeed, row->m_fAttr12},
        {FighterObject::eProp_MoveSpeed, float(row->m_nMoveSpeed)},
        {FighterObject::eProp_CritTimes, config.getFloat("monsterAttr.CritHurtTime")},
        {FighterObject::eProp_TreatmentCrit, config.getFloat("monsterAttr.CureCritRate")},
        {FighterObject::eProp_TreatmentCritTimes, config.getFloat("monsterAttr.CureCritTime")},
    };
    prop.m_nDiscoverRange = row->m_nDiscoverRange;
    prop.m_nChaseRange = row->m_nChaseRange;
    prop.m_nHomeRange = row->m_nHomeRange;
    if (const AvatarData* looks = TDataManager<AvatarData>::m_pMySelf->GetDataByID(row->m_nAvatarId)) {
        // Scaled and cut to whole points: 75 at a scale of 1.5 is 112. The ground offset is taken
        // unscaled. Without a row for the looks all four keep what they had.
        prop.m_nBodyWidth = int(float(looks->m_nBodyWidth) * row->m_fScale);
        prop.m_nHitWidth = int(float(looks->m_nHitWidth) * row->m_fScale);
        prop.m_nBodyHeight = int(float(looks->m_nBodyHeight) * row->m_fScale);
        prop.m_nGroundOffset = looks->m_nGroundOffset;
    }
    prop.m_nNumberHeight = row->m_nTopBarHeight;
    prop.m_bShowEnergy = row->m_bShowEnergyBar;

    const SkillDataManager& skills = *SkillDataManager::m_pMySelf;
    prop.m_ActiveSkill = {skills.GetSkillById(row->m_nRoleSkillId), 0, true, 0};
    // Emptied before the loop appends, or loading into the same properties again would double the
    // skills; the lists below are assigned and need no such care.
    prop.m_vecSkill.clear();
    for (int id : row->m_vecSkillId)
        prop.m_vecSkill.push_back({skills.GetSkillById(id), 0, false, 0});
    prop.m_vecOpeningOrder = row->m_vecOpeningOrder;
    prop.m_vecLoopOrder = row->m_vecLoopOrder;
    prop.m_vecImmuneBuffKind = row->m_vecImmuneBuffKind;
    prop.m_vecImmuneBuffGroup = row->m_vecImmuneBuffGroup;
    prop.m_vecKnockResist = row->m_vecKnockResist;
    return row;
}

const AiConfigData* getAiConfig(const MonsterItemData& row) {
    return TDataManager<AiConfigData>::m_pMySelf->GetDataByID(row.m_nAiConfigId);
}

void addMonsterTopBar(FighterObject& fighter) {
    const auto& prop = fighter.m_Prop;
    FighterTopBar* bar = FighterTopBar::create(fighter.GetFighterCamp(), true, 0.5f);
    if (!bar) return;
    bar->setEnergPercentage(0, false);
    bar->setHpPercentage(100, false);
    bar->setEnergVisiable(prop.m_bShowEnergy);
    // A height of -1 in the row means that it has none of its own, and the body decides; other
    // values are used as they stand, so 120 puts the bar at 120.
    const float height = prop.m_nNumberHeight != -1 ? float(prop.m_nNumberHeight)
                                                    : float(prop.m_nBodyHeight) * prop.m_fModelScale;
    bar->setPosition(0, height);
    fighter.GetAvatarNode()->addChild(bar, 101);
    // Kept so that the bar can be reached later; MonsterObject::SetScene hides it for a boss.
    fighter.m_pTopBar = bar;
}
