/*
 * Strikes at once at each stroke of the animation, without bullets. A stroke goes to the targets
 * present or, if there are none and the skill aims at a point, to that point. Flashes and lines
 * may then link the caster to his targets; they are kept in m_links, redrawn by Tick and removed
 * by time, by the loss of the target or with the cast. Links that run by time also hold back the
 * end of the cast.
 */
#include "logic/skills/UntrackedAttackSkill.h"

#include <algorithm>

#include "engine/Actions.h"
#include "engine/Log.h"
#include "logic/frame/BaseScene.h"
#include "logic/skills/SkillManager.h"
#include "tables/SkillTable.h"
#include "ui/LineEffects.h"

namespace {

constexpr float kFlashSpeed = 5000;  // points a second
constexpr float kLineSpeed = 5;      // of its picture, points a frame

}  // namespace

bool UntrackedAttackSkill::Run() {
    BaseSkillObject::Run();
    const bool hasTargets = SkillSelectTarget();
    SkillAttackAniOrder();
    if (!GetRow()->m_bAttackAlert) showCasterEffects();
    startSounds();
    showExtraEffect();
    return hasTargets;
}

void UntrackedAttackSkill::showExtraEffect() {
    const SkillItemData& row = *GetRow();
    if (row.m_nExtraEffectId == -1) return;
    if (row.m_nExtraEffectMode == SkillItemData::OnCaster) showExtraEffectOnCaster();
    // Each target gets a node of its own, as a node can have just one parent.
    if (row.m_nExtraEffectMode == SkillItemData::OnTargets)
        for (FighterObject* target : targets())
            if (engine::Node* node = CreateEffectFromCache(row.m_nExtraEffectId))
                target->AddEffect(node, "-1", 1, true);
    engine::Vec2 point;
    if (row.m_nExtraEffectMode != SkillItemData::AtAimPoint || !currentBattle() || !findAimPoint(point))
        return;
    if (engine::Node* node = CreateEffectFromCache(row.m_nExtraEffectId)) {
        node->setPosition(point);
        currentBattle()->AddObject(node);
    }
}

void UntrackedAttackSkill::OnStroke() {
    if (m_nAttackIndex == 0) {
        DetectPassiveSkill(SkillItemData::Strikes, targets(), m_fTargetFixedRange);
        rewardCaster();
    }
    if (GetRow()->m_bAttackAlert) showAlertHit();
    // Asked for anew, after the passive skills have run, instead of reusing the list they were
    // given.
    const auto present = targets();
    if (!present.empty())
        strikeTargets(present);
    else if (GetRow()->aimsAtPoint())
        strikePoint();
}

void UntrackedAttackSkill::showAlertHit() {
    const SkillItemData& row = *GetRow();
    // Index 2 with two effects is logged: that stroke has no effect of its own and falls back to
    // -1.
    if (m_nAttackIndex >= int(row.m_vecHitEffect.size()))
        engine::log("skillType: AttackAlert, HitEffectSize: %d, skillPhases: %d",
                    int(row.m_vecHitEffect.size()), m_nAttackIndex);
    if (engine::Node* node = makeEffectNode(entryOr(row.m_vecHitEffect, m_nAttackIndex, -1))) {
        const engine::Vec2 point = alertPoint();
        node->setPosition(point);
        // The higher the place, the further back it is drawn: a y of 200 gives 801 and one of 300
        // gives 701.
        if (m_pSource->getParent()) m_pSource->getParent()->addChild(node, 1001 - int(point.y));
    }
    playBattleSound(row.m_nHitSound);
}

void UntrackedAttackSkill::strikeTargets(const std::vector<FighterObject*>& targets) {
    const SkillItemData& row = *GetRow();
    // References keep the targets valid while strikes may remove some of them.
    const std::vector<engine::Ref<FighterObject>> kept(targets.begin(), targets.end());
    for (FighterObject* target : targets) {
        if (row.m_bAttackAlert)
            strike(nullptr, alertPoint(), m_nAttackIndex);
        else
            strike(target, {}, m_nAttackIndex);
        // Hit effects and their sound belong to the first stroke; later ones strike without them.
        // Alert skills skip the effects here because showAlertHit has placed theirs.
        if (m_nAttackIndex == 0) {
            for (size_t i = 0; i < row.m_vecHitEffect.size() && !row.m_bAttackAlert; ++i) {
                const int effectId = row.m_vecHitEffect[i];
                engine::Node* node = effectId != -1 ? CreateEffectFromCache(effectId) : nullptr;
                if (!node || !currentBattle()) continue;
                setHitEffectZ(node, entryOr(row.m_vecHitEffectZMode, int(i), 0), target);
                node->setPosition(target->getPosition());
                // The caster is tested again, since the strike above may have cost him his life
                // and this reference.
                mirror(node, m_pSource && m_pSource->GetFighterFace() == FighterObject::eFighterFace_Left);
                currentBattle()->AddObject(node);
            }
            playBattleSound(row.m_nHitSound);
        }
        if (row.m_nLinkEffectType == SkillItemData::Flash) ThunderEffect(target);
        if (row.m_nLinkEffectType == SkillItemData::Line) LineEffect(target);
    }
}

