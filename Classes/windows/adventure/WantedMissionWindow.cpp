/*
 * Shows up to three bounties with their rewards, stars and prices, and sends the player's wish to
 * fight one, to be paid for it at once or to see others. The window keeps no copy of the missions
 * or the purse: redraws and clicks read them afresh from the mission manager and the player's
 * data. Events drive it. Opening fills everything, and a later change of the missions or of the
 * player redraws its own half. Sending a request alters nothing here; the panels wait for the
 * event.
 */
#include "windows/adventure/WantedMissionWindow.h"

#include "messages/WantedMissions.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Places.h"
#include "state/WantedMissionManager.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/LobbyEvents.h"
#include "tables/JourneyTables.h"
#include "tables/ModeTables.h"
#include "ui/AnimationEx.h"
#include "ui/GotoLinks.h"
#include "ui/IconRows.h"
#include "ui/Purse.h"
#include "ui/Texts.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"

namespace {

constexpr int kBestStar = 5;
enum TextId { kNotice = 57, kReallyRefresh = 433, kNothingToRefresh = 434, kNoneLeft = 435 };
enum Effects { kGoldButton = 1249, kDiamondButton = 1250, kBestMission = 3042, kBestChallenge = 3043 };

using Mission = WantedMissionManager::Mission;

// Fills one panel. It runs again on the same widgets when the missions change, so whatever it sets
// for one mission it must also take away for the next. A stage without a row leaves the title
// empty, and a missing picture row leaves its place bare.
void showMission(const Form& task, const Mission& mission) {
    const JourneySingleData* stage =
        TDataManager<JourneySingleData>::m_pMySelf->GetDataByID(mission.m_nJourneyId);
    const WantedMissionTypePicData* picture =
        TDataManager<WantedMissionTypePicData>::m_pMySelf->GetDataByID(mission.m_nIconType);
    task.setText("wantedmission/title", stage ? stage->m_strName : "");
    task.setText("wantedmission/sweep/diamond", mission.m_nSwapCost);
    // The places are numbered from 1: with two rewards, reward/1 and reward/2 are filled and
    // reward/3 is hidden. A fourth reward would not be shown.
    for (size_t i = 0; i < 3; ++i) {
        std::string place = "wantedmission/reward/" + std::to_string(i + 1);
        task.setShown(place, i < mission.m_vecReward.size());
        if (i < mission.m_vecReward.size()) showIconAt(task.find(place), mission.m_vecReward[i]);
    }

    auto* place = task.find("wantedmission/pic");
    place->removeAllChildren();
    if (picture) place->addChild(engine::ImageView::create(picture->m_strPicture));

    auto *stars = task.find("wantedmission/star"), *challenge = task.find("wantedmission/challenge");
    // What the last mission left has to go first. Otherwise a panel that held a five-star bounty
    // would keep the effect on its challenge button under an ordinary one.
    stars->removeAllChildren();
    cleanEffectOnNode(challenge);
    if (mission.m_nStar < kBestStar) {
        addStars(stars, mission.m_nStar, {0, 0}, 24);
    } else {
        CreateEffectBodyEx(kBestMission, stars);
        addEffectToNode(challenge, kBestChallenge);
    }
}

}  // namespace

WantedMissionWindow::WantedMissionWindow() : IWindow("WantedMissionWindow") {
    handle({
        {EventId::kShowWantedMissions, Opens,
         [this] {
             showCurrencies();
             showMissions();
         }},
        {EventId::kWantedMissionsChanged, WhileOpen, [this] { showMissions(); }},
        {EventId::kPlayerChanged, WhileOpen, [this] { showCurrencies(); }},
        {EventId::kCloseWantedMissions, WhileOpen, [this] { Destroy(); }},
    });
}

