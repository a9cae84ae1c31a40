/*
 * Holds the fighter's set-up, his properties and the tick that drives him. Init has to come before
 * the first tick, because it makes the managers and nodes that the tick uses without asking. In a
 * tick the buffers move first, then their verdict is copied into his flags, and only then are
 * skills begun and attacks counted. Changes of state go through SetFighterState, which keeps the
 * counts of the dead, the targets and the skill button in step. Orders for an animation travel as
 * commands and end at the figure in use.
 */
#include "logic/fighters/FighterObject.h"

#include <cmath>

#include "engine/Actions.h"
#include "engine/Director.h"
#include "logic/fighters/BufferObject.h"
#include "logic/fighters/BuildingObject.h"
#include "logic/fighters/FighterPropMapping.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "logic/hud/FighterTopBar.h"
#include "logic/scenes/BattleModes.h"
#include "logic/skills/BaseSkillObject.h"
#include "logic/skills/PassiveSkillObject.h"
#include "systems/TimeSystem.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "ui/GuideSystem.h"

// What a fighter is and what happens to him in every frame. Other files hold his looks, his attacks, his life
// and his death.

FighterObject::FighterObject() = default;
// Defined here and not in the header, because the unique_ptrs need the full types of both managers
// to delete them.
FighterObject::~FighterObject() = default;

bool FighterObject::Init(int templateId, int64_t objectId) {
    m_pBufferManager = std::make_unique<BufferObjectManager>(*this);
    m_pPassiveSkillManager = std::make_unique<PassiveSkillObjectManager>(*this);
    m_pAvatarNode = engine::Node::create();
    // The body at 99 lies between the nodes for effects behind it, at 50, and before it, at 100.
    addChild(m_pAvatarNode, 99);
    m_pBackEffectNode = engine::Node::create();
    addChild(m_pBackEffectNode, 50);
    m_pFrontEffectNode = engine::Node::create();
    addChild(m_pFrontEffectNode, 100);
    m_Prop.m_nTemplateId = templateId;
    m_nObjectId = objectId;
    // A copy has the number of its hero here already, which must not be overwritten.
    if (m_nHeroId == -1) m_nHeroId = objectId;
    if (objectId != -1) objects().InsertObject(this);
    return true;
}

void FighterObject::Destroy() {
    IObject::Destroy();
    // Passive skills take their buffers back, also his own: those must still be there.
    m_pPassiveSkillManager.reset();
    m_pBufferManager.reset();
    // These effects are children of the scene, so removing him from his parent would not take them
    // along.
    CleanBodyEffect();
    removeFromParent();
}

float FighterObject::GetCommonProp(int property) const {
    const auto entry = m_Prop.m_mapProp.find(property);
    float value = entry == m_Prop.m_mapProp.end() ? 0 : entry->second;
    if (m_pBufferManager) {
        // The share works on his own value and the fixed part is added after it: 200 with a share
        // of 0.1 and a fixed 15 gives 235. Properties without a share mapping get the fixed part
        // only.
        const int share = FighterPropMapping::GetPropMapping(property);
        if (share != -1) value *= 1 + m_pBufferManager->getRatioAttr(share);
        value += m_pBufferManager->getFixedAttr(property);
    }
    return property == eProp_MoveSpeed ? std::max(value, 10.0f) : value;
}

void FighterObject::SetCommonProp(int property, float value) {
    m_Prop.m_mapProp[property] = value;
    if (property != eProp_MaxHp) return;
    // Setting the maximum also fills him up. The stored maximum includes the buffers, while the
    // map keeps only his own part.
    m_Prop.m_nHp = m_Prop.m_nMaxHp = int64_t(GetCommonProp(eProp_MaxHp));
    SetBlood(m_Prop.m_nHp);
}

void FighterObject::ScaleCommonProp(int property, float share) {
    // Takes the value from the map and not from GetCommonProp, or the buffers' part would be
    // written into his own and then counted twice.
    SetCommonProp(property, m_Prop.m_mapProp[property] * share);
}

void FighterObject::FollowMaxHp(float before) {
    const float now = GetCommonProp(eProp_MaxHp);
    if (now == before || before <= 0 || IsDead()) return;
    // Both numbers grow by the same factor: from 1000 to 1200, a fighter with 500 gets 600, so the
    // bar's share stays right without being redrawn. Rounding can't kill him, as 1 is the least
    // that is left.
    const auto follow = [factor = double(now) / before](int64_t& hp) {
        if (hp > 0) hp = std::max<int64_t>(1, std::llround(double(hp) * factor));
    };
    follow(m_Prop.m_nMaxHp);
    follow(m_Prop.m_nHp);
}

