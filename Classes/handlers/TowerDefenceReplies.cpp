#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "tables/TowerDefenceSceneDataManager.h"

static TowerDefenceSceneDataManager& defence() {
    return *TowerDefenceSceneDataManager::m_pMySelf;
}

static void onPanel(const SC21802& reply) {
    LinkToSystem::m_pMySelf->closeStartingWindow();
    defence().setRemainTimes(reply.remaintimes());
    defence().setWaveId(reply.nextwave());
    defence().setSceneStatus(reply.scenestatus());
    defence().setVipResetTimes(reply.vipresettimes());
    defence().setResetCost(reply.vipresetcost());
    if (SceneManager::m_pMySelf) SceneManager::m_pMySelf->OnFinish();
    pushEvent(EventId::kShowTowerDefenceMain);
    Screen::get().GuideNext();
}

static void onEnter(const SC21804& reply) {
    defence().setGoldIngotCostTimes(reply.goldingotcosttimes());
    defence().setContribution(reply.wavedata().point());
    defence().setWaveId(reply.wavedata().wave());
    defence().setRandId(reply.wavedata().monstergrouptype());
    defence().ResetFighterData();
    defence().SyncHeroData(reply.battleformation().heros());
    defence().SyncBuildingData(reply.battlebuilding());
    defence().setEnterShowReward(reply.rewards());
    defence().setRewardPoint(reply.rewardpoint());
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    SetActiveProcedure(Procedure::TowerDefence);
    Screen::get().GuideNext();
}

static void takeNextWave(const PB_TDWaveData& wave) {
    defence().setWaveId(wave.wave());
    defence().setContribution(wave.point());
    if (wave.has_monstergrouptype()) defence().setRandId(wave.monstergrouptype());
}

static void onFinish(const SC21806& reply) {
    const SceneKinds kinds = {IScene::eSceneSubType_TowerDefence};
    if (IScene* scene = runningScene(kinds)) scene->ResetCampDieNumber();
    defence().setFinishReward({});
    defence().setRewardPoint(0);
    // A result that the server doesn't believe ends the wave as a lost one.
    bool isValid = reply.validateresulttype() == SC21806::success;
    bool isWon = isValid && reply.battleresulttype() == PB_BattleResultType::win;
    if (isValid) {
        localPlayer().LoadRewardsResultData(reply.rewardsresult());
        if (reply.has_nextwavedata()) takeNextWave(reply.nextwavedata());
        defence().setFighterDamageData(reply.statistics());
    }
    if (isWon) {
        if (!reply.has_nextwavedata()) defence().setWaveId(-1);
        defence().SyncBuildingData(reply.battlebuilding());
        defence().setFinishReward(reply.rewards());
        defence().setRewardPoint(reply.rewardpoint());
    }
    showBattleResult(kinds, isWon);
}

static void onHelp(const SC21808& reply) {
    defence().setContribution(reply.point());
    defence().setGoldIngotCostTimes(reply.goldingotcosttimes());
    localPlayer().UpdatePlayerProperty(reply.roleproperty());
    pushEvent(EventId::kTowerDefenceHelped, reply.spriteid());
}

static void onRanking(const SC21810& reply) {
    defence().setMyRank(reply.myrank());
    defence().LoadRankInfo(reply.rankdatas());
    pushEvent(EventId::kShowTowerDefencePage, 2);
    Screen::get().GuideNext();
}

static void onRaiseBuilding(const SC21812& reply) {
    defence().setContribution(reply.point());
    localPlayer().UpdatePlayerProperty(reply.roleproperty());
    defence().SyncBuildingData(reply.battlebuilding());
    pushEvent(EventId::kTowerDefenceBuildingRaised, reply.battlebuilding().sprite().spriteid());
}

static void onReset(const SC21814& reply) {
    defence().setRemainTimes(reply.remaintimes());
    defence().setVipResetTimes(reply.vipresettimes());
    defence().setResetCost(reply.vipresetcost());
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    pushEvent(EventId::kTowerDefenceTimesChanged);
}

static void onWaveReady(const SC21816&) {
    pushEvent(EventId::kTowerDefenceWaveReady);
}

const PacketFactoryTable kTowerDefenceReplies = {
    handledBy<onPanel>,   handledBy<onEnter>,         handledBy<onFinish>, handledBy<onHelp>,
    handledBy<onRanking>, handledBy<onRaiseBuilding>, handledBy<onReset>,  handledBy<onWaveReady>,
};
