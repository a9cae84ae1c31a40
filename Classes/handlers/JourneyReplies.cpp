/*
 * Carries the answers about journey battles, sweeps, chests and trials into the journey manager
 * and turns them into scenes, result pages and events. A granted battle is stored before its
 * loading starts, and its verdict later reaches the scene through showBattleResult. Refusals of a
 * verdict, a sweep or the trials go to battleRefused, so that a battle waiting for the answer can
 * go on.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Journey.pb.h"
#include "state/JourneySceneDataManager.h"
#include "state/Music.h"
#include "systems/AppServices.h"
#include "systems/Procedures.h"
#include "systems/Session.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"

// The scenes that may show a journey result. A verdict that arrives in a scene of another kind
// opens no page there.
static const SceneKinds kJourneyBattles = {IScene::eSceneSubType_JourneyCommon,
                                           IScene::eSceneSubType_JourneyElite,
                                           IScene::eSceneSubType_JourneyTrial};

static void onBattleGranted(const SC21402& reply) {
    arriveByLink();
    journey().setBattleInfo(reply.journeyinfo());
    AppServices::get().loadingExplore(0);
    Screen::get().GuideNext();
}

static void onBattleEnd(const SC21404& reply) {
    music::playOfPlace();  // the battle's own ends with the verdict
    bool isAccepted = reply.validateresulttype() == SC21404::success;
    // The result is stored before the page is shown. If the server did not accept the battle, the
    // manager keeps what it had and the page is that of a loss, even when the result type says
    // win.
    if (isAccepted) {
        journey().setJourneyEndResult(reply.journeyendresult());
        journey().setJourneyPassReward(reply.journeyprogressreward());
    }
    showBattleResult(kJourneyBattles, isAccepted && reply.journeyendresult().resulttype() == win);
    pushEvent(EventId::kBattleDecided);
}

static void onTimesBought(const SC21406& reply) {
    journey().setJourneySingState(reply.journeystatusdata());
    localPlayer().UpdatePlayerProperty(reply.changedroleproperties());
    pushEvent(EventId::kJourneyStageChanged);
}

static void onChestOpened(const SC21408& reply) {
    journey().setJourneyGroupState(reply.changedjourneygroupstatusdata());
    gainRewards(reply);
    pushEvent(EventId::kJourneyChapterChanged);
    Screen::get().GuideNext();
}

// One message answers two requests. A skipped battle ends like a fought one, on the scene's result
// page, and returns early; any other type is a sweep, whose rewards are announced by events
// instead.
static void onSwept(const SC21410& reply) {
    if (reply.rushtype() == journey_skip) {
        const bool isSettled = !reply.journeyendresult().empty();  // if not, he has lost
        // The field is repeated, but a skip reads just its first entry, and isSettled has made
        // sure that there is one.
        if (isSettled) journey().setJourneyEndResult(reply.journeyendresult(0));
        showBattleResult(kJourneyBattles, isSettled);
        return;
    }
    pushEvent(EventId::kShowSweepRewards, reply.journeyid());
    // Stored before kSweepRewardsReady, the event in the list below that tells windows the rewards
    // can be read.
    journey().setFastResult(reply.journeyendresult());
    for (int changed : {EventId::kJourneyStageChanged, EventId::kSweepRewardsReady, EventId::kTrialsChanged,
                        EventId::kTrialSweepChanged, EventId::kEquipmentPageChanged})
        pushEvent(changed);
}

static void onStageUnveiled(const SC21412& reply) {
    // Normal and elite stages keep separate flags. For another type both stay as they are and just
    // the event goes out.
    if (reply.journeytype() == JourneyType::Normal) journey().setNormalNeedUnlockAction(false);
    if (reply.journeytype() == JourneyType::Elite) journey().setEliteNeedUnlockAction(false);
    pushEvent(EventId::kJourneyUnlockShown);
}

static void onTrials(const SC21420& reply) {
    journey().setHistoryJourneyGroupState(reply.trialjourneygroupstatushistory());
    // If a trial battle is running, this answer finishes it; otherwise it leads to the trial
    // procedure. runningScene gives null for the answer to a poll, so a poll never ends a battle
    // here.
    if (runningScene({IScene::eSceneSubType_JourneyTrial})) {
        SceneManager::m_pMySelf->OnFinish();
    } else {
        SetActiveProcedure(Procedure::Trial);
        // On a new day they are asked for while their window is open.
        pushEvent(EventId::kTrialsChanged);
        pushEvent(EventId::kTrialSweepChanged);
    }
    arriveByLink();
}

static void onDiamondsTaken(const SC21422& reply) {
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    journey().setJourneyGroupDiamond(reply.journeygroupid());
    Screen::get().GuideNext();
    pushEvent(EventId::kJourneyDiamondTaken);
}

static void onPassRewards(const SC21432& reply) {
    journey().setJourneyPassReward(reply.cumulativerewardprogress());
    pushEvent(EventId::kShowJourneyPassReward, 0);
}

const PacketFactoryTable kJourneyReplies = {
    handledBy<onBattleGranted, endBattleMarks>,
    handledBy<onBattleEnd, battleRefused>,
    handledBy<onTimesBought>,
    handledBy<onChestOpened>,
    handledBy<onSwept, battleRefused>,
    handledBy<onStageUnveiled>,
    handledBy<onTrials, battleRefused>,
    handledBy<onDiamondsTaken>,
    handledBy<onPassRewards>,
};
