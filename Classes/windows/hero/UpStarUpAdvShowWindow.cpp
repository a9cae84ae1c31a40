/*
 * Fills one sheet for a star, an advancement or an awakening, and animates it when the step has
 * been taken. The event that opens the window sets kind, hero and whether the step has happened;
 * show() picks the panels by these and calls the method for the kind. That method notes the five
 * properties in m_before and starts the lights. At the end of the animation countUp() applies the
 * raise that was held back, reads the hero again and lets the numbers run from the old values to
 * the new ones. So nothing may apply that raise earlier, or the gains would come out as 0.
 */
#include "windows/hero/UpStarUpAdvShowWindow.h"

#include <fmt/format.h>

#include "engine/Actions.h"
#include "engine/Text.h"
#include "protobuf/Bounds.h"
#include "state/HeroDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/events/HeroEvents.h"
#include "tables/GrowthTables.h"
#include "tables/HeroStepTables.h"
#include "tables/RoleTable.h"
#include "ui/AnimationEx.h"
#include "ui/EffectActions.h"
#include "ui/Figures.h"
#include "ui/GuideSystem.h"
#include "ui/Texts.h"
#include "windows/hero/HeroLabels.h"
#include "windows/hero/SkillWords.h"

using namespace engine;

namespace {

constexpr int kStarLight = 3011, kAdvanceLight = 3010, kRays = 3013, kRing = 3012;
constexpr int kAwakeLight = 1143, kNewSkill = 1012;
// The rows follow each other, so property 5 is found under 55.
constexpr int kStarGrowth = 51;  // of property 1 in the table of stars
const char* const kSheet = "upstarupadvshow/bg";
const char* const kRoll = "upstarupadvshow/bg/node";
const char* const kShort = "upstarupadvshow/bglen/short";
const char* const kMiddle = "upstarupadvshow/bglen/middle";
const char* const kLong = "upstarupadvshow/bglen/long";

const HeroStarLevelUpData* starRow(const HeroData& hero, int star) {
    return HeroStarLevelUpDataManager::m_pMySelf->GetDataByIdAndStar(hero.GetTemplateId(), star);
}

const HeroAdvLevelUpData* advanceRow(const HeroData& hero, int advance) {
    return HeroAdvLevelUpDataManager::m_pMySelf->GetDataByIdAndAdv(hero.GetTemplateId(), advance);
}

// -1 stands for a star without a row as well as for one whose row has no skill; only the first
// skill of a row is looked at.
int talentOf(const HeroData& hero, int star) {
    const HeroStarLevelUpData* row = starRow(hero, star);
    return row && !row->m_vecSkillId.empty() ? row->m_vecSkillId[0] : -1;
}

// The next star that opens a talent, but for the last one behind others: 0 when none does.
int nextTalentStar(const HeroData& hero) {
    // The very next star is tested apart from the loop, so that it counts even when it is the
    // last.
    const int next = hero.GetIntProperty(HeroProperty::StarLevel) + 1;
    if (talentOf(hero, next) != -1) return next;
    const HeroLvStarAdvConfig* limits = TDataManager<HeroLvStarAdvConfig>::m_pMySelf->GetDataByID(1);
    // At star 2, with a limit of 6, star 3 was tested above and the loop looks at 4 and 5. A
    // talent at 6 is found once the hero has 5 stars and 6 is the next.
    for (int star = next + 1; limits && star < std::min(limits->m_nMaxStar, int(kMostStars)); ++star)
        if (talentOf(hero, star) != -1) return star;
    return 0;
}

// Which of a hero's skills the next advancement opens: 0 none.
int openedPlace(const HeroData& hero) {
    // Goes by the level before the step: at 3, the step to 4 opens place 2. After a step this
    // still holds, as the raise is applied in countUp().
    switch (hero.GetIntProperty(HeroProperty::AdvLevel)) {
        case 0:
            return 1;
        case 3:
            return 2;
        case 7:
            return 3;
    }
    return 0;
}

void addEffect(Node* place, int effectId) {
    // CreateEffectEx() can return null, and then the place stays as it is.
    if (Node* effect = CreateEffectEx(effectId, 0, {})) place->addChild(effect);
}

}  // namespace

