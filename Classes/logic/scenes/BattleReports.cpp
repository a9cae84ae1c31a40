/*
 * Turns the outcome of a battle into the protobuf request of its mode and passes it on. Final
 * results go through send, the running damage of team boss and world boss through sendQuietly. A
 * signed request is signed after its last field is set and right before it goes out, so a new
 * field belongs above signBattleReport. Arena, space ruins and hero league sign victories only,
 * the boss reports every time. Damage is counted in 64 bits and narrowed by whole just as it
 * enters a request.
 */
#include "logic/scenes/BattleReports.h"

#include <algorithm>
#include <limits>

#include "logic/frame/ObjectManager.h"
#include "messages/Arena.pb.h"
#include "messages/Awakening.pb.h"
#include "messages/CloneBattle.pb.h"
#include "messages/Corps.pb.h"
#include "messages/HeroLeague.pb.h"
#include "messages/MirrorSpace.pb.h"
#include "messages/SpaceRuins.pb.h"
#include "messages/TeamBoss.pb.h"
#include "messages/WantedMissions.pb.h"
#include "messages/WorldBoss.pb.h"
#include "state/CorpsDungeonFightManager.h"
#include "state/FormationManager.h"
#include "state/HeroLeagueDataManager.h"
#include "state/TeamBossFightDataManager.h"
#include "state/WorldBossSceneDataManager.h"
#include "systems/BattleSign.h"
#include "systems/Requests.h"
#include "tables/MonsterTables.h"

// Some requests have less room for a number than the game.
static int whole(int64_t value) {
    // Three billion becomes 2147483647 here instead of wrapping round to a negative number.
    return int(std::min<int64_t>(value, std::numeric_limits<int>::max()));
}

void BattleReport::awakening(bool won) {
    CS22311 request;
    request.set_issucceed(won);
    send(request);
}

void BattleReport::wanted(bool won) {
    CS24107 request;
    request.set_issucceed(won);
    send(request);
}

void BattleReport::arena(bool won) {
    CS22417 request;
    request.set_issucceed(won);
    if (won) signBattleReport(request);
    send(request);
}

void BattleReport::mirrorSpace(bool won) {
    CS23507 request;
    request.set_battleresulttype(won ? win : failed);
    send(request);
}

void BattleReport::spaceRuins(bool won) {
    CS23405 request;
    request.set_battleresulttype(won ? win : failed);
    if (won) {
        // Goes by the formation and not by who is still on the field, so a fallen hero is listed
        // too: no living fighter is found for him, and he is reported with 0 hp and 0 energy.
        for (int64_t heroId : formations().GetFormationList(FormationType::SpaceRuins)) {
            const FighterObject* hero = objects().GetAliveFighterById(heroId);
            PB_ExpeditionHeroStatus& status = *request.add_formationherostatuses();
            status.set_heroid(heroId);
            status.set_hp(hero ? whole(hero->m_Prop.m_nHp) : 0);
            status.set_energy(hero ? hero->m_Prop.m_nEnergy : 0);
        }
        signBattleReport(request);
    }
    send(request);
}

void BattleReport::cloneBattle(bool won) {
    CS24217 request;
    request.set_issucceed(won);
    send(request);
}

void BattleReport::heroLeague(bool won) {
    CS24415 request;
    request.set_isvictory(won);
    int64_t damage = 0;
    const int formation = league().m_nCurrentFormation;
    // Without such a formation the damage stays 0 and the report still goes out. The sum is
    // narrowed only once, at the end: two heroes with 1.5 billion each give 3 billion here, which
    // an int could not hold.
    if (const auto* party = formations().GetFormationWithoutSort(formation))
        for (int64_t heroId : *party)
            damage += objects().GetFighterDamage(heroId);
    request.set_damagevalue(whole(damage));
    if (won) signBattleReport(request);
    send(request);
}

void BattleReport::teamBossDamage(int64_t damage) {
    CS22207 request;
    // The leading colons are needed: inside this namespace plain teamBoss would be the report
    // function below, not the accessor of the manager. The same goes for worldBoss.
    request.set_battleid(::teamBoss().m_nBattleId);
    request.set_dps(whole(damage));
    signBattleReport(request);
    sendQuietly(request);
}

void BattleReport::teamBoss(bool won, int64_t damage) {
    TeamBossFightDataManager& state = ::teamBoss();
    // The manager gets the outcome and the unclamped damage before the request leaves; only the
    // request gets the clamped number.
    state.m_bBossKilled = won;
    state.m_llSentDamage = damage;
    CS22209 request;
    request.set_battleid(state.m_nBattleId);
    request.set_dps(whole(damage));
    signBattleReport(request);
    send(request);
}

void BattleReport::worldBossDamage(int64_t damage) {
    ::worldBoss().m_llSentDamage = damage;
    CS23603 request;
    request.set_tobossdamage(whole(damage));
    signBattleReport(request);
    sendQuietly(request);
}

void BattleReport::worldBoss(bool won, int64_t damage) {
    WorldBossSceneDataManager& state = ::worldBoss();
    state.m_eResult = won ? WorldBossSceneDataManager::Won : WorldBossSceneDataManager::Lost;
    state.m_llSentDamage = damage;
    CS23605 request;
    request.set_tobossdamage(whole(damage));
    signBattleReport(request);
    send(request);
}

// More than the boss has in all can't be true, and counts for nothing.
void BattleReport::corpsDungeon(bool won, int64_t damage) {
    CorpsDungeonFightManager& state = corpsDungeonFight();
    state.m_nOutcome = won;
    const MonsterItemData* boss = TDataManager<MonsterItemData>::m_pMySelf->GetDataByID(state.m_nBossId);
    // A boss who isn't in the table can't be checked, so the damage then stands. With 1000 hp in
    // the table, 1000 is reported as it is and 1001 as 0; the report itself is sent either way.
    const bool isPossible = !boss || damage <= boss->m_llHp;
    CS22851 request;
    request.set_bossdamage(isPossible ? whole(damage) : 0);
    signBattleReport(request);
    send(request);
}
