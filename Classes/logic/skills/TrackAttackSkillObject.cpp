/*
 * Fires bullets at the strokes of the animation and does the damage when they report back.
 * OnStroke chooses the aim by the target rule, and shoot enters each bullet in m_vecBullet. Tick
 * drives the bullets, which call hitTarget on arrival or crossTarget on the way. The list decides
 * whether a report is accepted and whether the cast may finish.
 */
#include "logic/skills/TrackAttackSkillObject.h"

#include <algorithm>

#include "engine/Director.h"
#include "logic/frame/BaseScene.h"
#include "tables/SkillTable.h"

namespace {

constexpr int kBulletZ = 999;

}  // namespace

bool TrackAttackSkillObject::Run() {
    BaseSkillObject::Run();
    const bool hasTargets = SkillSelectTarget();
    SkillAttackAniOrder();
    // An alert skill uses its caster effects as marks, which markTarget places one at a time.
    if (!GetRow()->m_bAttackAlert) showCasterEffects();
    startSounds();
    if (GetRow()->m_nExtraEffectId > 0) showExtraEffectOnCaster(0);
    return hasTargets;
}

void TrackAttackSkillObject::OnStroke() {
    const SkillItemData& row = *GetRow();
    if (m_nAttackIndex == 0) rewardCaster();
    const engine::Vec2 place = m_pSource->getPosition();
    const float ahead = m_pSource->GetFighterFace() == FighterObject::eFighterFace_Left ? -1 : 1;
    const int rule = row.m_nTargetSelectType;
    if (rule == SkillItemData::ScreenPoint) {
        // A ratio of 0.5 on a width of 1280 is 640 on the screen, which the scene turns into a
        // place on the map. The height is the caster's.
        const float screenX = engine::Director::get().getWinSize().width * m_fScreenRatio;
        const BaseScene* scene = currentBattle();
        const float x = scene ? scene->getNodeMapPosition({screenX, 0}).x : screenX;
        return shoot(BulletObject::eTrackMode_Point, nullptr, {x, place.y});
    }
    // A caster at 1000 who faces left with a parameter of 300 aims at 700.
    if (rule == SkillItemData::PointAhead)
        return shoot(BulletObject::eTrackMode_Point, nullptr,
                     place + engine::Vec2(ahead * row.m_fTargetSelectParam, 0));
    // Compared by number, so this depends on the order in which the rules are declared.
    if (rule < SkillItemData::CasterHimself || rule > SkillItemData::MainHero) return;

    const auto present = targets();
    const std::vector<engine::Ref<FighterObject>> kept(present.begin(), present.end());
    // With nobody there a bullet still flies: a range of 500 and a body height of 200 put its end
    // 400 ahead and 50 up.
    if (present.empty())
        return shoot(BulletObject::eTrackMode_Target, nullptr,
                     place + engine::Vec2(ahead * 0.8f * row.m_fAttackRange,
                                          float(m_pSource->m_Prop.m_nBodyHeight / 4)));
    // One bullet for the marked place, instead of one for each target.
    if (row.m_bAttackAlert) return shoot(BulletObject::eTrackMode_Point, nullptr, alertPoint());
    for (FighterObject* target : present)
        shoot(BulletObject::eTrackMode_Target, target, target->getPosition());
}

void TrackAttackSkillObject::shoot(int trackMode, FighterObject* target, engine::Vec2 point) {
    BaseScene* scene = currentBattle();
    if (!scene || !m_pSource) return;
    const engine::Ref<BulletObject> bullet =
        BulletObject::create(this, trackMode, m_pSource, target, point, m_nAttackIndex, GetRow());
    // Entered before it is shot, because reports from bullets outside the list are ignored.
    m_vecBullet.push_back(bullet);
    scene->AddObject(bullet, kBulletZ);
    bullet->shoot();
}

bool TrackAttackSkillObject::isFlying(const IObject* bullet) const {
    return std::any_of(m_vecBullet.begin(), m_vecBullet.end(),
                       [bullet](const auto& one) { return one.get() == bullet; });
}

void TrackAttackSkillObject::hitTarget(IObject* object) {
    if (!isFlying(object)) return;
    // This reference keeps the bullet alive when it is erased from the list below.
    const engine::Ref<BulletObject> bullet = static_cast<BulletObject*>(object);
    const engine::Ref<FighterObject> target = bullet->getHitTarget();
    beginStrikes();
    // Passive skills are set off by bullets of the first stroke, not by those of later ones.
    if (bullet->getShootIndex() == 0 && target)
        DetectPassiveSkill(SkillItemData::Strikes, target, m_fTargetFixedRange);
    playBattleSound(GetRow()->m_nHitSound);
    strike(GetRow()->aimsAtPoint() ? nullptr : target.get(), bullet->getHitPoint(), bullet->getShootIndex());
    showHit(*bullet);
    playBattleSound(GetRow()->m_nHitSound);
    // Taken out before endStrikes, so that OnSkillFinish no longer waits for it and a second
    // report of the same bullet has no effect.
    m_vecBullet.erase(std::remove(m_vecBullet.begin(), m_vecBullet.end(), bullet), m_vecBullet.end());
    endStrikes();
}

void TrackAttackSkillObject::showHit(const BulletObject& bullet) {
    const SkillItemData& row = *GetRow();
    const FighterObject* target = row.aimsAtPoint() ? nullptr : bullet.getHitTarget();
    for (size_t i = 0; i < row.m_vecHitEffect.size(); ++i) {
        engine::Node* node = currentBattle() ? makeEffectNode(row.m_vecHitEffect[i]) : nullptr;
        if (!node) continue;
        if (target) node->setScale(target->m_Prop.m_fEffectScale);
        if (!row.aimsAtPoint()) setHitEffectZ(node, entryOr(row.m_vecHitEffectZMode, int(i), 0), target);
        node->setPosition(bullet.getHitPoint());
        currentBattle()->AddObject(node);
    }
}

// The bullet stays in the list, since it flies on and may cross others or still arrive. The
// effects hang on the avatar of the fighter and move with him.
void TrackAttackSkillObject::crossTarget(IObject* object, IObject* crossed) {
    if (!isFlying(object)) return;
    auto* target = static_cast<FighterObject*>(crossed);
    beginStrikes();
    strike(target, {}, static_cast<BulletObject*>(object)->getShootIndex());
    for (int effectId : GetRow()->m_vecHitEffect) {
        engine::Node* node = target->GetAvatarNode() ? makeEffectNode(effectId) : nullptr;
        if (!node) continue;
        node->setScale(target->m_Prop.m_fEffectScale);
        target->GetAvatarNode()->addChild(node);
    }
    playBattleSound(GetRow()->m_nHitSound);
    endStrikes();
}

void TrackAttackSkillObject::Tick() {
    BaseSkillObject::Tick();
    // A copy, because a bullet that arrives during its Tick is erased from m_vecBullet by
    // hitTarget.
    const auto bullets = m_vecBullet;
    for (const auto& bullet : bullets)
        bullet->Tick();
}

// A call that comes while bullets are in flight is dropped, not remembered, so the cast ends at a
// later call.
void TrackAttackSkillObject::OnSkillFinish() {
    if (m_bStarted && m_vecBullet.empty()) BaseSkillObject::OnSkillFinish();
}

void TrackAttackSkillObject::Destroy() {
    BaseSkillObject::Destroy();
    // The bullets were created with this cast as their delegate, so they end together with it.
    for (const auto& bullet : m_vecBullet)
        bullet->Destroy();
    m_vecBullet.clear();
}
