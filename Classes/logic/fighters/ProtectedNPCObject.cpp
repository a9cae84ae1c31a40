/*
 * Sets up an escorted figure from a monster row and drives it by a state machine over an AI_Type2.
 * Init builds the parts in order, and Tick lets the machine run while the figure is active and
 * alive.
 */
#include "logic/fighters/ProtectedNPCObject.h"

#include "logic/ai/AI_Type2.h"
#include "logic/ai/MonsterStateMachine_AI_Type2.h"
#include "logic/fighters/MonsterRecord.h"
#include "logic/frame/BaseScene.h"

ProtectedNPCObject::ProtectedNPCObject() {
    m_eObjectType = eObjectType_Building;
    m_eFighterCamp = eFighterCamp_Own;
}

ProtectedNPCObject::~ProtectedNPCObject() = default;

bool ProtectedNPCObject::Init(int monsterId, int64_t objectId) {
    const MonsterItemData* row = LoadFighterData(m_Prop, monsterId);
    if (!row || !MoveableFighterObject::Init(monsterId, objectId)) return false;
    m_Prop.m_nHitWidth = 0;  // he pushes nobody
    CreateSkeletonAnimation(m_pBodySkeleton, m_Prop.m_nAvatarId, row->m_bSkeletonFlag);
    InitPassiveSkill(row->m_vecSkillId);
    // Shared by the figures whose row names no AI configuration.
    static const AiConfigData s_close;
    const AiConfigData* config = getAiConfig(*row);
    auto ai = std::make_unique<AI_Type2>(config ? *config : s_close);
    ai->SetAIHolder(this);
    // The machine is built on the AI before ownership moves to m_pObjectAI; the move leaves the AI
    // at its address, so the reference stays good.
    m_pStateMachine = std::make_unique<MonsterStateMachine_AI_Type2>(*ai);
    m_pStateMachine->SetSource(this);
    m_pObjectAI = std::move(ai);
    SetFighterFace(eFighterFace_Right);
    addMonsterTopBar(*this);
    SetScene(currentBattle());
    return true;
}

void ProtectedNPCObject::Tick() {
    MoveableFighterObject::Tick();
    if (!IsDead() && m_bIsActive) m_pStateMachine->Tick();
}

void ProtectedNPCObject::NotifyWinLose(int result) {
    // The result is first translated by ResultOfCamp, then handed to the base class.
    MoveableFighterObject::NotifyWinLose(ResultOfCamp(result));
}
