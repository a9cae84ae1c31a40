/*
 * Shows what a hero's next advancement takes and which skills are open to him, and sends the
 * request to advance him. The step is looked up from his template and present advancement level,
 * and materialsOf() turns it into a list that the display, the links to sources and the final
 * check each build afresh. The hero comes from m_window, and show() has to run again when he
 * changes. The page sends the request without altering the hero itself.
 */
#include "windows/hero/HeroWindow/HeroAdvancePage.h"

#include "engine/Actions.h"
#include "messages/Heroes.pb.h"
#include "records/Shops.pb.h"
#include "state/Goods.h"
#include "state/HeroDataManager.h"
#include "state/Texts.h"
#include "systems/LinkToSystem.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "tables/GrowthTables.h"
#include "tables/HeroStepTables.h"
#include "tables/ItemTables.h"
#include "tables/SkillTable.h"
#include "ui/LongPressButton.h"
#include "ui/Purse.h"
#include "ui/Sounds.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroWindow/HeroWindow.h"
#include "windows/hero/SkillWords.h"

using namespace engine;

namespace {

enum TextId { kMaterialIsMissing = 146, kFromLevel = 365 };
constexpr int kSkills = 3;  // those behind the normal attack
constexpr float kBubbleTime = 0.1f;
const char* const kBubble = "herobag/upadvskill/skill/des/bg";

std::string entryName(int place) {
    return "herobag/upadvskill/skill/" + std::to_string(place);
}

// Without the table row the limit is 0, so show() treats a hero of advancement level 0 or more as
// full.
int maxAdvance() {
    const HeroLvStarAdvConfig* limits = TDataManager<HeroLvStarAdvConfig>::m_pMySelf->GetDataByID(1);
    return limits ? limits->m_nMaxAdvance : 0;
}

// What the next advancement takes; null when the table knows none.
const HeroAdvLevelUpData* stepOf(const HeroData* hero) {
    return hero ? HeroAdvLevelUpDataManager::m_pMySelf->GetDataByIdAndAdv(
                      hero->GetTemplateId(), hero->GetIntProperty(HeroProperty::AdvLevel))
                : nullptr;
}

// isMissing holds for the moment the list was built; the amounts in the bag may change afterwards,
// so the list is not kept. The item is merely pointed to, not owned.
struct Material {
    const ItemData* item;
    int needed;
    bool isMissing;
};

// The shorter of the two lists sets the length: 3 ids with 2 counts give 2 materials. Items the
// table doesn't know are left out, so an index into the result may differ from one into the step.
// Needing 5 and having 5 is enough; having 4 is not.
std::vector<Material> materialsOf(const HeroAdvLevelUpData* step) {
    std::vector<Material> materials;
    if (!step) return materials;
    for (size_t i = 0; i < std::min(step->m_vecItemId.size(), step->m_vecItemCount.size()); ++i) {
        const int id = step->m_vecItemId[i], needed = step->m_vecItemCount[i];
        if (const ItemData* item = items().GetItemById(id))
            materials.push_back({item, needed, items().GetItemAmount(id) < needed});
    }
    return materials;
}

}  // namespace

void HeroAdvancePage::onLoad() {
    constexpr float kDelay = 0.1f, kInterval = 0.1f;
    bindClick("herobag/upadv/ok", [this] { askForAdvance(); });
    bindClick("herobag/upadv/view",
              [this] { IWindow::PushEvent(EventId::kShowGrowth, "1", "0", m_window.heroId()); });
    // The layout's buttons are replaced here, before showSkills() looks them up as
    // LongPressButton.
    for (int i = 1; i <= kSkills; ++i)
        LongPressButton::repleaceCreate(find<Button>(entryName(i)), kDelay, kInterval)
            ->setBeginPress([](LongPressButton*) { playClickSound(); });
    m_description = CustomRichText::replace(find<Text>("herobag/upadvskill/skill/des"));
    showInFront(find(kBubble), false);
}

void HeroAdvancePage::show() {
    const HeroData* hero = m_window.hero();
    if (!hero) return;
    // Skills come before the check for a full hero, who still shows them.
    showSkills();
    const HeroAdvLevelUpData* step = stepOf(hero);
    // A hero is full when the table has no further step or the general limit is reached. Otherwise
    // his level chooses between the button and the hint: if 30 is needed, 30 shows the button and
    // 29 the hint.
    const bool isFull = !step || hero->GetIntProperty(HeroProperty::AdvLevel) >= maxAdvance();
    const bool isGrown = step && hero->GetIntProperty(HeroProperty::Level) >= step->m_nNeedLevel;
    setShown("herobag/upadv/full", isFull);
    for (const char* part : {"herobag/upadv/view", "herobag/upadv/cailiao", "Image_343"})
        setShown(part, !isFull);
    setShown("herobag/upadv/ok", !isFull && isGrown);
    setShown("herobag/upadv/lvlimit", !isFull && !isGrown);
    // Emptied before the return, so that a full hero doesn't keep the materials of the one shown
    // before. showMaterials() relies on it and just adds.
    find("herobag/upadv/item")->removeAllChildren();
    if (isFull) return;
    setText("herobag/upadv/lvlimit", langText(kFromLevel, step->m_nNeedLevel));
    setText("herobag/upadv/gold", step->m_nGold);
    showMaterials();
}

