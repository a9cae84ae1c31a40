/*
 * Handles recharge products, the first recharge and VIP gifts. The pay list and the player are
 * updated before the events that open or refresh the shop's windows.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Recharge.pb.h"
#include "state/PayListDataManager.h"
#include "systems/events/ShopEvents.h"

static void onProducts(const SC23902& reply) {
    payList().updateGoodData(reply);
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    // A repeated refresh just updates a window; any other answer opens it.
    pushEvent(reply.looprefresh() ? EventId::kRechargeChanged : EventId::kShowRecharge);
}

static void onFirstRecharge(const SC23904& reply) {
    payList().SetFirstRechargeStatus(reply.firstrechargerewardstatus());
    pushEvent(EventId::kCloseRecharge);
    pushEvent(EventId::kFirstRechargeChanged);
}

static void onFirstRechargeReward(const SC23906& reply) {
    gainRewards(reply);
    pushEvent(EventId::kFirstRechargeRewarded);
}

static void onVipGifts(const SC23908& reply) {
    payList().SetVipGiftsBought({reply.viplevels().begin(), reply.viplevels().end()});
    // The parameter is passed on if it is present and not -1, so 3 arrives as 3, while an absent
    // one or -1 gives an event without parameter.
    if (reply.has_reqparam() && reply.reqparam() != -1)
        pushEvent(EventId::kVipGiftsArrived, reply.reqparam());
    else
        pushEvent(EventId::kVipGiftsArrived);
}

static void onBuyVipGift(const SC23910& reply) {
    // Marked as bought before kVipGiftBought, so windows that redraw find it taken.
    payList().SetVipGiftBought(reply.viplevel());
    gainRewards(reply);
    pushEvent(EventId::kVipGiftBought);
}

const PacketFactoryTable kRechargeReplies = {
    handledBy<onProducts>, handledBy<onFirstRecharge>, handledBy<onFirstRechargeReward>,
    handledBy<onVipGifts>, handledBy<onBuyVipGift>,
};
