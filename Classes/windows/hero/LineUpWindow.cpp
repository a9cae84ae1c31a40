/*
 * Shows a line-up: its places with their figures, the grid of heroes to choose from, and a panel
 * that slides in about one of them. Taps only ask through askFor; the figures change when showAll,
 * showChange or showMoves is called. All three end in showLineUp, which compares the wanted heroes
 * with m_places, the record of what is on the screen. After a one-key change that record lags
 * behind FormationManager, and playNextMove catches up one hero at a time while a mask holds
 * touches back.
 */
#include "windows/hero/LineUpWindow.h"

#include "engine/Actions.h"
#include "state/FormationManager.h"
#include "state/HeroDataManager.h"
#include "state/HeroInLineUp.h"
#include "tables/AwakeTables.h"
#include "ui/AnimationEx.h"
#include "ui/Figures.h"
#include "ui/GuideSystem.h"
#include "ui/IconRows.h"
#include "ui/Sounds.h"
#include "ui/WidgetTip.h"
#include "windows/hero/HeroLabels.h"

using namespace engine;

namespace {

enum TextId { kLineUpIsFull = 167 };
constexpr int kSkills = 4;
constexpr int kEnterSound = 1024;
constexpr int kSkillFrame = 1015, kStars = 3054;  // and as many stars as are added to it
constexpr int kFigureOrder = 5, kEffectInFront = 6, kEffectBehind = 4;

// Those whom the server has moved by a single key, one by one.
bool isMovingHeroes() {
    // playNextMove takes a hero off these lists as it shows his move, so two empty lists mean that
    // nothing is left to play.
    return !formations().m_vecOneKeyRecalled.empty() || !formations().m_vecOneKeyDispatched.empty();
}

// What hasn't been shown of them has happened all the same.
void forgetMoves() {
    formations().m_vecOneKeyRecalled.clear();
    formations().m_vecOneKeyDispatched.clear();
}

}  // namespace

const HeroData* LineUpWindow::heroOf(int64_t heroId) const {
    return heroInLineUp(heroId, m_lineUp);
}

bool LineUpWindow::isLead(int64_t heroId) {
    return heroId == heroes().GetMainHeroID();
}

void LineUpWindow::onLoad() {
    bindClick("formation/back", [this] { goBack(); });
    bindClick("formation/autoformation", [this] { askFor(SendTheBest, -1); });
    for (size_t i = 0; i < kPlaces; ++i)
        bindClick(numbered("formation/touch/", i), [this, i] {
            if (m_places[i].heroId != -1) showInfo(m_places[i].heroId);
        });
    bindClick("formation/info/up", [this] {
        // Counts the heroes on the screen. With four places open and four shown, the tip comes and
        // nothing is asked.
        if (shownCount() < m_openPlaces)
            askFor(SendIn, m_infoHero);
        else
            WidgetTip::ShowTip(kLineUpIsFull);
    });
    bindClick("formation/info/down", [this] { askFor(CallBack, m_infoHero); });
    for (size_t i = 0; i < kSkills; ++i)
        bindClick(numbered("formation/info/skill/", i) + "/bg", [this, i] { selectSkill(i); });

    setMask("formation/touch/mask", false);
    m_skillText = Description(find<Text>("formation/info/skill/des"));

    // It slides to its place in the layout, which may have it below the screen: then to the lower edge.
    const Widget* panel = find("formation/infopanel");
    // With the anchor in the middle of a panel 200 high and a layout y of 40, max(40, 100) gives
    // 100, which puts the lower edge at 0.
    m_infoHome = {panel->getPositionX(), std::max(panel->getPositionY(), panel->getAnchorPointInPoints().y)};
    setShown("formation/info", false);
}

void LineUpWindow::onClose() {
    m_heroes.unload();
    // Without this the next showAll would take the old figures for heroes already standing there.
    m_places = {};
    m_isInfoOpen = false;
    m_lineUp = -1;
}

