/*
 * Lets the player's side walk along the beach up to the line where the battle is asked for. The
 * fight state begins on entering, and from then on the referee checks the fighters' positions in
 * each tick. A request is out while m_bEntrySent is set; m_bEnteringBattle, kept in the shared
 * state of the world boss, shows whether it still stands.
 */
#include "logic/scenes/WorldBossScene.h"

#include "engine/Log.h"
#include "logic/frame/ObjectManager.h"
#include "messages/WorldBoss.pb.h"
#include "state/WorldBossSceneDataManager.h"
#include "systems/EventSystem.h"
#include "systems/Requests.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/WorldBossEvents.h"
#include "tables/ModeTables.h"

SceneLogic* WorldBossScene::AddSceneLogic() {
    return new WorldBossLogic(this);
}

void WorldBossScene::OnEnter() {
    ModeScene::OnEnter();
    EventSystem::m_pMySelf->PushEvent(EventId::kShowWorldBossMain);
    EventSystem::m_pMySelf->PushEvent(EventId::kWorldBossArrived);
    FightBegin();
}

WorldBossLogic::WorldBossLogic(BaseScene* scene) : SceneLogic(scene) {
    const WorldBossRobotData* rules = TDataManager<WorldBossRobotData>::m_pMySelf->GetDataByID(0);
    // Both lines are needed; with fewer than two, the fixed positions stand in for them.
    if (!rules || rules->m_vecLine.size() < 2) {
        constexpr float kBarrier = 640, kEntry = 980;
        engine::log("WorldBossLogic: the table world_boss_robot_rule has no lines");
        m_fBarrierX = kBarrier;
        m_fEntryX = kEntry;
        return;
    }
    m_fBarrierX = float(rules->m_vecLine[0]);
    m_fEntryX = float(rules->m_vecLine[1]);
}

void WorldBossLogic::Tick(float dt) {
    SceneLogic::Tick(dt);
    // An answer that let the player in would have ended this scene: he has been refused, and steps back.
    const bool isRefused = m_bEntrySent && !worldBoss().m_bEnteringBattle;
    // Lowered before the loop, or hold would put everybody back on the entry line right after the
    // step to the barrier.
    if (isRefused) m_bEntrySent = false;
    for (const engine::Ref<IObject>& object : objects().GetObjectList()) {
        auto* fighter = dynamic_cast<FighterObject*>(object.get());
        if (!fighter) continue;
        if (isRefused) fighter->setPositionX(m_fBarrierX);
        hold(*fighter);
    }
}

void WorldBossLogic::hold(FighterObject& fighter) {
    constexpr float kOffTheBeach = 2000;
    const float x = fighter.getPositionX();
    if (x > kOffTheBeach) return;
    if (!worldBoss().isFightOpen() && x >= m_fBarrierX) fighter.setPositionX(m_fBarrierX);
    if (!m_bEntrySent && x >= m_fEntryX) {
        fighter.setPositionX(m_fEntryX);
        sendMessage();
    } else if (fighter.IsInGhostState() && x > m_fBarrierX) {
        fighter.setPositionX(m_fBarrierX);
    }
    // While the answer is awaited, whoever gets this far is kept on the entry line.
    if (m_bEntrySent) fighter.setPositionX(m_fEntryX);
}

void WorldBossLogic::sendMessage() {
    if (!worldBoss().isFightOpen() || worldBoss().m_llBossHp <= 0) return;
    // Both flags go up together. With m_bEntrySent alone, the next Tick would take the request for
    // refused.
    m_bEntrySent = true;
    worldBoss().m_bEnteringBattle = true;
    send(CS23615());
}
