/*
 * Gives the state machines their common answers and orders: whom to strike, whether opponents are
 * left, and how to reach them. Candidates come as lists from the skill or the camp, and nearest
 * picks one of them. Walking and attacking are mostly pushed to the fighter as commands, not
 * carried out here. SetAIHolder must come first, since the methods work on that fighter.
 */
#include "logic/ai/BaseAI.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "logic/ai/BaseMoveController.h"
#include "logic/frame/BaseScene.h"
#include "logic/frame/ObjectManager.h"
#include "logic/skills/SkillManager.h"
#include "tables/SkillTable.h"

namespace {

// An exclusive limit: somebody exactly this far away isn't chosen.
constexpr float kFarthestTarget = 10000;

FighterObject::eFighterCamp otherCamp(int camp) {
    if (camp == FighterObject::eFighterCamp_Own) return FighterObject::eFighterCamp_Enemy;
    if (camp == FighterObject::eFighterCamp_Enemy) return FighterObject::eFighterCamp_Own;
    // Any other camp has no opposite, and the callers then find nobody.
    return FighterObject::eFighterCamp_None;
}

// The living fighters of a camp but him.
std::vector<FighterObject*> othersOfCamp(FighterObject::eFighterCamp camp, const FighterObject* him) {
    std::vector<FighterObject*> fighters;
    if (camp == FighterObject::eFighterCamp_None) return fighters;
    objects().GetObjectList(fighters, camp);
    fighters.erase(std::remove(fighters.begin(), fighters.end(), him), fighters.end());
    return fighters;
}

// The first of the nearest; null when all are too far away.
template <class Distance>
FighterObject* nearest(const std::vector<FighterObject*>& fighters, Distance distance) {
    FighterObject* result = nullptr;
    float least = kFarthestTarget;
    for (FighterObject* fighter : fighters) {
        const float away = distance(*fighter);
        // Equal distances keep the earlier fighter: of 80, 50 and 50 the second one is chosen.
        if (away >= least) continue;
        least = away;
        result = fighter;
    }
    return result;
}

// Whether somebody whom he touches stands on the point or in the way to it.
bool isWayBlocked(const FighterObject& walker, engine::Vec2 point) {
    const engine::Vec2 from = walker.getPosition();
    for (const FighterObject* other : walker.m_setContact.all()) {
        const engine::Vec2 place = other->getPosition();
        const int half = other->m_Prop.m_nBodyWidth / 2;
        // The point itself is taken if it lies within half the other's width: with a width of 60,
        // a distance of 29 blocks and 30 doesn't.
        if (half > int(place.distance(point))) return true;
        // In the way is who stands between both heights and is near both ends sideways. On a level
        // way the two heights are equal and nobody is between them, so only the check above can
        // block.
        const bool isBetween = place.y > std::min(from.y, point.y) && place.y < std::max(from.y, point.y);
        if (isBetween && std::abs(point.x - place.x) < half && std::abs(from.x - place.x) < half) return true;
    }
    return false;
}

}  // namespace

FighterObject* BaseAI::SelectTarget(FighterObject* from) {
    const SkillData* skill = m_pAIHolder->GetCurrentSkillData();
    if (!skill) return nullptr;
    const float x = from->getPositionX();
    // Only the distance to the left or right counts here, while SelectClosestUnlockedTarget
    // measures the straight line.
    return nearest(SkillManager::m_pMySelf->SelectTarget(from, skill),
                   [x](const FighterObject& one) { return std::abs(one.getPositionX() - x); });
}

FighterObject* BaseAI::SelectClosestUnlockedTarget() {
    const SkillData* skill = m_pAIHolder->GetCurrentSkillData();
    if (!skill) return nullptr;
    auto candidates = SkillManager::SelectTargetCamp(objects().GetTargets(), campInMind(*m_pAIHolder),
                                                     skill->m_pSkillItem->m_nTargetCamp);
    // Settled before anybody is removed. If somebody can be attacked, those who can't are dropped;
    // if nobody can, they stay, so that there is still someone to approach.
    const bool canAnyBeAttacked = std::any_of(candidates.begin(), candidates.end(),
                                              [](const FighterObject* one) { return one->m_bCanBeAttacked; });
    const auto isNoTarget = [this, canAnyBeAttacked](const FighterObject* one) {
        return one == m_pAIHolder || one->m_bOnBuilding || one->IsBackHome() ||
               (canAnyBeAttacked && !one->m_bCanBeAttacked);
    };
    candidates.erase(std::remove_if(candidates.begin(), candidates.end(), isNoTarget), candidates.end());
    const engine::Vec2 here = m_pAIHolder->getPosition();
    return nearest(candidates, [here](const FighterObject& one) { return one.getPosition().distance(here); });
}