UpStarUpAdvShowWindow::UpStarUpAdvShowWindow() : IWindow("UpStarUpAdvShowWindow") {
    handle({
        {EventId::kShowGrowth, Loads,
         [this](const Params& params) {
             // An event without parameters thus shows the awakening of the main hero as one that
             // has happened.
             m_kind = params.number(0, Awakening);
             m_hasHappened = params.flag(1, true);
             m_heroId = params.id(2, heroes().GetMainHeroID());
             show();
         }},
        {EventId::kCloseGrowth, WhileOpen, [this] { close(); }},
    });
}

void UpStarUpAdvShowWindow::onLoad() {
    // While a step is shown nothing here takes touches, and the page below would sell the next one.
    coverScreen(widget(), -1);
    bindClick("upstarupadvshow/back", [this] {
        // The guide moves on when a star or an advancement is closed, but not after an awakening.
        if (m_kind != Awakening) GuideSystem::m_pMySelf->Next();
        PushEvent(EventId::kCloseGrowth);
    });
}

void UpStarUpAdvShowWindow::close() {
    constexpr float kSeconds = 0.28f;
    // A second call while the window is on its way out would push the event for the shown step
    // twice.
    if (m_isClosing) return;
    m_isClosing = true;
    if (m_hasHappened) {
        constexpr int kShown[] = {EventId::kStarShown, EventId::kAdvanceShown, EventId::kAwakeShown};
        find("upstarupadvshow/effect/back")->runAction(easeBackIn(scaleTo(kSeconds, 0)));
        // The kind is the index: Star 0, Advance 1, Awakening 2. It comes as a plain number from
        // the event, so the test keeps others from reading outside the array.
        if (m_kind >= Star && m_kind <= Awakening) PushEvent(kShown[m_kind]);
    }
    BackInDestory();
}

void UpStarUpAdvShowWindow::onClose() {
    // The flag is set in close() and has to be cleared for the next time, or the window could be
    // opened again but not closed.
    m_isClosing = false;
}

const HeroData* UpStarUpAdvShowWindow::hero() const {
    return heroes().GetDataByUId(m_heroId);
}

// Two panels hold rows of the same names. The choice has to match the one in show(), otherwise
// texts go into the hidden panel.
Form UpStarUpAdvShowWindow::row(int index) const {
    const bool isGrowth = m_kind == Star && !m_hasHappened;
    return part(isGrowth ? "upgrow/info/panel" : "upprop/info/panel")
        .part("upstarupadvshow/info/" + std::to_string(index));
}

void UpStarUpAdvShowWindow::show() {
    Show(true);
    const HeroData* hero = this->hero();
    // The hero may be gone by the time the event arrives; the methods below take him by reference
    // and need him.
    if (!hero) return close();
    setShown("upstar/star/panel", m_kind == Star);
    // An awakening shares the panel of the advancement, so showAwakening() writes to the names
    // under "upadv".
    setShown("upadv/adv/panel", m_kind != Star);
    setShown("upgrow/info/panel", m_kind == Star && !m_hasHappened);
    setShown("upprop/info/panel", m_kind != Star || m_hasHappened);
    setShown("upstarupadvshow/title/bg", !m_hasHappened);
    setShown("upstar/title", m_kind == Star && !m_hasHappened);
    setShown("upadv/title", m_kind == Advance && !m_hasHappened);
    setShown("upstarupadvshow/red", false);
    setShown("upstarupadvshow/frame", !m_hasHappened || m_kind == Awakening);
    setShown("black", !m_hasHappened);
    if (m_kind == Star) showStar(*hero);
    if (m_kind == Advance) showAdvance(*hero);
    if (m_kind == Awakening) showAwakening(*hero);
    if (!m_hasHappened) playAnimation("Animation0");
}

