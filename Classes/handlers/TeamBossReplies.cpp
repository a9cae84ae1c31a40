#include "engine/Actions.h"
#include "engine/Director.h"
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "state/TeamBossFightDataManager.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "tables/ItemTables.h"

// Pages of the team boss's pop-up, beside those for a boss's end.
enum PopUpPage { kBattleScore = 1, kScoreRanking = 7, kTeam = 8, kBattlePointItems = 13 };

// What has changed on the board.
enum BoardChange { kRankingOnly = 0, kMonsters = 1 };

static const SceneKinds kBattle = {IScene::eSceneSubType_TeamBoss};
static constexpr int kQuickBattlePoints = 4;

static TeamBossFightDataManager& fights() {
    return *TeamBossFightDataManager::m_pMySelf;
}

static void onMatch(const SC22202& reply) {
    LinkToSystem::m_pMySelf->closeStartingWindow({LinkToSystem::kLinkWindow, LinkToSystem::kDayMissions,
                                                  LinkToSystem::kMarketActivity, LinkToSystem::kItemBag});
    fights().updateTeamBossFigthMatchBoard(reply.board());
    if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kTeamBossClosed)) {
        SetActiveProcedure(Procedure::Lobby);
        return;
    }
    if (fights().getUpdateMatchBroad())
        pushEvent(EventId::kCloseTeamBoss);  // it opens anew
    else
        Screen::get().GuideNext();
    fights().setUpdateMatchBroad(false);
    pushEvent(EventId::kShowTeamBoss);
}

static void onBoard(const SC22204& reply) {
    fights().updateTeamBossFigthBossBoard(reply.board());
    if (GetActiveProcedure() == Procedure::TeamBossFight)
        pushEvent(EventId::kTeamBossBoardChanged, int(kMonsters));
    else
        SetActiveProcedure(Procedure::TeamBossFight);
}

static void onBoardBought(const SC22220& reply) {
    fights().updateTeamBossFigthBossBoard(reply.board());
    localPlayer().UpdatePlayerProperty(reply.roleproperty());
    pushEvent(EventId::kTeamBossBoardChanged, int(kMonsters));
}

static void onFightGranted(const SC22206& reply) {
    fights().m_nMonsterTemplateId = reply.monstertemplateid();
    fights().m_llMonsterHp = reply.curhp();
    fights().m_strMapData = reply.mapdata();
    fights().m_mapHeroPlus.clear();
    for (const PB_HeroPlus& hero : reply.heroplusdata())
        fights().m_mapHeroPlus[hero.heroid()] = {hero.plus(), hero.fixplus(), hero.serialhitplus(),
                                                 hero.bpplus()};
    localPlayer().UpdatePlayerProperty(reply.roleproperty());
    pushEvent(EventId::kTeamBossFightGranted);
}

// The boss is gone or somebody else's: the board is out of date.
static void onFightRefused() {
    send(CS22203());
}

static void onDamageReported(const SC22208& reply) {
    if (IScene* scene = runningScene(kBattle)) scene->changeMonsterHpValue(reply.curhp());
}

static void onDamageReportLost() {
    if (IScene* scene = runningScene(kBattle)) scene->onDamageReportLost();
}

// The result of a battle, fought or quick. Answers whether it counts.
template <class Reply>
static bool takeBattleResult(const Reply& reply) {
    fights().m_nBattleRewardScore = 0;
    fights().updateTeamBossFigthBossBoard(reply.board());
    if (reply.battleresulttype() == boss_activity_cancel) return false;
    if (!reply.bprewards().empty()) fights().m_nBattleRewardScore = reply.bprewards(0).amount();
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    fights().updateTeamBossFightReachScoreReward(reply.reachscorenotify());
    return true;
}

static void onBattleResult(const SC22210& reply) {
    bool counts = takeBattleResult(reply);
    showBattleResult(kBattle, counts && fights().m_bBossKilled);
    fights().m_bBossKilled = false;
    pushEvent(EventId::kTeamBossBoardChanged, int(kMonsters));
}

