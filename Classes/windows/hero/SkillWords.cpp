/*
 * Answers for a skill id without the caller knowing its kind: the active table is asked first and
 * the passive one after it, so an id found in both counts as active.
 */
#include "windows/hero/SkillWords.h"

#include "engine/Widget.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"

SkillWords wordsOf(int skillId) {
    if (const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillId))
        return {skill, skill->m_strName, skill->m_strIcon, skill->m_strDescription};
    if (const PassiveSkillData* skill = TDataManager<PassiveSkillData>::m_pMySelf->GetDataByID(skillId))
        return {nullptr, skill->m_strName, skill->m_strIcon, skill->m_strDescription};
    return {};
}

int highestLevelOf(int skillId) {
    const auto& steps = SkillLevelUpDataManager::m_pMySelf->GetSkillLevelUpById(skillId);
    // The last step's limit is taken for the highest, which relies on the steps standing in rising
    // order.
    if (!steps.empty()) return steps.back()->m_nMaxLevel;
    const auto& passive = PassiveSkillLevelUpDataManager::m_pMySelf->GetSkillLevelUpById(skillId);
    return passive.empty() ? 0 : passive.back()->m_nMaxLevel;
}

std::string describeSkill(int skillId, int level, bool next) {
    // Whatever isn't active goes to the passive table's words, an unknown id included.
    if (!SkillDataManager::m_pMySelf->GetSkillById(skillId))
        return PassiveSkillLevelUpDataManager::m_pMySelf->getPSkillDes(skillId, level, next ? 1 : 0);
    std::string words;
    SkillDataManager::m_pMySelf->GetActualDes(skillId, level, words, next ? 1 : 0);
    return words;
}

engine::Node* showSkillIcon(engine::Node* place, const std::string& icon, float scale) {
    // Clears everything in the place, so callers add their own extras, such as a level,
    // afterwards.
    place->removeAllChildren();
    auto* frame = engine::ImageView::create("ql_resource/image/widgeticon/dikuang_frame_72.png");
    frame->setScale(scale);
    place->addChild(frame, 1);
    if (icon.empty()) return frame;
    auto* picture = engine::ImageView::create(icon);
    picture->setPosition(frame->getMiddle());
    // A child of the frame, so it is scaled along with it; without an icon the bare frame remains.
    frame->addChild(picture);
    return frame;
}
