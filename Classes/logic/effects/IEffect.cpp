/*
 * Carries the common course of an effect: Activate copies the skill's data, fills m_vecTargets by
 * the skill's selection, calls Hurt on each living target and then finish. Subclasses replace
 * Hurt, or Activate when their work takes longer or needs no targets. Skill, source and targets
 * are held weakly, since they may vanish while the effect goes on. fetchSkillData has to succeed
 * before row() is used, because row() follows the pointer in m_SkillData untested. An effect made
 * by another removes itself at the end; others report to the skill.
 */
#include "logic/effects/IEffect.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/Actions.h"
#include "engine/Log.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/Lead.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/BattleModes.h"
#include "logic/skills/SkillManager.h"
#include "tables/MediaTables.h"
#include "ui/Sounds.h"

namespace {

// How long nodes handed to AddEffectNode may stay after the effect itself has gone.
constexpr float kSecondsOfEffectNodes = 5;

}  // namespace

void IEffect::SetEffectSource(FighterObject* source) {
    m_pSource = source;
    if (source) source->addChild(this);
}

void IEffect::SetEffectTarget(FighterObject* target) {
    if (target) m_vecTargets.emplace_back(target);
}

// Filters anew at each call. The result holds bare pointers, so use it at once and do not keep it
// for a later frame.
IEffect::Fighters IEffect::targets() const {
    Fighters result;
    for (const auto& target : m_vecTargets)
        if (target && target->GetIsValid()) result.push_back(target);
    return result;
}

bool IEffect::fetchSkillData() {
    if (!m_pSkill || !m_pSkill->GetRow() || !m_pSource) return false;
    // A copy, so that level and row stay at hand even if the skill object disappears during the
    // effect.
    m_SkillData = *m_pSkill->GetSkillData();
    return true;
}

bool IEffect::chooseTargets() {
    if (fetchSkillData() && Activate(row().m_stTargetSelect)) return true;
    // This drops preset targets as well; otherwise Activate would still hurt them after a failed
    // selection.
    m_vecTargets.clear();
    return false;
}

bool IEffect::Activate() {
    const bool found = chooseTargets();
    // The loop runs over a list built beforehand, so Hurt may change m_vecTargets without
    // disturbing it.
    for (FighterObject* target : targets())
        if (!target->IsDead()) Hurt(*target);
    finish();
    return found;
}

bool IEffect::Activate(const SkillItemData::TargetSelectData& select) {
    if (select.m_nTargetKind == SkillItemData::Source) {
        m_vecTargets = {m_pSource};
        return true;
    }
    if (select.m_nTargetKind != SkillItemData::MonsterTarget) return GetTargetList(select);
    // This kind chooses nobody itself: the first preset target has to be a monster without
    // m_bBackHome, and the targets stay as they were set.
    const Fighters preset = targets();
    return !preset.empty() && preset[0]->GetObjectType() == IObject::eObjectType_Monster &&
           !preset[0]->m_bBackHome;
}

bool IEffect::GetTargetList(const SkillItemData::TargetSelectData& select) {
    Fighters list;
    switch (select.m_nTargetKind) {
        case SkillItemData::Everybody:
            list = objects().GetFighterObjectList();
            break;
        case SkillItemData::AllButSource:
            list = objects().GetFighterObjectList();
            list.erase(std::remove(list.begin(), list.end(), m_pSource.get()), list.end());
            break;
        case SkillItemData::AroundTarget:
        case SkillItemData::AroundSource:
            list = GetRangeList(select);
            break;
        default:
            // Other kinds keep the preset targets, but these still have to pass the camp filter
            // below.
            list = targets();
    }
    list = SkillManager::SelectTargetCamp(list, m_pSkill->GetSideInMind(), select.m_nCampRelation);
    m_vecTargets.assign(list.begin(), list.end());
    return !list.empty();
}