void UpStarUpAdvShowWindow::sizeSheet(const char* model) {
    // The layout holds models of different heights that serve as measures only: the sheet takes
    // the size of one and the position of the roll.
    Widget* sheet = find(kSheet);
    sheet->setContentSize(find(model)->getContentSize());
    sheet->setPosition(find(kRoll)->getPosition());
}

// A star

void UpStarUpAdvShowWindow::showStar(const HeroData& hero) {
    constexpr float kPause = 0.5f, kStarStep = 18;
    const int star = hero.GetIntProperty(HeroProperty::StarLevel);
    showLargeStars(find("upstar/star/pre"), star, kStarStep);
    // The hero still has the old star count here, also after the step, so the new one is one more.
    showLargeStars(find("upstar/star/current"), star + 1, kStarStep);
    const HeroStarLevelUpData *now = starRow(hero, star), *next = starRow(hero, star + 1);
    for (int i = 0; i < kRows; ++i) {
        // Row 0 shows property 1. The value is kept for countUp(), which needs it after the hero
        // has changed.
        m_before[size_t(i)] = hero.GetIntProperty(i + 1);
        // After the step the row starts with the property itself; the gain is written by
        // countUp(). Before it, the rows show growth rates.
        if (m_hasHappened) {
            row(i).setText("upstarupadvshow/info/value", m_before[size_t(i)]);
            continue;
        }
        const float growth = now ? now->GetGrowUpProp(kStarGrowth + i) : 0;
        // Without a row for the next star the rate stays the same, and the gain reads 0.0. With
        // rates of 12.5 and 14.0 the row says 12.5 and 1.5.
        const float nextGrowth = next ? next->GetGrowUpProp(kStarGrowth + i) : growth;
        row(i).setText("upstarupadvshow/info/value", fmt::format("{:.1f}", growth));
        row(i).setText("upstarupadvshow/info/upvalue", fmt::format("{:.1f}", nextGrowth - growth));
    }
    showTalent(hero);
    if (m_hasHappened) animateStep(kPause, kStarLight);
}

void UpStarUpAdvShowWindow::showTalent(const HeroData& hero) {
    const int star = nextTalentStar(hero);
    // The sheet is higher when there is a talent to name below the rows.
    sizeSheet(star ? kMiddle : kShort);
    setShown("upstar/info/skill/panel", star != 0);
    if (!star) return;
    setText("upstar/info/skill/name", wordsOf(talentOf(hero, star)).talent);
    // The star is named only for a talent further away: at star 3, one that opens at 5 gets "+5"
    // before the layout's own text, one that opens at 4 keeps that text alone.
    if (star == hero.GetIntProperty(HeroProperty::StarLevel) + 1) return;
    auto* when = find<Text>("upstar/info/skill/des");
    when->setString("+" + std::to_string(star) + when->getString());
}

// An advancement

void UpStarUpAdvShowWindow::showAdvance(const HeroData& hero) {
    const HeroItemData* model = hero.getHeroModel();
    const int advance = hero.GetIntProperty(HeroProperty::AdvLevel);
    // The quality below and the skills in showNewSkill() are read from the model, so nothing is
    // filled in without it.
    if (!model) return;
    setFittingText("upadv/adv/pre", hero.GetName() + " +" + std::to_string(advance));
    setFittingText("upadv/adv/current", hero.GetName() + " +" + std::to_string(advance + 1));
    for (const char* name : {"upadv/adv/pre", "upadv/adv/current"})
        setTextColor(name, qualityColor(model->m_nQuality));
    const HeroAdvLevelUpData *now = advanceRow(hero, advance), *next = advanceRow(hero, advance + 1);
    for (int i = 0; i < kRows; ++i) {
        m_before[size_t(i)] = hero.GetIntProperty(i + 1);
        // The table holds totals for each level, so the gain is the difference of two rows, or 0
        // if one is missing. The cast below drops the fraction: 7.8 is shown as 7.
        const float gain = now && next ? next->GetGrowUpProp(i + 1) - now->GetGrowUpProp(i + 1) : 0;
        row(i).setText("upstarupadvshow/info/value", m_before[size_t(i)]);
        row(i).setText("upstarupadvshow/info/upvalue", int(gain));
    }
    showNewSkill(hero);
    if (m_hasHappened) animateStep(0, kAdvanceLight);
}

