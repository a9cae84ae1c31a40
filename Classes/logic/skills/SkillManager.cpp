/*
 * Picks the fighters that a skill acts on, in three steps: SelectTarget keeps those of the wanted
 * side, then those in reach, then lets the rule of the row order or draw them and cuts the list to
 * the number of targets. The rules share small helpers that sort, join and shorten lists, and work
 * on copies, so the list of the object manager isn't reordered. The functions for the camp in mind
 * and for effect nodes stand apart from this path.
 */
#include "logic/skills/SkillManager.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/Log.h"
#include "logic/frame/ObjectManager.h"
#include "tables/MediaTables.h"
#include "tables/SkillTable.h"
#include "ui/AnimationEx.h"

using Fighters = SkillManager::Fighters;

namespace {

// The property number for energy, which SelectPropertyHighest also treats in a special way.
constexpr int kEnergy = 16;

int otherCamp(int camp) {
    return camp == FighterObject::eFighterCamp_Own ? FighterObject::eFighterCamp_Enemy
                                                   : FighterObject::eFighterCamp_Own;
}

float distance(const FighterObject* one, const FighterObject* other) {
    return one->getPosition().distance(other->getPosition());
}

// Stable, so fighters at the same distance keep the order they had in the list.
void sortByDistance(const FighterObject* caster, Fighters& list) {
    std::stable_sort(list.begin(), list.end(), [caster](const FighterObject* a, const FighterObject* b) {
        return distance(caster, a) < distance(caster, b);
    });
}

// What the rules for the lowest and the highest compare: properties 2 to 13 are those of fighters.
float propertyOf(const FighterObject& fighter, int type) {
    const auto& prop = fighter.m_Prop;
    if (type == 1) return float(prop.m_nHp);
    if (type >= 2 && type <= 13) return fighter.GetCommonProp(type);
    // The reach of the normal attack, which is the first skill; an empty list or an empty first
    // place counts as 0.
    if (type == 14) {
        const SkillItemData* normal = prop.m_vecSkill.empty() ? nullptr : prop.m_vecSkill[0].m_pSkillItem;
        return normal ? normal->m_fAttackRange : 0;
    }
    // A share, not an amount: 30 of 120 hit points give 0.25. Without a maximum it is 0, which
    // avoids the division.
    if (type == 15) return prop.m_nMaxHp > 0 ? float(prop.m_nHp) / float(prop.m_nMaxHp) : 0;
    if (type == kEnergy) return float(prop.m_nEnergy);
    // An unknown type makes all equal, and the stable sort then leaves the fighters in their old
    // order.
    return 0;
}

// Buildings come after all fighters, whatever their properties.
struct Sorted {
    Fighters fighters;  // from the lowest to the highest
    Fighters buildings;
};

Sorted sortByProperty(const Fighters& list, int type) {
    Sorted result;
    for (FighterObject* one : list)
        (one->GetObjectType() == IObject::eObjectType_Building ? result.buildings : result.fighters)
            .push_back(one);
    std::stable_sort(result.fighters.begin(), result.fighters.end(),
                     [type](const FighterObject* a, const FighterObject* b) {
                         return propertyOf(*a, type) < propertyOf(*b, type);
                     });
    return result;
}

// A negative count becomes 0 before the cast, since it would otherwise wrap to a huge size: -1
// gives 0, and 5 out of a list of 3 gives 3.
size_t atMost(int count, const Fighters& list) {
    return std::min(size_t(std::max(count, 0)), list.size());
}

Fighters firstOf(Fighters list, int count) {
    list.resize(atMost(count, list));
    return list;
}

Fighters joined(Fighters first, const Fighters& then) {
    first.insert(first.end(), then.begin(), then.end());
    return first;
}

}  // namespace

int campInMind(const FighterObject& fighter) {
    return fighter.m_bConfused ? otherCamp(fighter.GetFighterCamp()) : fighter.GetFighterCamp();
}

// Skills aimed at a point need no target. For the others the whole selection is run, so with a
// random rule merely asking draws from lrand48 and moves its sequence on.
bool SkillManager::IsCanuseSkill(FighterObject* caster, const SkillData* skill) const {
    if (!skill || !skill->m_pSkillItem) return false;
    return skill->m_pSkillItem->aimsAtPoint() || !SelectTarget(caster, skill).empty();
}

