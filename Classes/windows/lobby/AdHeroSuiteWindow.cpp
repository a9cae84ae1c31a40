/*
 * Presents the set of the hero recorded by the suite manager: a sentence with his name, the set's
 * name picture and a place for each member the layout has room for. The record must be in place
 * before kShowHeroSuiteAdvert arrives, because onLoad reads it once and nothing refreshes it
 * later. Closing clears the recorded hero.
 */
#include "windows/lobby/AdHeroSuiteWindow.h"

#include "state/HeroDataManager.h"
#include "state/HeroSuiteManager.h"
#include "state/Places.h"
#include "state/Texts.h"
#include "systems/events/LobbyEvents.h"
#include "tables/HeroTables.h"
#include "ui/CustomRichText.h"
#include "ui/Texts.h"
#include "ui/WidgetItemIconEx.h"

using namespace engine;

static void showHero(const Form& place, const HeroItemData& hero) {
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Medium, WidgetItemIconEx::NoNumbers,
                                          WidgetItemIconEx::OpensTip);
    icon->setItemContent(&hero);
    icon->setTouchEnabled(true);
    place.widget()->addChild(icon);
    place.setText("adherosuite/hero/name", hero.m_strName);
    place.setTextColor("adherosuite/hero/name", qualityColor(hero.m_nQuality));
    // A hero the player already owns needs nothing more; the others get a picture laid over the
    // icon.
    if (heroes().IsHaveHeroByTemplateId(hero.m_nId)) return;
    place.widget()->addChild(ImageView::create("ql_resource/image/common/dikuang_02_07.png"), 2);
}

AdHeroSuiteWindow::AdHeroSuiteWindow() : IWindow("AdHeroSuiteWindow") {
    handle({
        {EventId::kShowHeroSuiteAdvert, Opens},
        {EventId::kCloseHeroSuiteAdvert, WhileOpen, [this] { Destroy(); }},
    });
}

void AdHeroSuiteWindow::onLoad() {
    bindClick("adherosuite/go", [] { enter(Place::HeroSuites); });
    bindClick("adherosuite/back", [] { PushEvent(EventId::kCloseHeroSuiteAdvert); });
    showSuite();
}

void AdHeroSuiteWindow::onClose() {
    suites().ClearLotteryRecordHero();
}

void AdHeroSuiteWindow::showSuite() {
    constexpr int kWouldComplete = 418;
    const HeroDataManager& heroes = *HeroDataManager::m_pMySelf;
    const HeroItemData* drawn = heroes.GetDataById(suites().GetLotteryRecordHero());
    auto* text = CustomRichText::replace(find<Text>("adherosuite/des"));
    text->setString(langText(kWouldComplete, drawn ? drawn->m_strName : ""));

    const int group = suites().GetLotteryRecordHeroSuiteGroupId();
    // A group outside the list leaves the members empty, so the name picture is left out and all
    // the places are hidden.
    const bool isKnown = group >= 0 && group < int(suites().GetSuites().size());
    const std::vector<int> members =
        isKnown ? suites().GetSuites()[size_t(group)].m_vecHeroId : std::vector<int>();
    if (isKnown)
        find("adherosuite/name")->addChild(ImageView::create(suites().GetSuites()[size_t(group)].m_strText));
    // The two part when the set is smaller than the layout. With five places 100 apart and three
    // heroes shown, they stand at 400 and 200, so the row moves right by (400 - 200) / 2 = 100.
    Widget *last = nullptr, *lastShown = nullptr;
    // The layout decides how many places there are: the walk ends at the first number it lacks. An
    // id without a hero record hides its place too.
    for (size_t i = 0; Widget* place = findIfThere(numbered("adherosuite/hero/", i)); ++i) {
        const HeroItemData* hero = i < members.size() ? heroes.GetDataById(members[i]) : nullptr;
        place->setVisible(hero != nullptr);
        if (hero) showHero(Form(place), *hero);
        last = place;
        if (hero) lastShown = place;
    }
    // A layout may hold them in a row of their own: it moves until those who are shown stand in its middle.
    if (Widget* row = findIfThere("adherosuite/heroes"); row && lastShown)
        row->setPositionX(row->getPositionX() + (last->getPositionX() - lastShown->getPositionX()) / 2);
}
