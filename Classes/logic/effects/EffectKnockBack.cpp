/*
 * Makes one random draw for each target, tries the kinds of knock against it and carries out the
 * first that applies. A push back is over at once, while the other kinds put the target into the
 * air and into m_vecInAir. The effect stays unfinished until that list is empty: takeOff fills it,
 * onLanded takes out who has come down, and Tick takes out who is gone. In follow state the preset
 * target is kept and the roll is skipped.
 */
#include "logic/effects/EffectKnockBack.h"

#include <algorithm>
#include <cstdlib>

#include "engine/Actions.h"
#include "logic/effects/EffectBreakSkill.h"
#include "logic/effects/EffectFactory.h"
#include "logic/frame/ObjectManager.h"
#include "logic/scenes/BattleModes.h"
#include "tables/MediaTables.h"

namespace {

using Fighter = FighterObject;

// The value of a stroke; the last one counts for all that come behind it.
float valueAt(const std::vector<float>& values, int phase) {
    // With {0.5, 0.2}, phase 0 gives 0.5 and phases 1 and 5 both give 0.2; an empty list gives 0.
    return values.empty() ? 0 : values[std::min(size_t(phase), values.size() - 1)];
}

float either(bool minus, long value) {
    return float(minus ? -value : value);
}

}  // namespace

int EffectKnockBack::GetEffectType() const {
    return eEffectType_KnockBack;
}

bool EffectKnockBack::Activate() {
    // In follow state the targets set beforehand stay as they are; otherwise the skill's own
    // selection replaces them.
    const bool found = m_bFollowState ? fetchSkillData() && !targets().empty() : chooseTargets();
    if (found)
        for (Fighter* target : targets())
            if (!target->IsDead() && target->GetObjectType() != IObject::eObjectType_Building &&
                !target->m_bOnBuilding && target->m_bCanInjured)
                Hurt(*target);
    // Nobody took off, so no landing will come to end the effect. Otherwise onLanded or Tick does
    // it later.
    if (m_vecInAir.empty()) finish();
    return found;
}

void EffectKnockBack::Hurt(Fighter& target) {
    // lrand48 stays below 2^31, so the draw lies from 0 up to but not including 1, and a chance of
    // 1 always succeeds. One draw serves all kinds: with 0.3 for up and 0.5 for back, a draw of
    // 0.4 fails up and pushes back.
    const double draw = double(lrand48()) / 2147483648.0;
    const bool inAir = target.GetFighterState() == Fighter::eFighterState_InAir;
    if (!inAir && (tryKind(eKind_Up, draw, target) || tryKind(eKind_Back, draw, target) ||
                   tryKind(eKind_Fly, draw, target)))
        return;
    // On the ground floating is the last choice. In the air it is the only one, and only for a
    // fighter whose m_bJumpFlyUp is set, as SequentialFloat does.
    if (!inAir || target.m_bJumpFlyUp) tryKind(eKind_Float, draw, target);
}

// Whether this decides what happens to him: he is knocked this way, or resists it.
bool EffectKnockBack::tryKind(eKind kind, double draw, Fighter& target) {
    // Indexed by eKind, so the order has to follow that enum.
    static const int s_chances[] = {SkillItemData::KnockBackChance, SkillItemData::KnockFlyChance,
                                    SkillItemData::KnockUpChance, SkillItemData::FloatChance};
    const std::vector<float> chances = upProps(s_chances[kind]);
    // No values, or -1 as the first, means that the skill lacks this kind, and Hurt goes on to the
    // next.
    if (chances.empty() || chances[0] == -1) return false;
    const std::vector<int>& resists = target.m_Prop.m_vecKnockResist;
    // Resistance is tested before the roll and counts as a decision, so a resisted knock is not
    // replaced by another kind.
    if (size_t(kind) < resists.size() && resists[kind] == 1) return true;
    if (!m_bFollowState && draw >= valueAt(chances, m_nEffectPhases)) return false;
    // EffectSplash::Hurt reads this flag and then knocks the neighbours too, instead of playing
    // their hit animation.
    m_pSkill->m_bSplashKnock = true;
    switch (kind) {
        case eKind_Back:
            KnockBack(target);
            break;
        case eKind_Fly:
            KnockFly(target);
            break;
        case eKind_Up:
            KnockJump(target);
            break;
        case eKind_Float:
            SequentialFloat(target);
    }
    return true;
}

float EffectKnockBack::distance() const {
    return float(int(valueAt(upProps(SkillItemData::KnockDistance), m_nEffectPhases)));
}