Fighters SkillManager::SelectTarget(FighterObject* caster, const SkillData* skill, int camp) const {
    if (!skill || !skill->m_pSkillItem) return {};
    const SkillItemData& row = *skill->m_pSkillItem;
    const int rule = row.m_nTargetSelectType;
    // The caster and the lead are taken without a look at side or reach.
    if (rule == SkillItemData::CasterHimself) return {caster};
    // Without a lead this goes on, and the switch below draws at random among those in reach.
    if (rule == SkillItemData::MainHero)
        if (FighterObject* lead = objects().getMainHero()) return {lead};

    if (camp == -1) camp = campInMind(*caster);
    Fighters inReach = SelectInAttackRangeTarget(
        caster, skill, SelectTargetCamp(objects().GetTargets(), camp, row.m_nTargetCamp));
    const int param = int(row.m_fTargetSelectParam);
    const int count = row.m_nTargetNum;
    switch (rule) {
        case SkillItemData::AtRandom:
        case SkillItemData::MainHero:
            return SelectRandomTarget(inReach, count);
        case SkillItemData::LowestProperty:
            return SelectPropertyLowest(param, inReach, count);
        case SkillItemData::HighestProperty:
            return SelectPropertyHighest(param, inReach, count);
        case SkillItemData::OfProfession:
            return SelectProfession(param, inReach, count);
        case SkillItemData::Near:
            return SelectRangeClose(caster, std::move(inReach), count);
        case SkillItemData::InTheMiddle:
            return SelectRangeMiddle(caster, std::move(inReach), count);
        case SkillItemData::Far:
            return SelectRangeFar(caster, std::move(inReach), count);
    }
    return {};  // a point: the skill finds it
}

// Those who can't be attacked are passed over, unless there is nobody else.
Fighters SkillManager::SelectInAttackRangeTarget(FighterObject* caster, const SkillData* skill,
                                                 const Fighters& candidates) const {
    const SkillItemData& row = *skill->m_pSkillItem;
    // Looked up in the whole list before reach is tested, so somebody who can be attacked but
    // stands too far away counts as a choice too.
    const bool hasChoice = std::any_of(candidates.begin(), candidates.end(),
                                       [](const FighterObject* one) { return one->m_bCanBeAttacked; });
    Fighters result;
    result.reserve(candidates.size());
    for (FighterObject* one : candidates) {
        if (one->m_bOnBuilding) continue;
        if (hasChoice && !row.reachesAll() && !one->m_bCanBeAttacked) continue;
        // A confused caster takes the other side, so his own camp is what he attacks and he would
        // be in the list himself.
        if (one == caster && caster->m_bConfused) continue;
        // Measured between the edges of the bodies: 200 points between centres with widths 80 and
        // 60 leave 200 - 40 - 30 = 130, which a range of 150 reaches. A gap equal to the range is
        // out of reach.
        const float gap = distance(caster, one) - float(one->m_Prop.m_nBodyWidth / 2) -
                          float(caster->m_Prop.m_nBodyWidth / 2);
        if (gap < row.m_fAttackRange) result.push_back(one);
    }
    return result;
}

Fighters SkillManager::SelectTargetCamp(const Fighters& candidates, int camp, int kind) {
    // An unknown camp gives nobody, even for a skill that takes both sides.
    if (camp != FighterObject::eFighterCamp_Own && camp != FighterObject::eFighterCamp_Enemy) return {};
    if (kind == SkillItemData::BothSides) return candidates;
    // Relative to the camp passed in: for the enemy camp, its own side is the enemies and the
    // other side is the player's.
    const int wanted = kind == SkillItemData::OwnSide ? camp : otherCamp(camp);
    Fighters result;
    result.reserve(candidates.size());
    for (FighterObject* one : candidates)
        if (one->GetFighterCamp() == wanted) result.push_back(one);
    return result;
}

