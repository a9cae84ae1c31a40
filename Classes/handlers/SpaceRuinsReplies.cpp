/*
 * Carries an expedition through the ruins from the server's replies: the panel, the battle and its
 * result, the chest and the sweep. The state lives in ruins(), with the formation in formations(),
 * and it is filled before the procedure changes or an event is pushed. onBattle prepares the
 * enemies and starts the fight, onBattleResult takes in its outcome, and onSwept and onSweepEnd
 * replace the section's progress after a sweep.
 */
#include "handlers/Modules.h"
#include "handlers/Replies.h"
#include "messages/SpaceRuins.pb.h"
#include "state/FormationManager.h"
#include "state/RewardShowDataManager.h"
#include "state/SpaceRuinsDataManager.h"
#include "systems/Procedures.h"
#include "systems/SettingKeys.h"
#include "systems/VariableSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"

static void onPanel(const SC23402& reply) {
    ruins().setOpenexpeditionpanelmode(reply.openexpeditionpanelmode());
    ruins().updateSessionInfo(reply.sectioninfo());
    // Must come after updateSessionInfo, which would otherwise bring the old sweep back. An
    // ordinary opening keeps it.
    formations().InitFormation(reply.expeditionformation());
    // Servers may still name how far he ran the last time.
    if (reply.openexpeditionpanelmode() != open_panel_nomal) ruins().forgetSweep();
    // An ordinary opening changes the procedure, while a reset or a new stage only sends events to
    // the window that is already there. With a mode not listed here the data is still updated, but
    // nothing is announced.
    switch (reply.openexpeditionpanelmode()) {
        case open_panel_nomal:
            SetActiveProcedure(Procedure::SpaceRuins);
            break;
        case open_panel_reset_stage:
            pushEvent(EventId::kSpaceRuinsChanged);
            pushEvent(EventId::kSpaceRuinsReset);
            break;
        case open_panel_new_stage:
            pushEvent(EventId::kSpaceRuinsNextStage);
            break;
    }
}

static void onBattle(const SC23404& reply) {
    ruins().forgetSweep();
    // The enemies must be in place before the procedure changes, as the battle takes them from
    // there.
    ruins().setEnemyHeroData(toArenaHeroes(reply.arenaheros()));
    SetActiveProcedure(Procedure::SpaceRuinsBattle);
}

static void onBattleResult(const SC23406& reply) {
    // Accepted and won are separate. An accepted defeat still updates the stage, the heroes' state
    // and the formation, since losses count. A result that isn't accepted changes none of them and
    // is shown as lost, whatever battleresulttype says.
    bool isAccepted = reply.validateresulttype() == SC23406::success;
    bool isWon = isAccepted && reply.battleresulttype() == win;
    if (isAccepted) {
        ruins().setStageState(reply.stagestatus());
        ruins().updateSelfHeroData(reply.changedherostatuses());
        if (reply.has_changedformation()) formations().UpdateFormation(reply.changedformation());
    }
    if (isWon)
        VariableSystem::m_pMySelf->SetVariable(SettingKey::Kind::Memory, SettingKey::kSpaceRuinsBeatenSection,
                                               localPlayer().GetPlayerId_String().c_str(), true);
    showBattleResult({IScene::eSceneSubType_SpaceRuins}, isWon);
}

// The window shows the rewards itself.
static void onChestOpened(const SC23408& reply) {
    RewardShowDataManager::m_pMySelf->setRewardShowData(reply.rewards());
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    ruins().setShowRewardData(toGoods(reply.rewards()));
    ruins().setStageState(reply.stagestatus());
    ruins().setFreeOpenTimes(reply.remainfreeopenchesttimes());
    ruins().setAdvOpenTimes(reply.remainadvopenchesttimes());
    ruins().setAdvOpenCost(reply.advopenchestcost());
    pushEvent(EventId::kSpaceRuinsChestOpened);
}

// One body for two packets that name their fields alike. The section and the rewards are stored
// before the events, because kShowSweep carries no data of its own.
template <class Reply>
static void onSwept(const Reply& reply) {
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    ruins().updateSessionInfo(reply.sectioninfo());
    ruins().setShowSweepRewardData(reply.sweeprewards());
    pushEvent(EventId::kSpaceRuinsChanged);
    pushEvent(EventId::kShowSweep);
}

static void onSweepEnd(const SC23420& reply) {
    ruins().updateSessionInfo(reply.sectioninfo());
    pushEvent(EventId::kSpaceRuinsChanged);
}

const PacketFactoryTable kSpaceRuinsReplies = {
    handledBy<onPanel>,       handledBy<onBattle>,         handledBy<onBattleResult, battleRefused>,
    handledBy<onChestOpened>, handledBy<onSwept<SC23414>>, handledBy<onSwept<SC23418>>,
    handledBy<onSweepEnd>,
};
