/*
 * Moves the caster a step each frame and strikes the fighters between his last place and his new
 * one. Run works out how many frames the run lasts, an animation event sets it going, and Tick
 * then moves first and strikes afterwards, until the frames are used up or the animation ends.
 * m_nLastX carries the start of the stretch from one frame to the next.
 */
#include "logic/skills/RushSkill.h"

#include <cstdlib>

#include "logic/frame/ObjectManager.h"
#include "logic/skills/SkillManager.h"
#include "systems/TimeSystem.h"
#include "tables/MediaTables.h"
#include "tables/SkillTable.h"

bool RushSkill::Run() {
    BaseSkillObject::Run();
    showCasterEffects();
    startSounds();
    showExtraEffectOnCaster();
    const SkillItemData& row = *GetRow();
    // 600 points at 1200 a second and 60 frames a second make 30 frames. A speed of 0 leaves the
    // count at 0, so there is no division and the run ends at its first tick.
    if (row.m_nRushSpeed > 0)
        m_nRushFrames =
            int(float(row.m_nRushDistance) / float(row.m_nRushSpeed) * float(TimeSystem::GetFPS()));
    m_nLastX = int(m_pSource->getPositionX());
    m_pSource->PlayAnimation(m_pSource->GetAnimationName(AvatarData::Rush), true);
    gainEnergy();
    passTurn();
    return true;
}

void RushSkill::OnSkeletonEventCommandHandler(void* payload) {
    BaseSkillObject::OnSkeletonEventCommandHandler(payload);
    m_bRushing = true;
}

void RushSkill::OnSkeletonEndCommandHandler(void* payload) {
    if (m_bStarted) m_bRushing = false;
    BaseSkillObject::OnSkeletonEndCommandHandler(payload);
}

void RushSkill::Tick() {
    BaseSkillObject::Tick();
    if (!m_bRushing || !m_pSource) return;
    // Counted before the test: 30 frames give 30 moves, and the 31st tick ends the run.
    if (++m_nTickCount > m_nRushFrames) {
        m_bRushing = false;
        m_bSkeletonAniFinished = true;
        return OnSkeletonAniFinish();
    }
    move();
    beginStrikes();
    strikePassed();
    endStrikes();
}

void RushSkill::move() {
    const bool toTheRight = m_pSource->GetFighterFace() == FighterObject::eFighterFace_Right;
    const float step = freeStep(float(GetRow()->m_nRushSpeed) / float(TimeSystem::GetFPS()), toTheRight);
    m_pSource->setPosition(m_pSource->getPosition() + engine::Vec2(toTheRight ? step : -step, 0));
}

float RushSkill::freeStep(float step, bool toTheRight) const {
    const float x = m_pSource->getPositionX();
    const int y = int(m_pSource->getPositionY());
    const float reach = step + float(m_pSource->m_Prop.m_nBodyWidth / 2);
    for (const FighterObject* building : objects().GetTargets()) {
        if (building->GetObjectType() != eObjectType_Building) continue;
        const int bottom = int(building->getPositionY()) + building->m_Prop.m_nGroundOffset;
        if (y <= bottom || y >= bottom + building->m_Prop.m_nBodyHeight) continue;
        const float half = float(building->m_Prop.m_nBodyWidth / 2);
        const float gap =
            toTheRight ? building->getPositionX() - half - x : x - building->getPositionX() - half;
        // Cut so that the edge of his body stops at the wall: step 20, half body 20 and gap 30
        // give 20 - (40 - 30) = 10, which leaves his centre 20 away from it.
        if (gap > 0 && gap < reach) return step - (reach - gap);
    }
    return step;
}

void RushSkill::strikePassed() {
    const SkillItemData& row = *GetRow();
    const int x = int(m_pSource->getPositionX());
    const int y = int(m_pSource->getPositionY());
    const auto candidates =
        SkillManager::SelectTargetCamp(objects().GetTargets(), GetSideInMind(), row.m_nTargetCamp);
    // References keep a fighter valid until the loop is over, even if a strike removes him.
    const std::vector<engine::Ref<FighterObject>> kept(candidates.begin(), candidates.end());
    for (FighterObject* one : candidates) {
        if (one->m_bOnBuilding || one == m_pSource || m_setHitFighter.contains(one)) continue;
        if (!one->m_bCanBeAttacked && !row.reachesAll()) continue;
        // Between 100 and 120 a fighter at 110 has been passed; a hit height of 80 lets him stand
        // up to 40 higher or lower.
        const bool isPassed = std::abs(int(one->getPositionX()) - m_nLastX) <= std::abs(x - m_nLastX) &&
                              std::abs(int(one->getPositionY()) - y) <= row.m_nRushHitHeight / 2;
        if (!isPassed) continue;
        m_setHitFighter.insert(one);
        DetectPassiveSkill(SkillItemData::Strikes, one, m_fTargetFixedRange);
        strike(one, {}, 0);
    }
    m_nLastX = x;
}
