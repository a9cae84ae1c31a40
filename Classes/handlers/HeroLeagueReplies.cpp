/*
 * Applies the replies of the hero league: its menu, the player's matches, guesses, champions,
 * line-ups and the exchange. Data goes into league() and the managers for line-ups, spars and
 * rewards, and events carrying a page number tell the menu or pop-up what to show. The lobby and
 * battle replies also switch the procedure, after their data is stored. League equipment and spars
 * are kept apart by formation type, which is therefore passed along with each change.
 */
#include "handlers/Modules.h"
#include "handlers/OneKeyDispatch.h"
#include "messages/HeroLeague.pb.h"
#include "state/FormationManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/HeroSparDataManager.h"
#include "state/RewardShowDataManager.h"
#include "systems/LoggerSystem.h"
#include "systems/Procedures.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/SocialEvents.h"
#include "tables/ItemTables.h"

// Pages of the league's menu, and of its pop-up.
enum MenuPage { kLobby = 1, kSchedule = 2, kLastChampions = 3 };
// The values travel as plain integers in the events, so they have to agree with the pages the
// listeners know. They aren't consecutive and must not be renumbered.
enum PopUpPage { kFinalist = 1, kFormations = 2, kExchange = 6 };

static void onLobby(const SC24402& reply) {
    league().updateLobbyData(reply);
    // Inside the league only the menu page changes. Coming from elsewhere, the guide moves on and
    // the procedure is entered, with the lobby data already stored.
    if (GetActiveProcedure() == Procedure::HeroLeague) {
        pushEvent(EventId::kLeagueMenuChanged, int(kLobby));
        return;
    }
    Screen::get().GuideNext();
    SetActiveProcedure(Procedure::HeroLeague);
}

// The player's matches

static void onSchedule(const SC24404& reply) {
    league().updaetParticipatorData(reply.participatorpanel());
    pushEvent(EventId::kLeagueMenuChanged, int(kSchedule));
    pushEvent(EventId::kLeagueScheduleChanged);
    // Going to the schedule also closes the windows for equipment and line-up; signing up leaves
    // them alone.
    pushEvent(EventId::kCloseLeagueEquipSpar);
    pushEvent(EventId::kCloseLeagueFormation);
}

static void onSignUp(const SC24406& reply) {
    league().updaetParticipatorData(reply.participatorpanel());
    // The league player is optional; without one, the stored one is kept.
    if (reply.has_leagueplayer()) league().updateLeaguePlayer(reply.leagueplayer());
    pushEvent(EventId::kLeagueMenuChanged, int(kSchedule));
    pushEvent(EventId::kLeagueScheduleChanged);
}

static void onBattle(const SC24414& reply) {
    // The fight needs the enemy's heroes, so they are set before the procedure starts.
    league().setEnemyHeroData(toArenaHeroes(reply.opponentarenaheroes()));
    SetActiveProcedure(Procedure::HeroLeagueFight);
}

static void onBattleResult(const SC24416& reply) {
    // The page names the opponent of this battle: the panel may bring the next one.
    showBattleResult({IScene::eSceneSubType_HeroLeague}, reply.isvictory());
    league().m_bLastBattleWon = reply.isvictory();
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    league().updaetParticipatorData(reply.participatorpanel());
    // A reply without rewards leaves the list as it was.
    if (!reply.rewards().empty()) league().m_vecBattleReward = toGoods(reply.rewards());
}

// Others

static void onGuesses(const SC24408& reply) {
    league().updateLeagueGuessData(reply.guessingpanel());
    pushEvent(EventId::kShowLeagueGuess);
}

static void onGuess(const SC24410& reply) {
    // The properties changed by the guess are applied first. The window is already open here, so
    // it is told to redraw, whereas onGuesses opens it.
    localPlayer().UpdatePlayerProperty(reply.changedproperties());
    league().updateLeagueGuessData(reply.guessingpanel());
    pushEvent(EventId::kLeagueGuessChanged);
}

static void onLastChampions(const SC24412& reply) {
    league().setLast4To1GroupData(reply);
    // With no champions the menu gets its event without a page, and the champions' window isn't
    // opened.
    if (reply.lasttop4().empty()) {
        showTip(502);  // there are none yet
        pushEvent(EventId::kLeagueMenuChanged);
        return;
    }
    pushEvent(EventId::kShowLeagueChampions);
    pushEvent(EventId::kLeagueMenuChanged, int(kLastChampions));
}

static void onParticipator(const SC24418& reply) {
    league().updateFormationInfo(reply.participatorinfo());
    pushEvent(EventId::kShowLeaguePopUp, int(kFormations));
}

static void onFinalist(const SC24432& reply) {
    league().updateFinalDetail(reply.matchdetail());
    pushEvent(EventId::kShowLeaguePopUp, int(kFinalist));
}

// Line-ups

static void onChangeFormation(const SC24420& reply) {
    FormationManager& formations = *FormationManager::m_pMySelf;
    const PB_LeagueFormationOperateResult& result = reply.opresult();
    const bool isOneKey = reply.optype() == PB_FormationOperation::one_key_dispatch;
    formations.UpdateFormation(result, isOneKey);
    // A change in one line-up can affect another, which then comes as a second result. It is
    // applied without the one-key flag and before the event, so listeners see both line-ups up to
    // date.
    if (reply.has_effectotherresult()) formations.UpdateFormation(reply.effectotherresult());
    if (isOneKey)
        onOneKeyDispatch(result, EventId::kLeagueFormationOneKey);
    else
        pushEvent(EventId::kLeagueFormationMoved);
}