const AvatarData* FighterObject::GetAvatarData() const {
    return TDataManager<AvatarData>::m_pMySelf->GetDataByID(m_Prop.m_nAvatarId);
}

const std::string& FighterObject::GetAnimationName(int slot) const {
    // A static string, because the function returns a reference that has to stay valid after it.
    static const std::string none;
    const AvatarData* avatar = GetAvatarData();
    return avatar && slot >= 0 && slot < AvatarData::AnimationCount ? avatar->m_arrAnimation[slot] : none;
}

void FighterObject::SetFighterCamp(eFighterCamp camp) {
    m_eFighterCamp = camp;
    if (m_pTopBar) m_pTopBar->setHpType(camp, true, 0.5f);
}

BaseScene* FighterObject::GetScene() const {
    return m_pScene;
}

const BattleMode& FighterObject::GetBattleMode() const {
    // Outside a scene he gets the mode for no kind of scene, so callers needn't check for null.
    return m_pScene ? m_pScene->mode() : battleMode(IScene::eSceneSubType_None);
}

void FighterObject::SetScene(BaseScene* scene) {
    m_pScene = scene;
    if (!scene) return;
    scene->AddObject(this);
    // Effects made before he had a scene have had no parent until now.
    for (const auto& [bone, effect] : m_mapBodyEffect)
        scene->AddObject(effect);
    AdjustBodyEffect();

    if (!scene->mode().enemiesSleep) return;
    if (m_eObjectType != eObjectType_Monster && m_eObjectType != eObjectType_Building &&
        m_eObjectType != eObjectType_Trap)
        return;
    const MonsterItemData* row = MonsterDataManager::m_pMySelf->GetDataById(m_Prop.m_nTemplateId);
    // Only monsters, buildings and traps can begin asleep; DetectStateMachine wakes them later.
    if (row && !row->m_bActiveAtStart) SetStateMachineState(false);
}

void FighterObject::setPosition(engine::Vec2 position) {
    IObject::setPosition(position);
    // The first place he is given becomes his initial one. Both coordinates below 0 mean that none
    // has been noted yet.
    if (m_Prop.m_InitPos.x < 0 && m_Prop.m_InitPos.y < 0) m_Prop.m_InitPos = position;
}

engine::Rect FighterObject::getCollisionArea() const {
    const engine::Vec2 centre = m_pScene ? m_pScene->getNodeWorldPosition(getPosition()) : getPosition();
    const float side = float(m_Prop.m_nBodyWidth);
    // A square around his position with the body's width for both sides, the height being left
    // out: width 80 at (300, 200) begins at (260, 160).
    return {centre.x - side / 2, centre.y - side / 2, side, side};
}

void FighterObject::SetIsActive(bool active) {
    IObject::SetIsActive(active);
    // Whoever is switched off while walking is put to stand, or his walking animation would run on
    // the spot.
    if (!m_bIsActive && m_eFighterState == eFighterState_Move) SetFighterState(eFighterState_Stand);
}

void FighterObject::Tick() {
    if (IsDead()) {
        DeathClean();
    } else {
        AdjustVisibility();
        AdjustDrawOrder();
        AdjustBodyEffect();
        if (m_bShaking && ++m_nShakeFrames >= GetShakeFrames()) _HitShake();
        // An inactive fighter is still placed, sorted and shaken, but his buffers, skills and life
        // span stand still.
        if (m_bIsActive) return ActiveTick();
    }
    // The dead and the inactive get no colour from their buffers, so they go back to white before
    // a blow may colour them.
    SetBodyColor({255, 255, 255});
    _HitChangeColorTick();
}

void FighterObject::ActiveTick() {
    m_pBufferManager->Tick();
    // This has to follow the buffers' tick, so that the flags don't speak of a buffer that has
    // just run out.
    DetectBuffState();
    m_pPassiveSkillManager->Tick();
    DetectExistTime();
    DetectStateMachine();
    DetectFightState();
    _HitChangeColorTick();

    // The request holds for one tick only. It is compared with what he casts now, so a skill that
    // he has begun since then isn't broken off by mistake.
    const engine::Weak<BaseSkillObject> done = std::exchange(m_pKillSkill, nullptr);
    if (done && m_pCurSkill && m_pCurSkill->GetSkill() == done) {
        BreakCast();
        return;
    }
    // The active skill goes first; a passive one gets its turn in a tick where no active one is
    // pending.
    if (m_bActiveSkillPending)
        ActiveSkillAttack();
    else if (m_bPassiveSkillPending)
        PassiveSkillAttack(m_nPendingPassiveIndex);
    // Asked again, because the steps above may have switched him off.
    if (m_bIsActive && m_bInAttack) _TickAttack();
    // Comes last, so that a skill begun in this tick has its speed at once.
    AdjustAnimationSpeed();
}

