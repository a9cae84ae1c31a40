/*
 * Runs the team boss activity from the server's replies: the match, the board of bosses, the fight
 * with its damage reports, the results and the rankings. State is gathered in teamBoss() and
 * announced by board or pop-up events. A granted fight fills in the boss and the bonuses, and its
 * result renews the board and the score. When a reply shows that the board is out of date, CS22203
 * asks for it again and onBoard takes the answer. Battle points, used or bought, lead back to the
 * waiting fight through goOnWithBattle.
 */
#include "engine/Actions.h"
#include "engine/Director.h"
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/TeamBoss.pb.h"
#include "state/TeamBossFightDataManager.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "systems/events/AdventureEvents.h"
#include "tables/ItemTables.h"

static const SceneKinds kBattle = {IScene::eSceneSubType_TeamBoss};

static void onMatch(const SC22202& reply) {
    arriveByLink();
    teamBoss().updateTeamBossFigthMatchBoard(reply.board());
    // Checked after the match data is stored, so that it is current even when the player is sent
    // to the lobby.
    if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kTeamBossClosed)) {
        SetActiveProcedure(Procedure::Lobby);
        return;
    }
    if (GetActiveProcedure() == Procedure::TeamBossFight) {
        // He stands at the board, and a match has ended or begun: there are other bosses now, or none.
        pushEvent(EventId::kTeamBossBoardChanged, int(TeamBossBoard::Bosses));
        send(CS22203());
        return;
    }
    // The flag tells a renewal from a first opening: the window is closed and shown again in the
    // one case, and the guide moves on in the other. It is cleared afterwards, so that the next
    // reply counts as an ordinary opening.
    if (teamBoss().getUpdateMatchBroad())
        pushEvent(EventId::kCloseTeamBoss);  // it opens anew
    else
        Screen::get().GuideNext();
    teamBoss().setUpdateMatchBroad(false);
    pushEvent(EventId::kShowTeamBoss);
}

static void onBoard(const SC22204& reply) {
    teamBoss().updateTeamBossFigthBossBoard(reply.board());
    // A player at the board only needs it redrawn; from elsewhere the change of procedure brings
    // him there. The data is stored first for both.
    if (GetActiveProcedure() == Procedure::TeamBossFight)
        pushEvent(EventId::kTeamBossBoardChanged, int(TeamBossBoard::Bosses));
    else
        SetActiveProcedure(Procedure::TeamBossFight);
}

static void onBoardBought(const SC22220& reply) {
    teamBoss().updateTeamBossFigthBossBoard(reply.board());
    localPlayer().UpdatePlayerProperty(reply.roleproperty());
    pushEvent(EventId::kTeamBossBoardChanged, int(TeamBossBoard::Bosses));
}

static void onFightGranted(const SC22206& reply) {
    teamBoss().m_nMonsterTemplateId = reply.monstertemplateid();
    teamBoss().m_llMonsterHp = reply.curhp();
    teamBoss().m_strMapData = reply.mapdata();
    // Emptied first, so that a hero who isn't in this reply keeps no bonus from an earlier fight.
    teamBoss().m_mapHeroPlus.clear();
    for (const PB_HeroPlus& hero : reply.heroplusdata())
        teamBoss().m_mapHeroPlus[hero.heroid()] = {hero.plus(), hero.fixplus()};
    // These two bonuses are kept once for the whole team and taken from the first hero. An empty
    // list gives a default message instead of reading an element that doesn't exist.
    const PB_HeroPlus first = reply.heroplusdata().empty() ? PB_HeroPlus() : reply.heroplusdata(0);
    teamBoss().m_nSerialHitPlus = first.serialhitplus();
    teamBoss().m_nBpPlus = first.bpplus();
    localPlayer().UpdatePlayerProperty(reply.roleproperty());
    pushEvent(EventId::kTeamBossFightGranted);
}

// The boss is gone or somebody else's: the board is out of date.
static void onFightRefused() {
    send(CS22203());
}

static void onDamageReported(const SC22208& reply) {
    // The reply may come after the battle scene has gone, or while another runs; then there is
    // nothing to change, and it is dropped.
    if (IScene* scene = runningScene(kBattle)) scene->changeMonsterHpValue(reply.curhp());
}

static void onDamageReportLost() {
    if (IScene* scene = runningScene(kBattle)) scene->onDamageReportLost();
}

// The result of a battle, fought or quick. Answers whether it counts.
template <class Reply>
static bool takeBattleResult(const Reply& reply) {
    // Reset before the early return, so that a cancelled battle can't show the score of the one
    // before. The board is renewed in either case. With battle point rewards of 50 and 20, only
    // the first counts and the score is 50.
    teamBoss().m_nBattleRewardScore = 0;
    teamBoss().updateTeamBossFigthBossBoard(reply.board());
    if (reply.battleresulttype() == boss_activity_cancel) return false;
    if (!reply.bprewards().empty()) teamBoss().m_nBattleRewardScore = reply.bprewards(0).amount();
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    teamBoss().updateTeamBossFightReachScoreReward(reply.reachscorenotify());
    return true;
}

