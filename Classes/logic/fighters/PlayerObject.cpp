/*
 * Lets the player's rocker and two AIs share one fighter. The rocker's calls store that he is
 * steered and which way; the next Tick acts on it, unless a skill or stroke is under way, and
 * gives the turn to an AI when he isn't steered. Limits from the front line, the screen and the
 * boss are applied on the way. The rest keeps the marks on his targets, of which he remembers the
 * chosen and the struck one so that old marks can be taken away.
 */
#include "logic/fighters/PlayerObject.h"

#include <cmath>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "logic/ai/BaseMoveController.h"
#include "logic/ai/HeroAI_TowerDefence.h"
#include "logic/ai/HeroStateMachine_TowerDefence.h"
#include "logic/ai/PlayerAI.h"
#include "logic/ai/PlayerStateMachine.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/FighterTopBar.h"
#include "logic/scenes/BattleModes.h"
#include "state/HeroDataManager.h"
#include "tables/MediaTables.h"
#include "ui/AnimationEx.h"

// How the lead is steered, and what he does while nobody steers him. His skills are in PlayerSkills.cpp, the
// lessons that he takes part in are in PlayerGuides.cpp.

namespace {

constexpr int kLeadMark = 1111;
constexpr int kChosenMark = 1101;
constexpr int kStruckMark = 1102;

}  // namespace

PlayerObject::PlayerObject() {
    m_bRolePlayer = true;
}
PlayerObject::~PlayerObject() = default;

bool PlayerObject::Init(const HeroData& hero) {
    m_bShowProtagonistEnergy = isLeadId(hero.GetId());
    if (!HeroObject::Init(hero)) return false;
    m_pPlayerMarkEffect = AnimationEx::CreateBuilderEffect(kLeadMark);
    AddEffect(m_pPlayerMarkEffect, "root", 0, false);
    m_pTargetEffect2 = AnimationEx::CreateBuilderEffect(kStruckMark);
    return true;
}

void PlayerObject::CreateAI(const BaseScene& scene) {
    auto ai = std::make_unique<PlayerAI>();
    m_pStateMachine = std::make_unique<PlayerStateMachine>(*ai);
    m_pHeroAI = std::move(ai);
    auto guard = std::make_unique<HeroAI_TowerDefence>();
    m_pStateMachine_TowerDefence = std::make_unique<HeroStateMachine_TowerDefence>(*guard);
    m_pObjectAI_TowerDefence = std::move(guard);
    // Both pairs are made ready, because TickAI chooses between them anew whenever it runs.
    for (BaseAI* mind : {m_pHeroAI.get(), m_pObjectAI_TowerDefence.get()})
        mind->SetAIHolder(this);
    for (BaseStateMachine* machine : {m_pStateMachine.get(), m_pStateMachine_TowerDefence.get()})
        machine->SetSource(this);
}

void PlayerObject::SetScene(BaseScene* scene) {
    HeroObject::SetScene(scene);
    IControlLayer* controls = GetControlLayer();
    if (m_bShowProtagonistEnergy && controls) controls->setRockerDelegate(this);
}

void PlayerObject::Destroy() {
    IControlLayer* controls = GetControlLayer();
    // Done before the base's Destroy, so that the control layer no longer has him as its delegate
    // when he is taken apart.
    if (m_bShowProtagonistEnergy && controls) controls->setRockerDelegate(nullptr);
    HeroObject::Destroy();
    m_pStateMachine_TowerDefence.reset();
    m_pObjectAI_TowerDefence.reset();
}

void PlayerObject::Tick() {
    // Goes past HeroObject::Tick: a step added there doesn't reach him unless it is called here
    // too.
    MoveableFighterObject::Tick();
    if (IsDead() || !m_bIsActive) return;
    DetectPassiveSkillCDTime();
    DetectOutsideScreen();
    if (m_bActiveSkillPending || m_bPassiveSkillPending || IsSkillCasting() || m_bInCommonAttack) return;
    if (m_bBeControlled && m_eFighterState != eFighterState_InAir && m_bCanMove)
        Steer();
    else
        TickAI();
    DetectGuides();
    if (m_PinnedPosition.x != -1) setPosition(m_PinnedPosition);
    StayLeftOfBoss();
}

