#pragma once

#include <vector>

#include "logic/skills/BaseSkillObject.h"
#include "tables/SkillTable.h"

// Something that a skill does to fighters: damage, healing, a buffer, a push. The skill makes one for each
// entry of its list at every stroke, tells it who acts, where or at whom, and activates it. The effect finds
// its targets, does its work on each of them and tells the skill when all of them have been dealt with.
//     IEffect* effect = EffectFactory::CreateEffect(type);
//     effect->SetEffectSource(caster); effect->SetSkill(skill); effect->SetEffectTarget(target);
//     effect->SetEffectPhases(phase); effect->Activate();
class IEffect : public engine::Node {
public:
    virtual void Tick() {}  // by its skill, once a frame
    virtual int GetEffectType() const = 0;
    virtual bool Activate();  // false: nobody to work on; the skill hears of its end nevertheless
    virtual bool Activate(const SkillItemData::TargetSelectData& select);
    virtual void Destory();

    void SetSkill(BaseSkillObject* skill) { m_pSkill = skill; }
    void SetEffect(IEffect* parent) { m_pParentEffect = parent; }  // it was made by another effect
    void SetEffectPhases(int phase) { m_nEffectPhases = phase; }   // which stroke of the skill, from 0
    void SetDecayPhases(int steps) { m_nDecayPhases = steps; }     // every step weakens the damage
    virtual void SetEffectSource(FighterObject* source);           // who acts; keeps it alive
    virtual void SetEffectTarget(FighterObject* target);           // one more
    virtual void SetEffectPosition(engine::Vec2 position) { m_vEffectPos = position; }
    virtual void AddEffectNode(engine::Node* node) { m_vecEffectNodes.emplace_back(node); }

protected:
    using Fighters = std::vector<FighterObject*>;

    virtual bool GetTargetList(const SkillItemData::TargetSelectData& select);
    virtual Fighters GetRangeList(const SkillItemData::TargetSelectData& select);
    // Whether a fighter stands in a shape around the centre, which reaches half a body further.
    bool isInShape(const FighterObject& fighter, int shape, float width, float length, int half) const;
    // Whether one or more skills were launched.
    virtual bool DetectPassiveSkill(int trigger, FighterObject* target);
    void EffectHitAniOrder(FighterObject* target);
    virtual void DeleteThis();

    const SkillItemData& row() const { return *m_pSkillData->m_pSkillItem; }
    float upProp(int kind, int index = 0) const;  // SkillItemData::UpProp at the skill's level
    // One target has been dealt with, or there was none. With the last one the effect is over.
    void finishOne();
    Fighters targets() const;  // those who are still there

    engine::Weak<BaseSkillObject> m_pSkill;
    engine::Weak<IEffect> m_pParentEffect;
    SkillData* m_pSkillData = nullptr;  // the skill's, from Activate on
    engine::Weak<FighterObject> m_pSource;
    std::vector<engine::Weak<FighterObject>> m_vecTargets;
    engine::Vec2 m_vEffectPos;
    int m_nEffectPhases = 0;
    int m_nDecayPhases = 0;
    std::vector<engine::Ref<engine::Node>> m_vecEffectNodes;
    int m_nFinishCount = 0;
};
