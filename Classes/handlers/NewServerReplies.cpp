#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "state/DiamondCatDataManager.h"
#include "state/FresherRewardDataManager.h"

static FresherRewardDataManager& targets() {
    return *FresherRewardDataManager::m_pMySelf;
}

static DiamondCatDataManager& diamondRoll() {
    return *DiamondCatDataManager::m_pMySelf;
}

// The targets of a new server

static void onTargets(const SC23702& reply) {
    targets().updateBoardInfo(reply);
    if (!targets().isReOpened()) targets().m_nSelectedTab = 0;
    targets().setReOpend(false);
    pushEvent(EventId::kShowNewServerTargets);
}

static void onTargetsOfDay(const SC23704& reply) {
    targets().updateDaysInfo(reply);
    pushEvent(EventId::kNewServerTargetsChanged);
}

static void onTargetReward(const SC23706& reply) {
    targets().updateAchieveInfo(reply.achieveid());
    gainRewards(reply);
    pushEvent(EventId::kNewServerTargetsChanged);
}

static void onAllTargetsReward(const SC23708& reply) {
    targets().SetAllRewardTaken();
    gainRewards(reply);
    pushEvent(EventId::kNewServerAllTargetsRewarded);
}

// The diamond roll and the recharge return

static void onDiamondRoll(const SC23710& reply) {
    diamondRoll().InitPanelData(reply.catpanel());
    pushEvent(EventId::kShowDiamondCat);
}

static void onRoll(const SC23712& reply) {
    diamondRoll().InitPanelData(reply.catpanel());
    diamondRoll().m_LastReward = toGoods(reply.rewards());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    bool hadIcon = diamondRoll().m_bHasRechargeReturnIcon;
    if (reply.has_luckcatrechargereturniconstatus())
        diamondRoll().updateRechargeReturnIcon(reply.luckcatrechargereturniconstatus());
    if (!hadIcon && diamondRoll().m_bHasRechargeReturnIcon)
        pushEvent(EventId::kDiamondCatRolled, 1);
    else
        pushEvent(EventId::kDiamondCatRolled);
}

static void onRechargeReturn(const SC24602& reply) {
    diamondRoll().updateRechargeReturn(reply);
    pushEvent(EventId::kCloseRecharge);
    pushEvent(EventId::kRechargeReturnChanged);
}

static void onRechargeReturnReward(const SC24604& reply) {
    gainRewards(reply);
    pushEvent(EventId::kRechargeReturnRewarded, reply.rewardid());
}

const PacketFactoryTable kNewServerReplies = {
    handledBy<onTargets>,          handledBy<onTargetsOfDay>,         handledBy<onTargetReward>,
    handledBy<onAllTargetsReward>, handledBy<onDiamondRoll>,          handledBy<onRoll>,
    handledBy<onRechargeReturn>,   handledBy<onRechargeReturnReward>,
};
