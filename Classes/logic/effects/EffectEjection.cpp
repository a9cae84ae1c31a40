/*
 * Leads a chain from fighter to fighter and runs the skill's other effects on each one reached.
 * Activate only sets the start, and Tick drives the rest: after each interval jump picks the
 * nearest target and draws the way to him, and if that is a missile, fly moves it until it
 * arrives. Both then call Hurt. Fighters are held weakly, since they may leave the battle between
 * two frames.
 */
#include "logic/effects/EffectEjection.h"

#include <cmath>
#include <cstdlib>

#include "engine/Actions.h"
#include "logic/effects/EffectFactory.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "logic/skills/SkillManager.h"
#include "systems/TimeSystem.h"
#include "ui/AnimationEx.h"
#include "ui/LineEffects.h"

namespace {

constexpr float kBoltSpeed = 5000;
constexpr float kLineSeconds = 0.5f;
constexpr float kFarthest = 10000;
constexpr float kDegrees = 57.29578f;

// Where lines begin and end.
engine::Vec2 heartOf(const FighterObject& fighter) {
    return fighter.getPosition() + fighter.FindBonesPosition("st-1");
}

}  // namespace

int EffectEjection::GetEffectType() const {
    return eEffectType_Ejection;
}

bool EffectEjection::Activate() {
    const Fighters preset = targets();
    if (fetchSkillData() && !preset.empty()) {
        // The preset target is only the starting point: he counts as struck without being struck
        // here, so the first jump leads away from him.
        m_pToFighter = m_pFromFighter = preset[0];
        m_setStruck.insert(preset[0]);
        m_bRunning = row().m_nEjectionMode != SkillItemData::Missile || !preset[0]->IsDead();
    }
    if (!m_bRunning) stop();
    return m_bRunning;
}

void EffectEjection::Tick() {
    if (!m_bRunning) return;
    ++m_nFrameCount;
    // An interval of 0.5 at 30 frames a second waits 15 frames.
    if (m_pFlyNode)
        fly();
    else if (m_nFrameCount >= int(row().m_fBounceInterval * float(TimeSystem::GetFPS())))
        jump();
}

void EffectEjection::fly() {
    const engine::Vec2 way =
        m_pToFighter ? heartOf(*m_pToFighter) - m_pFlyNode->getPosition() : engine::Vec2();
    // Speed 600 at 30 frames a second gives steps of 20: from 50 away the missile moves twice and
    // arrives in the third frame. The minimum of 1 keeps a slow missile moving, and lets the
    // distance 0 of a vanished target count as arrival instead of dividing by it.
    const int step = std::max(1, row().m_nEjectionSpeed / TimeSystem::GetFPS());
    const float distance = way.length();
    if (float(step) <= distance) {
        m_pFlyNode->setPosition(m_pFlyNode->getPosition() + way * (float(step) / distance));
        m_pFlyNode->setLocalZ(int(1000 - m_pFlyNode->getPositionY()));
        return;
    }
    m_pFlyNode->removeFromParent();
    m_pFlyNode = nullptr;
    // The wait for the next jump begins at the arrival, not at the start of the flight.
    m_nFrameCount = 0;
    if (!m_pToFighter) return;  // he has left the battle meanwhile
    m_pFromFighter = m_pToFighter;
    Hurt(*m_pToFighter);
}

void EffectEjection::jump() {
    m_nFrameCount = 0;
    m_pToFighter = m_pFromFighter && m_pSource ? FindEjectionTarget() : nullptr;
    if (!m_pToFighter) return stop();
    m_setStruck.insert(m_pToFighter);
    CreateEjectionEffect();
    // A missile's blow waits for fly. Lines strike at once, as does a missile whose body couldn't
    // be created.
    if (m_pFlyNode) return;
    m_pFromFighter = m_pToFighter;
    Hurt(*m_pToFighter);
}

FighterObject* EffectEjection::FindEjectionTarget() const {
    const Fighters candidates = SkillManager::SelectTargetCamp(
        objects().GetTargets(), m_pSkill ? m_pSkill->GetSide() : m_pSource->GetFighterCamp(),
        row().m_stTargetSelect.m_nCampRelation);
    FighterObject* nearest = nullptr;
    // Starting from the reach drops whoever stands at or beyond it: with 300, fighters at 180, 250
    // and 300 leave the one at 180.
    float best = std::min(kFarthest, float(row().m_nBounceRange));
    for (FighterObject* one : candidates) {
        if (one->m_bOnBuilding || m_setStruck.contains(one)) continue;
        if (!one->m_bCanBeAttacked && !row().reachesAll()) continue;
        const float distance = one->getPosition().distance(m_pFromFighter->getPosition());
        if (distance >= best) continue;
        best = distance;
        nearest = one;
    }
    return nearest;
}

void EffectEjection::CreateEjectionEffect() {
    BaseScene* battle = currentBattle();
    const engine::Vec2 start = heartOf(*m_pFromFighter);
    const engine::Vec2 way = heartOf(*m_pToFighter) - start;
    const int z = m_pFromFighter->getLocalZ();
    const std::string& resource = row().m_szEjectionRes;
    if (row().m_nEjectionMode == SkillItemData::Missile) {
        engine::Action* play = nullptr;
        m_pFlyNode = CreateEffectBody(std::atoi(resource.c_str()), false, &play);
        if (!m_pFlyNode) return;
        m_pFlyNode->setPosition(start);
        playOnAndOn(m_pFlyNode, play);
        battle->AddObject(m_pFlyNode, z + 1);
        return;
    }
    engine::Node* line = nullptr;
    if (row().m_nEjectionMode == SkillItemData::Flash)
        line = GrowLightning::create(resource, way.length(), kBoltSpeed);
    if (row().m_nEjectionMode == SkillItemData::Line)
        line = ScrollingSprite::create(resource, way.length(), float(row().m_nEjectionSpeed));
    if (!line) return;
    line->setPosition(start);
    // Radians become degrees with the sign turned: an angle of pi/2 gives -90.
    line->setRotation(-way.angle() * kDegrees);
    line->runAction(engine::sequence({engine::delay(kLineSeconds), engine::removeSelf()}));
    battle->AddObject(line, (z + m_pToFighter->getLocalZ()) / 2);
}

void EffectEjection::Hurt(FighterObject& target) {
    ++m_nBounceCount;
    if (target.IsDead()) return;
    for (int type : row().m_vecEffectId) {
        // Its own type is left out, else every bounce would begin another chain.
        IEffect* effect = type == eEffectType_Ejection ? nullptr : EffectFactory::CreateEffect(type);
        if (!effect) continue;
        setUpChild(*effect, target);
        // Has to come before Activate, where the damage is worked out. The first bounce passes 1,
        // so it is already weakened.
        effect->SetDecayPhases(m_nBounceCount);
        effect->Activate();
    }
    if (m_nBounceCount == int(upProp(SkillItemData::BounceCount))) stop();
}

void EffectEjection::stop() {
    m_bRunning = false;
    finish();
}

void EffectEjection::Destory() {
    // The missile hangs in the battle, not on this effect, and would stay there if the effect
    // ended in mid-flight.
    if (m_pFlyNode) m_pFlyNode->removeFromParent();
    m_pFlyNode = nullptr;
    IEffect::Destory();
}
