/*
 * Turns a skill into a cast object whose class follows from flags in the skill's row, and
 * registers it once its Init has succeeded.
 */
#include "logic/skills/SkillFactory.h"

#include <cstdlib>

#include "logic/frame/ObjectManager.h"
#include "logic/skills/AttractSkill.h"
#include "logic/skills/DirectEffectSkill.h"
#include "logic/skills/RushSkill.h"
#include "logic/skills/TrackAttackSkillObject.h"
#include "logic/skills/UntrackedAttackSkill.h"
#include "tables/SkillTable.h"

namespace {

template <class Kind>
BaseSkillObject* make(const SkillData& skill) {
    auto* cast = new Kind;
    // Handed over before Init, so a failed Init can simply return null without a delete here.
    engine::keepUntilFrameEnd(cast);
    return cast->Init(skill) ? cast : nullptr;
}

BaseSkillObject* makeKind(const SkillData& skill) {
    const SkillItemData& row = *skill.m_pSkillItem;
    // The first flag that is set wins, so the order matters for a row with several.
    if (row.m_bAttract) return make<AttractSkill>(skill);
    if (row.m_bDirectEffect) return make<DirectEffectSkill>(skill);
    if (row.m_bRush) return make<RushSkill>(skill);
    if (row.m_bTrackBullet) return make<TrackAttackSkillObject>(skill);
    return make<UntrackedAttackSkill>(skill);
}

}  // namespace

BaseSkillObject* SkillFactory::CreateSkill(const SkillData* skill) {
    if (!skill || !skill->m_pSkillItem) return nullptr;
    BaseSkillObject* cast = makeKind(*skill);
    if (cast) objects().InsertObject(cast);
    return cast;
}

// The draw lies from 0 up to just below 1, so a chance of 0 can't succeed.
bool rollChance(double chance) {
    return chance - double(lrand48()) / 2147483648.0 > 1e-6;
}