// --- Steering ---

void PlayerObject::Steer() {
    if (m_MovePoint.length() > 0) {
        // Counted from where he stands now, so the goal runs ahead of him while the rocker is
        // held: an offset of 50 aims at 350 from 300, and at 354 once he is at 304.
        engine::Vec2 point = getPosition() + m_MovePoint;
        OnMoveToCommandHandler(&point);
        const std::string& run = GetAnimationName(AvatarData::Move);
        if (m_pAvatar && m_pAvatar->getAnimation() == run) return;
        SetFighterState(eFighterState_Move);
        PlayAnimation(run, true);
    } else if (m_eFighterState != eFighterState_BeHit && m_eFighterState != eFighterState_Stand) {
        SetFighterState(eFighterState_Stand);
    }
}

void PlayerObject::TickAI() {
    if (!m_pScene || !m_pStateMachine || GetBattleMode().isPeaceful) return;
    // The machine that rests is set to idle in the same tick, so that on a change it begins afresh
    // and not in the state it was left in.
    const bool guards = GetBattleMode().heroes == BattleMode::Minds::Defence && m_bAutoMove;
    (guards ? m_pStateMachine : m_pStateMachine_TowerDefence)->ChangeStateTo(eBaseState_Idle);
    (guards ? m_pStateMachine_TowerDefence : m_pStateMachine)->Tick();
}

void PlayerObject::beginControl() {
    SetPlayerBeControlled(true);
    ForgetMarks();
}

void PlayerObject::endControl() {
    SetPlayerBeControlled(false);
}

void PlayerObject::moveToPoint(engine::Vec2 offset) {
    SetPlayerMovePoint(IsStandingForGuide() ? engine::Vec2() : offset);
}

void PlayerObject::SetPlayerBeControlled(bool controlled) {
    m_bBeControlled = controlled;
    m_MovePoint = {};
    // The wish is stored by now and counts from the next free tick; standing up at once would cut
    // off the skill, the stroke or the flight.
    if (m_eFighterState == eFighterState_InAir || m_bActiveSkillPending || IsSkillCasting() ||
        m_bInCommonAttack)
        return;
    if (m_pAvatar && m_pAvatar->getAnimation() != GetAnimationName(AvatarData::Stand)) BreakCast();
    SetFighterState(eFighterState_Stand);
}

bool PlayerObject::IsAtFrontLine() const {
    return int(getPositionX() + float(m_Prop.m_nBodyWidth) / 2) >= GetBattleMode().getFrontLine();
}

void PlayerObject::OnMoveToCommandHandler(void* payload) {
    engine::Vec2 point = *static_cast<const engine::Vec2*>(payload);
    const float x = getPositionX();
    const bool isAtLimit = IsAtFrontLine();
    if (x < point.x) SetFighterFace(eFighterFace_Right);
    if (x > point.x) SetFighterFace(eFighterFace_Left);
    // At the line he can turn, go back or change his height, but not advance: from 400 a goal of
    // 450 becomes 400, and 350 stays.
    if (isAtLimit) point.x = std::min(point.x, x);
    BaseMoveController::BaseMoveTo(*this, point);
}

void PlayerObject::OnMoveLRCommandHandler(void* payload) {
    const int direction = *static_cast<const int*>(payload);
    if (direction == BaseMoveController::eDirecton_Right && IsAtFrontLine())
        SetFighterFace(eFighterFace_Right);
    else
        HeroObject::OnMoveLRCommandHandler(payload);
}