// Moves the target in one step without a flight, so it never enters m_vecInAir. Buildings in the
// way shorten the push.
void EffectKnockBack::KnockBack(Fighter& target) {
    const engine::Vec2 from = target.getPosition();
    const bool left = int(from.x) < int(m_pSource->getPositionX());
    const float side = left ? -1 : 1;
    const float half = float(target.m_Prop.m_nBodyWidth / 2);
    float way = distance();
    std::vector<Fighter*> buildings;
    objects().GetAliveObjectList(buildings, IObject::eObjectType_Building);
    for (const Fighter* building : buildings) {
        const float bottom = building->getPositionY() + float(building->m_Prop.m_nGroundOffset);
        // Only a building whose vertical extent contains his y can stop him; its borders do not
        // count.
        if (from.y <= bottom || from.y >= bottom + float(building->m_Prop.m_nBodyHeight)) continue;
        const float edge = building->getPositionX() - side * float(building->m_Prop.m_nBodyWidth / 2);
        const float room = (edge - from.x) * side;  // from his middle to its wall
        // Pushed right from x 100 towards a building at 300 that is 100 wide, the wall is at 250
        // and the room is 150. With a half width of 20 he moves 130 at most. A negative room means
        // that the wall lies behind him.
        if (room >= 0) way = std::min(way, room - half);
    }
    target.setPosition(engine::Vec2(float(int(from.x)) + side * way, from.y));
    target.SetFighterFace(left ? Fighter::eFighterFace_Right : Fighter::eFighterFace_Left);
    detectOnce(SkillItemData::KnocksBack, &target);
    EffectBreakSkill::Break(&target, true, true);
}

void EffectKnockBack::KnockJump(Fighter& target) {
    // The jump moves only the avatar node, so the fighter's own position stays on the ground. Both
    // scalings together last 0.6 seconds like the jump, and the second undoes the first.
    target.GetAvatarNode()->runAction(engine::jumpTo(0.6f, {}, 100, 1));
    takeOff(target, target.GetAnimationName(AvatarData::Stand), true,
            engine::sequence({engine::scaleBy(0.3f, 0.9f), engine::scaleBy(0.3f, 1 / 0.9f)}));
}

void EffectKnockBack::KnockFly(Fighter& target) {
    EffectBreakSkill::Break(&target, true, true);
    float aside = 0;
    float higher = 0;
    const long drift = lrand48() % 140;
    if (currentMode().hasDice) {
        aside = either(lrand48() % 2 == 0, drift);
        higher = either(lrand48() % 2 == 0, lrand48() % 40);
    }
    const bool left = int(target.getPositionX()) < int(m_pSource->getPositionX());
    // With a distance of 200 and -50 aside, a target to the left of the source flies by -150.
    const float way = (distance() + aside) * (left ? -1.0f : 1.0f);
    target.SetFighterFace(left ? Fighter::eFighterFace_Right : Fighter::eFighterFace_Left);
    target.GetAvatarNode()->runAction(engine::jumpTo(0.65f, {}, 250 + higher, 1));
    target.runAction(engine::moveBy(0.65f, {0, float(drift)}));
    // The avatar makes the arc while the fighter node travels. Both parts last 0.65 seconds
    // together, as the jump does, so he lands where the movement ends; half of the way is covered
    // in the first 0.15 seconds.
    takeOff(target, "hit-fly", true,
            engine::sequence({engine::moveBy(0.15f, {way / 2, 0}), engine::moveBy(0.5f, {way / 2, 0})}));
    target.m_nJumpFlyCount = 1;
}

void EffectKnockBack::SequentialFloat(Fighter& target) {
    EffectBreakSkill::Break(&target, true, true);
    engine::Node* body = target.GetAvatarNode();
    // An earlier jump or float still running on the body would pull against the new movement.
    body->stopAllActions();
    body->runAction(
        engine::sequence({engine::moveTo(0.2f, {0, 180}), engine::delay(0.3f), engine::moveTo(0.3f, {})}));
    // The delay is the sum of the body's steps, 0.2 + 0.3 + 0.3; change them together, or he lands
    // too early or too late.
    takeOff(target, "floating", false, engine::delay(0.8f));
    target.m_bJumpFlyUp = true;
}

// He comes down when his flight is over, whatever has become of the effect meanwhile.
void EffectKnockBack::takeOff(Fighter& target, const std::string& animation, bool loop,
                              engine::Action* flight) {
    target.PlayAnimation(animation, loop);
    target.SetFighterState(Fighter::eFighterState_InAir);
    m_vecInAir.emplace_back(&target);
    // The callback runs on the fighter and can come after the effect is gone. The weak handle is
    // empty then, and only the report to onLanded is left out.
    const engine::Weak<EffectKnockBack> effect(this);
    target.runAction(engine::sequence({flight, engine::callWithNode([effect](engine::Node* node) {
                                           auto* fighter = static_cast<Fighter*>(node);
                                           if (!fighter->IsDead()) fighter->JumpFlyCallback();
                                           if (effect) effect->onLanded(fighter);
                                       })}));
}

void EffectKnockBack::onLanded(const Fighter* target) {
    const auto place = std::find_if(m_vecInAir.begin(), m_vecInAir.end(),
                                    [target](const auto& one) { return one.get() == target; });
    if (place != m_vecInAir.end()) m_vecInAir.erase(place);
    if (m_vecInAir.empty()) finish();
}

// Whoever leaves the battle on his way never lands.
void EffectKnockBack::Tick() {
    m_vecInAir.erase(std::remove_if(m_vecInAir.begin(), m_vecInAir.end(),
                                    [](const auto& one) { return !one || !one->GetIsValid(); }),
                     m_vecInAir.end());
    // This may happen in many frames; finish acts only the first time.
    if (m_vecInAir.empty()) finish();
}
