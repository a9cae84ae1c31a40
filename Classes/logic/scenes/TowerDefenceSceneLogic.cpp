/*
 * Decides when a wave is over and reports how it went. The two conditions look at the living
 * objects; sendResult then collects a trace for each hero, the base and the buildings. The same
 * pass writes hit points and energy back into the records from which the scene sets up its
 * fighters.
 */
#include "logic/scenes/TowerDefenceSceneLogic.h"

#include <algorithm>
#include <limits>

#include "logic/frame/ObjectManager.h"
#include "logic/scenes/TowerDefenceScene.h"
#include "state/Places.h"
#include "messages/TowerDefence.pb.h"
#include "systems/BattleSign.h"
#include "systems/Requests.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "tables/TowerDefenceTables.h"

static bool stands(int64_t id) {
    return objects().GetAliveFighterById(id);
}

TowerDefenceSceneLogic::TowerDefenceSceneLogic(TowerDefenceScene& scene)
    : ModeSceneLogic(&scene), m_scene(scene) {}

bool TowerDefenceSceneLogic::winCondition() const {
    // Between two arrivals the field may be empty although the wave isn't beaten yet.
    return !m_scene.isWaveComing() && ModeSceneLogic::winCondition();
}

bool TowerDefenceSceneLogic::failedCondition() const {
    const std::vector<int64_t> heroes = m_scene.getParty();
    // An empty party counts as lost, since none_of is true for an empty list.
    return std::none_of(heroes.begin(), heroes.end(), stands) || !stands(TowerDefenceId::kBase);
}

void TowerDefenceSceneLogic::giveUp() {
    enter(Place::TowerDefence);
}

// Also notes it for the next wave.
static void report(int64_t id, PB_SpriteType type, PB_SpriteTrace& trace) {
    const ObjectManager& objects = *ObjectManager::m_pMySelf;
    const FighterObject* fighter = objects.GetAliveFighterById(id);
    trace.set_spritetype(type);
    trace.set_spriteid(id);
    trace.set_dps(objects.GetFighterDamage(id));
    trace.set_hurt(objects.GetFighterAfford(id));
    // Whoever isn't found among the living is reported with 0. The 64-bit hit points are capped at
    // the largest int, which the message field can hold.
    trace.set_hp(fighter ? int(std::min<int64_t>(fighter->m_Prop.m_nHp, std::numeric_limits<int>::max()))
                         : 0);
    trace.set_power(fighter && type == PB_SpriteType::hero ? fighter->m_Prop.m_nEnergy : 0);
    if (PB_Sprite* saved = towerDefence().GetFighterData(id)) {
        saved->set_hp(trace.hp());
        saved->set_power(trace.power());
    }
}

void TowerDefenceSceneLogic::sendResult(bool won) {
    CS21805 request;
    request.set_battleresulttype(won ? win : failed);
    request.set_dps(towerDefence().getTotalDamage());
    for (int64_t heroId : m_scene.getParty())
        report(heroId, PB_SpriteType::hero, *request.add_herotraces());
    report(TowerDefenceId::kBase, PB_SpriteType::building, *request.add_buildingtraces());
    for (int64_t id : TowerDefenceId::kBuildings)
        report(id, PB_SpriteType::building, *request.add_buildingtraces());
    // Frozen after the traces are read, so that the fighters still match what was reported.
    objects().SetCanPlayerHpEnergyChanged(false);
    // Signed last, when all the fields are filled in.
    signBattleReport(request);
    send(request);
}
