/*
 * Drives a trap that walks right and kills whatever its front edge has passed. Init loads the
 * table row and builds the body; Tick then replaces the usual frame, keeping the state and
 * animation in step, pushing a move command and calling sweep. While inactive it only stands, so
 * nobody is killed then.
 */
#include "logic/fighters/BucketMonsterObject.h"

#include "logic/ai/BaseMoveController.h"
#include "logic/fighters/MonsterRecord.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "tables/MediaTables.h"

BucketMonsterObject::BucketMonsterObject() {
    m_eObjectType = eObjectType_Trap;  // so that nobody aims at it
    m_eFighterCamp = eFighterCamp_Enemy;
}

bool BucketMonsterObject::Init(int monsterId, int64_t objectId) {
    const MonsterItemData* row = LoadFighterData(m_Prop, monsterId);
    // The row supplies the skeleton flag and the skills below, so an unknown monster id has to end
    // here.
    if (!row || !MoveableFighterObject::Init(monsterId, objectId)) return false;
    CreateSkeletonAnimation(m_pBodySkeleton, m_Prop.m_nAvatarId, row->m_bSkeletonFlag);
    InitPassiveSkill(row->m_vecSkillId);
    SetFighterFace(eFighterFace_Right);
    SetScene(currentBattle());
    return true;
}

// Nothing of a usual fighter's frame applies to it.
void BucketMonsterObject::Tick() {
    if (!m_bIsActive) {
        if (m_eFighterState != eFighterState_Stand) SetFighterState(eFighterState_Stand);
        return;
    }
    // The animation starts only on the change of state; starting it in each frame would keep it at
    // its beginning.
    if (m_eFighterState != eFighterState_Move) {
        SetFighterState(eFighterState_Move);
        PlayAnimation(GetAnimationName(AvatarData::Move), true);
    }
    int direction = BaseMoveController::eDirecton_Right;
    PushCommand(eCommand_Move, &direction);
    setLocalZ(1001);
    sweep();
}

void BucketMonsterObject::sweep() {
    // With x 300 and a body width of 100 the front is 350. A fighter of width 100 at x 399 has his
    // left edge at 349 and dies, while one at 400 is just spared. There is no lower limit, so
    // those far behind count as reached too.
    const int front = int(getPositionX()) + m_Prop.m_nBodyWidth / 2;
    for (FighterObject* fighter : objects().GetFighterObjectList())
        if (int(fighter->getPositionX()) - fighter->m_Prop.m_nBodyWidth / 2 < front)
            fighter->Die(nullptr, true, this);
}