void UntrackedAttackSkill::strikePoint() {
    const SkillItemData& row = *GetRow();
    engine::Vec2 point;
    findAimPoint(point);
    // Depth and facing are read before the strike, so nothing below needs the caster any more.
    const int z = m_pSource->getLocalZ() + 1;
    const bool isLeft = m_pSource->GetFighterFace() == FighterObject::eFighterFace_Left;
    strike(nullptr, point, m_nAttackIndex);
    if (m_nAttackIndex != 0) return;
    for (int effectId : row.m_vecHitEffect) {
        engine::Node* node = effectId != -1 ? CreateEffectFromCache(effectId) : nullptr;
        if (!node || !currentBattle()) continue;
        node->setPosition(point);
        mirror(node, isLeft);
        currentBattle()->AddObject(node, z);
    }
    playBattleSound(row.m_nHitSound);
}

void UntrackedAttackSkill::ThunderEffect(FighterObject* target) {
    addLink<GrowLightning>(target, kFlashSpeed);
}

void UntrackedAttackSkill::LineEffect(FighterObject* target) {
    addLink<ScrollingSprite>(target, kLineSpeed);
}

// A link by time is made at every stroke, one that lasts with its target at the first stroke
// alone, and other modes make none.
template <class Picture>
void UntrackedAttackSkill::addLink(FighterObject* target, float speed) {
    const SkillItemData& row = *GetRow();
    const bool isTimed = row.m_nLineFinishMode == SkillItemData::AfterItsTime;
    const bool isLasting = row.m_nLineFinishMode == SkillItemData::WithTarget && m_nAttackIndex == 0;
    if ((!isTimed && !isLasting) || !m_pSource || !currentBattle()) return;
    Picture* picture = Picture::create(row.m_strLinkEffectFile, 0, speed);
    if (!picture) return;
    // The picture is held twice, as the node to place and turn and as the line whose length is
    // set.
    const Link link{picture, picture, target};
    m_links.push_back(link);
    // Set once: stretch changes length, depth and angle, but not the position, so the start stays
    // here even if the caster moves.
    picture->setPosition(m_pSource->getPosition() +
                         m_pSource->FindBonesPosition(entryOr(row.m_vecCasterBone, m_nAttackIndex, "root")));
    // Before it joins the battle, so that it doesn't appear with a wrong length or angle.
    stretch(link);
    currentBattle()->AddObject(picture);
    if (!isTimed) return;
    // The action belongs to the picture, so a strong reference in it would keep the picture alive
    // in a circle. The cast may be gone when the time is up, hence the test.
    picture->runAction(engine::sequence(
        {engine::delay(row.m_fLinkEffectTime), engine::call([cast = engine::Weak<UntrackedAttackSkill>(this),
                                                             node = engine::Weak<engine::Node>(picture)] {
             if (cast) cast->removeLink(node);
         })}));
}

// From the caster to the target, wherever they are now. It begins where it has begun.
void UntrackedAttackSkill::stretch(const Link& link) const {
    if (!m_pSource || !link.target) return;
    const SkillItemData& row = *GetRow();
    // The bones are those of the latest stroke, also for links that an earlier one made.
    const engine::Vec2 start = m_pSource->getPosition() + m_pSource->FindBonesPosition(entryOr(
                                                              row.m_vecCasterBone, m_nAttackIndex, "root"));
    const engine::Vec2 end = link.target->getPosition() + link.target->FindBonesPosition(entryOr(
                                                              row.m_vecTargetBone, m_nAttackIndex, "root"));
    link.line->setLength(start.distance(end));
    // Halfway between the two: depths of 10 and 20 give 15.
    link.node->setLocalZ((m_pSource->getLocalZ() + link.target->getLocalZ()) / 2);
    // From radians to degrees, with the sign turned because rotation counts the other way: a
    // target 45 degrees up to the right gives -45.
    link.node->setRotation(-(end - start).angle() * 57.29578f);
}

// A node without a link, or null, changes nothing, so a late call after Destroy does no harm. The
// node leaves its parent first, as erasing the link ends the access to it.
void UntrackedAttackSkill::removeLink(const engine::Node* node) {
    const auto place =
        std::find_if(m_links.begin(), m_links.end(), [node](const Link& link) { return link.node == node; });
    if (place == m_links.end()) return;
    place->node->removeFromParent();
    m_links.erase(place);
}

// Links that last with their target don't delay the end; Destroy takes them away.
bool UntrackedAttackSkill::waitsForLinks() const {
    return GetRow()->m_nLineFinishMode == SkillItemData::AfterItsTime && !m_links.empty();
}

void UntrackedAttackSkill::Tick() {
    BaseSkillObject::Tick();
    // Asked at every tick, because removeLink takes a link away without ending the cast.
    if (GetRow()->m_nLineFinishMode == SkillItemData::AfterItsTime) finishWhenOver();
    for (const Link& link : m_links)
        stretch(link);
    if (GetRow()->m_nLineFinishMode != SkillItemData::WithTarget) return;
    // One lost link goes in each tick, so the list isn't changed while it is being walked: of two
    // targets that die together, the second loses his link a tick later.
    const auto lost = std::find_if(m_links.begin(), m_links.end(),
                                   [](const Link& link) { return !link.target || link.target->IsDead(); });
    if (lost != m_links.end()) removeLink(lost->node);
}

void UntrackedAttackSkill::OnSkillFinish() {
    if (m_bStarted && !waitsForLinks()) BaseSkillObject::OnSkillFinish();
}

void UntrackedAttackSkill::Destroy() {
    BaseSkillObject::Destroy();
    for (const Link& link : m_links)
        link.node->removeFromParent();
    m_links.clear();
}