void LineUpWindow::showAll(int lineUp, HeroGrid::Wishes wishes) {
    forgetMoves();  // another screen may have closed this one before their end
    m_lineUp = lineUp;
    m_openPlaces = FormationManager::GetOpenFormationNum();
    for (size_t i = 0; i < kPlaces; ++i)
        setShown(numbered("formation/show/lock/", i), int(i) >= m_openPlaces);
    wishes.onSelect = [this](int64_t heroId) {
        GuideSystem::m_pMySelf->Next();
        showInfo(heroId);
    };
    // The grid is loaded before showLineUp, which ends by marking heroes in it. An onSelect from
    // the caller has been replaced above; his other wishes are passed on.
    m_heroes.load(*this, "formation", std::move(wishes));
    showLineUp(formations().GetFormationList(m_lineUp), false);
    m_heroes.show();
    showAwakening();
}

void LineUpWindow::showChange() {
    closeInfo();
    showLineUp(formations().GetFormationList(m_lineUp), true);
    showAwakening();
}

void LineUpWindow::showMoves() {
    closeInfo();
    setMask("formation/touch/mask", true);
    playNextMove();
}

void LineUpWindow::goBack() {
    if (m_isInfoOpen) return closeInfo();
    forgetMoves();
    leave();
}

bool LineUpWindow::isShown(int64_t heroId) const {
    return std::any_of(m_places.begin(), m_places.end(),
                       [heroId](const Place& place) { return place.heroId == heroId; });
}

int LineUpWindow::shownCount() const {
    return int(kPlaces) - int(std::count_if(m_places.begin(), m_places.end(),
                                            [](const Place& place) { return place.heroId == -1; }));
}

// The places

// Who stays walks to his new place, the others come and go.
void LineUpWindow::showLineUp(const std::vector<int64_t>& heroIds, bool animated) {
    auto effects = [&](size_t place, int inFront, int behind) {
        Widget* stage = find(numbered("formation/show/", place));
        CreateEffectBodyEx(inFront, stage, kEffectInFront, {}, false, true);
        CreateEffectBodyEx(behind, stage, kEffectBehind, {}, false, true);
    };
    // Keeps the figures of those who stay while the second loop overwrites m_places, so the first
    // loop has to finish before it. From {A, B} to {B, C}, A is removed with an effect if
    // animated, B's figure is used again for place 0, and C gets a new one at place 1.
    std::map<int64_t, Ref<Skeleton>> figures;
    for (size_t i = 0; i < kPlaces; ++i) {
        const Place& old = m_places[i];
        if (old.heroId == -1) continue;
        if (std::count(heroIds.begin(), heroIds.end(), old.heroId)) {
            figures[old.heroId] = old.figure;
            continue;
        }
        if (old.figure) old.figure->removeFromParent();
        if (animated) effects(i, 1004, 1005);
    }
    for (size_t i = 0; i < kPlaces; ++i) {
        Place& place = m_places[i];
        place = {i < heroIds.size() ? heroIds[i] : -1, nullptr};
        if (place.heroId == -1) continue;
        auto known = figures.find(place.heroId);
        place.figure =
            known != figures.end() ? known->second : Ref<Skeleton>(createFigure(heroOf(place.heroId)));
        Widget* stage = find(numbered("formation/show/", i));
        if (place.figure && place.figure->getParent() != stage) stage->addChild(place.figure, kFigureOrder);
        if (!animated || known != figures.end()) continue;
        effects(i, 1002, 1003);
        playSound(kEnterSound, SoundSystem::kBattle);
    }
    showWords();
    m_heroes.showMarks();
}

