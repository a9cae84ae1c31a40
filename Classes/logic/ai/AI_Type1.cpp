/*
 * Leads a monster from one point to the next. Tick counts the frames of the fight, then those of
 * the flight, and calls EscapeFinish when the flight has lasted long enough. That switches the
 * state machine off, and after a delay SetNewPosition places the monster and switches it on again.
 */
#include "logic/ai/AI_Type1.h"

#include "engine/Actions.h"
#include "logic/ai/BaseMoveController.h"
#include "logic/ai/MonsterStateMachine.h"
#include "logic/frame/BaseScene.h"
#include "logic/skills/SkillManager.h"
#include "systems/TimeSystem.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"

void AI_Type1::Tick() {
    const bool isVanishing = !m_pMachine->GetActiveState();
    // This check also keeps m_nEscapeIndex within the points when SetNewPosition reads the next
    // one.
    if (isVanishing || m_nEscapeIndex >= m_config.m_vecPoint.size()) return;
    if (!m_pMachine->IsInFightState()) {  // it has calmed down, perhaps on the flight
        m_nFightFrames = m_nEscapeFrames = 0;
        m_bReadyEscape = false;
        return;
    }
    const float frameRate = float(TimeSystem::GetFPS());
    // Seconds are turned into frames: at 30 frames a second a value of 4 is reached on tick 120.
    if (float(++m_nFightFrames) < m_config.m_fValue3 * frameRate) return;
    m_bReadyEscape = true;
    // The flight's time stands still during a cast, so the cast isn't cut short.
    if (m_pAIHolder->GetFighterState() == FighterObject::eFighterState_Cast) return;
    if (float(++m_nEscapeFrames) >= m_config.m_fValue1 * frameRate) EscapeFinish();
}

void AI_Type1::Escape() {
    if (m_nEscapeFrames < 1 || !m_pAIHolder->m_bCanMove) return;
    int direction = BaseMoveController::eDirecton_Right;
    m_pAIHolder->PushCommand(FighterObject::eCommand_Move, &direction);
    startRunning(m_pAIHolder->GetAnimationName(AvatarData::Move));
}

void AI_Type1::EscapeFinish() {
    // The counters are left as they are, so Tick tries again in the next frame of the fight.
    if (!m_pAIHolder->m_bCanMove) return;
    m_pAIHolder->SetHpEnergyChangeState(false);
    m_pAIHolder->PlayStand();
    m_pMachine->SetActiveState(false);
    m_nFightFrames = m_nEscapeFrames = 0;

    BaseScene* scene = m_pAIHolder->GetScene();
    if (engine::Node* cloud = scene ? CreateEffectFromCache(int(m_config.m_fValue2)) : nullptr) {
        cloud->setPosition(m_pAIHolder->getPosition());
        cloud->setScale(m_pAIHolder->m_Prop.m_fEffectScale);
        scene->AddObject(cloud, m_pAIHolder->getLocalZ() + 1);
    }
    m_pAIHolder->runAction(
        engine::sequence({engine::delay(0.5f), engine::call([this] { SetNewPosition(); })}));
}

void AI_Type1::SetNewPosition() {
    // He may have died during the delay; then no point is used up and the machine stays off.
    if (m_pAIHolder->IsDead()) return;
    const engine::Vec2 place = m_config.m_vecPoint[m_nEscapeIndex++];
    m_pAIHolder->setPosition(place);
    // The new place becomes his post too, or BackToBornPoint would lead him to the old one.
    m_pAIHolder->m_Prop.m_InitPos = place;
    m_pAIHolder->SetFighterFace(FighterObject::eFighterFace_Left);
    m_pAIHolder->SetFighterState(FighterObject::eFighterState_Stand);
    m_pAIHolder->SetHpEnergyChangeState(true);
    m_pMachine->SetIsInFightState(false);
    m_pMachine->SetActiveState(true);
    m_bReadyEscape = false;
}
