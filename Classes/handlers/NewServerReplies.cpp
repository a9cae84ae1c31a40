/*
 * Handles the targets of a new server, the diamond roll and the recharge return. Target answers go
 * to one manager, and the other two share diamondCat(), because a roll can also bring up the icon
 * of the recharge return. State is stored before the events, which mostly carry no data.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/NewServer.pb.h"
#include "messages/RechargeReturn.pb.h"
#include "state/DiamondCatDataManager.h"
#include "state/FresherRewardDataManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"

// The targets of a new server

static void onTargets(const SC23702& reply) {
    newServerTargets().updateBoardInfo(reply);
    // The answer to a poll must not move the player to another tab. When the player opens the
    // window, tab 0 is selected unless it was marked as reopened; the mark is cleared afterwards
    // and so counts once.
    if (!answersPoll()) {
        if (!newServerTargets().isReOpened()) newServerTargets().m_nSelectedTab = 0;
        newServerTargets().setReOpend(false);
    }
    pushEvent(EventId::kShowNewServerTargets);
}

static void onTargetsOfDay(const SC23704& reply) {
    newServerTargets().updateDaysInfo(reply);
    pushEvent(EventId::kNewServerTargetsChanged);
}

static void onTargetReward(const SC23706& reply) {
    // Marked by id before the rewards are shown, so the targets are up to date when the event
    // refreshes them.
    newServerTargets().updateAchieveInfo(reply.achieveid());
    gainRewards(reply);
    pushEvent(EventId::kNewServerTargetsChanged);
}

static void onAllTargetsReward(const SC23708& reply) {
    newServerTargets().SetAllRewardTaken();
    gainRewards(reply);
    pushEvent(EventId::kNewServerAllTargetsRewarded);
}

// The diamond roll and the recharge return

static void onDiamondRoll(const SC23710& reply) {
    diamondCat().InitPanelData(reply.catpanel());
    pushEvent(EventId::kShowDiamondCat);
}

static void onRoll(const SC23712& reply) {
    diamondCat().InitPanelData(reply.catpanel());
    // Kept for the window to show after the roll; no reward box is opened here.
    diamondCat().m_LastReward = toGoods(reply.rewards());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    // Remembered before the update, to notice the moment the icon appears. From false to true the
    // event carries 1; if it was there already, or is still absent, the event goes without a
    // parameter.
    bool hadIcon = diamondCat().m_bHasRechargeReturnIcon;
    // The field is optional. If it is absent, the icon keeps its state rather than taking the
    // defaults of an empty message.
    if (reply.has_luckcatrechargereturniconstatus())
        diamondCat().updateRechargeReturnIcon(reply.luckcatrechargereturniconstatus());
    if (!hadIcon && diamondCat().m_bHasRechargeReturnIcon)
        pushEvent(EventId::kDiamondCatRolled, 1);
    else
        pushEvent(EventId::kDiamondCatRolled);
}

static void onRechargeReturn(const SC24602& reply) {
    diamondCat().updateRechargeReturn(reply);
    pushEvent(EventId::kCloseRecharge);
    pushEvent(EventId::kRechargeReturnChanged);
}

static void onRechargeReturnReward(const SC24604& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    Screen::get().ShowRewards(toGoods(reply.rewards()));
    // The reward's id goes along, so listeners can tell which one was claimed.
    pushEvent(EventId::kRechargeReturnRewarded, reply.rewardid());
}

const PacketFactoryTable kNewServerReplies = {
    handledBy<onTargets>,          handledBy<onTargetsOfDay>,         handledBy<onTargetReward>,
    handledBy<onAllTargetsReward>, handledBy<onDiamondRoll>,          handledBy<onRoll>,
    handledBy<onRechargeReturn>,   handledBy<onRechargeReturnReward>,
};