IEffect::Fighters IEffect::GetRangeList(const SkillItemData::TargetSelectData& select) {
    const Fighters preset = targets();
    // Stays 0 around the source. Around a target it is half of that target's width, so the range
    // starts at its edge. Without a preset target the centre remains the one from
    // SetEffectPosition.
    int half = 0;
    if (select.m_nTargetKind == SkillItemData::AroundSource) {
        m_vEffectPos = m_pSource->getPosition();
    } else if (!preset.empty()) {
        m_vEffectPos = preset[0]->getPosition();
        half = preset[0]->m_Prop.m_nBodyWidth / 2;
    }
    Fighters result;
    for (FighterObject* one : objects().GetTargets())
        if (canBeReached(*one) &&
            isInShape(*one, select.m_nRangeShape, select.m_fRangeWidth, select.m_fRangeLength, half))
            result.push_back(one);
    return result;
}

bool IEffect::canBeReached(const FighterObject& fighter) {
    return fighter.m_bCanBeAttacked && fighter.m_bCanInjured && !fighter.m_bOnBuilding;
}

bool IEffect::isInShape(const FighterObject& fighter, int shape, float width, float length, int half) const {
    const engine::Vec2 way = fighter.getPosition() - m_vEffectPos;
    // For a circle the width is the radius. With a width of 100 and a half of 20, a fighter 115
    // away counts as 95 and is inside; at 120 he counts as 100 and is outside.
    if (shape == SkillItemData::Circle) return width > float(std::max(0, int(way.length() - half)));
    // For both boxes the width is the full vertical size, centred on the position, and its border
    // is outside.
    if (width / 2 <= std::abs(way.y)) return false;
    // A length of 200 and a half of 20 reach less than 120 to either side.
    if (shape == SkillItemData::BoxAround) return length / 2 > std::abs(way.x) - half;
    if (shape != SkillItemData::BoxAhead) return false;
    const FighterObject::eFighterFace face = m_pSource->GetFighterFace();
    if (face == FighterObject::eFighterFace_None) return false;
    // Mirrored for a source that looks left, so that positive means in front of him. One exactly
    // at the centre's x is not ahead.
    const float ahead = face == FighterObject::eFighterFace_Right ? way.x : -way.x;
    return ahead > 0 && length > ahead - half;
}

bool IEffect::DetectPassiveSkill(int trigger, FighterObject* target) {
    return m_pSource->FireTriggers({trigger, &m_SkillData, target});
}

bool IEffect::detectOnce(int trigger, FighterObject* target) {
    // Only a trigger that launched something is remembered; a failed one is tried again at the
    // next target or stroke. The memory lies in the skill, so all effects of the skill share it.
    if (m_pSkill->m_setTriggered.count(trigger) > 0 || !DetectPassiveSkill(trigger, target)) return false;
    m_pSkill->m_setTriggered.insert(trigger);
    return true;
}

void IEffect::EffectHitAniOrder(FighterObject& target) const {
    std::string animation;
    if (row().m_nHitActType == SkillItemData::NamedHit) {
        const std::string* named = ofPhase(row().m_vecAttackHitAct);
        if (!named)
            engine::log("AttackHitAct.size = %d, effectPahses = %d", int(row().m_vecAttackHitAct.size()),
                        m_nEffectPhases);
        animation = named && target.IsHaveSkeletonAnimation(*named)
                        ? *named
                        : target.GetAnimationName(AvatarData::Hit);
    } else if (row().m_nHitActType == SkillItemData::SecondHit) {
        animation = target.GetAnimationName(AvatarData::SecondHit);
    }
    const FighterObject::eFighterState state = target.GetFighterState();
    // Whoever casts or moves only shakes and keeps his state, so a hit does not break off what he
    // is doing. Those in the air or dead get no reaction at all.
    if (state == FighterObject::eFighterState_Cast || state == FighterObject::eFighterState_Move)
        return target.HitShake();
    if (state == FighterObject::eFighterState_InAir || target.IsDead()) return;
    target.PlayAnimation(animation, false);
    target.SetFighterState(FighterObject::eFighterState_BeHit);
}

