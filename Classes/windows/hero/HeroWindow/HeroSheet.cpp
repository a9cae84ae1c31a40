/*
 * Fills the sheet about the selected hero with his name, properties, pictures, unions and
 * experience. show() paints everything at once and remembers the level and percentage on display.
 * After he has gained experience, rollExperience() moves these remembered values on by one step
 * per call until they reach his real ones, then ends with show(). It therefore needs an earlier
 * show() as its starting point, and a show() in between ends the roll.
 */
#include "windows/hero/HeroWindow/HeroSheet.h"

#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "systems/TimeSystem.h"
#include "systems/events/HeroEvents.h"
#include "tables/AwakeTables.h"
#include "tables/GrowthTables.h"
#include "tables/UnionTables.h"
#include "ui/AnimationEx.h"
#include "ui/Pictures.h"
#include "ui/Sounds.h"
#include "windows/hero/HeroLabels.h"
#include "windows/hero/HeroWindow/HeroWindow.h"

using namespace engine;

namespace {

constexpr int kProperties = 5;
constexpr int kStars = 3054;  // the effects of one star and more follow
constexpr int kNewLevel = 1013;
constexpr int kNewLevelSound = 1018;
const Color3B kActive{241, 211, 7}, kInactive{174, 174, 174};

void showPicture(Node* place, const std::string& file) {
    // An empty file name just clears the place.
    place->removeAllChildren();
    if (file.empty()) return;
    auto* picture = ImageView::create(file);
    picture->setPosition(place->getMiddle());
    place->addChild(picture);
}

// Experience that leads from this level to the next; 0 behind the last one.
int neededAt(const HeroData& hero, int level) {
    // Each row holds two amounts, as the lead needs a different one from the other heroes.
    const HeroLevelUp* row = TDataManager<HeroLevelUp>::m_pMySelf->GetDataByID(level);
    if (!row) return 0;
    return hero.IsMainHero() ? row->m_nLeadExp : row->m_nHeroExp;
}

float percentOf(int part, int whole) {
    // Behind the last level nothing is needed, and the bar stays empty instead of dividing by
    // zero.
    return whole > 0 ? float(part) * 100 / float(whole) : 0;
}

}  // namespace

void HeroSheet::onLoad() {
    // The hero is looked up at the tap, so these handlers stay right when the selection changes.
    for (const char* button : {"herobag/prop/prop/detail", "herobag/prop/prop/detail/panel"})
        bindClick(button, [this] { IWindow::PushEvent(EventId::kShowHeroProperties, m_window.heroId()); });
    bindClick("Button_hero_comment", [this] {
        if (const HeroData* hero = m_window.hero()) askForComments(hero->GetTemplateId());
    });
}

void HeroSheet::onClose() {
    m_isRolling = false;
    // -1 means that the length of the roll hasn't been measured yet.
    m_rollLength = -1;
}

// The layout writes some words twice, the second time as their shadow.
void HeroSheet::setTwice(const std::string& name, const std::string& text) const {
    setText(name, text);
    setText(name + "_0", text);
}

void HeroSheet::show() {
    // The roll is dropped before the check for a hero, so it ends even when nobody can be shown.
    m_isRolling = false;
    m_rollLength = -1;
    const HeroData* hero = m_window.hero();
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    // showPictures() uses the model unchecked and relies on this return.
    if (!model) return;

    showHeroName(*this, "herobag/prop/name", hero);

    // Who helps elsewhere only fights without what awakening gives to the main line-up.
    const bool isElsewhere = formations().IsOnFormationExceptMain(hero->GetId());
    for (int i = 1; i <= kProperties; ++i) {
        float value = hero->GetProperty(i);
        // Just the displayed number is lowered; the hero keeps his value. It is cut to a whole
        // number after the subtraction.
        if (isElsewhere) value -= awakening().GetAwakeFormationProp(i);
        setTwice("herobag/prop/prop" + std::to_string(i), std::to_string(int(value)));
    }
    setTwice("herobag/prop/prop6", std::to_string(hero->GetIntProperty(HeroProperty::Fighting)));
    showExperience(*hero);
    showAttackKind();
    m_window.stage().show();
    showPictures(*hero);
    showUnions(*hero);
    m_window.showButtons();
}

void HeroSheet::showAttackKind() const {
    constexpr int kLastPhysical = 3;
    const HeroData* hero = m_window.hero();
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    const bool hasRoom = model && m_window.tab() != HeroTab::LevelUp;  // else the experience stands there
    // Professions up to 3 get the first label and higher ones the second. On the level tab, or
    // without a model, both are hidden.
    setShown("herobag/prop/wugong", hasRoom && model->m_nProfession <= kLastPhysical);
    setShown("herobag/prop/fagong", hasRoom && model->m_nProfession > kLastPhysical);
}

void HeroSheet::showPictures(const HeroData& hero) const {
    const HeroItemData& model = *hero.getHeroModel();
    showPicture(find("herobag/show/profession"), professionIcon(model.m_nProfession));
    // Both places are written each time, so a hero with one feature doesn't keep the second of his
    // predecessor.
    for (size_t i = 0; i < 2; ++i)
        replacePicture(*this, "herobag/prop/feature/" + std::to_string(i + 1),
                       i < model.m_vecFeature.size() ? model.m_vecFeature[i] : "");
    setText("herobag/show/zizhi", model.m_nAptitude);
    Node* stars = find("herobag/show/star");
    stars->removeAllChildren();
    // Star level 3 plays effect 3054 + 3 = 3057. If there is no effect, the place stays empty.
    if (Node* effect = CreateEffectEx(kStars + hero.GetIntProperty(HeroProperty::StarLevel), 0, {}))
        stars->addChild(effect);
}