void LineUpWindow::showWords() {
    long long power = 0;
    for (size_t i = 0; i < kPlaces; ++i) {
        const HeroData* hero = heroOf(m_places[i].heroId);
        showHeroName(*this, numbered("formation/show/name/", i), hero);
        setText(numbered("formation/show/level/", i),
                hero ? std::to_string(hero->GetIntProperty(HeroProperty::Level)) : "");
        Widget* stars = find(numbered("formation/show/star/", i));
        // Before the check for a hero, so that a place just left loses its stars too.
        stars->removeAllChildren();
        if (!hero) continue;
        addStars(stars, hero->GetIntProperty(HeroProperty::StarLevel), {}, 18);
        power += hero->GetIntProperty(HeroProperty::Fighting);
    }
    setText("formation/fighting", power);
}

void LineUpWindow::showAwakening() {
    for (int i = 0; i < 5; ++i)
        setText(numbered("formation/awake/", size_t(i)), (long long)awakening().GetAwakeFormationProp(i + 1));
}

// After the server has filled the places by a single key: one hero after the other goes, then they come.
void LineUpWindow::playNextMove() {
    constexpr float kPause = 1.0f / 6;
    FormationManager& formations = *FormationManager::m_pMySelf;
    // Starts from the screen, as the server's list already holds the final state.
    std::vector<int64_t> moved;
    for (const Place& place : m_places)
        if (place.heroId != -1) moved.push_back(place.heroId);
    auto takeFirst = [](std::vector<int64_t>& heroes) {
        const int64_t heroId = heroes.front();
        heroes.erase(heroes.begin());
        return heroId;
    };
    // All who leave go before the first newcomer, one with each call.
    if (!formations.m_vecOneKeyRecalled.empty()) {
        moved.erase(std::remove(moved.begin(), moved.end(), takeFirst(formations.m_vecOneKeyRecalled)),
                    moved.end());
    } else if (!formations.m_vecOneKeyDispatched.empty()) {
        moved.push_back(takeFirst(formations.m_vecOneKeyDispatched));
        // Everybody takes the place among the others that he will have in the end.
        const std::vector<int64_t> order = formations.GetFormationList(m_lineUp);
        // With a final order of {A, B, C, D} and A and D on the screen, B's arrival turns {A, D,
        // B} into {A, B, D}: D moves from place 1 to 2, and to 3 when C comes. Somebody missing
        // from the order would sort to the end.
        auto placeOf = [&](int64_t heroId) { return std::find(order.begin(), order.end(), heroId); };
        std::stable_sort(moved.begin(), moved.end(),
                         [&](int64_t left, int64_t right) { return placeOf(left) < placeOf(right); });
    } else {
        // Both lists are empty: the chain of timed calls stops here and touches are free again.
        return setMask("formation/touch/mask", false);
    }
    showLineUp(moved, true);
    after(kPause, [this] { playNextMove(); });
}

// The panel about a hero

void LineUpWindow::showInfo(int64_t heroId) {
    const HeroData* hero = heroOf(heroId);
    if (!hero) return;
    // With the panel already open, another hero only changes its content; nothing slides.
    if (!m_isInfoOpen) {
        m_isInfoOpen = true;
        Widget* panel = find("formation/infopanel");
        panel->stopAllActions();
        panel->setPosition(m_infoHome - Vec2(0, panel->getContentSize().height));
        panel->runAction(easeSineOut(moveTo(0.2f, m_infoHome)));
        Widget* shade = find("formation/mask");
        shade->stopAllActions();
        shade->runAction(fadeTo(0.2f, 255));
        // A closing just begun has a hide() waiting here, which would take away the panel that is
        // opening.
        find("formation/info")->stopAllActions();
        // closeInfo raises this mask and lets the shade's fade lower it at the end. That fade was
        // stopped above, so the mask is lowered here.
        setMask("formation/touch/mask", false);
    }
    setShown("formation/info", true);
    // Before the calls below: showButtons and showSkills read it.
    m_infoHero = heroId;
    showButtons();
    showHeroSheet(*this, "formation", hero);
    showFigure(find("formation/info/hero"), hero, 1.2f);
    showStars(find("formation/info/star"), hero->GetIntProperty(HeroProperty::StarLevel));
    showSkills();
}