void UpStarUpAdvShowWindow::showNewSkill(const HeroData& hero) {
    const int place = openedPlace(hero);
    sizeSheet(place ? kLong : kShort);
    setShown("upadv/info/skill/panel", place != 0);
    if (!place) return;
    // The place is 1 to 3 and serves as the index, so the skill at index 0 is never announced
    // here.
    const SkillWords words = wordsOf(hero.getHeroModel()->m_arrSkillId[size_t(place)]);
    showSkillIcon(find("upadv/info/skill/icon"), words.icon);
    if (!words.name.empty()) setText("upadv/info/skill/name", words.name);
}

// An awakening

void UpStarUpAdvShowWindow::colorByAwakening(const char* name, int awakeLevel) const {
    // The awakening has its own hero model for each level, found through the player's role; the
    // colour is the quality of that model. Without a role or a model the text keeps its colour.
    const RoleData* role =
        RoleDataManager::m_pMySelf->GetDataByTypeAndAwakeLv(localPlayer().GetPlayerType(), awakeLevel);
    const HeroItemData* model = role ? heroes().GetDataById(role->m_nHeroId) : nullptr;
    if (model) setTextColor(name, qualityColor(model->m_nQuality));
}

void UpStarUpAdvShowWindow::showAwakening(const HeroData& hero) {
    const int advance = hero.GetIntProperty(HeroProperty::AdvLevel);
    const int awakeLevel = hero.GetIntProperty(HeroProperty::AwakeLevel);
    // An awakening leaves the advancement alone, so both names are the same and only their colours
    // tell them apart. At advancement 0 the "+0" is left out.
    const std::string name = hero.GetName() + (advance ? " +" + std::to_string(advance) : "");
    setFittingText("upadv/adv/pre", name);
    setFittingText("upadv/adv/current", name);
    colorByAwakening("upadv/adv/pre", awakeLevel);
    colorByAwakening("upadv/adv/current", awakeLevel + 1);
    for (int i = 0; i < kRows; ++i) {
        m_before[size_t(i)] = hero.GetIntProperty(i + 1);
        row(i).setText("upstarupadvshow/info/value", m_before[size_t(i)]);
    }
    // Runs whatever m_hasHappened says, as an awakening has no sheet that is read beforehand.
    animateAwakening();
}

// What has happened is celebrated: lights, the hero, who steps aside, and the sheet beside him.

void UpStarUpAdvShowWindow::animateStep(float pause, int frontEffect) {
    constexpr float kUntilSheet = 3.17f;
    // The gains aren't known until the raise is applied, so they stay hidden until countUp() has
    // written them.
    for (int i = 0; i < kRows; ++i) {
        row(i).setShown("upstarupadvshow/info/upvalue", false);
        row(i).setShown("upstarupadvshow/info/upicon", false);
    }
    setShown("upadv/info/skill/icon", false);
    setShown("upadv/info/skill/name", false);
    setShown("upstarupadvshow/red", true);
    // Locked until unroll() has finished, so that a touch can't close the window in the middle of
    // the show.
    find("upstarupadvshow/back")->setTouchEnabled(false);
    find(kSheet)->setOpacity(0);
    find(kRoll)->setScaleY(0);
    // Hides all below the root during the pause; the first callback sets it back to 1 together
    // with the lights.
    find("root")->setScale(0);
    after(pause, [this, frontEffect] {
        addEffect(find("upstarupadvshow/effect/back"), kRays);
        addEffect(find("upstarupadvshow/effect/back"), kRing);
        addEffect(find("upstarupadvshow/effect/front"), frontEffect);
        find("root")->setScale(1);
        showFigure();
    });
    // Counted from the start, not from the end of the pause: the sheet of a star begins at 0.5 +
    // 3.17 = 3.67 seconds, that of an advancement at 3.17.
    after(pause + kUntilSheet, [this] { unroll(); });
}