void IEffect::showSoon(FighterObject& target, std::function<void(FighterObject&)> look) {
    BaseScene* scene = target.GetScene();
    if (!scene) return look(target);
    // The strong handle keeps this effect alive until the look has run, which the callers' lambdas
    // need because they capture this. The fighter is held weakly, and the look is dropped if he is
    // gone.
    scene->ShowSoon([self = engine::Ref<IEffect>(this), who = engine::Weak<FighterObject>(&target),
                     look = std::move(look)] {
        if (who) look(*who);
    });
}

void IEffect::showHit(FighterObject& target, bool toScale) const {
    const int* effectId = ofPhase(row().m_vecHitEffectId);
    // No entry for this phase, or -1, means no flash; the sound is played all the same.
    engine::Node* effect = effectId && *effectId != -1 ? CreateEffectFromCache(*effectId) : nullptr;
    if (effect) {
        if (toScale) effect->setScale(effect->getScale() * target.getScale());
        target.AddEffect(effect, hitBone(), 1, true);
    }
    playSound(row().m_nHitSoundId, SoundSystem::kBattle);
}

std::string IEffect::hitBone() const {
    const std::string* bone = ofPhase(row().m_vecTargetBone);
    return bone ? *bone : "-1";
}

bool IEffect::dieWithoutLife(FighterObject& target) const {
    if (target.m_Prop.m_nHp > 0) return false;
    if (isDemoFight() && target.GetFighterCamp() == FighterObject::eFighterCamp_Own) {
        // He is left with one hit point and counts as alive.
        target.SetBlood(1);
        return false;
    }
    target.Die(&row(), false, m_pSource);
    return true;
}

float IEffect::upProp(int kind, int index) const {
    return SkillDataManager::GetSkillLevelUpProp(row(), m_SkillData.m_nLevel, kind, index);
}

std::vector<float> IEffect::upProps(int kind) const {
    return SkillDataManager::m_pMySelf->GetSkillLevelUpPropVec(row().m_nId, m_SkillData.m_nLevel, kind);
}

float IEffect::hurtRatio() const {
    // With {1, 0.5}, stroke 0 gives 1 and each later one 0.5. An empty list gives 1, which leaves
    // amounts unchanged.
    const std::vector<float>& ratios = row().m_vecSkillHurtRatio;
    if (const float* ratio = ofPhase(ratios)) return *ratio;
    return ratios.empty() ? 1 : ratios.back();
}

float IEffect::spread(float amount) {
    if (!currentMode().hasDice) return amount;
    const bool more = lrand48() % 2 == 0;
    // Steps of one hundredth from 0 to 0.10, so 100 becomes something from 90 to 110.
    const float part = float(lrand48() % 11) / 100;
    return amount * (more ? 1 + part : 1 - part);
}

void IEffect::setUpChild(IEffect& child, FighterObject& target) {
    child.SetEffectSource(m_pSource);
    child.SetEffectTarget(&target);
    child.SetSkill(m_pSkill);
    // Marks the child as made by an effect, so that finish removes it instead of reporting to the
    // skill an end that it does not expect.
    child.SetEffect(this);
    child.SetEffectPhases(m_nEffectPhases);
}

void IEffect::finish() {
    // Effects may call this repeatedly, as EffectKnockBack does from Tick; the skill must hear of
    // the end only once.
    if (m_bFinished) return;
    m_bFinished = true;
    if (m_bHasParent)
        DeleteThis();
    else if (m_pSkill)
        m_pSkill->OnEffectFinish();
}

// Not at once: whoever made it still works with it.
void IEffect::DeleteThis() {
    scheduleOnce(
        "delete this", [this](float) { Destory(); }, 0);
}

void IEffect::Destory() {
    // The nodes may still be playing, so each removes itself later without needing the effect.
    for (const auto& node : m_vecEffectNodes)
        node->runAction(engine::sequence({engine::delay(kSecondsOfEffectNodes), engine::removeSelf()}));
    m_vecEffectNodes.clear();
    // Comes last, because leaving the parent can release this effect and its members with it.
    removeFromParent();
}