// Unions: the lead's are made of equipment, those of others of heroes.

void HeroSheet::showUnion(const std::string& name, const std::string& words, bool isActive) const {
    setTwice(name, words);
    setShown(name, !words.empty());
    setShown(name + "_0", !words.empty());
    // The colour goes to the front text alone; the shadow keeps its own.
    setTextColor(name, isActive ? kActive : kInactive);
}

void HeroSheet::showUnions(const HeroData& hero) const {
    constexpr size_t kHeroUnions = 4, kEquipUnions = 6;
    setShown("herobag/prop/union/hero", !hero.IsMainHero());
    setShown("herobag/prop/union/equip", hero.IsMainHero());
    auto fill = [this](const std::string& names, size_t places, const auto& unions) {
        // All places are run through, not just the unions that exist, so that leftover names are
        // emptied and hidden.
        for (size_t i = 0; i < places; ++i) {
            const bool isThere = i < unions.size() && unions[i].m_pData;
            showUnion(names + std::to_string(i + 1), isThere ? unions[i].m_pData->m_strName : "",
                      isThere && unions[i].m_bActive);
        }
    };
    const int id = hero.GetTemplateId();
    if (hero.IsMainHero())
        fill("herobag/prop/union/equip/", kEquipUnions,
             HeroEquipUnionDataManager::m_pMySelf->GetHeroEquipUnionById(id));
    else
        fill("herobag/prop/union/hero/", kHeroUnions,
             HeroUnionDataManager::m_pMySelf->GetHeroUnionById(id, false));
}

// Experience

void HeroSheet::showExperience(const HeroData& hero) {
    constexpr float kFontSize = 18;
    const int experience = hero.GetIntProperty(HeroProperty::Exp);
    const int needed = hero.GetIntProperty(HeroProperty::MaxExp);
    // Level and percentage are kept as the state on display, from which a later roll starts.
    m_shownLevel = hero.GetIntProperty(HeroProperty::Level);
    m_shownPercent = percentOf(experience, needed);

    auto* bar = find<LoadingBar>("herobag/prop/lvbar");
    // The old text goes with the bar's children, so m_experience must be pointed at the new one.
    bar->removeAllChildren();
    auto* text = Text::create(std::to_string(experience) + "/" + std::to_string(needed), "", kFontSize);
    text->setPosition(bar->getMiddle());
    bar->addChild(text);
    m_experience = text;
    bar->setPercent(m_shownPercent);
    setText("herobag/prop/lv", m_shownLevel);
}

void HeroSheet::rollExperience() {
    constexpr float kSeconds = 0.2f, kFastest = 15;
    const HeroData* hero = m_window.hero();
    if (!hero) return;
    m_isRolling = true;
    const int level = hero->GetIntProperty(HeroProperty::Level);
    const int experience = hero->GetIntProperty(HeroProperty::Exp);
    // What is needed belongs to the level on display, which may still lie behind the real one
    // while the bar catches up.
    const int needed = neededAt(*hero, m_shownLevel);
    const bool isLastBar = level <= m_shownLevel;
    // The length is measured once for the whole roll. Measured anew at each call, it would shrink
    // and slow the bar down.
    if (m_rollLength == -1) {
        m_rollLength = isLastBar
                           ? percentOf(experience, needed) - m_shownPercent
                           : 100 - m_shownPercent + float(level - m_shownLevel - 1) * 100 + float(experience);
        if (m_rollLength == 0) m_rollLength = 1;
    }
    // From 20 to 50 percent the length is 30; at 30 frames a second, 0.2 seconds are 6 frames, so
    // each step is 5. Long rolls are capped at 15 a step.
    float step = std::min(m_rollLength / (float(TimeSystem::GetFPS()) * kSeconds), kFastest);
    // A length below zero, when the hero has less than is shown, still needs a step forward to
    // reach the end.
    if (step <= 0) step = 1;
    float percent = m_shownPercent + step;
    // A step may overshoot the bar: 105 percent of 200 would be 210, and the number stops at 200.
    const int shown = std::min(int(float(needed) * percent / 100), std::max(needed, experience));
    // The goal is reached, or the level has no row to roll through. show() replaces the rolled
    // values with the exact ones and resets the roll.
    if (isLastBar && (needed <= 0 || shown >= experience)) {
        m_window.bag().showFirstHeroes();
        show();
        return;
    }
    // One level is climbed per call, and the next bar starts at 0 whatever this one overshot. A
    // level that needs nothing is passed at once.
    if (!isLastBar && (needed <= 0 || percent >= 100)) {
        ++m_shownLevel;
        percent = 0;
        if (Node* effect = CreateEffectEx(kNewLevel, 0, {}, false, true))
            find("herobag/show/effect/lvup")->addChild(effect);
        playSound(kNewLevelSound, SoundSystem::kReward);
    }
    m_shownPercent = percent;
    setText("herobag/prop/lv", m_shownLevel);
    setPercent("herobag/prop/lvbar", percent);
    if (m_experience) m_experience->setString(std::to_string(shown) + "/" + std::to_string(needed));
    // His icon in the bag is refreshed along with each step of the roll.
    m_window.bag().showHero(hero->GetId());
}
