/*
 * Joins a list of heroes with two pages, equipment and spars, which it opens, closes and informs
 * through events alone. It keeps the line-up and the chosen hero, passes both along when a page
 * opens, and announces a later choice of hero with an event of its own. Opening sets the line-up
 * first, then builds the list for it, and selects the equipment page last.
 */
#include "windows/social/HeroLeagueWindows/HeroLeagueEquipSparWindow.h"

#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "systems/LoggerSystem.h"
#include "systems/events/HeroEvents.h"
#include "ui/WindowTopTitle.h"
#include "windows/social/HeroLeagueWindows/LeagueTeams.h"

HeroLeagueEquipSparWindow::HeroLeagueEquipSparWindow() : LeaguePage("HeroLeagueEquipSparWindow") {
    handle({
        {EventId::kShowLeagueEquipSpar, Opens, [this](const Params& params) { open(params.number(0)); }},
        {EventId::kLeagueEquipSparTips, WhileOpen, [this] { showTips(); }},
        {EventId::kCloseLeagueEquipSpar, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroLeagueEquipSparWindow::onLoad() {
    LeaguePage::onLoad();
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/zi_zhuangbei.png",
        [] {
            PushEvent(EventId::kCloseLeagueEquipSpar);
            PushEvent(EventId::kShowLeagueFormation);
        },
        WindowTopTitle::Diamonds, WindowTopTitle::Gold, WindowTopTitle::Energy);
    find("Panel_bg")->setTouchEnabled(true);
    find("Panel_bg")->setTouchHandler([](engine::Widget*, engine::TouchPhase phase) {
        // Only the end of a touch counts, so one tap does not send several events.
        if (phase == engine::TouchPhase::Ended) PushEvent(EventId::kLeagueEquipSparTouched);
    });
    m_pages = Tabs(*this, {"Button_Equip_Page", "Button_Spar_Page"});
    m_pages.onSelect([this](int page) { showPage(page); });
}

void HeroLeagueEquipSparWindow::onClose() {
    // Either page may be open at this time, so both are told to close.
    PushEvent(EventId::kCloseLeagueEquip);
    PushEvent(EventId::kCloseHeroSpar);
    // Without this, opening the same window again would hand the last hero to the new list and to
    // the page.
    m_heroId = -1;
}

void HeroLeagueEquipSparWindow::open(int lineUp) {
    m_lineUp = lineUp;
    if (findIfThere("Image_team")) setImage("Image_team", leagueTeamSign(lineUp));
    // The opening event can come again while a list for the former line-up is still there; it has
    // to leave before its pointer is overwritten.
    if (m_heroes) m_heroes->removeFromParent();
    m_heroes = HeroBagList::create([this](long long heroId) { selectHero(heroId); }, m_heroId, lineUp);
    // The list may be null, which is why it is tested here and again in showTips().
    if (m_heroes) find("Panel_bg")->addChild(m_heroes);
    // Comes last because showPage() passes on m_lineUp and m_heroId, and showTips() asks the new
    // list.
    m_pages.select(Equipment);
}

void HeroLeagueEquipSparWindow::selectHero(int64_t heroId) {
    // %lld needs a long long, and int64_t is a plain long on some platforms, hence the cast.
    LoggerSystem::LogInfo("select hero id %lld\n", (long long)heroId);
    m_heroId = heroId;
    PushEvent(EventId::kLeagueWearerChosen, heroId);
}

void HeroLeagueEquipSparWindow::showPage(int page) {
    // The other page is closed before the chosen one opens, so that the two do not stand there
    // together.
    PushEvent(page == Equipment ? EventId::kCloseHeroSpar : EventId::kCloseLeagueEquip);
    PushEvent(page == Equipment ? EventId::kShowLeagueEquip : EventId::kShowLeagueSpar, m_lineUp, m_heroId);
    showTips();
}

// The heroes get the hints of the selected page alone, while the marks on both page buttons are
// renewed on each call, so the player also sees when the other page has something for him.
void HeroLeagueEquipSparWindow::showTips() const {
    if (m_heroes && m_pages.selected() == Equipment) m_heroes->UpdateTipByEquip();
    if (m_heroes && m_pages.selected() == Spars) m_heroes->UpdateTipByHeroSpar();
    setShown("Button_Equip_Page/tishi", league().isHeroEquipNeedDoSomeThing_HeroLeague(m_lineUp));
    setShown("Button_Spar_Page/tishi", spars().IsHaveTip_League(m_lineUp));
}