void UpStarUpAdvShowWindow::showFigure() {
    constexpr float kSize = 1.4f, kStands = 2.8f, kWalks = 0.62f;
    const Vec2 kAside{-270, 0};
    const HeroData* hero = this->hero();
    // The leading :: picks the free function; without it the name would mean this method, which
    // takes no arguments. The hero is looked up again, as he may have left during the pause.
    Skeleton* figure = hero ? ::showFigure(find("upstarupadvshow/hero"), hero, kSize) : nullptr;
    // He walks from 2.8 to 3.42 seconds after the lights, so he is already moving aside when the
    // sheet begins to unroll at 3.17.
    if (figure) figure->runAction(sequence({delay(kStands), easeSineOut(moveBy(kWalks, kAside))}));
}

void UpStarUpAdvShowWindow::unroll() {
    constexpr float kSeconds = 0.6f;
    const Vec2 kBesideHero{250, -30};
    Widget* roll = find(kRoll);
    // Moved while its height is still 0, so the jump can't be seen.
    roll->setPosition(roll->getPosition() + kBesideHero);
    // The numbers start once the sheet is fully open, and touches are allowed again at the same
    // moment.
    roll->runAction(sequence({easeSineOut(scaleTo(kSeconds, 1)), call([this] {
                                  countUp();
                                  find("upstarupadvshow/back")->setTouchEnabled(true);
                              })}));
}

void UpStarUpAdvShowWindow::animateAwakening() {
    constexpr float kUntilSheet = 1.07f, kGrows = 0.3f;
    for (int i = 0; i < kRows; ++i) {
        row(i).setShown("upstarupadvshow/info/upvalue", false);
        row(i).setShown("upstarupadvshow/info/upicon", false);
    }
    setShown("black", true);
    addEffect(find("upstarupadvshow/effect/front"), kAwakeLight);
    Widget* root = find("root");
    root->setScale(0);
    // The numbers begin after 1.07 + 0.3 = 1.37 seconds, when the sheet has its full size.
    root->runAction(
        sequence({delay(kUntilSheet), easeBackOut(scaleTo(kGrows, 1)), call([this] { countUp(); })}));
}

void UpStarUpAdvShowWindow::countUp() {
    constexpr float kBetweenRows = 0.1f, kCounts = 0.8f, kUntilSkill = 0.5f;
    // Has to come before the hero is read: from here on he has his new values, while m_before
    // keeps the old ones.
    heroes().ApplyHeldBackRaise();
    const HeroData* hero = this->hero();
    if (!hero) return;
    if (m_kind == Awakening)
        colorByAwakening("upadv/adv/current", hero->GetIntProperty(HeroProperty::AwakeLevel));
    for (int i = 0; i < kRows; ++i) {
        const int now = hero->GetIntProperty(i + 1);
        const Form line = row(i);
        // With 120 before and 150 now, the row says 30 and its value runs up to 150.
        line.setText("upstarupadvshow/info/upvalue", now - m_before[size_t(i)]);
        // The rows start one after another, the last at 0.4 seconds. The row and its number are
        // copied into the callback, since both end with this pass of the loop.
        after(kBetweenRows * float(i), [line, now] {
            line.setShown("upstarupadvshow/info/upvalue", true);
            line.setShown("upstarupadvshow/info/upicon", true);
            line.find("upstarupadvshow/info/value")->runAction(RollingNum::create(kCounts, float(now), 0));
        });
    }
    if (m_kind != Advance) return;
    // Half a second puts the skill behind the start of the last row.
    after(kUntilSkill, [this] {
        setShown("upadv/info/skill/icon", true);
        setShown("upadv/info/skill/name", true);
        addEffectToNode(find("upadv/info/skill/icon"), kNewSkill);
    });
}
