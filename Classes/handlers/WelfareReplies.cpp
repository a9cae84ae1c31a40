/*
 * Takes the replies about welfare, gifts, the growth fund and login rewards into the shared state,
 * and then tells the windows by events. The table at the end binds each handler to the message
 * type that it takes.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Gifts.pb.h"
#include "state/WelfareDataManager.h"
#include "systems/Requests.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/ShopEvents.h"

static bool isLoginRewardShown() {
    return Screen::get().IsWindowVisible("LoginRewardWindow");
}

static void onWelfare(const SC22902& reply) {
    welfare().updateWelfareData(reply);
    pushEvent(EventId::kShowWelfare);
}

static void onGift(const SC22904& reply) {
    // The flag is captured by value, so the callback doesn't depend on how long the reply lives.
    std::function<void()> refresh = [hasMore = reply.giftbagstate().labelenable()] {
        pushEvent(hasMore ? EventId::kWelfareChanged : EventId::kWelfareRewardClosed);
        pollHeartbeat();
    };
    // With the login window open, a new request replaces both the event and the heartbeat poll.
    if (isLoginRewardShown()) refresh = [] { send(CS22907()); };
    gainRewards(reply, refresh);
    welfare().updateWelfareData(reply.giftbagstate());
}

static void onBuyGrowthFund(const SC22906& reply) {
    welfare().SetFundId(reply.fundid());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kGrowthFundBought);
}

static void onLoginRewards(const SC22908& reply) {
    arriveByLink();
    welfare().updateWelfareData(reply);
    pushEvent(isLoginRewardShown() ? EventId::kLoginRewardsChanged : EventId::kShowLoginRewards);
}

const PacketFactoryTable kWelfareReplies = {
    handledBy<onWelfare>,
    handledBy<onGift>,
    handledBy<onBuyGrowthFund>,
    handledBy<onLoginRewards>,
};
