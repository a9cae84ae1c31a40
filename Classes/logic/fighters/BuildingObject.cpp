/*
 * Runs a fighter that stands still, attacks through its own AI and state machine, and keeps others
 * out of its body. Each Tick runs the usual fighter's frame, then the collision pass over the
 * battle's fighters, then the state machine. Fighters standing on it are left out of the collision
 * pass and are told when it dies. States of moving and flying are refused, and its face may differ
 * from the way its figure is turned.
 */
#include "logic/fighters/BuildingObject.h"

#include <cmath>

#include "logic/ai/BuildingAI.h"
#include "logic/ai/BuildingStateMachine.h"
#include "logic/fighters/MonsterRecord.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/BattleModes.h"

BuildingObject::BuildingObject() {
    m_eObjectType = eObjectType_Building;
    m_eFighterCamp = eFighterCamp_Enemy;
}

// Defined here because destroying the unique_ptr members needs the complete AI and state machine
// types.
BuildingObject::~BuildingObject() = default;

bool BuildingObject::Init(int monsterId, int64_t objectId) {
    const MonsterItemData* row = LoadFighterData(m_Prop, monsterId);
    if (!row || !FighterObject::Init(monsterId, objectId)) return false;
    CreateSkeletonAnimation(m_pBodySkeleton, m_Prop.m_nAvatarId, row->m_bSkeletonFlag);
    InitPassiveSkill(row->m_vecSkillId);
    // The state machine is built from the AI, so the AI has to exist first. Members go in reverse
    // order of declaration, so the machine is also destroyed before the AI.
    m_pBuildingAI = std::make_unique<BuildingAI>();
    m_pBuildingAI->SetAIHolder(this);
    m_pStateMachine = std::make_unique<BuildingStateMachine>(*m_pBuildingAI);
    m_pStateMachine->SetSource(this);
    SetFighterFace(eFighterFace_Left);
    addMonsterTopBar(*this);
    SetScene(currentBattle());
    return true;
}

void BuildingObject::Tick() {
    FighterObject::Tick();
    // Asked after the base Tick, so that a building which dies in it neither pushes nor attacks
    // any more.
    if (IsDead() || !m_bIsActive) return;
    DetectCollision();
    // A hidden building still pushes fighters out, but its state machine rests.
    if (m_eFighterState != eFighterState_Hidden) m_pStateMachine->Tick();
}

void BuildingObject::DetectCollision() {
    // Whoever stands on it overlaps it by right and would otherwise be pushed off.
    for (FighterObject* fighter : objects().GetFighterObjectList())
        if (fighter != this && fighter->GetStandBuilding() != this) pushOut(*fighter);
}

// Whoever is not far inside its band is put back to the side, or to the edge, over which he came.
void BuildingObject::pushOut(FighterObject& fighter) {
    // Floor rounds down on both sides of zero, whereas a plain cast would round negative positions
    // up.
    const int bottom = int(std::floor(getPositionY() + float(m_Prop.m_nGroundOffset)));
    const int top = int(std::floor(getPositionY() + float(m_Prop.m_nBodyHeight + m_Prop.m_nGroundOffset)));
    const int left = int(std::floor(getPositionX() - float(m_Prop.m_nBodyWidth) / 2));
    const int right = int(std::floor(getPositionX() + float(m_Prop.m_nBodyWidth) / 2));
    // How deep he may be inside and still be put back; it is wider in the air. Anyone deeper than
    // this on every side stays where he is.
    const int margin = fighter.GetFighterState() == eFighterState_InAir ? 80 : 30;
    const int half = fighter.m_Prop.m_nBodyWidth / 2;
    const int y = int(std::floor(fighter.getPositionY()));
    // Worked out anew at each use, because the sideways step below may already have moved him.
    const auto leftSide = [&] { return int(std::floor(fighter.getPositionX() - float(half))); };
    const auto rightSide = [&] { return int(std::floor(fighter.getPositionX() + float(half))); };

    if (bottom < y && y < top) {
        // With left at 400 and a half width of 25, a fighter at x 385 reaches 410. That is 10
        // deep, less than 30, so he is put to 375 and just touches the edge.
        if (left < rightSide() && rightSide() - left < margin)
            fighter.setPosition({float(left - half), fighter.getPositionY()});
        else if (leftSide() < right && right - leftSide() < margin)
            fighter.setPosition({float(right + half), fighter.getPositionY()});
    }
    // Touching is not being apart: someone just put to the side has 400 against 400 and goes on to
    // the vertical check.
    if (leftSide() > right || left > rightSide()) return;
    // With a band from 100 to 300, a walking fighter at y 110 goes to 100 and one at 290 to 300.
    // One at 200 is too far from both, and no contact is noted for him.
    if (bottom < y && y - bottom < margin)
        fighter.setPosition({fighter.getPositionX(), float(bottom)});
    else if (y < top && top - y < margin)
        fighter.setPosition({fighter.getPositionX(), float(top)});
    else
        return;
    // Noted on both sides, and only for those put to the lower or upper edge; a push to the side
    // alone does not count.
    fighter.m_setContact.insert(this);
    m_setContact.insert(&fighter);
}

void BuildingObject::Die(const SkillItemData* skill, bool uncounted, FighterObject* killer) {
    // A second call must not run the base death again or tell the standing fighters twice.
    if (IsDead()) return;
    FighterObject::Die(skill, uncounted, killer);
    for (FighterObject* fighter : m_StandHeroList.all())
        fighter->OnStandBuildingDestory();
    m_StandHeroList.clear();
}

void BuildingObject::SetFighterState(eFighterState state) {
    // A refused state leaves the current one as it is.
    if (state != eFighterState_Move && state != eFighterState_InAir) FighterObject::SetFighterState(state);
}

// Its figures look to the left. Only tower defence turns them: elsewhere they are part of the landscape.
void BuildingObject::SetFighterFace(eFighterFace face) {
    const BaseScene* battle = currentBattle();
    // As the figures are drawn facing left, the base class gets the opposite side in order to turn
    // them the right way.
    if (battle && battle->mode().turnsBuildings && face != eFighterFace_None)
        FighterObject::SetFighterFace(face == eFighterFace_Left ? eFighterFace_Right : eFighterFace_Left);
    // Set after the base call, so that the face kept is the one asked for and not the swapped one.
    // In other battles this is all that happens.
    m_eFighterFace = face;
}

void BuildingObject::NotifyWinLose(int result) {
    FighterObject::NotifyWinLose(ResultOfCamp(result));
}
