/*
 * Turns the replies about the world boss into state in worldBoss(), scene changes and events. A
 * board reply that allows entry sends CS23611, a sync reply can then lead to the boss scene, and a
 * battle reply starts the fight. SC23604 has several uses, told apart by m_bEnteringBattle and
 * m_eResult, so these must be set before the answer arrives.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/WorldBoss.pb.h"
#include "state/WorldBossSceneDataManager.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/WorldBossEvents.h"
#include "tables/ItemTables.h"

static const SceneKinds kBattle = {IScene::eSceneSubType_WorldBossBattle};

static constexpr int kNotThereYet = 311;

// Also forgets a pending return to the lobby, so that a later sync isn't taken for the way back.
static void closeBeach() {
    worldBoss().m_bCanEntryScene = false;
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossToLobby, false);
}

static void onBoardRefused() {
    closeBeach();
    battleRefused();
}

static void onBoard(const SC23602& reply) {
    worldBoss().updateBroad(reply);
    if (reply.canentryscene()) {
        send(CS23611());  // its reply leads to him
        return;
    }
    showTip(342);
    closeBeach();
    if (IScene* scene = runningScene(kBattle)) scene->onRefused();  // from there he goes on into the town
}

static void goToBoss() {
    // Read before it is cleared, since the mark serves for one trip only.
    bool isOnWayBack = VariableSystem::m_pMySelf->GetVariable(SettingKey::kWorldBossToLobby);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossToLobby, false);
    if (isOnWayBack) {
        SetActiveProcedure(Procedure::Lobby);
    } else if (!SceneManager::m_pMySelf->RunScene(IScene::eSceneType_WorldBoss,
                                                  IScene::eSceneSubType_WorldBoss)) {
        showTip(kNotThereYet);  // the town stays open
        return;
    }
    arriveByLink();
    pushEvent(EventId::kCloseAllFunctions);
    pushEvent(EventId::kCloseLobby);
}

static void onSync(const SC23612& reply) {
    if (!reply.has_bossinfo()) return;
    // The result of the update decides whether this sync leads to the scene. The event below
    // follows in either case, even when the scene could not be started.
    if (worldBoss().updateSycBloodAndMyRank(reply)) goToBoss();
    pushEvent(EventId::kWorldBossChanged);
}

// Of what is asked for again and again on his beach, nothing depends.
static void onSyncRefused() {
    // Only a refusal that answers no poll and comes while the beach scene isn't running is treated
    // like a refused board request.
    if (!answersPoll() && !runningScene({IScene::eSceneSubType_WorldBoss})) onBoardRefused();
}

static void enterBattle(const SC23604& reply, bool hasEnded) {
    // Cleared first, so that the next SC23604 is taken for a report or a result even if the battle
    // doesn't start now.
    worldBoss().m_bEnteringBattle = false;
    worldBoss().m_llBossHp = reply.bossinfo().bosshp();
    worldBoss().m_llBossDamage = 0;
    const bool isAlive = worldBoss().m_llBossHp > 0;
    if (hasEnded) worldBoss().m_llActivityStartMark = WorldBossSceneDataManager::kEnded;
    // With the activity over or the boss at 0 hp no battle is started, and only the event goes
    // out. A dead boss alone leaves m_llActivityStartMark as it was.
    if (hasEnded || !isAlive) {
        pushEvent(EventId::kWorldBossChanged);
        return;
    }
    SetActiveProcedure(Procedure::WorldBoss);
}

static void showResult(bool isWon) {
    // Cleared before the result is shown, so that the next battle reply isn't taken for the answer
    // to the same result.
    worldBoss().m_eResult = WorldBossSceneDataManager::None;
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossWon, isWon);
    showBattleResult(kBattle, isWon);
}

// Answers the request to enter the battle, the reports from it and its result.
static void onBattle(const SC23604& reply) {
    bool hasEnded = reply.activityendcountdown() == WorldBossSceneDataManager::kEnded;
    if (worldBoss().m_bEnteringBattle) {
        enterBattle(reply, hasEnded);
        return;
    }
    // A waiting result goes before the check for the end: a victory is still shown as one when the
    // activity has ended in the meantime.
    if (worldBoss().m_eResult != WorldBossSceneDataManager::None) {
        showResult(worldBoss().m_eResult == WorldBossSceneDataManager::Won);
        return;
    }
    IScene* scene = runningScene(kBattle);
    if (hasEnded) {
        // A result that has waited for this answer goes out now, and gets one of its own.
        if (scene) scene->onDamageReportLost();
        // Checked again because the call on the scene may have set a result. Only if there is
        // still none does the battle count as lost here.
        if (worldBoss().m_eResult == WorldBossSceneDataManager::None) showResult(false);
        return;
    }
    worldBoss().m_llBossHp = reply.bossinfo().bosshp();
    worldBoss().m_llBossDamage = reply.bossinfo().bossdamage();
    if (scene) scene->changeMonsterHpValue(worldBoss().m_llBossHp);
}

// Drops the waiting result and records no victory before the battle is given up.
static void resultRefused() {
    worldBoss().m_eResult = WorldBossSceneDataManager::None;
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossWon, false);
    battleRefused();
}

// Tells the uses of the request apart in the same order as onBattle. A refused entry only resets
// its flag; a refused report goes to the battle scene, and without one nothing happens.
static void onBattleRefused() {
    if (worldBoss().m_bEnteringBattle)
        worldBoss().m_bEnteringBattle = false;
    else if (worldBoss().m_eResult != WorldBossSceneDataManager::None)
        resultRefused();
    else if (IScene* scene = runningScene(kBattle))
        scene->onDamageReportLost();
}

static void onRevived(const SC23608& reply) {
    worldBoss().m_HeroRevive = Countdown(reply.herorevivecountdown());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
}

static void onReviveRefused() {
    pushEvent(EventId::kWorldBossReviveLater);
}

static void onInspired(const SC23610& reply) {
    worldBoss().m_fInspireAddition = reply.inspireaddition();
    worldBoss().m_nRemainInspireTimes = reply.remaininspiretimes();
    // Properties and item are optional in this reply, and each is applied only when it is there.
    if (!reply.changedproperties().empty()) localPlayer().UpdatePlayerProperty(reply.changedproperties());
    if (reply.has_changeditem()) items().UpdateItemAmount(reply.changeditem());
    pushEvent(EventId::kWorldBossInspired);
}

static void onRanking(const SC23614& reply) {
    worldBoss().updateRankView(reply.rankviews());
    // The ranks are stored even while the board is closed; only the event is left out then.
    if (worldBoss().m_bRankBoardOpen) pushEvent(EventId::kWorldBossRankChanged);
}

const PacketFactoryTable kWorldBossReplies = {
    handledBy<onBoard, onBoardRefused>,    handledBy<onBattle, onBattleRefused>,
    handledBy<onRevived, onReviveRefused>, handledBy<onInspired>,
    handledBy<onSync, onSyncRefused>,      handledBy<onRanking>,
};
