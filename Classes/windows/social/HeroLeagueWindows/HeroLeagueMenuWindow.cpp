/*
 * Runs the hub of the league: a tab click lights the tab and sends its request, and the answer
 * arrives as kLeagueMenuChanged. That event may carry a tab number, which becomes m_tab. For the
 * lobby tab the league's stage then decides which page event goes out. m_tab holds the last
 * confirmed tab, while the highlight may run ahead of it until the reply comes.
 */
#include "windows/social/HeroLeagueWindows/HeroLeagueMenuWindow.h"

#include "messages/HeroLeague.pb.h"
#include "state/HeroLeagueDataManager.h"
#include "state/Places.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/events/SocialEvents.h"
#include "ui/Tabs.h"
#include "ui/WindowTopTitle.h"

namespace {

constexpr int kLeagueRanking = 6;  // a page of the leaderboards
// These numbers must match the Page enum of HeroLeaguePopWindow, where Rules is 4 and RankRewards
// is 5.
enum PopUpPage { kRules = 4, kRewards = 5 };
const char* const kTabs[] = {"Button_18_0", "Button_18_1", "Button_18_2"};

void leave() {
    comeBackTo(Place::ArenaMenu);
    SetActiveProcedure(Procedure::Lobby);
}

}  // namespace

HeroLeagueMenuWindow::HeroLeagueMenuWindow() : IWindow("HeroLeagueMenuWindow") {
    handle({
        {EventId::kShowLeagueMenu, Opens},
        {EventId::kLeagueMenuChanged, WhileOpen, [this](const Params& params) { onTabAnswered(params); }},
        {EventId::kCloseLeagueMenu, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroLeagueMenuWindow::onLoad() {
    WindowTopTitle* bar =
        WindowTopTitle::addTo(*this, "ql_resource/image/ui/PvpMainWindow_zi_biaoti_liansai.png", leave,
                              WindowTopTitle::Diamonds, WindowTopTitle::Gold, WindowTopTitle::Energy);
    bar->setRemdmeCallBack([] { PushEvent(EventId::kShowLeaguePopUp, int(kRules)); });

    // Tabs count from 1 because 0 is NoTab, so Lobby uses kTabs[0] and LastChampions kTabs[2].
    for (Tab tab : {Lobby, Schedule, LastChampions})
        bindClick(kTabs[tab - 1], [this, tab] { ask(tab); });
    bindClick("Button_34", [] { enter(Place::LeagueExchange); });
    bindClick("Button_34_0", [] { PushEvent(EventId::kShowRanking, kLeagueRanking); });
    bindClick("Button_34_1", [] { PushEvent(EventId::kShowLeaguePopUp, int(kRewards)); });

    // Relies on the order of the stages in the manager's enum. In the finals a participant starts
    // on the schedule, while somebody who has not joined starts in the lobby.
    const bool hasBegun = league().m_eStage > HeroLeagueDataManager::SignUp;
    ask(hasBegun && league().m_bHasLeaguePlayer ? Schedule : Lobby);
}

void HeroLeagueMenuWindow::onClose() {
    // A window opened again must not fall back to the tab of its last visit when its first request
    // is refused.
    m_tab = NoTab;
}

// The tab lights up at once. When the server refuses, the one whose window is still open does again.
void HeroLeagueMenuWindow::ask(Tab tab) {
    highlight(tab);
    if (tab == Lobby)
        send(CS24401());
    else if (tab == Schedule)
        send(CS24403());
    else
        send(CS24411());
    // m_tab is read when the callback runs, not now. It is still NoTab if no tab has been answered
    // yet, and then no tab stays lit.
    waitForReply([this] { highlight(m_tab); });
}

void HeroLeagueMenuWindow::highlight(Tab tab) {
    for (Tab each : {Lobby, Schedule, LastChampions})
        showTab(*this, kTabs[each - 1], "Image_19", "Image_19_0", each == tab);
}

// Without a number there was nothing to show: the tab stays the one that it was.
void HeroLeagueMenuWindow::onTabAnswered(const Params& params) {
    if (params.has(0)) m_tab = Tab(params.number(0));
    highlight(m_tab);
    // Runs even when the event had no number, so a lobby that is already open is sent to the page
    // of the current stage.
    if (m_tab == Lobby) jumpToLobby();
}

void HeroLeagueMenuWindow::jumpToLobby() {
    // Sign-up and suspension share one page, which tells them apart itself. Without a stage no
    // page is opened.
    switch (league().m_eStage) {
        case HeroLeagueDataManager::SignUp:
        case HeroLeagueDataManager::Suspended:
            return PushEvent(EventId::kShowLeagueReady);
        case HeroLeagueDataManager::Preliminaries:
            return PushEvent(EventId::kShowLeagueAudition);
        case HeroLeagueDataManager::Top16:
            return PushEvent(EventId::kShowLeagueTop16);
        case HeroLeagueDataManager::Finals:
            return PushEvent(EventId::kShowLeagueFinals);
        case HeroLeagueDataManager::NoStage:
            return;
    }
}
