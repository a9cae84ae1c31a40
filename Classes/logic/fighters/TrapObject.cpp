/*
 * Builds a trap from a monster row and lets it strike through its own AI and state machine once it
 * has been armed. Attack commands are counted in OnAttackCommandHandler and held back until the
 * count reaches the number that Init worked out from the row's delay. States of movement are
 * refused, and its face can be changed only before it becomes active.
 */
#include "logic/fighters/TrapObject.h"

#include "logic/ai/TrapAI.h"
#include "logic/ai/TrapStateMachine.h"
#include "logic/fighters/MonsterRecord.h"
#include "logic/frame/BaseScene.h"
#include "logic/scenes/BattleModes.h"
#include "systems/TimeSystem.h"
#include "tables/MediaTables.h"
#include "ui/AnimationEx.h"

namespace {

// An id of -1 means that there is no effect; one that can't be created is passed over.
void addLastingEffect(engine::Node& parent, int effectId) {
    engine::Node* effect = effectId != -1 ? AnimationEx::CreateBuilderEffect(effectId) : nullptr;
    if (effect) parent.addChild(effect);
}

}  // namespace

TrapObject::TrapObject() {
    m_eObjectType = eObjectType_Trap;
    m_eFighterCamp = eFighterCamp_Enemy;
}

TrapObject::~TrapObject() = default;

bool TrapObject::Init(int monsterId, int64_t objectId) {
    const MonsterItemData* row = LoadFighterData(m_Prop, monsterId);
    if (!row || !FighterObject::Init(monsterId, objectId)) return false;
    // How hard it strikes is a matter of its skill alone.
    for (int property = eProp_MaxHp; property <= eProp_MoveSpeed; ++property)
        if (property != eProp_AttackSpeed) m_Prop.m_mapProp.erase(property);
    // The delay becomes a number of commands, cut to a whole one: 1.5 seconds at 30 frames a
    // second make 45.
    m_nArmingFrames = int(row->m_fFirstAttackDelay * float(TimeSystem::GetFPS()));
    CreateSkeletonAnimation(m_pBodySkeleton, m_Prop.m_nAvatarId, row->m_bSkeletonFlag);
    InitPassiveSkill(row->m_vecSkillId);
    m_pObjectAI = std::make_unique<TrapAI>();
    m_pObjectAI->SetAIHolder(this);
    m_pStateMachine = std::make_unique<TrapStateMachine>(*m_pObjectAI);
    m_pStateMachine->SetSource(this);
    SetFighterFace(eFighterFace_Left);
    setLocalZ(0);
    SetScene(currentBattle());
    // Without a row for its looks the trap still works, just without lasting effects.
    if (const AvatarData* looks = GetAvatarData()) {
        addLastingEffect(*m_pFrontEffectNode, looks->m_nFrontEffectId);
        addLastingEffect(*m_pBackEffectNode, looks->m_nBackEffectId);
    }
    return true;
}

void TrapObject::Tick() {
    FighterObject::Tick();
    if (!IsDead() && m_bIsActive && m_eFighterState != eFighterState_Hidden) m_pStateMachine->Tick();
}

void TrapObject::OnAttackCommandHandler(void* payload) {
    if (!m_bIsActive) return;
    // With 45 to wait for, the first 44 commands do nothing and the 45th strikes. The count then
    // stays at 45, so later ones pass at once; with 0 the first one passes. Commands to an
    // inactive trap aren't counted.
    if (m_nAttackCommandCount < m_nArmingFrames) ++m_nAttackCommandCount;
    if (m_nAttackCommandCount >= m_nArmingFrames) FighterObject::OnAttackCommandHandler(payload);
}

void TrapObject::DeathClean() {
    if (m_bDeathCleaned) return;
    FighterObject::DeathClean();
    m_pFrontEffectNode->removeFromParent();
    m_pBackEffectNode->removeFromParent();
}

void TrapObject::SetFighterState(eFighterState state) {
    // A refused state leaves the present one standing.
    if (state != eFighterState_Move && state != eFighterState_InAir) FighterObject::SetFighterState(state);
}

// Its figures look to the left. It is turned before the fight, and only in tower defence.
void TrapObject::SetFighterFace(eFighterFace face) {
    if (m_bIsActive) return;
    const BaseScene* battle = currentBattle();
    // The base class is given the opposite side, while m_eFighterFace ends up with the side that
    // was asked for: Left turns the figure to Right but is remembered as Left.
    if (battle && battle->mode().turnsBuildings && face != eFighterFace_None)
        FighterObject::SetFighterFace(face == eFighterFace_Left ? eFighterFace_Right : eFighterFace_Left);
    m_eFighterFace = face;
}