Fighters SkillManager::SelectRandomTarget(const Fighters& candidates, int count) {
    const size_t wanted = atMost(count, candidates);
    Fighters result;
    // Draws again when somebody comes up twice. This ends because no more are wanted than there
    // are, provided that the list names nobody twice; an empty list skips the loop and its modulo
    // by 0.
    while (result.size() < wanted) {
        FighterObject* drawn = candidates[size_t(lrand48()) % candidates.size()];
        if (std::find(result.begin(), result.end(), drawn) == result.end()) result.push_back(drawn);
    }
    return result;
}

Fighters SkillManager::SelectPropertyLowest(int type, const Fighters& candidates, int count) {
    const Sorted sorted = sortByProperty(candidates, type);
    // Buildings fill up what the fighters leave: a count of 3 with two fighters takes one
    // building.
    return firstOf(joined(sorted.fighters, sorted.buildings), count);
}

// Nobody gives energy to those who are full of it, as long as there are others.
Fighters SkillManager::SelectPropertyHighest(int type, const Fighters& candidates, int count) {
    Sorted sorted = sortByProperty(candidates, type);
    Fighters result;
    for (auto one = sorted.fighters.rbegin(); one != sorted.fighters.rend(); ++one) {
        const auto& prop = (*one)->m_Prop;
        // Those full of energy go in front of the buildings but behind the other fighters. With
        // 100, 60 and 30 out of 100 and a count of 2, those with 60 and 30 are chosen.
        if (type == kEnergy && prop.m_nEnergy == prop.m_nMaxEnergy)
            sorted.buildings.insert(sorted.buildings.begin(), *one);
        else
            result.push_back(*one);
    }
    return firstOf(joined(result, sorted.buildings), count);
}

Fighters SkillManager::SelectProfession(int profession, const Fighters& candidates, int count) {
    Fighters result = candidates;
    // The profession is a preference, not a filter: others follow in their old order and are taken
    // when too few have it.
    std::stable_partition(result.begin(), result.end(), [profession](const FighterObject* one) {
        return one->m_Prop.m_nProfession == profession;
    });
    return firstOf(result, count);
}

// The height decides; of those who stand equally high the farthest comes first.
Fighters SkillManager::SelectRangeClose(const FighterObject* caster, Fighters candidates, int count) {
    sortByDistance(caster, candidates);
    const int height = int(caster->getPositionY());
    // Cut to whole points, so differences of 0.2 and 0.9 count as equally high.
    const auto off = [height](const FighterObject* one) {
        return int(std::fabs(one->getPositionY() - float(height)));
    };
    // The >= below swaps equals as well, which turns round the order from the sort by distance: of
    // two at the same height, 100 and 300 away, the one at 300 ends up first.
    for (size_t i = 0; i < candidates.size(); ++i)
        for (size_t j = i + 1; j < candidates.size(); ++j)
            if (off(candidates[i]) >= off(candidates[j])) std::swap(candidates[i], candidates[j]);
    return firstOf(std::move(candidates), count);
}

Fighters SkillManager::SelectRangeMiddle(const FighterObject* caster, Fighters candidates, int count) {
    sortByDistance(caster, candidates);
    const size_t size = candidates.size();
    const size_t wanted = atMost(count, candidates);
    if (wanted == 0) return {};
    // Counted from 1, hence the - 1 below. Of 5 the centre is 3, and 3 wanted start at 3 - 1 - 1 =
    // 1, so indexes 1 to 3. Of 4 it is also 3, and 2 wanted give indexes 1 and 2.
    const size_t centre = size % 2 == 1 ? (size + 1) / 2 : size / 2 + 1;
    const auto first = candidates.begin() + long(centre - wanted / 2 - 1);
    return Fighters(first, first + long(wanted));
}

Fighters SkillManager::SelectRangeFar(const FighterObject* caster, Fighters candidates, int count) {
    sortByDistance(caster, candidates);
    std::reverse(candidates.begin(), candidates.end());
    return firstOf(std::move(candidates), count);
}

engine::Node* CreateEffectFromCache(int effectId) {
    const EffectData* row = TDataManager<EffectData>::m_pMySelf->GetDataByID(effectId);
    if (!row) {
        engine::log("[ERROR] CreateEffect [%d] didn't find", effectId);
        return nullptr;
    }
    if (row->m_nKind != EffectData::EffectFile) return nullptr;
    return CreateEffectBody(effectId, false, nullptr, true);
}
