/*
 * Handles the mirror space: its panel, battles, invitations, help and reward boxes. Answers update
 * the manager, and events then show or refresh the windows that read it. A battle starts by
 * storing the opponents and switching the procedure, and its result returns to the scene through
 * showBattleResult. Rewards for assistance come either with a battle's result, where they are kept
 * in the manager, or with help given, where a box shows them at once.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/MirrorSpace.pb.h"
#include "state/MirrorSpaceDataManager.h"
#include "systems/Procedures.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"

// Pages of the mirror space's pop-up.
enum PopUpPage { kHelpGiven = 1, kInvitations = 2 };

static void onPanel(const SC23502& reply) {
    mirrors().updateMirrorSpaceBroadData(reply);
    pushEvent(EventId::kShowMirrorSpace);
    arriveByLink();
}

static void onInvited(const SC23504&) {
    mirrors().m_bInvited = true;
    showTip(348);
}

static void onBattle(const SC23506& reply) {
    // The heroes must be stored before the procedure changes, since the switch itself passes
    // nothing on.
    mirrors().setBattleHeroData(toArenaHeroes(reply.arenaheros()));
    SetActiveProcedure(Procedure::MirrorSpace);
}

static void onBattleResult(const SC23508& reply) {
    bool isAccepted = reply.validateresulttype() == SC23508::success;
    // A win needs both the server's acceptance and a won result. Accepted but lost, or won but not
    // accepted, both lead to the page of a loss.
    bool isWon = isAccepted && reply.battleresulttype() == win;
    if (isWon) {
        mirrors().updateTip(reply.progress());
        mirrors().m_nRemainAssistTimes = reply.remainassisttimes();
    }
    // Independent of winning: an accepted battle that was lost still credits its assist rewards.
    // Without acceptance neither the player nor m_vecAssistReward changes.
    if (isAccepted && !reply.assistrewards().empty()) {
        localPlayer().LoadRewardsResultData(reply.rewardsresult());
        mirrors().m_vecAssistReward = toGoods(reply.assistrewards());
    }
    showBattleResult({IScene::eSceneSubType_MirrorSpace}, isWon);
}

static void onInvitations(const SC23510& reply) {
    mirrors().m_nRemainAssistTimes = reply.remainassisttimes();
    mirrors().updateInviteRecords(reply.invitationrecords());
    pushEvent(EventId::kRefreshMirrorSpace);
    pushEvent(EventId::kShowMirrorSpacePopUp, int(kInvitations));
}

static void onHelpGiven(const SC23512& reply) {
    mirrors().updateHelpRecords(reply.invitationrecords());
    pushEvent(EventId::kShowMirrorSpacePopUp, int(kHelpGiven));
}

static void onBoxOpened(const SC23514& reply) {
    // The repeated field is copied into the container that the manager takes; the braces build it
    // from the two iterators.
    mirrors().setReceivedPositions(
        {reply.receivedrewardpositions().begin(), reply.receivedrewardpositions().end()});
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    Screen::get().ShowRewards(toGoods(reply.rewards()));
    pushEvent(EventId::kRemindersChanged);
    pushEvent(EventId::kRefreshMirrorSpace);
}

// Progress, remaining times and rewards are all in place before the events. The pop-up is closed
// last, and the reward box is skipped when there is nothing to show.
static void onHelped(const SC23516& reply) {
    mirrors().m_nRemainAssistTimes = reply.remainassisttimes();
    mirrors().updateTip(reply.progress());
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    if (!reply.assistrewards().empty()) Screen::get().ShowRewards(toGoods(reply.assistrewards()));
    pushEvent(EventId::kRemindersChanged);
    pushEvent(EventId::kRefreshMirrorSpace);
    pushEvent(EventId::kCloseMirrorSpacePop);
}

const PacketFactoryTable kMirrorSpaceReplies = {
    handledBy<onPanel>,       handledBy<onInvited>,
    handledBy<onBattle>,      handledBy<onBattleResult, battleRefused>,
    handledBy<onInvitations>, handledBy<onHelpGiven>,
    handledBy<onBoxOpened>,   handledBy<onHelped>,
};