static void onQuickBattle(const SC22426& reply) {
    takeBattleResult(reply);
    fights().m_bBossKilled = false;
    pushEvent(EventId::kShowTeamBossPopUp, int(kBattleScore));
    pushEvent(EventId::kTeamBossBoardChanged, int(kMonsters));
}

// A pop-up that is still closing would take the new page with it, and the result as well.
static void showBossResult(int page) {
    auto show = [page, result = fights().m_BossResult] {
        fights().m_BossResult = result;
        pushEvent(EventId::kShowTeamBossPopUp, page, result.m_nMonsterTemplateId);
    };
    engine::Node* scene = engine::Director::get().getScene();
    if (scene && Screen::get().IsWindowVisible("TeamBossFightPopWindow"))
        scene->runAction(engine::sequence({engine::delay(1), engine::call(show)}));
    else
        show();
}

static void onBossResult(const SC22212& reply) {
    fights().updateTeamBossFightReachScoreReward(reply.reachscorenotify());
    showBossResult(fights().updatePopWindow(reply));
    pushEvent(EventId::kTeamBossBoardChanged, int(kMonsters));
}

static void onTeam(const SC22214& reply) {
    fights().updateTeamRankInfo(reply);
    pushEvent(EventId::kShowTeamBossPopUp, int(kTeam), fights().m_nTeamInfoCamp);
}

static void onDamageRanking(const SC22216& reply) {
    fights().updateTeamBossFightDpsRankInfo(reply);
    pushEvent(EventId::kTeamBossBoardChanged, int(kRankingOnly));
}

static void onScoreRanking(const SC22218& reply) {
    fights().updateScoreRankInfo(reply);
    pushEvent(EventId::kShowTeamBossPopUp, int(kScoreRanking));
}

// The player lacked battle points for a boss, and now fights him if he has enough.
static void goOnWithBattle(bool isItemListOpen) {
    if (fights().m_nBattleId == -1) {
        pushEvent(EventId::kCloseTeamBossPop, 1);
        return;
    }
    if (localPlayer().GetPlayerBP() < fights().m_nSelectedBattlePoint) {
        pushEvent(EventId::kShowTeamBossPopUp, int(kBattlePointItems));
        return;
    }
    if (isItemListOpen) pushEvent(EventId::kCloseTeamBossPop);
    if (fights().m_nSelectedBattlePoint == kQuickBattlePoints) {
        CS22425 quickBattle;
        quickBattle.set_battleid(fights().m_nBattleId);
        send(quickBattle);
        pushEvent(EventId::kTeamBossQuickFight);
        return;
    }
    CS22205 battle;
    battle.set_battleid(fights().m_nBattleId);
    battle.set_bp(fights().m_nSelectedBattlePoint);
    send(battle);
    pushEvent(EventId::kCloseTeamBossPop, 1);
}

static void onPointItemUsed(const SC22422& reply) {
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    if (reply.has_changeditem()) ItemDataManager::m_pMySelf->UpdateItemAmount(reply.changeditem());
    goOnWithBattle(true);
}

static void onPointsBought(const SC22424& reply) {
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    fights().SetBuyBpTimes(reply.buybptimes());
    goOnWithBattle(false);
}

const PacketFactoryTable kTeamBossReplies = {
    handledBy<onMatch>,
    handledBy<onBoard>,
    handledBy<onFightGranted, onFightRefused>,
    handledBy<onDamageReported, onDamageReportLost>,
    handledBy<onBattleResult>,
    handledBy<onBossResult>,
    handledBy<onTeam>,
    handledBy<onDamageRanking>,
    handledBy<onScoreRanking>,
    handledBy<onBoardBought>,
    handledBy<onPointItemUsed>,
    handledBy<onPointsBought>,
    handledBy<onQuickBattle>,
};
