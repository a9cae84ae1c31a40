#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/CloneBattle.pb.h"
#include "state/CloneBattleManager.h"
#include "state/Places.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/ItemTables.h"

static bool isInBattle() {
    return runningScene({IScene::eSceneSubType_CloneBattle}) != nullptr;
}

// After any refusal the panel tells how things stand. Who has left his team since it was polled only learns
// of it.
static void askForPanel() {
    const bool hasLeft = answersPoll() && !Screen::get().IsWindowVisible("CloneBattleTeamWindow");
    hasLeft ? poll(CS24201()) : send(CS24201());
}

static void showTeam() {
    pushEvent(EventId::kShowCloneBattleTeam);
    pushEvent(EventId::kCloseCloneBattleLobby);
}

static void showLobby(const google::protobuf::RepeatedField<int>& heroes) {
    clones().m_vecCandidateHero.assign(heroes.begin(), heroes.end());
    clones().m_bInTeam = false;
    localPlayer().getHeartUpdateTag().battleClone = true;
    if (isInBattle()) {
        comeBackTo(Place::CloneBattle);
        return;
    }
    pushEvent(EventId::kCloseCloneBattleTeam);
    pushEvent(EventId::kShowCloneBattleLobby);
}

static void onPanel(const SC24202& reply) {
    arriveByLink();
    clones().m_nStatus = reply.status();
    if (reply.status() == 1) showLobby(reply.bheroid());
    if (reply.status() == 2) {
        clones().InitPanelData(reply.clonepanel());
        if (VariableSystem::m_pMySelf->GetVariable(SettingKey::kCloneBattleSwept)) {
            pushEvent(EventId::kCloneTeamChanged);
            pushEvent(EventId::kCloseCloneWin);
            return;
        }
        if (isInBattle()) {
            comeBackTo(Place::CloneTeam);
        } else {
            pushEvent(EventId::kCloseCloneBattleLobby);
            pushEvent(EventId::kShowCloneBattleTeam);
        }
    }
    if (isInBattle()) SceneManager::m_pMySelf->OnFinish();
    pushEvent(EventId::kAllFunctionsTeamChanged);
    pushEvent(EventId::kChatTeamChanged);
    pushEvent(EventId::kCloseCloneWin);
}

// It is also asked for on the way out of a battle.
static void onPanelRefused() {
    battleRefused();
    pushEvent(EventId::kCloseCloneWin);
}

static void onTeamChange(const SC24204& reply) {
    if (reply.has_clonepanel()) clones().InitPanelData(reply.clonepanel());
    pushEvent(EventId::kCloneTeamChanged);
}

template <class Reply>
static void onTeamEntered(const Reply& reply) {
    clones().InitPanelData(reply.clonepanel());
    showTeam();
}

static void onInvitationTaken(const SC24210& reply) {
    onTeamEntered(reply);
    pushEvent(EventId::kChatTeamChanged);
}

static void onTeamLeft(const SC24212& reply) {
    clones().m_nStatus = reply.status();
    if (reply.status() == 1) {
        clones().m_vecCandidateHero.assign(reply.bheroid().begin(), reply.bheroid().end());
        clones().m_bInTeam = false;
        if (!reply.bheroid().empty()) localPlayer().getHeartUpdateTag().battleClone = true;
        pushEvent(EventId::kShowCloneBattleLobby);
    }
    pushEvent(EventId::kCloseCloneBattleTeam);
}

static void onHeroChosen(const SC24214& reply) {
    clones().InitPanelData(reply.clonepanel());
    pushEvent(EventId::kCloneTeamChanged, 1);
}

static void onBattle(const SC24216& reply) {
    clones().setHeroData(toArenaHeroes(reply.cloneheros()));
    clones().setEnemyHeroData(toArenaHero(reply.cloneboss()));
    SetActiveProcedure(Procedure::CloneBattle);
}

static void onBattleResult(const SC24218& reply) {
    clones().m_nOpenBoxCost = reply.openboxcost();
    showBattleResult({IScene::eSceneSubType_CloneBattle}, reply.issucceed());
    if (reply.has_deleteditem()) items().UpdateItemAmount(reply.deleteditem());
}

static void onBox(const SC24220& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    clones().m_vecBoxReward = toGoods(reply.rewards());
    pushEvent(EventId::kCloneBoxOpened);
}

static void onAuto(const SC24222& reply) {
    clones().m_bAuto = reply.isauto();
    pushEvent(EventId::kCloneTeamChanged);
}

static void onInvite(const SC24224& reply) {
    if (reply.isok()) showTip(457);
}

static void onSweep(const SC24226& reply) {
    clones().m_nOpenBoxCost = reply.openboxcost();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kCloneBattleSwept, true);
    pushEvent(EventId::kShowCloneWin);
}

const PacketFactoryTable kCloneBattleReplies = {
    handledBy<onPanel, onPanelRefused>,
    handledBy<onTeamChange, askForPanel>,
    handledBy<onTeamEntered<SC24206>, askForPanel>,
    handledBy<onTeamEntered<SC24208>, askForPanel>,
    handledBy<onInvitationTaken>,
    handledBy<onTeamLeft>,
    handledBy<onHeroChosen, askForPanel>,
    handledBy<onBattle, askForPanel>,
    handledBy<onBattleResult, battleRefused>,
    handledBy<onBox>,
    handledBy<onAuto, askForPanel>,
    handledBy<onInvite, askForPanel>,
    handledBy<onSweep>,
};
