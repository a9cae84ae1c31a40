/*
 * Puts the strip of heroes into its panel and passes a touched hero on as kHeroChosen with his id.
 * Two of the opening events also bring up the league equipment, the third closes it.
 */
#include "windows/hero/HeroListWindow.h"

#include "systems/LoggerSystem.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/HeroBagList.h"

HeroListWindow::HeroListWindow() : IWindow("HeroListWindow") {
    handle({
        {EventId::kShowHeroList, Opens, [] { PushEvent(EventId::kShowLeagueEquip); }},
        {EventId::kShowHeroListAgain, Opens, [] { PushEvent(EventId::kShowLeagueEquip); }},
        {EventId::kShowHeroListAlone, Opens, [] { PushEvent(EventId::kCloseLeagueEquip); }},
        {EventId::kCloseHeroList, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroListWindow::onLoad() {
    auto choose = [](long long heroId) {
        LoggerSystem::LogInfo("select hero %lld\n", heroId);
        PushEvent(EventId::kHeroChosen, heroId);
    };
    // Without a strip the window simply stays empty.
    if (HeroBagList* heroes = HeroBagList::create(choose, -1)) find("Panel_empty")->addChild(heroes);
}