bool BaseAI::IsHaveOppositeFighter() {
    const FighterObject::eFighterCamp camp = otherCamp(campInMind(*m_pAIHolder));
    return camp != FighterObject::eFighterCamp_None && objects().IsAnybodyLeft(camp, m_pAIHolder);
}

bool BaseAI::IsOppositeFighterAllBeLocked() {
    const auto others = othersOfCamp(otherCamp(m_pAIHolder->GetFighterCamp()), m_pAIHolder);
    // all_of is true for an empty list, so that case is ruled out first: without opponents nobody
    // counts as held.
    return !others.empty() && std::all_of(others.begin(), others.end(), [](const FighterObject* one) {
        return one->GetFighterState() == FighterObject::eFighterState_Held;
    });
}

bool BaseAI::IsInAttackRange() {
    return m_pAIHolder->IsCanUseSkill();
}

void BaseAI::Attack() {
    m_pAIHolder->PushCommand(FighterObject::eCommand_Attack, nullptr);
}

// The player's fighters stop where they reach their target, so that they don't stand in each other's way.
void BaseAI::MoveToPoint(FighterObject* target) {
    engine::Vec2 point = target->getPosition();
    const SkillData* skill = m_pAIHolder->GetCurrentSkillData();
    // Others, and skills with a tracking bullet, head for the target's own position.
    if (m_pAIHolder->GetFighterCamp() == FighterObject::eFighterCamp_Own && skill &&
        !skill->m_pSkillItem->m_bTrackBullet) {
        const int halves = m_pAIHolder->m_Prop.m_nBodyWidth / 2 + target->m_Prop.m_nBodyWidth / 2;
        // A range of 100 and widths of 60 and 40 give 100 + 30 + 20 - 2 = 148. Coming from the
        // left to a target at x 500, he stops at 352.
        const float reach = skill->m_pSkillItem->m_fAttackRange + float(halves - 2);
        const float side = m_pAIHolder->getPositionX() < point.x ? -reach : reach;
        const engine::Vec2 inReach(point.x + side, point.y);
        // If somebody blocks that place, he goes on towards the target itself.
        if (!isWayBlocked(*m_pAIHolder, inReach)) point = inReach;
    }
    m_pAIHolder->PushCommand(FighterObject::eCommand_MoveTo, &point);
}

void BaseAI::BackToBornPoint() {
    const engine::Vec2 home = m_pAIHolder->m_Prop.m_InitPos;
    // A speed of 300 at 30 frames a second gives a step of 10: from 9 away he is put on his post,
    // from 10 he still walks.
    const float step = m_pAIHolder->GetCommonProp(FighterObject::eProp_MoveSpeed) / battleFrameRate();
    if (m_pAIHolder->getPosition().distance(home) < step) {  // else a fast one would run to and fro over it
        m_pAIHolder->setPosition(home);
    } else {
        engine::Vec2 point = home;
        m_pAIHolder->PushCommand(FighterObject::eCommand_MoveTo, &point);
    }
    startRunning("move");
}

int BaseAI::GetBornDistance() const {
    return int(m_pAIHolder->getPosition().distance(m_pAIHolder->m_Prop.m_InitPos));
}

void BaseAI::approach(FighterObject& target, int levelBeyond) {
    m_pAIHolder->m_pTarget = &target;
    const float way = target.getPositionX() - m_pAIHolder->getPositionX();
    // With a limit of 500, a target 600 to the side is approached on the level, and one 499 away
    // by MoveToPoint, which also changes the height.
    if (std::abs(int(way)) < levelBeyond) return MoveToPoint(&target);
    int direction = way > 0 ? BaseMoveController::eDirecton_Right : BaseMoveController::eDirecton_Left;
    m_pAIHolder->PushCommand(FighterObject::eCommand_Move, &direction);
}

void BaseAI::startRunning(const std::string& animation) {
    // Later frames of the same run end here, so the animation is asked for only once.
    if (m_pAIHolder->GetFighterState() == FighterObject::eFighterState_Move) return;
    m_pAIHolder->SetFighterState(FighterObject::eFighterState_Move);
    m_pAIHolder->PlayAnimation(animation, true);
}

bool BaseAI::isEnemyWithin(int range, float rightLimit) const {
    const auto enemies = SkillManager::SelectTargetCamp(objects().GetTargets(), campInMind(*m_pAIHolder), 2);
    const engine::Vec2 here = m_pAIHolder->getPosition();
    // The right limit is inclusive and the range is not. Fractions of the distance are cut off
    // first: with a range of 100, somebody at 99.9 is within and somebody at 100 isn't.
    return std::any_of(enemies.begin(), enemies.end(), [&](const FighterObject* one) {
        return one != m_pAIHolder && one->getPositionX() <= rightLimit &&
               int(one->getPosition().distance(here)) < range;
    });
}