void FighterObject::AdjustVisibility() {
    if (!m_pScene) return;
    constexpr float kHalfFigure = 100;  // at least
    const float x = m_pScene->getNodeWorldPosition(getPosition()).x;
    const bool isOnScreen =
        x + kHalfFigure >= 0 && x - kHalfFigure < engine::Director::get().getWinSize().width;
    if (isOnScreen != m_bIsVisible) SetIsVisible(isOnScreen);
}

// Whoever stands lower is nearer, and hides those behind him.
void FighterObject::AdjustDrawOrder() {
    if (m_eObjectType == eObjectType_Trap) return;
    // At y = 200 he gets 800, and at y = 150, further down, 850, which draws him in front.
    int z = int(1000 - getPositionY());
    if (m_bOnBuilding && m_pStandBuilding) z += m_pStandBuilding->getLocalZ();
    if (m_bMaskTop) z += MapLayerEx::kMaskZ;
    if (m_pScene && m_pScene->isInFocus(*this)) z += 5000;
    setLocalZ(z);
}

void FighterObject::SetFighterState(eFighterState state) {
    // Death is final: no later call gets past this line, which also keeps a death from being
    // counted twice.
    if (IsDead()) return;
    if (state == eFighterState_Dead) {
        ObjectManager& objects = *ObjectManager::m_pMySelf;
        if (!m_bDieUncounted)
            m_eFighterCamp == eFighterCamp_Own ? objects.AddOwnCampDie() : objects.AddEnermyCampDie();
        m_bInFightState = false;
    }
    if (m_eFighterState != eFighterState_InAir) m_nJumpFlyPhase = 0;  // he may have been stood up meanwhile
    const auto isTarget = [](eFighterState one) {
        return one != eFighterState_Dead && one != eFighterState_Hidden;
    };
    // Compares the old state with the new one, so it has to stand before the assignment. Targets
    // are forgotten in both directions: when he stops being a possible target and when he becomes
    // one again.
    if (isTarget(m_eFighterState) != isTarget(state)) objects().ForgetTargets();
    m_eFighterState = state;
    AdjustSkillButton();
    if (state == eFighterState_Stand) PlayStand();
}

// A hero with enough energy has a button: lit as long as he can use it.
void FighterObject::AdjustSkillButton() {
    if (m_eObjectType != eObjectType_Hero || !m_bEnergyFull || IsDead()) return;
    // Having the energy is not enough: his buffers must allow attack and skill, and he must not be
    // in the air.
    const bool canUse = m_bCanAttack && m_bCanUseSkill && m_eFighterState != eFighterState_InAir;
    if (canUse == m_bSkillButtonOn) return;
    m_bSkillButtonOn = canUse;
    setControlButtonState(canUse);
}

void FighterObject::DetectBuffState() {
    if (IsDead()) return;
    const BufferObjectManager& buffers = *m_pBufferManager;
    m_bCanAttack = buffers.isCanAttack();
    m_bCanBeAttacked = buffers.isCanAttacked();
    m_bCanInjured = buffers.isCanInjured();
    m_bCanMove = buffers.isCanMove();
    m_bCanUseSkill = buffers.isCanUseSkill();
    m_bConfused = buffers.isBeConfused();

    const int action = buffers.getPlayAction();
    m_bDizzy = action == 1;
    m_bFrozen = action == 2;
    // Being struck or in the air goes on to its own end. Otherwise he is set to stand in every
    // tick, and since m_bDizzy is already set, PlayStand picks the dizzy animation.
    if (m_bDizzy) {
        BreakCast();
        if (m_eFighterState != eFighterState_BeHit && m_eFighterState != eFighterState_InAir)
            SetFighterState(eFighterState_Stand);
    }

    const std::vector<engine::Color3B>& colors = buffers.getBufferColorVec();
    int alpha = 255;
    // The last wish that isn't -1 wins: 120, -1, 80 gives 80. Of the colours, too, the last one
    // counts.
    for (int wished : buffers.getBufferAlphaVec())
        if (wished != -1) alpha = wished;
    SetBodyColor(colors.empty() ? engine::Color3B(255, 255, 255) : colors.back());
    SetBodyOpacity(uint8_t(alpha));
    AdjustSkillButton();
}

