/*
 * Shows the top three of the last cycle and the state of sign-up, both read from the league data
 * when the window is opened. The two buttons send requests without touching the page. No event
 * redraws it while it is open, so new data appears with the next show event.
 */
#include "windows/social/HeroLeagueWindows/HeroLeagueLobbyReadyWindow.h"

#include "messages/HeroLeague.pb.h"
#include "state/HeroDataManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "ui/Figures.h"

namespace {

constexpr int kStillEmpty = 472;
const char* const kPodium[] = {"lytHero1st", "lytHero2nd", "lytHero3rd"};

}  // namespace

HeroLeagueLobbyReadyWindow::HeroLeagueLobbyReadyWindow() : LeaguePage("HeroLeagueLobbyReadyWindow") {
    handle({
        {EventId::kShowLeagueReady, Opens,
         [this] {
             showPodium();
             showStage();
         }},
        {EventId::kCloseLeagueReady, WhileOpen, [this] { Destroy(); }},
    });
}

void HeroLeagueLobbyReadyWindow::onLoad() {
    LeaguePage::onLoad();
    bindClick("Button_19_0", [] { send(CS24407()); });
    bindClick("Button_19", [this] {
        send(CS24405());
        // Whoever comes too late sees what the league is doing now.
        waitForReply([] { send(CS24401()); });
    });
}

void HeroLeagueLobbyReadyWindow::showPodium() {
    const std::vector<H_PlayerData>& best = league().m_vecLastTop3;
    // Goes by places, not by players: with one player in the list, the second and third place get
    // the text for an empty place and no name.
    for (size_t i = 0; i < std::size(kPodium); ++i) {
        const Form place = part(kPodium[i]);
        const bool isTaken = i < best.size();
        place.setText("lLbCorpsName", isTaken ? best[i].m_strArmyGroupName : langText(kStillEmpty));
        place.setShown("lLbPlayerName", isTaken);
        engine::Widget* point = place.find("lytHeroPoint");
        // The old figure goes before the check for an empty place. Otherwise figures would pile up
        // when the page is shown again, or a former winner would stay on a place that is now
        // empty.
        point->removeAllChildren();
        if (!isTaken) continue;
        place.setFittingText("lLbPlayerName", best[i].m_strRoleName);
        showFigure(point, heroes().GetDataById(best[i].m_nMainHeroId));
    }
}

void HeroLeagueLobbyReadyWindow::showStage() {
    // A suspended league swaps the sign-up time for the notice and hides both buttons.
    const bool isSuspended = league().m_eStage == HeroLeagueDataManager::Suspended;
    setShown("LblStopLeague", isSuspended);
    setShown("Label_22", !isSuspended);
    setText("Label_22", league().m_strSignUpTime);
    setShown("Button_19", !isSuspended);
    setShown("Button_19_0", !isSuspended);
    // Whoever is already in the league still sees the button but cannot press it again.
    setEnabled("Button_19", !league().m_bHasLeaguePlayer);
}
