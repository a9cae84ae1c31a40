#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Arena.pb.h"
#include "state/ArenaSceneDataManager.h"
#include "state/FormationManager.h"
#include "systems/events/SocialEvents.h"

// Pages of the arena's alert window.
enum AlertPage { kNoTimesLeft = 1, kBuyTimes = 3, kEndWait = 4 };

static void goOn() {
    if (ladder().isAutoEntering()) ladder().autoEnterArenaBattle(ArenaSceneDataManager::AsBefore);
}

// Somebody fights already, or the ranks have changed meanwhile. The player reads why.
static bool isRefused(PB_ArenaResponseStatus status) {
    switch (status) {
        case PB_ArenaResponseStatus::self_in_fighting:
            showTip(239);
            return true;
        case PB_ArenaResponseStatus::opponent_in_fighting:
            showTip(240);
            return true;
        case PB_ArenaResponseStatus::arena_rank_changed:
            showTip(241);
            return true;
        default:
            return false;
    }
}

static void onArena(const SC22402& reply) {
    ladder().setCurrentGroup(reply.arenagroup());
    ladder().setLeftTimes(reply.remainchallengetimes());
    ladder().setCanPromoted(reply.promotionchallenge());
    ladder().setChallengeCD(float(reply.challengecd()) / 1000);
    ladder().setChallengeItem(reply.listelement());
    ladder().setRankingScoreInc(reply.arenascorereward());
    formations().InitFormation(reply.arenaformations());
    pushEvent(EventId::kArenaListArrived);
    Screen::get().GuideNext();
}

static void onTimesPrice(const SC22404& reply) {
    ladder().setBuyTimesCost(reply.cost());
    ladder().setBuyTimes(reply.buytimes());
    ladder().setMaxBuyTimes(reply.maxbuytimes());
    if (reply.buytimes() < reply.maxbuytimes())
        pushEvent(EventId::kShowArenaAlert, int(kBuyTimes), reply.cost(), reply.buytimes(),
                  reply.maxbuytimes());
    else
        pushEvent(EventId::kShowArenaAlert, int(kNoTimesLeft));
}

static void onTimesBought(const SC22406& reply) {
    ladder().setLeftTimes(reply.remainchallengetimes());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kCloseArenaAlert);
    pushEvent(EventId::kArenaTimesChanged);
    goOn();
}

static void onWaitPrice(const SC22408& reply) {
    pushEvent(EventId::kShowArenaAlert, int(kEndWait), reply.cost());
}

static void onWaitEnded(const SC22410& reply) {
    ladder().setChallengeCD(float(reply.challengecd()));
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kCloseArenaAlert);
    goOn();
}

static void onHistory(const SC22412& reply) {
    ladder().setArenaChallengeHistorty(reply.battlehis());
    pushEvent(EventId::kShowArenaHistory);
}

static void onPromotionRival(const SC22414& reply) {
    ladder().endAutoEntering();
    if (isRefused(reply.responsestatus())) {
        if (reply.responsestatus() == PB_ArenaResponseStatus::arena_rank_changed)
            pushEvent(EventId::kArenaRankChanged);
        return;
    }
    ladder().setCurrentRival(reply.opponentinfo());
    pushEvent(EventId::kShowArenaOpponent);
}

static void onBattle(const SC22416& reply) {
    ladder().endAutoEntering();
    if (isRefused(reply.responsestatus())) {
        pushEvent(EventId::kShowArenaList);
        return;
    }
    ladder().setEnemyHeroData(toArenaHeroes(reply.arenaheros()));
    ladder().setLeftTimes(reply.remainchallengetimes());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kArenaBattleGranted);
}

static void onBattleResult(const SC22418& reply) {
    ladder().setCurrentRanking(reply.currentrank());
    ladder().setHistoryMaxRankding(reply.historyrank());
    ladder().setRankingDiamondReward(reply.goldingotreward());
    ladder().setCurrentGroup(reply.currentgroup());
    ladder().setHistoryMaxGroup(reply.historygroup());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    showBattleResult({IScene::eSceneSubType_Arena}, reply.issucceed());
}

static void onSweep(const SC22420& reply) {
    ladder().endAutoEntering();
    ladder().setLeftTimes(reply.remainchallengetimes());
    localPlayer().delayNotifyPlayerChangeProperty();
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kArenaTimesChanged);
    pushEvent(EventId::kArenaSwept);
}

const PacketFactoryTable kArenaReplies = {
    handledBy<onArena>,          handledBy<onTimesPrice>, handledBy<onTimesBought>,
    handledBy<onWaitPrice>,      handledBy<onWaitEnded>,  handledBy<onHistory>,
    handledBy<onPromotionRival>, handledBy<onBattle>,     handledBy<onBattleResult, battleRefused>,
    handledBy<onSweep>,
};