void FighterObject::DetectExistTime() {
    ++m_nExistFrames;
    // The count is raised first, so it never equals a time of 0 and such a fighter stays. At 30
    // frames per second 2.5 seconds end at frame 75. Only that exact frame counts, so a time has
    // to be set before it has passed.
    if (m_nExistFrames == int64_t(TimeSystem::GetFPS() * m_Prop.m_fExistTime)) Die(nullptr, false, nullptr);
}

void FighterObject::DetectStateMachine() {
    constexpr int kWakeDistance = 1200;
    if (IsDead() || !GetBattleMode().enemiesSleep) return;
    // With the foremost hero at x = 500, everyone before 1700 wakes. Nothing here sends him back
    // to sleep when the heroes retreat.
    if (!m_bStateMachineActive && getPositionX() < objects().GetRightHeroPosX() + kWakeDistance)
        SetStateMachineState(true);

    // Two of them wait while the player learns to walk.
    const int id = m_Prop.m_nTemplateId;
    // Has to follow the waking above, which it takes back in the same tick.
    if ((id == 8008 || id == 8010) && GetBattleMode().isScripted &&
        GuideSystem::m_pMySelf->GetCurrentGuidingType() == 3)
        SetStateMachineState(false);
}

BuildingObject* FighterObject::GetStandBuilding() const {
    // The cast relies on SetStandBuilding, which accepts nothing but buildings.
    return static_cast<BuildingObject*>(m_pStandBuilding.get());
}

void FighterObject::SetStandBuilding(BuildingObject* building) {
    m_pStandBuilding = building;
    m_bOnBuilding = building != nullptr;
}

void FighterObject::OnStandBuildingDestory() {
    // He slides up or down to the building's own height in 0.4 seconds and keeps his x. The
    // distance must be read before the building is forgotten below.
    if (m_pStandBuilding)
        runAction(engine::moveBy(0.4f, {0, m_pStandBuilding->getPositionY() - getPositionY()}));
    SetStandBuilding(nullptr);
}

// --- Commands ---

void FighterObject::PushCommand(int command, void* payload) {
    switch (command) {
        case eCommand_Attack:
            return OnAttackCommandHandler(payload);
        case eCommand_Win:
            return OnWinCommandHandler(payload);
        case eCommand_Fail:
            return OnFailedCommandHandler(payload);
        case eCommand_Play:
            return OnPlaySkeletonAniCommandHandler(payload);
        // Orders to move do nothing here, and neither do the callbacks meant for skills.
        default:
            return;
    }
}

void FighterObject::PlayAnimation(const std::string& name, bool loop) {
    // The order lives only as long as this call, so a handler has to copy what it wants to keep.
    AnimationOrder order{name, loop};
    PushCommand(eCommand_Play, &order);
}

void FighterObject::PlayStand() {
    const std::string& stand = GetAnimationName(m_bDizzy ? AvatarData::DizzyStand : AvatarData::Stand);
    // Standing is asked for again and again, as in each tick of dizziness; without this test the
    // loop would start over every time and never get beyond its first frame.
    if (m_pAvatar && m_pAvatar->getAnimation() != stand) PlayAnimation(stand, true);
}

void FighterObject::OnPlaySkeletonAniCommandHandler(void* payload) {
    // The payload carries no type, so whoever sends eCommand_Play must pass an AnimationOrder and
    // never null.
    const AnimationOrder& order = *static_cast<const AnimationOrder*>(payload);
    if (m_pAvatar) m_pAvatar->setAnimation(0, order.name, order.loop);
}

void FighterObject::OnWinCommandHandler(void* payload) {
    PlayAnimation(GetAnimationName(AvatarData::Win), false);
}

void FighterObject::OnFailedCommandHandler(void* payload) {
    PlayAnimation(GetAnimationName(AvatarData::Fail), false);
}

void FighterObject::PushCommand(int animationSlot, std::function<void()> done, bool flag) {
    // Works only while a script controls him; otherwise nothing is played and `done` is not
    // called.
    if (m_bIsAniCtrl) PlayForScript(GetAnimationName(animationSlot), std::move(done));
}

void FighterObject::PushCommand_FightDisplay(std::function<void()> done, bool flag) {
    if (m_bIsAniCtrl) PlayForScript("enter", std::move(done));
}

// The script goes on also when the figure can't do what it asks for.
void FighterObject::PlayForScript(const std::string& animation, std::function<void()> done) {
    if (!IsHaveSkeletonAnimation(animation)) {
        if (done) done();
        return;
    }
    // Stored before the animation starts, for AniCompleteListener to call when it has played
    // through. A callback that was still waiting is replaced without being called.
    m_fnAniComplete = std::move(done);
    PlayAnimation(animation, false);
}