void HeroAdvancePage::showMaterials() {
    constexpr int kColumns = 2;
    constexpr float kColumn = 120, kRow = -118;
    Widget* place = find("herobag/upadv/item");
    int index = 0;
    for (const Material& material : materialsOf(stepOf(m_window.hero()))) {
        // Two columns, filled row by row: index 3 stands in column 1 of row 1, at 120, -118.
        const Vec2 position(float(index % kColumns) * kColumn, float(index / kColumns) * kRow);
        Widget* button = addMaterial(place, position, material.item, material.needed, material.isMissing);
        button->setName("material");
        ::bindClick(button, [this, index] {
            // The choice is stored first because chooseForLinks() reads it, and the link item has
            // to be set before the sources are shown, as the event doesn't name it.
            m_material = index;
            chooseForLinks();
            IWindow::PushEvent(EventId::kShowItemSources);
        });
        ++index;
    }
}

void HeroAdvancePage::chooseForLinks() const {
    const std::vector<Material> materials = materialsOf(stepOf(m_window.hero()));
    // The list is built anew and may have become shorter since the tap, for another hero or step.
    // An index of 2 with two materials left leaves the link item as it was.
    if (m_material >= int(materials.size())) return;
    const Material& material = materials[size_t(m_material)];
    LinkToSystem::m_pMySelf->setLinkItemData(GoodsType::Item, material.item->m_nId, material.needed);
}

// Skills

void HeroAdvancePage::showSkills() {
    // Not checked for null here: show() has done so before calling.
    const HeroData* hero = m_window.hero();
    const HeroItemData* model = hero->getHeroModel();
    if (!model) return;
    const int advance = hero->GetIntProperty(HeroProperty::AdvLevel);
    for (int i = 1; i <= kSkills; ++i) {
        const int skillId = model->m_arrSkillId[size_t(i)];
        // The lead's skills open by a rule of their own; those of others depend on advancement
        // level and place.
        const bool isOpen = hero->IsMainHero() ? UtilityHelpFunction::isPlayerSkillOpen(skillId)
                                               : SkillDataManager::IsSkillOpen(advance, i, hero->GetId());
        const SkillWords words = wordsOf(skillId);
        auto* entry = findIfThere<LongPressButton>(entryName(i));
        if (!entry) continue;
        // The names below carry no place number and are the same for all three entries, so the
        // search starts at this entry.
        const Form form(entry);
        entry->setVisible(skillId != -1);
        entry->setBright(isOpen);
        form.setShown("herobag/upadvskill/des", !isOpen);
        form.setShown("herobag/upadvskill/name/open", isOpen);
        form.setShown("herobag/upadvskill/name/close", !isOpen);
        form.setText("herobag/upadvskill/name/open", words.name);
        form.setText("herobag/upadvskill/name/close", words.name);
        showSkillIcon(form.find("herobag/upadvskill/icon"), words.icon);

        // Set again on each show, because the skill id is captured and changes with the hero.
        entry->setLongPressTrigger([this, skillId](LongPressButton*) { showBubble(skillId); });
        entry->setLongEndPress([this](LongPressButton*) {
            find(kBubble)->runAction(sequence({scaleTo(kBubbleTime, 0), hide()}));
        });
        // A cancelled press hides the bubble at once, while a normal end lets it shrink first.
        entry->setCancelPress([this](LongPressButton*) { setShown(kBubble, false); });
    }
}

void HeroAdvancePage::showBubble(int skillId) {
    const HeroData* hero = m_window.hero();
    const int level = hero ? hero->GetSkillLevel(skillId) : 1;
    Widget* bubble = find(kBubble);
    // A bubble still shrinking from the last press would otherwise hide itself again while this
    // one is held.
    bubble->stopAllActions();
    bubble->setVisible(true);
    bubble->setScale(0);
    bubble->runAction(scaleTo(kBubbleTime, 1));
    setText("herobag/upadvskill/skill/name", wordsOf(skillId).name);
    setText("herobag/upadvskill/skill/lv", "Lv." + std::to_string(level));
    if (m_description) m_description->setString(describeSkill(skillId, level));
}

// An advancement

void HeroAdvancePage::askForAdvance() const {
    const HeroAdvLevelUpData* step = stepOf(m_window.hero());
    if (!step) return;
    for (const Material& material : materialsOf(step))
        if (material.isMissing) return WidgetTip::ShowTip(kMaterialIsMissing);
    if (!canPayGold(step->m_nGold)) return;
    CS21901 request;
    request.set_ope(HeroOperation::adv_level_up);
    request.set_heroid(m_window.heroId());
    send(request);
}