void LineUpWindow::showStars(Widget* place, int count) const {
    place->removeAllChildren();
    // The effects are numbered by stars: 3 stars play 3057.
    addEffectToNode(place, kStars + count, false);
}

// The lead always stands in the line-up.
void LineUpWindow::showButtons() {
    const bool isIn = isShown(m_infoHero), lead = isLead(m_infoHero);
    setShown("formation/info/up", !lead && !isIn && canFight(m_infoHero));
    setShown("formation/info/down", !lead && isIn);
}

void LineUpWindow::closeInfo() {
    // A second call must not raise the mask and start the slide again; showChange and showMoves
    // call this whether the panel is open or not.
    if (!m_isInfoOpen) return;
    m_isInfoOpen = false;
    setMask("formation/touch/mask", true);
    Widget* panel = find("formation/infopanel");
    panel->stopAllActions();
    panel->runAction(easeSineOut(moveTo(0.15f, m_infoHome - Vec2(0, panel->getContentSize().height))));
    find("formation/info")->runAction(sequence({delay(0.15f), hide()}));
    Widget* shade = find("formation/mask");
    shade->stopAllActions();
    // By the end of the fade showMoves may be playing its moves, so the mask is lowered only if
    // none are waiting.
    shade->runAction(
        sequence({fadeTo(0.2f, 0), call([this] { setMask("formation/touch/mask", isMovingHeroes()); })}));
}

std::vector<int> LineUpWindow::skillsOf(int64_t heroId) const {
    const HeroData* hero = heroOf(heroId);
    const HeroItemData* model = hero ? hero->getHeroModel() : nullptr;
    std::vector<int> skills;
    if (isLead(heroId)) {
        skills = leadSkills();
    } else if (model) {
        skills.push_back(model->m_nRoleSkillId);
        skills.insert(skills.end(), model->m_arrSkillId.begin() + 1, model->m_arrSkillId.end());
    }
    // Empty slots go, so that the buttons fill without gaps: role skill 11 and a list of {9, 12,
    // 0, 13} give 11, 12, 13. Entry 0 of the list was skipped above, which needs a list with at
    // least one entry.
    skills.erase(std::remove_if(skills.begin(), skills.end(), [](int skill) { return skill <= 0; }),
                 skills.end());
    if (skills.size() > kSkills) skills.resize(kSkills);
    return skills;
}

void LineUpWindow::showSkills() {
    m_skills = skillsOf(m_infoHero);
    for (size_t i = 0; i < kSkills; ++i) {
        const std::string name = numbered("formation/info/skill/", i);
        setShown(name + "/bg", i < m_skills.size());
        // Level 1 is enough for the icon; selectSkill looks up the words by the hero's own level.
        if (i < m_skills.size()) setImage(name, lookOfSkill(m_skills[i], 1).icon);
    }
    selectSkill(0);
}

void LineUpWindow::selectSkill(size_t index) {
    if (m_skillFrame) m_skillFrame->removeFromParent();
    const HeroData* hero = heroOf(m_infoHero);
    // False for a hero without skills, as showSkills selects 0 in any case. Then no frame is made,
    // and an empty look clears the words of the hero before.
    const bool hasSkill = hero && index < m_skills.size();
    const int level = hasSkill ? hero->GetSkillLevel(m_skills[index]) : 0;
    const SkillLook look = hasSkill ? lookOfSkill(m_skills[index], level) : SkillLook();
    if (hasSkill)
        m_skillFrame =
            CreateEffectNode(kSkillFrame, 2, find(numbered("formation/info/skill/", index) + "/bg"));
    setText("formation/info/skill/name", look.name);
    setText("formation/info/skill/lv", level);
    m_skillText.show(look.description);
}