void WantedMissionWindow::onLoad() {
    bindClick("wantedmission/back", [this] { leave(); });
    bindClick("wantedmission/refresh", [this] { refresh(); });
    bindClick("wantedmission/shop", [] { enter(Place::WantedShop); });
    bindClick("wantedmission/gold/btn", askForGold);
    bindClick("wantedmission/diamond/btn", askForRecharge);
    CreateEffectBodyEx(kGoldButton, find("wantedmission/gold/btn"), 10, {28, 30});
    CreateEffectBodyEx(kDiamondButton, find("wantedmission/diamond/btn"), 10, {30, 30});
    // The buttons remember the panel's index, not the mission, which is looked up at the click. So
    // they are bound once and still fit after the list has been replaced.
    for (int i = 0; i < 3; ++i) {
        Form task = part("wantedmission/task/" + std::to_string(i + 1));
        task.bindClick("wantedmission/challenge", [this, i] { challenge(i); });
        task.bindClick("wantedmission/sweep", [this, i] { sweep(i); });
    }
}

void WantedMissionWindow::showCurrencies() {
    const LocalPlayerDataManager& player = localPlayer();
    setText("wantedmission/gold", getFormatGold(player.GetPlayerGold(), 1));
    setFittingText("wantedmission/diamond", std::to_string(player.GetPlayerGoldIngot()));
    setText("wantedmission/soul", player.GetWangtedCoin());
}

void WantedMissionWindow::showMissions() {
    setText("wantedmission/left", std::to_string(wantedMissions().getRemainTimes()) + "/" +
                                      std::to_string(wantedMissions().getTotalTimes()));
    setText("wantedmission/refresh/diamond", wantedMissions().getRefreshCost());
    const std::vector<Mission>& missions = wantedMissions().getMissions();
    // Panel i shows entry i of the list, and challenge() and sweep() count on that. With two
    // missions the third panel is hidden.
    for (size_t i = 0; i < 3; ++i) {
        std::string name = "wantedmission/task/" + std::to_string(i + 1);
        setShown(name, i < missions.size());
        if (i < missions.size()) showMission(part(name), missions[i]);
    }
}

void WantedMissionWindow::refresh() {
    if (wantedMissions().getRemainTimes() < 1) return WidgetTip::ShowTip(kNothingToRefresh);
    if (!canPayDiamonds(wantedMissions().getRefreshCost())) return;
    const std::vector<Mission>& missions = wantedMissions().getMissions();
    // A single five-star bounty in the list is enough to ask the player first. The answer's
    // callback captures nothing, so it doesn't depend on this window still being there.
    bool losesBest = std::any_of(missions.begin(), missions.end(),
                                 [](const Mission& mission) { return mission.m_nStar == kBestStar; });
    if (losesBest)
        WidgetMessageBox::DoModal(kNotice, kReallyRefresh, MessageBoxType::ConfirmCancel,
                                  [] { send(CS24103()); });
    else
        send(CS24103());
}

// The index must lie within the manager's present list; it isn't checked here. The request names
// the stage, not the panel.
void WantedMissionWindow::challenge(int mission) {
    if (wantedMissions().getRemainTimes() < 1) return WidgetTip::ShowTip(kNoneLeft);
    CS24105 request;
    request.set_journeyid(wantedMissions().getMissions()[size_t(mission)].m_nJourneyId);
    send(request);
}

void WantedMissionWindow::sweep(int mission) {
    const Mission& chosen = wantedMissions().getMissions()[size_t(mission)];
    // Attempts come before diamonds, so a player with none left is told so before the price
    // matters. The price is the one showMission() wrote on this panel.
    if (wantedMissions().getRemainTimes() < 1) return WidgetTip::ShowTip(kNoneLeft);
    if (!canPayDiamonds(chosen.m_nSwapCost)) return;
    CS24109 request;
    request.set_journeyid(chosen.m_nJourneyId);
    send(request);
}

void WantedMissionWindow::leave() {
    if (!returnThroughLink()) {
        enter(Place::AllFunctions);
        PushEvent(EventId::kAllFunctionsTeamChanged);
    }
    // Closing goes through the event in both cases, and its handler destroys the window. It comes
    // last, after the way back has been chosen.
    PushEvent(EventId::kCloseWantedMissions);
}
