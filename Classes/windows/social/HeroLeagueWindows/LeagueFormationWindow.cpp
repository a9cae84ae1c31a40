/*
 * Shows the three league line-ups with their power, heroes and red dots, and leads from each to
 * its skills, its equipment or the choice of its heroes. The buttons are bound once on loading,
 * while showLineUps reads everything anew from the managers on opening and after a change. Going
 * on to equipment or heroes closes this window at once; leaving by the title bar first waits for
 * the server's reply.
 */
#include "windows/social/HeroLeagueWindows/LeagueFormationWindow.h"

#include "messages/HeroLeague.pb.h"
#include "state/FormationManager.h"
#include "state/Goods.h"
#include "state/HeroData.h"
#include "state/HeroInLineUp.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/IconRows.h"
#include "ui/WindowTopTitle.h"

static constexpr int kLineUps = 3;
static constexpr int kPlaces = 5;

// A hero with his level and his stars.
static void showFace(engine::Widget* place, const HeroData* hero) {
    // Cleared before the test for null, so a place whose hero has left becomes empty.
    place->removeAllChildren();
    if (!hero) return;
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::Numbers,
                                          WidgetItemIconEx::NoInfo);
    icon->setItemContent(hero);
    icon->setName("hero");
    place->addChild(icon);
    addStars(icon, hero->GetIntProperty(HeroProperty::StarLevel), {icon->getContentSize().width / 2, -8});
}

LeagueFormationWindow::LeagueFormationWindow() : IWindow("LeagueFormationWindow") {
    handle({
        {EventId::kShowLeagueFormation, Opens, [this] { showLineUps(); }},
        {EventId::kLeagueFormationChanged, WhileOpen, [this] { showLineUps(); }},
        {EventId::kCloseLeagueFormation, WhileOpen, [this] { Destroy(); }},
    });
}

void LeagueFormationWindow::onLoad() {
    WindowTopTitle::addTo(
        *this, "ql_resource/image/ui/leagueformation_zi_league_formation_biaoti.png", [this] { leave(); },
        WindowTopTitle::Energy, WindowTopTitle::Gold, WindowTopTitle::Diamonds);
    for (int i = 0; i < kLineUps; ++i) {
        // The children have the same names in all three panels, so they are looked up within their
        // own panel.
        const Form panel = part(numbered("leagueformation/info/formation/panel/", i));
        const int type = FormationType::League1 + i;
        // Unlike the two buttons below, this one leaves the window open underneath.
        panel.bindClick("leagueformation/info/formation/skill",
                        [i] { PushEvent(EventId::kShowBattleSkills, SkillGroup::League1 + i); });
        // The type is copied into the handler, which runs long after the loop has ended.
        panel.bindClick("leagueformation/info/formation/skill/equipspar", [type] {
            PushEvent(EventId::kShowLeagueEquipSpar, type);
            PushEvent(EventId::kCloseLeagueFormation);
        });
        panel.bindClick("leagueformation/info/formation/formation", [type] {
            PushEvent(EventId::kShowLeagueFormationChange, type);
            PushEvent(EventId::kCloseLeagueFormation);
        });
    }
}

void LeagueFormationWindow::showLineUps() {
    for (int i = 0; i < kLineUps; ++i) {
        const Form panel = part(numbered("leagueformation/info/formation/panel/", i));
        const int type = FormationType::League1 + i;
        // One dot stands for two reasons: a spar or a piece of equipment that wants attention in
        // this line-up.
        panel.setShown(
            "leagueformation/info/formation/skill/equipspar/tishi",
            spars().IsHaveTip_League(type) || league().isHeroEquipNeedDoSomeThing_HeroLeague(type));
        panel.setShown("leagueformation/info/formation/formation/tishi",
                       formations().IsHaveCanEnterFormationHero(type));
        panel.setText("leagueformation/info/formation/fightpower", formations().GetFormationFighting(type));
        const std::vector<int64_t> heroes = formations().GetFormationList(type);
        // Places beyond the list get null and are emptied: with three heroes, places 3 and 4 show
        // nobody.
        for (size_t j = 0; j < kPlaces; ++j)
            showFace(panel.find(numbered("leagueformation/info/formation/hero/", j)),
                     j < heroes.size() ? heroInLineUp(heroes[j], type) : nullptr);
    }
}

// The reply shows the player's matches in place of this window. Without one they come back as they were: the
// window for equipment has closed them.
void LeagueFormationWindow::leave() {
    send(CS24403());
    waitForReply([this] {
        // LeagueMyScheduleWindow opens on this event and draws itself from the league's data.
        PushEvent(EventId::kLeagueScheduleChanged);
        Destroy();
    });
}
