/*
 * Stores the server's answers about the corps dungeon in corpsDungeon() and then pushes an event,
 * so that the windows can draw from data already in place. Two replies steer the battle instead:
 * the granted one prepares corpsDungeonFight() and switches the procedure, and the end one shows
 * the result. A refusal leads to askWhetherMember, since the player may have lost his corps,
 * except at the end of a battle, where battleRefused runs alone.
 */
#include "handlers/CorpsMembership.h"
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/Corps.pb.h"
#include "state/CorpsDungeonDataManager.h"
#include "state/CorpsDungeonFightManager.h"
#include "systems/Procedures.h"
#include "systems/events/SocialEvents.h"

static const SceneKinds kDungeonBattle = {IScene::eSceneSubType_CorpsDungeon};

static void onBoard(const SC22838& reply) {
    arriveByLink();
    corpsDungeon().updateCorpsGungeonBoard(reply);
    if (IScene* battle = runningScene(kDungeonBattle)) battle->OnFinish();  // its result has been closed
    // An open window is only refreshed; otherwise the event that opens it is sent.
    bool isShown = Screen::get().IsWindowVisible("CorpsDungeonWorldWindow");
    pushEvent(isShown ? EventId::kCorpsDungeonChanged : EventId::kShowCorpsDungeon);
}

// It is the way out of the battle as well.
static void boardRefused() {
    battleRefused();
    askWhetherMember();
}

static void onRewardsOfOthers(const SC22840& reply) {
    corpsDungeon().updateCorpsGungeonRecordData(reply);
    pushEvent(EventId::kShowCorpsDungeonPopUp, 2);
}

static void onClearRecords(const SC22842& reply) {
    corpsDungeon().updateCorpsGungeonCleardData(reply);
    pushEvent(EventId::kShowCorpsDungeonPopUp, 0);
}

// Takes the same update call as onStage; the type of the reply tells the two apart.
static void onDamageRanking(const SC22848& reply) {
    corpsDungeon().updateCorpsGungeonChapterData(reply);
    pushEvent(EventId::kShowCorpsDungeonPopUp, 1);
}

static void onStage(const SC22844& reply) {
    corpsDungeon().updateCorpsGungeonChapterData(reply);
    pushEvent(EventId::kShowCorpsDungeonStage, reply.stage());
}

static void onStageReward(const SC22846& reply) {
    gainRewards(reply);
    // A stage that isn't known is skipped, yet both events still go out. The flags are cleared
    // first so that listeners find the reward taken.
    if (CorpsDungeonChapterNode* stage = corpsDungeon().GetStage(reply.stage())) {
        stage->m_Detail.m_bFirstClear = false;
        stage->m_Detail.m_bRewardReady = false;
    }
    pushEvent(EventId::kCorpsDungeonChanged);
    pushEvent(EventId::kCorpsDungeonStageRewarded, reply.rewardstatus());
}

static void onBattleGranted(const SC22850& reply) {
    corpsDungeon().updateCorpsGungeonData(reply);
    // Data and fight state have to be ready before the procedure changes, because the fight starts
    // from them.
    corpsDungeonFight().init();
    SetActiveProcedure(Procedure::CorpsDungeonFight);
}

static void onBattleEnd(const SC22852& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    corpsDungeon().updateCorpsGungeonData(reply);
    showBattleResult(kDungeonBattle, true);
    corpsDungeonFight().m_nOutcome = 0;
}

const PacketFactoryTable kCorpsDungeonReplies = {
    handledBy<onBoard, boardRefused>,
    handledBy<onRewardsOfOthers, askWhetherMember>,
    handledBy<onClearRecords, askWhetherMember>,
    handledBy<onStage, askWhetherMember>,
    handledBy<onStageReward, askWhetherMember>,
    handledBy<onDamageRanking, askWhetherMember>,
    handledBy<onBattleGranted, askWhetherMember>,
    handledBy<onBattleEnd, battleRefused>,
};
