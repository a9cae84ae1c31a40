/*
 * Handles the wanted missions: showing and refreshing the panel, fighting a mission and sweeping
 * it. The panel in wantedMissions() is replaced as a whole by the replies that carry one. A
 * granted battle is handed to the journey state and runs as an exploration, and its result comes
 * back through onBattleEnd.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/WantedMissions.pb.h"
#include "state/JourneySceneDataManager.h"
#include "state/WantedMissionManager.h"
#include "systems/AppServices.h"
#include "systems/events/AdventureEvents.h"

static void onPanel(const SC24102& reply) {
    arriveByLink();
    wantedMissions().InitPanelData(reply.wantedpanel());
    pushEvent(EventId::kShowWantedMissions);
}

static void onRefreshed(const SC24104& reply) {
    wantedMissions().InitPanelData(reply.wantedpanel());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kWantedMissionsChanged);
}

static void onBattleGranted(const SC24106& reply) {
    // The id and the type must be set before loading begins, since they mark the journey as a
    // wanted mission.
    journey().setJourneySingleId(reply.journeyid());
    journey().setCurrentJourneyType(JourneyType::Wanted);
    AppServices::get().loadingExplore(0);
}

static void onBattleEnd(const SC24108& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    wantedMissions().InitPanelData(reply.wantedpanel());
    // Stored before the result is shown, so that it finds these rewards. The other two lists are
    // passed empty, which clears what an earlier battle may have left there.
    journey().setBattleRewards({toGoods(reply.rewards()), {}, {}});
    showBattleResult({IScene::eSceneSubType_Wanted}, reply.issucceed());
    pushEvent(EventId::kBattleDecided);
}

static void onSwept(const SC24110& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    wantedMissions().InitPanelData(reply.wantedpanel());
    // The change is announced from the callback given to the reward window and not at once, unlike
    // after a refresh. The panel's data is already new by then.
    Screen::get().ShowRewards(toGoods(reply.rewards()), [] { pushEvent(EventId::kWantedMissionsChanged); });
}

const PacketFactoryTable kWantedMissionReplies = {
    handledBy<onPanel>,         handledBy<onRefreshed>,
    handledBy<onBattleGranted>, handledBy<onBattleEnd, battleRefused>,
    handledBy<onSwept>,
};