// The player must always see him.
void PlayerObject::DetectOutsideScreen() {
    if (!m_bEnterMap || !m_pScene) return;
    const int half = m_Prop.m_nBodyWidth / 2;
    const int width = int(engine::Director::get().getWinSize().width);
    // Compared on the screen and turned back into a place on the map, since the two differ once
    // the map has scrolled. In a window of 960 with a half width of 40, 950 becomes 920.
    const int x = int(m_pScene->getNodeWorldPosition(getPosition()).x);
    if (x > width - half) setPositionX(float(int(m_pScene->getNodeMapPosition({float(width - half), 0}).x)));
    if (x - half < 0) setPositionX(float(int(m_pScene->getNodeMapPosition({float(half), 0}).x)));
}

void PlayerObject::DetectFightState() {
    ForgetDeadAttackers();
    bool isInFight = IsHaveAttackMeTarget();
    // Nearness is enough in the story alone; elsewhere somebody must be attacking him. With a
    // field of 300 an enemy 299 away counts, one at 300 doesn't, and height plays no part.
    if (!isInFight && m_pHeroAI && GetBattleMode().isStory) {
        const HeroItemData* row = heroes().GetDataById(m_Prop.m_nTemplateId);
        const FighterObject* enemy = m_pHeroAI->SelectClosestUnlockedTarget();
        isInFight =
            row && enemy && std::abs(enemy->getPositionX() - getPositionX()) < float(row->m_nFightField);
    }
    SetIsInFightState(isInFight);
}

// --- Marks ---

// In the middle of his target.
void PlayerObject::PutMark(engine::Node* mark, int tag) {
    if (!mark) return;
    constexpr int kMarkZ = 100000;
    mark->setPosition((m_pTarget->FindBonesPosition("buff-m") + m_pTarget->FindBonesPosition("buff-t")) *
                      0.5f);
    m_pTarget->addChild(mark, kMarkZ, tag);
}

void PlayerObject::addPlayerTargetEffect() {
    if (!m_pTarget || m_pTarget == m_pMarkedTarget) return;
    // The pointer to the mark belongs to the fighter who carries it, so the new target may have
    // one as well; that mark has to go before the pointer is overwritten.
    for (FighterObject* marked : {m_pMarkedTarget.get(), m_pTarget.get()}) {
        if (!marked || !marked->m_pTargetMarkBottom) continue;
        marked->m_pTargetMarkBottom->removeFromParent();
        marked->m_pTargetMarkBottom = nullptr;
    }
    m_pMarkedTarget = m_pTarget;
    m_pTarget->m_pTargetMarkBottom = AnimationEx::CreateBuilderEffect(kChosenMark);
    PutMark(m_pTarget->m_pTargetMarkBottom, 904720);
}

void PlayerObject::addPlayerTargetEffect2() {
    if (!m_pTarget) return;
    if (m_pTarget->m_pTargetMarkBottom) m_pTarget->m_pTargetMarkBottom->setVisible(false);
    TakeStruckMark();
    PutMark(m_pTargetEffect2, 904721);
    m_pTarget->m_pTargetMarkTop = m_pTargetEffect2;
    m_pStruckTarget = m_pTarget;
}

void PlayerObject::TakeStruckMark() {
    // Without cleanup, as the same node is hung up again on the next target.
    if (m_pTargetEffect2) m_pTargetEffect2->removeFromParent(false);
    if (m_pStruckTarget) m_pStruckTarget->m_pTargetMarkTop = nullptr;
    m_pStruckTarget = nullptr;
}

void PlayerObject::ForgetMarks() {
    m_pTarget = nullptr;
    // Hidden and left on him. If he is chosen again, the forgotten m_pMarkedTarget lets
    // addPlayerTargetEffect pass its first check, and it swaps the hidden mark for a new one.
    if (m_pMarkedTarget && m_pMarkedTarget->m_pTargetMarkBottom)
        m_pMarkedTarget->m_pTargetMarkBottom->setVisible(false);
    m_pMarkedTarget = nullptr;
    TakeStruckMark();
}
