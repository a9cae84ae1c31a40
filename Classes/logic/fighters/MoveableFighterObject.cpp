/*
 * Keeps a walking fighter in bounds and apart from others, and carries out move commands. A tick
 * pushes moving neighbours aside, settles who touches whom, and then limits his height on the map
 * and his place across it. Contacts are kept on both sides, so they have to be entered and removed
 * in pairs. A command passes through the base first, then sets his face and goes to
 * BaseMoveController.
 */
#include "logic/fighters/MoveableFighterObject.h"

#include "engine/Log.h"
#include "logic/ai/BaseMoveController.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "tables/MapTables.h"

namespace {

constexpr float kEdge = 30;       // of the map: nobody goes there
constexpr float kPushedStep = 4;  // points in a frame

}  // namespace

void MoveableFighterObject::Tick() {
    FighterObject::Tick();
    if (!m_bIsActive || IsDead()) return;
    PushAroundFighter();
    if (m_eFighterState != eFighterState_Move) EndContacts();
    if (!m_pScene) return;
    StayInWalkArea();
    StayInScene();
}

void MoveableFighterObject::EndContacts() {
    for (FighterObject* neighbour : m_setContact.all())
        neighbour->m_setContact.erase(this);
    m_setContact.clear();
}

void MoveableFighterObject::StayInWalkArea() {
    const int mapId = m_pScene->getMapId();
    const MapWalkArea* area = TDataManager<MapWalkArea>::m_pMySelf->GetDataByID(mapId);
    if (!area) {
        static int s_lastMissing = 0;  // once is enough
        if (std::exchange(s_lastMissing, mapId) != mapId)
            engine::log("MapWalkArea.txt doesn't have this mapId. mapId = %d", mapId);
        return;
    }
    // On a building its own place counts instead of his, so standing high on it doesn't get him
    // pulled down to the top of the way.
    const float y = m_bOnBuilding && m_pStandBuilding ? m_pStandBuilding->getPositionY() : getPositionY();
    if (y > float(area->m_nTop)) setPositionY(float(area->m_nTop));
    if (y < float(area->m_nBottom)) setPositionY(float(area->m_nBottom));
}

// Fighters come in from outside. Once he is in he stays; whoever runs over the right edge bounces off it.
void MoveableFighterObject::StayInScene() {
    const float width = m_pScene->getSceneWidth();
    const float half = float(m_Prop.m_nBodyWidth / 2);
    const float x = getPositionX();
    // With a body of 80 in a scene of 960 he is in between 70 and 890. Later 940 is still let be,
    // 951 is set back to 890, and 60 to 70. Before that he isn't held, or he would jump in from
    // outside.
    if (x - half - kEdge > 0 && x + half + kEdge < width) m_bEnterMap = true;
    if (!m_bEnterMap) return;
    if (x > width - half + kEdge)
        setPositionX(width - half - kEdge);
    else if (x - half < kEdge)
        setPositionX(half + kEdge);
}

std::vector<FighterObject*> MoveableFighterObject::FindAroundFighter() const {
    std::vector<FighterObject*> around;
    for (FighterObject* other : objects().GetTargets()) {
        if (other == this || other->GetObjectType() == eObjectType_Building) continue;
        // His own width alone sets the reach, so it needn't be mutual: at a distance of 30 one
        // with 100 finds one with 40, but not the other way round.
        if (other->getPosition().distance(getPosition()) < float(m_Prop.m_nHitWidth) / 2)
            around.push_back(other);
    }
    return around;
}

void MoveableFighterObject::PushAroundFighter() {
    if (m_Prop.m_nHitWidth <= 0) return;
    for (FighterObject* other : FindAroundFighter()) {
        if (other->GetFighterState() != eFighterState_Move) continue;
        const bool isAbove = getPositionY() < other->getPositionY();
        other->setPositionY(other->getPositionY() + (isAbove ? kPushedStep : -kPushedStep));
        other->m_setContact.insert(this);
        m_setContact.insert(other);
    }
}

void MoveableFighterObject::PushCommand(int command, void* payload) {
    FighterObject::PushCommand(command, payload);
    // The command settles the payload's type: an int for Move, a Vec2 for MoveTo. The handlers
    // read through it at once, so it must not be null.
    if (command == eCommand_Move) OnMoveLRCommandHandler(payload);
    if (command == eCommand_MoveTo) OnMoveToCommandHandler(payload);
}

void MoveableFighterObject::OnMoveLRCommandHandler(void* payload) {
    const int direction = *static_cast<const int*>(payload);
    if (direction == eFighterFace_Left || direction == eFighterFace_Right)
        SetFighterFace(eFighterFace(direction));
    BaseMoveController::BaseMove(*this, BaseMoveController::eDirecton(direction));
}

void MoveableFighterObject::OnMoveToCommandHandler(void* payload) {
    const engine::Vec2 point = *static_cast<const engine::Vec2*>(payload);
    if (getPositionX() < point.x) SetFighterFace(eFighterFace_Right);
    if (getPositionX() > point.x) SetFighterFace(eFighterFace_Left);
    BaseMoveController::BaseMoveTo(*this, point);
}