static void onBattleResult(const SC22210& reply) {
    bool counts = takeBattleResult(reply);
    // The kill was noted during the battle, and it makes a victory only if the server lets the
    // result count. It is cleared after this use, so that it can't decide the next battle.
    showBattleResult(kBattle, counts && teamBoss().m_bBossKilled);
    teamBoss().m_bBossKilled = false;
    pushEvent(EventId::kTeamBossBoardChanged, int(TeamBossBoard::Bosses));
}

static void onResultRefused() {
    teamBoss().m_bBossKilled = false;
    teamBoss().m_nBattleRewardScore = 0;  // what is still there was for the battle before
    battleRefused();
}

static void onQuickBattle(const SC22426& reply) {
    // The answer isn't needed: the score page opens either way, and for a cancelled battle it
    // finds a score of 0.
    takeBattleResult(reply);
    teamBoss().m_bBossKilled = false;
    pushEvent(EventId::kShowTeamBossPopUp, int(TeamBossPage::BattleScore));
    pushEvent(EventId::kTeamBossBoardChanged, int(TeamBossBoard::Bosses));
}

// A pop-up that is still closing would take the new page with it, and the result as well.
static void showBossResult(int page) {
    // The result is copied when the lambda is made and put back just before the page opens. The
    // closing pop-up can therefore clear the shared one in the meantime without loss.
    auto show = [page, result = teamBoss().m_BossResult] {
        teamBoss().m_BossResult = result;
        pushEvent(EventId::kShowTeamBossPopUp, page, result.m_nMonsterTemplateId);
    };
    engine::Node* scene = engine::Director::get().getScene();
    // Only a visible pop-up makes the page wait. Without one, or without a scene to run the
    // action, it is shown at once.
    if (scene && Screen::get().IsWindowVisible("TeamBossFightPopWindow"))
        scene->runAction(engine::sequence({engine::delay(1), engine::call(show)}));
    else
        show();
}

static void onBossResult(const SC22212& reply) {
    teamBoss().updateTeamBossFightReachScoreReward(reply.reachscorenotify());
    // updatePopWindow runs first, as it yields the page, so the result copied in showBossResult is
    // the one left by this reply.
    showBossResult(teamBoss().updatePopWindow(reply));
    pushEvent(EventId::kTeamBossBoardChanged, int(TeamBossBoard::Bosses));
}

static void onTeam(const SC22214& reply) {
    teamBoss().updateTeamRankInfo(reply);
    pushEvent(EventId::kShowTeamBossPopUp, int(TeamBossPage::Team), teamBoss().m_nTeamInfoCamp);
}

static void onDamageRanking(const SC22216& reply) {
    teamBoss().updateTeamBossFightDpsRankInfo(reply);
    pushEvent(EventId::kTeamBossBoardChanged, int(TeamBossBoard::DamageRanking));
}

static void onScoreRanking(const SC22218& reply) {
    teamBoss().updateScoreRankInfo(reply);
    pushEvent(EventId::kShowTeamBossPopUp, int(TeamBossPage::ScoreRanking));
}

// The player lacked battle points for a boss, and now fights him if he has enough.
static void goOnWithBattle(bool isItemListOpen) {
    // With -1 no fight is waiting, so the points were gained for their own sake and the pop-up
    // just closes.
    if (teamBoss().m_nBattleId == -1) {
        pushEvent(EventId::kCloseTeamBossPop, 1);
        return;
    }
    // Both callers apply the new properties beforehand, so this compares the present points. If a
    // boss needs 3, a player with 2 is sent back to the items, and one with exactly 3 goes on.
    if (localPlayer().GetPlayerBP() < teamBoss().m_nSelectedBattlePoint) {
        pushEvent(EventId::kShowTeamBossPopUp, int(TeamBossPage::BattlePointItems));
        return;
    }
    if (isItemListOpen) pushEvent(EventId::kCloseTeamBossPop);
    teamBoss().AskForBattle();
    // The chosen cost doubles as a mark: the value kQuickBattle asks for a quick fight, which has
    // its own event, while other values close the pop-up.
    if (teamBoss().m_nSelectedBattlePoint == TeamBossFightDataManager::kQuickBattle)
        pushEvent(EventId::kTeamBossQuickFight);
    else
        pushEvent(EventId::kCloseTeamBossPop, 1);
}

static void onPointItemUsed(const SC22422& reply) {
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    if (reply.has_changeditem()) items().UpdateItemAmount(reply.changeditem());
    goOnWithBattle(true);
}

static void onPointsBought(const SC22424& reply) {
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    teamBoss().SetBuyBpTimes(reply.buybptimes());
    goOnWithBattle(false);
}

const PacketFactoryTable kTeamBossReplies = {
    handledBy<onMatch>,
    handledBy<onBoard>,
    handledBy<onFightGranted, onFightRefused>,
    handledBy<onDamageReported, onDamageReportLost>,
    handledBy<onBattleResult, onResultRefused>,
    handledBy<onBossResult>,
    handledBy<onTeam>,
    handledBy<onDamageRanking>,
    handledBy<onScoreRanking>,
    handledBy<onBoardBought>,
    handledBy<onPointItemUsed>,
    handledBy<onPointsBought>,
    handledBy<onQuickBattle>,
};
