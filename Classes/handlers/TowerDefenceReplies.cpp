/*
 * Keeps the tower defence game in step with the server, from its main panel through the waves to
 * the ranking. Replies are written to towerDefence() and then shown by an event, a change of
 * procedure or the battle result. onEnter lays out the whole battle, onFinish judges a wave and
 * prepares the next through takeNextWave, and onHelp and onRaiseBuilding spend contribution in
 * between.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/TowerDefence.pb.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "tables/TowerDefenceSceneDataManager.h"

static void onPanel(const SC21802& reply) {
    // The player may have begun a fight since the game has asked. It goes on.
    if (answersPoll() && SceneManager::m_pMySelf && SceneManager::m_pMySelf->GetCurrentScene()) return;
    arriveByLink();
    towerDefence().setRemainTimes(reply.remaintimes());
    towerDefence().setWaveId(reply.nextwave());
    towerDefence().setSceneStatus(reply.scenestatus());
    towerDefence().setVipResetTimes(reply.vipresettimes());
    towerDefence().setResetCost(reply.vipresetcost());
    // The running game is finished after the new figures are stored and before the main window is
    // shown.
    if (SceneManager::m_pMySelf) SceneManager::m_pMySelf->OnFinish();
    pushEvent(EventId::kShowTowerDefenceMain);
    Screen::get().GuideNext();
}

static void onEnter(const SC21804& reply) {
    towerDefence().setGoldIngotCostTimes(reply.goldingotcosttimes());
    towerDefence().setContribution(reply.wavedata().point());
    towerDefence().setWaveId(reply.wavedata().wave());
    towerDefence().setRandId(reply.wavedata().monstergrouptype());
    // The order matters: the fighters of the last battle are cleared first, and then heroes and
    // buildings are filled in from the reply. Clearing later would empty what was just
    // synchronised.
    towerDefence().ResetFighterData();
    towerDefence().SyncHeroData(reply.battleformation().heros());
    towerDefence().SyncBuildingData(reply.battlebuilding());
    towerDefence().setEnterShowReward(reply.rewards());
    towerDefence().setRewardPoint(reply.rewardpoint());
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    // Comes after the data, because the battle that starts here is built from it.
    SetActiveProcedure(Procedure::TowerDefence);
    Screen::get().GuideNext();
}

static void takeNextWave(const PB_TDWaveData& wave) {
    towerDefence().setWaveId(wave.wave());
    towerDefence().setContribution(wave.point());
    // The monster group is optional. Without it the former one stays, so that a missing field
    // isn't stored as a default value.
    if (wave.has_monstergrouptype()) towerDefence().setRandId(wave.monstergrouptype());
}

static void onFinish(const SC21806& reply) {
    const SceneKinds kinds = {IScene::eSceneSubType_TowerDefence};
    if (IScene* scene = runningScene(kinds)) scene->ResetCampDieNumber();
    // Emptied before the result is judged, so that a lost or unaccepted wave can't show the
    // rewards of an earlier one.
    towerDefence().setFinishReward({});
    towerDefence().setRewardPoint(0);
    // A result that the server doesn't believe ends the wave as a lost one.
    bool isValid = reply.validateresulttype() == SC21806::success;
    bool isWon = isValid && reply.battleresulttype() == PB_BattleResultType::win;
    // A valid defeat still brings its rewards, statistics and possibly a wave to go on with; an
    // invalid result brings none of these.
    if (isValid) {
        localPlayer().LoadRewardsResultData(reply.rewardsresult());
        if (reply.has_nextwavedata()) takeNextWave(reply.nextwavedata());
        towerDefence().setFighterDamageData(reply.statistics());
    }
    if (isWon) {
        // Winning without a next wave means that the last one is done, and -1 marks it. If wave 12
        // is won and the reply names 13, takeNextWave has already set 13. After a defeat without a
        // next wave the number stays as it was.
        if (!reply.has_nextwavedata()) towerDefence().setWaveId(-1);
        towerDefence().SyncBuildingData(reply.battlebuilding());
        towerDefence().setFinishReward(reply.rewards());
        towerDefence().setRewardPoint(reply.rewardpoint());
    }
    showBattleResult(kinds, isWon);
}

static void onHelp(const SC21808& reply) {
    towerDefence().setContribution(reply.point());
    towerDefence().setGoldIngotCostTimes(reply.goldingotcosttimes());
    localPlayer().UpdatePlayerProperty(reply.roleproperty());
    pushEvent(EventId::kTowerDefenceHelped, reply.spriteid());
}

// The player's own rank and the list are both stored before the page is opened.
static void onRanking(const SC21810& reply) {
    towerDefence().setMyRank(reply.myrank());
    towerDefence().LoadRankInfo(reply.rankdatas());
    pushEvent(EventId::kShowTowerDefencePage, 2);
    Screen::get().GuideNext();
}

// The building is synchronised before the event, which carries only its sprite id; a listener
// looks up the rest in towerDefence().
static void onRaiseBuilding(const SC21812& reply) {
    towerDefence().setContribution(reply.point());
    localPlayer().UpdatePlayerProperty(reply.roleproperty());
    towerDefence().SyncBuildingData(reply.battlebuilding());
    pushEvent(EventId::kTowerDefenceBuildingRaised, reply.battlebuilding().sprite().spriteid());
}

static void onReset(const SC21814& reply) {
    towerDefence().setRemainTimes(reply.remaintimes());
    towerDefence().setVipResetTimes(reply.vipresettimes());
    towerDefence().setResetCost(reply.vipresetcost());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kTowerDefenceTimesChanged);
}

static void onWaveReady(const SC21816&) {
    pushEvent(EventId::kTowerDefenceWaveReady);
}

// A refused panel request ends in battleRefused just as a refused wave result does.
const PacketFactoryTable kTowerDefenceReplies = {
    handledBy<onPanel, battleRefused>,
    handledBy<onEnter>,
    handledBy<onFinish, battleRefused>,
    handledBy<onHelp>,
    handledBy<onRanking>,
    handledBy<onRaiseBuilding>,
    handledBy<onReset>,
    handledBy<onWaveReady>,
};
