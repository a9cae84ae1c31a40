#pragma once

#include <functional>
#include <vector>

#include "logic/skills/BaseSkillObject.h"
#include "tables/SkillTable.h"

// Something that a skill does to fighters: damage, healing, a buffer, a push. What flashes and burns
// meanwhile is no such effect: that is an EffectData of the tables. The skill makes one for each entry of its
// list at every stroke, tells it who acts, where or at whom, and activates it. The effect finds its targets,
// does its work on each of them and tells the skill when all of them have been dealt with.
//     IEffect* effect = EffectFactory::CreateEffect(type);
//     effect->SetEffectSource(caster); effect->SetSkill(skill); effect->SetEffectTarget(target);
//     effect->SetEffectPhases(phase); effect->Activate();
class IEffect : public engine::Node {
public:
    virtual void Tick() {}  // by its skill, once a frame
    virtual int GetEffectType() const = 0;
    // False: nobody to work on; the skill hears of its end nevertheless.
    virtual bool Activate();
    // Only chooses the targets. False: there are none.
    virtual bool Activate(const SkillItemData::TargetSelectData& select);
    virtual void Destory();

    void SetSkill(BaseSkillObject* skill) { m_pSkill = skill; }
    void SetEffect(IEffect* parent) { m_bHasParent = parent != nullptr; }  // it was made by another effect
    void SetEffectPhases(int phase) { m_nEffectPhases = phase; }           // which stroke, from 0
    void SetDecayPhases(int steps) { m_nDecayPhases = steps; }             // every step weakens the damage
    virtual void SetEffectSource(FighterObject* source);                   // who acts; keeps it alive
    virtual void SetEffectTarget(FighterObject* target);                   // one more
    virtual void SetEffectPosition(engine::Vec2 position) { m_vEffectPos = position; }
    virtual void AddEffectNode(engine::Node* node) { m_vecEffectNodes.emplace_back(node); }

protected:
    using Fighters = std::vector<FighterObject*>;

    // What Activate does to each living target.
    virtual void Hurt(FighterObject& target) {}

    bool fetchSkillData();  // false when the skill or who acts is gone
    bool chooseTargets();   // by the skill's own selection
    virtual bool GetTargetList(const SkillItemData::TargetSelectData& select);
    virtual Fighters GetRangeList(const SkillItemData::TargetSelectData& select);
    static bool canBeReached(const FighterObject& fighter);  // by what strikes everybody in a range
    // Whether a fighter stands in a shape around the effect's position, which reaches `half` farther.
    bool isInShape(const FighterObject& fighter, int shape, float width, float length, int half) const;
    // The skills that something sets off: the one that this skill names, and those of who acts. Answers
    // whether one or more were launched.
    virtual bool DetectPassiveSkill(int trigger, FighterObject* target);
    bool detectOnce(int trigger, FighterObject* target);  // until it has launched one for this cast
    void EffectHitAniOrder(FighterObject& target) const;
    // Does what is only seen and heard, on one who is still there: see BaseScene::ShowSoon.
    void showSoon(FighterObject& target, std::function<void(FighterObject&)> look);
    // What burns on a struck fighter in this phase, and the sound.
    void showHit(FighterObject& target, bool toScale) const;
    std::string hitBone() const;
    // Whoever has no hit points left dies of this effect; but nobody of the player's side in the scripted
    // battle. Answers whether he is dead.
    bool dieWithoutLife(FighterObject& target) const;
    virtual void DeleteThis();

    const SkillItemData& row() const { return *m_SkillData.m_pSkillItem; }
    float upProp(int kind, int index = 0) const;  // SkillItemData::UpProp at the skill's level
    std::vector<float> upProps(int kind) const;
    template <class T>
    const T* ofPhase(const std::vector<T>& list) const {  // null when the list is too short
        return size_t(m_nEffectPhases) < list.size() ? &list[m_nEffectPhases] : nullptr;
    }
    // The share of this phase. Strokes behind the end of the list count as the last one.
    float hurtRatio() const;
    static float spread(float amount);                       // up to a tenth more or less
    void setUpChild(IEffect& child, FighterObject& target);  // that this effect has made

    void finish();             // all of them have been dealt with, or there was nobody
    Fighters targets() const;  // those who are still there

    engine::Weak<BaseSkillObject> m_pSkill;
    SkillData m_SkillData;  // from Activate on
    engine::Weak<FighterObject> m_pSource;
    std::vector<engine::Weak<FighterObject>> m_vecTargets;
    engine::Vec2 m_vEffectPos;
    int m_nEffectPhases = 0;
    int m_nDecayPhases = 0;
    std::vector<engine::Ref<engine::Node>> m_vecEffectNodes;

private:
    bool m_bHasParent = false;
    bool m_bFinished = false;
};
