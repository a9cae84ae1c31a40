/*
 * Drags enemies towards the caster over a number of frames and strikes them when his animation is
 * complete. Run sorts those in reach into the pulled and the merely held, Tick moves the pulled,
 * and the complete command strikes both lists.
 */
#include "logic/skills/AttractSkill.h"

#include "logic/effects/EffectBuff.h"
#include "logic/frame/ObjectManager.h"
#include "systems/TimeSystem.h"
#include "tables/MonsterTables.h"
#include "tables/SkillTable.h"

namespace {

constexpr int kHoldSkill = 98;  // its buff lies on everybody whom the caster has got hold of

bool isHeavy(const FighterObject& fighter) {
    if (fighter.GetObjectType() != IObject::eObjectType_Monster) return false;
    const MonsterItemData* row = MonsterDataManager::m_pMySelf->GetDataById(fighter.m_Prop.m_nTemplateId);
    return row && row->m_bImmovable;
}

bool isStoppedByBuilding(const FighterObject& fighter, bool toTheRight) {
    std::vector<FighterObject*> buildings;
    objects().GetAliveObjectList(buildings, IObject::eObjectType_Building);
    for (const FighterObject* building : buildings) {
        const float way = building->getPositionX() - fighter.getPositionX();
        // Measured in the direction of the pull, so a building behind him gives a negative gap and
        // doesn't stop him. With a width of 80, one that stands 30 ahead does, as 30 is within
        // half the width.
        const float gap = toTheRight ? way : -way;
        if (gap >= 0 && gap <= float(building->m_Prop.m_nBodyWidth / 2)) return true;
    }
    return false;
}

}  // namespace

bool AttractSkill::Run() {
    BaseSkillObject::Run();
    showCasterEffects();
    startSounds();
    showExtraEffectOnCaster();
    SkillAttackAniOrder();
    // The table names half of the time.
    m_nAttractFrames = int(GetRow()->m_fAttractTime * float(TimeSystem::GetFPS()) * 2);
    const auto fighters = objects().GetFighterObjectList();
    // These references keep the fighters alive through the loop, where a buff may have
    // consequences for any of them.
    const std::vector<engine::Ref<FighterObject>> kept(fighters.begin(), fighters.end());
    for (FighterObject* one : fighters) {
        const float distance = m_pSource->getPosition().distance(one->getPosition());
        if (one->GetFighterCamp() == GetSide()) continue;
        if (distance > float(GetRow()->m_nAttractRadius)) continue;
        takeHold(one, distance);
        if (m_pSource->IsDead()) break;
    }
    return true;
}

void AttractSkill::takeHold(FighterObject* fighter, float distance) {
    // Buildings are struck later, but neither pulled nor given the buff.
    if (fighter->GetObjectType() == eObjectType_Building) {
        m_vecHold.emplace_back(fighter);
        return;
    }
    if (fighter->m_bOnBuilding) return;
    const float inner = float(GetRow()->m_nAttractInnerRadius);
    // Zero frames must end up here too, because the step below divides by them.
    if (distance <= inner || isHeavy(*fighter) || m_nAttractFrames == 0) {
        m_vecHold.emplace_back(fighter);
    } else {
        // He ends at the inner radius.
        const engine::Vec2 way = m_pSource->getPosition() - fighter->getPosition();
        // From 300 away, with an inner radius of 100 and 20 frames, a step is 1/30 of the way, or
        // 10 points; 20 of them cover the 200.
        m_vecPull.push_back({fighter, way * ((distance - inner) / distance / float(m_nAttractFrames))});
    }
    EffectBuff::AddBuff(m_pSource, fighter, kHoldSkill, m_SkillData.m_nLevel);
}

void AttractSkill::Tick() {
    BaseSkillObject::Tick();
    if (++m_nTickCount > m_nAttractFrames) return;
    for (const Pull& pull : m_vecPull)
        if (pull.fighter && !isStoppedByBuilding(*pull.fighter, pull.step.x > 0))
            pull.fighter->setPosition(pull.fighter->getPosition() + pull.step);
}

void AttractSkill::OnSkeletonCompleteCommandHandler(void*) {
    if (!m_bStarted || m_bSkeletonAniFinished) return;
    m_bSkeletonAniFinished = true;
    // The skill can't finish before endStrikes, even if the first effects are over at once.
    beginStrikes();
    if (m_pSource) passTurn();
    for (const Pull& pull : m_vecPull)
        if (pull.fighter) strike(pull.fighter, {}, 0);
    for (const auto& held : m_vecHold)
        if (held) strike(held, {}, 0);
    OnSkeletonAniFinish();
    endStrikes();
}
