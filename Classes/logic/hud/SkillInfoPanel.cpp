/*
 * Lays out a skill's texts from top to bottom and then fits the background to them. Both init
 * versions look for an active skill first and a passive one second, hand each text to put, and
 * close with finish. m_fDepth carries the distance used so far from one put to the next. As the
 * height is known only at the end, texts are first placed below zero and lifted together by
 * finish.
 */
#include "logic/hud/SkillInfoPanel.h"

#include "base/StringHelpers.h"
#include "state/Texts.h"
#include "tables/GrowthTables.h"
#include "tables/PassiveSkillTables.h"
#include "tables/SkillTable.h"
#include "ui/CustomRichText.h"

namespace {

constexpr float kWidth = 282;
constexpr float kTextWidth = 225.6f;
constexpr float kMargin = 25;
const engine::Color3B kNameColour{0, 234, 255};
const engine::Color3B kEnergyColour{255, 168, 0};

engine::Text* label(const std::string& words, engine::Color3B colour) {
    engine::Text* text = engine::Text::create(words);
    text->setTextColor(colour);
    text->setAnchorPoint({0, 1});
    return text;
}

// To the right of a label.
void append(engine::Text* text, engine::Text* more) {
    // Labels hang from their upper left corner, so the first one's height as y brings both tops
    // level.
    more->setPosition(text->getContentSize().width + 10, text->getContentSize().height);
    text->addChild(more);
}

}  // namespace

std::string UtilityHelpFunction::formRichText(std::string text) {
    // Looks for a backslash followed by an n, two characters, and puts one line break in their
    // place. The step forward passes the new break.
    for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; ++at)
        text.replace(at, 2, "\n");
    return text;
}

bool SkillInfoPanel::init(int skillId, int level) {
    ImageView::init();
    // A passive skill keeps the cost of 0. An id found in neither table leaves name and
    // description empty, and the panel is still built.
    std::string name, energy = "0", description;
    if (const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillId)) {
        name = skill->m_strName;
        energy = utility::to_string(skill->m_fEnergyCost);
        SkillDataManager::m_pMySelf->GetActualDes(skillId, level, description, 0);
    } else if (const PassiveSkillData* passive =
                   TDataManager<PassiveSkillData>::m_pMySelf->GetDataByID(skillId)) {
        name = passive->m_strName;
        description = PassiveSkillLevelUpDataManager::m_pMySelf->getPSkillDes(skillId, level, 0);
    }
    const PlayerSkillSimpleDesData* extra =
        TDataManager<PlayerSkillSimpleDesData>::m_pMySelf->GetDataByID(skillId);

    engine::Text* title = label(name, kNameColour);
    append(title, label("  LV." + std::to_string(level), kNameColour));
    put(title, 0);
    engine::Text* cost = label(langText(208), kEnergyColour);
    append(cost, label(" " + energy, kEnergyColour));
    put(cost, 0);
    put(description, 10);
    // This space is added even when no extra text follows, and then it widens the lower margin.
    m_fDepth += 10;
    if (extra) put(extra->m_strText, 0);
    finish("ql_resource/image/battlewiget/diban_03.png");
    return true;
}

bool SkillInfoPanel::init(int skillId) {
    ImageView::init();
    std::string name, description;
    if (const SkillItemData* skill = SkillDataManager::m_pMySelf->GetSkillById(skillId)) {
        name = skill->m_strName;
        description = skill->m_strDescription;
    } else if (const PassiveSkillData* passive =
                   TDataManager<PassiveSkillData>::m_pMySelf->GetDataByID(skillId)) {
        name = passive->m_strName;
        description = passive->m_strDescription;
    }
    put(label(name, kNameColour), 0);
    put(description, 10);
    m_fDepth += 10;
    finish("ql_resource/image/battlewiget/diban_03_2.png");
    return true;
}

void SkillInfoPanel::put(engine::Node* text, float gap) {
    text->setAnchorPoint({0, 1});
    // The first text, at a depth of 25 and without a gap, gets y = -25. If it is 20 high the depth
    // becomes 45, and the next one with a gap of 10 gets y = -55.
    text->setPosition(kMargin, -m_fDepth - gap);  // from the upper edge, until the height is known
    addChild(text);
    m_fDepth += gap + text->getContentSize().height;
}

void SkillInfoPanel::put(const std::string& words, float gap) {
    CustomRichText* text = CustomRichText::create(kTextWidth);
    // The words must be set before the text is put, since its height is measured there.
    text->setString(UtilityHelpFunction::formRichText(words));
    put(text, gap);
}

void SkillInfoPanel::finish(const char* background) {
    // With a depth of 165 the panel is 200 high, and the first text moves from -25 to 175, which
    // is 25 under the upper edge. Run this once and last: a later text would miss the lift, and a
    // second run would lift them all again.
    const float height = m_fDepth + 35;
    for (const auto& text : getAddedChildren())
        text->setPositionY(text->getPositionY() + height);
    loadTexture(background);
    setNineSlice(true, {141, 69, 1, 1});
    setContentSize({kWidth, height});
}