static void onWear(const SC24422& reply) {
    long long heroId = reply.heroid();
    for (const PB_HeroProperty& property : reply.heroproperties())
        league().UpdateHeroProp(heroId, property, reply.formationtype());
    // As with ordinary equipment, release comes before binding, so a piece in both lists ends up
    // worn. Here the formation type says in which line-up it changes.
    for (long long equipId : reply.tookoffequipments()) {
        league().releaseEquipId_HeroLeague(equipId, reply.formationtype());
        LoggerSystem::LogWaring("%lld undress eqiup:%lld\n", heroId, equipId);
    }
    if (!reply.tookoffequipments().empty()) pushEvent(EventId::kLeagueEquipmentTakenOff);
    for (long long equipId : reply.addedequipments()) {
        league().bindEquipId_HeroLeague(heroId, equipId, reply.formationtype());
        LoggerSystem::LogWaring("%llddress eqiup:%lld\n", heroId, equipId);
    }
    if (!reply.addedequipments().empty()) league().setDressEquips_HeroLeague(idsOf(reply.addedequipments()));
    pushEvent(EventId::kLeagueEquipmentChanged);
    // A reply that only takes pieces off ends here, after the general redraw; the effect and the
    // guide step belong to putting on.
    if (reply.addedequipments().empty()) return;
    pushEvent(EventId::kLeagueEquipmentPutOnShow);
    Screen::get().GuideNext();
}

static void onWearSpar(const SC24424& reply) {
    HeroSparDataManager& spars = *HeroSparDataManager::m_pMySelf;
    for (const PB_HeroProperty& property : reply.heroproperties())
        league().UpdateHeroProp(reply.heroid(), property, reply.formationtype());
    bool isWorn = reply.optype() == PB_SparOperation::wear_spar;
    // After a pure taking off no slot is chosen any more, hence -1, set before the events below.
    // When a spar is replaced by another, the slot is kept, because the new one goes into it.
    if (!isWorn && !reply.tookoffspars().empty()) spars.SetWearSlot(-1);
    for (int64_t sparId : reply.tookoffspars()) {
        // An unknown spar is skipped, but its event is still sent.
        if (LeagueHeroSparData* spar = spars.GetLeagueSpar(sparId)) spar->TakeoffSpar(reply.formationtype());
        pushEvent(EventId::kSparTakenOff);
    }
    if (isWorn) {
        // The position is both stored with the hero's id in the spar and sent with the event, so
        // that the window can show the effect at the right slot.
        int position = reply.addedspar().herosparposition();
        if (LeagueHeroSparData* spar = spars.GetLeagueSpar(reply.addedspar().sparid()))
            spar->EquipSpar(reply.formationtype(), {reply.heroid(), position});
        pushEvent(EventId::kSparWorn, position);
    }
    pushEvent(EventId::kSparsChanged);
}

// Nothing in the reply is stored; the window only has to learn that the choice was accepted.
// onChooseSkillsFailed is its counterpart for a refusal.
static void onChooseSkills(const SC24426&) {
    pushEvent(EventId::kBattleSkillsSaved);
}

static void onChooseSkillsFailed() {
    pushEvent(EventId::kBattleSkillsRefused);
}

// Exchange

static void onExchanges(const SC24428& reply) {
    league().updateLeagueExchangeData(reply.exchangelist());
    pushEvent(EventId::kShowLeaguePopUp, int(kExchange));
}

static void onExchange(const SC24430& reply) {
    // The rewards go three ways: into the data for the reward display, into the player's holdings
    // through the rewards result, and onto the screen.
    RewardShowDataManager::m_pMySelf->setRewardShowData(reply.rewards());
    items().UpdateItemAmount(reply.deleteditem());
    localPlayer().LoadRewardsResultData(reply.rewardsresult());
    Screen::get().ShowGain({toGoods(reply.rewards())});
    // Each item given away is reported by its template id, before the pop-up is told to redraw.
    for (const PB_Item& item : reply.deleteditem())
        league().addExchangeItem(item.templateid());
    pushEvent(EventId::kLeaguePopUpChanged, int(kExchange));
}

// Just two entries name a handler for refusal: the battle result, so that the player isn't left in
// the battle, and the choice of skills, so that its window hears of it.
const PacketFactoryTable kHeroLeagueReplies = {
    handledBy<onLobby>,
    handledBy<onSchedule>,
    handledBy<onSignUp>,
    handledBy<onGuesses>,
    handledBy<onGuess>,
    handledBy<onLastChampions>,
    handledBy<onBattle>,
    handledBy<onBattleResult, battleRefused>,
    handledBy<onParticipator>,
    handledBy<onChangeFormation>,
    handledBy<onWear>,
    handledBy<onWearSpar>,
    handledBy<onChooseSkills, onChooseSkillsFailed>,
    handledBy<onExchanges>,
    handledBy<onExchange>,
    handledBy<onFinalist>,
};
