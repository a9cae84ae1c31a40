/*
 * Handles the answers of the ordinary and the limited lottery, each with its own manager. A draw
 * is stored first, then heroes() saves its bag cache, and the events that show the result come
 * last. Opening either lottery also closes the window whose link led there.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/LimitedLottery.pb.h"
#include "messages/Lotteries.pb.h"
#include "state/HeroDataManager.h"
#include "state/LimitLotteryManager.h"
#include "state/LotteryDataManager.h"
#include "systems/events/ShopEvents.h"

static void onLotteries(const SC22102& reply) {
    arriveByLink();
    lottery().UpdateLotteryData(reply.luckdraws());
    Screen::get().GuideNext();
    // The flag travels with the event, so the window can tell an arrival by link from an ordinary
    // one.
    pushEvent(EventId::kShowLottery, reply.islink());
}

static void onDraw(const SC22104& reply) {
    // The result must be in the manager before kShowLotteryResult, since that event carries no
    // data of its own.
    lottery().SetLotteryResultData(reply);
    lottery().UpdateLotteryData(reply.luckdraws());
    heroes().SaveCurrentHeroBagCache();
    Screen::get().GuideNext();
    pushEvent(EventId::kLotteryDrawn);
    pushEvent(EventId::kShowLotteryResult);
}

static void onLimitLottery(const SC24502& reply) {
    arriveByLink();
    limitLottery().initPanelData(reply);
    pushEvent(EventId::kLimitLotteryChanged);
}

static void onLimitLotteryRanking(const SC24504& reply) {
    limitLottery().refreshRankData(reply);
    pushEvent(EventId::kLimitLotteryRankChanged);
}

static void onLimitLotteryBox(const SC24506& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    // The rewards to show come from the manager, looked up by the box's entry id. When it returns
    // none, no reward window opens, but the panel is still refreshed.
    auto rewards = limitLottery().SetRewardBoxTaken(reply.stagerewardentryid());
    if (!rewards.empty()) Screen::get().ShowRewards(rewards);
    pushEvent(EventId::kLimitLotteryChanged);
}

static void onLimitLotteryDraw(const SC24508& reply) {
    limitLottery().SetLotteryResultData(reply);
    heroes().SaveCurrentHeroBagCache();
    pushEvent(EventId::kLimitLotteryDrawn);
}

const PacketFactoryTable kLotteryReplies = {
    handledBy<onLotteries>,       handledBy<onDraw>,
    handledBy<onLimitLottery>,    handledBy<onLimitLotteryRanking>,
    handledBy<onLimitLotteryBox>, handledBy<onLimitLotteryDraw>,
};
