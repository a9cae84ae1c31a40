#pragma once

#include <vector>

#include "base/Singleton.h"
#include "logic/fighters/FighterObject.h"

// Decides whom a skill strikes: by side, by reach, then by the rule of the skill.
class SkillManager : public vestra_win::Singleton<SkillManager> {
public:
    using Fighters = std::vector<FighterObject*>;

    bool IsCanuseSkill(FighterObject* caster, const SkillData* skill) const;
    // `camp` is the side that the skill takes; -1 that of its caster.
    Fighters SelectTarget(FighterObject* caster, const SkillData* skill, int camp = -1) const;
    Fighters SelectInAttackRangeTarget(FighterObject* caster, const SkillData* skill,
                                       const Fighters& candidates) const;
    // Those on a side as seen from this camp: SkillItemData::Side.
    static Fighters SelectTargetCamp(const Fighters& candidates, int camp, int kind);

    static Fighters SelectRandomTarget(const Fighters& candidates, int count);
    static Fighters SelectPropertyLowest(int type, const Fighters& candidates, int count);
    static Fighters SelectPropertyHighest(int type, const Fighters& candidates, int count);
    static Fighters SelectProfession(int profession, const Fighters& candidates, int count);
    static Fighters SelectRangeClose(const FighterObject* caster, Fighters candidates, int count);
    static Fighters SelectRangeMiddle(const FighterObject* caster, Fighters candidates, int count);
    static Fighters SelectRangeFar(const FighterObject* caster, Fighters candidates, int count);
};

// The camp that a fighter strikes for: the other one while he is confused.
int campInMind(const FighterObject& fighter);

// An effect of the table that is an effect file, ready to be attached; it leaves its parent when it has
// played. Null and a log line for an unknown id, null for other kinds.
engine::Node* CreateEffectFromCache(int effectId);
