#pragma once

#include <set>
#include <vector>

#include "logic/fighters/FighterObject.h"

class BaseScene;
class IEffect;

// One cast of a skill. SkillFactory makes the kind that the skill's row asks for; the caster gives it
// himself, and perhaps targets, and lets it Run(). His figure's callbacks then drive it: at every stroke it
// makes effects, which do the damage, the healing and all else. When both the animation and the effects are
// over, the caster is free again and the registry destroys the cast.
class BaseSkillObject : public IObject {
public:
    BaseSkillObject();
    ~BaseSkillObject() override;

    virtual bool Init(const SkillData& skill);
    bool Init() override { return true; }
    void Tick() override;
    void Destroy() override;
    void PushCommand(int command, void* payload) override;

    // By its caster: FighterObject::BeginCast. False: there is nobody to strike; he acts nevertheless.
    virtual bool Run();
    virtual bool NeedsCaster() const { return true; }  // his figure has to act for it
    // The first of his skills, which the table marks as one that he uses in turn.
    bool IsNormalAttack() const;
    // His order has come to it. What triggers, buffers and other skills set off takes nobody's turn.
    void SetInTurn(bool inTurn) { m_bInTurn = inTurn; }
    virtual void OnBeginEffectSound();
    virtual void SetSource(FighterObject* caster) { m_pSource = caster; }
    virtual FighterObject* GetSource() const { return m_pSource; }
    virtual void SetSkillTarget(const std::vector<FighterObject*>& targets);
    virtual void SetSkillTargetFixedRange(float range) { m_fTargetFixedRange = range; }
    virtual SkillData* GetSkillData() { return &m_SkillData; }
    const SkillItemData* GetRow() const { return m_SkillData.m_pSkillItem; }
    // Whose side it takes when it looks for targets; -1: its caster's.
    virtual void SetSkillCamp(int camp) { m_eSkillCamp = camp; }
    virtual int GetSkillCamp() const { return m_eSkillCamp; }
    int GetSide() const;        // the one that counts
    int GetSideInMind() const;  // the same, but a confused caster strikes for the other one
    virtual void SetSkillBeBreak(bool broken) { m_bSkillBeBreak = broken; }
    virtual BaseSkillObject* GetSkill() { return this; }  // a combo answers its present phase

    virtual void OnEffectFinish();       // one of its effects has ended
    virtual void OnSkeletonAniFinish();  // the caster's part may be over
    virtual void AddEffectNode(engine::Node* node) { m_vecEffectNode.emplace_back(node); }

    // Skills that are set off by this one.
    virtual void DetectPassiveSkill(int trigger, const std::vector<FighterObject*>& targets, float range);
    virtual void DetectPassiveSkill(int trigger, FighterObject* target, float range);

    // --- What its effects keep here for each other ---
    std::vector<float> m_vecDamage;  // of the last strike, per target; -1 for whom can't be injured
    std::set<int> m_setTriggered;    // trigger codes that have launched a skill
    FighterSet m_setBuffTriggered;   // for whom code 10 has done so
    bool m_bSplashKnock = false;     // a knock has landed: its splash knocks as well

protected:
    // What the caster's figure tells. Before the start of its own animation a cast hears the end of others:
    // the kinds pass over it.
    virtual void OnSkeletonStartCommandHandler(void* payload) { m_bStarted = true; }
    virtual void OnSkeletonEndCommandHandler(void* payload);  // the animation gives way to another one
    virtual void OnSkeletonCompleteCommandHandler(void* payload) = 0;
    virtual void OnSkeletonEventCommandHandler(void* payload);
    virtual bool SkillSelectTarget();  // false: there is nobody to strike
    virtual void OnSkillFinish();      // the cast is over: the registry destroys it
    virtual void SkillAttackAniOrder();

    // --- What several kinds do ---
    void showCasterEffects();
    void showExtraEffectOnCaster(int mode = 1);  // 0 behind him, 1 before him
    void startSounds();                          // the one for the start, and later the one for the effect
    static void playBattleSound(int soundId);    // none for -1
    // For his stroke, by his property of energy.
    void gainEnergy();
    // He has really used it: the next skill in his order has its turn. The table marks those that have one as
    // passive, the others are launched by triggers.
    void passTurn();
    // The same for a skill that works without a stroke of his.
    void passTurnWithoutStroke();
    // Makes the effects of the skill, for the target or, if that is null, for the point. Who dies of the
    // first doesn't live to do the others.
    void strike(FighterObject* target, engine::Vec2 point, int phase);
    // Effects are being made: the cast doesn't end before all are there.
    void beginStrikes() { ++m_nStriking; }
    void endStrikes();
    void finishWhenOver();
    std::vector<FighterObject*> targets() const;  // those who are still there
    // Where skills strike that aim at a point of the screen or ahead of the caster; false for all others.
    bool findAimPoint(engine::Vec2& point) const;
    // Of an effect, playing; null for -1 and unknown ones. It leaves some time after the cast, or when it has
    // played.
    engine::Node* makeEffectNode(int effectId, bool removeSelf = false);
    static void mirror(engine::Node* node, bool mirrored);
    // Behind or before everybody or the target: SkillItemData::m_vecHitEffectZMode.
    static void setHitEffectZ(engine::Node* node, int mode, const FighterObject* target);

    SkillData m_SkillData;
    int m_eSkillCamp = -1;
    std::vector<engine::Ref<IEffect>> m_vecEffect;
    std::vector<engine::Weak<FighterObject>> m_vecTarget;
    std::vector<engine::Vec2> m_vecAlertPoint;
    float m_fScreenRatio = 0;
    float m_fTargetFixedRange = 0;
    int m_nFinishedEffectNum = 0;
    bool m_bInTurn = false;   // and nobody else has it yet
    bool m_bStarted = false;  // the caster's figure acts
    bool m_bSkeletonAniFinished = false;
    bool m_bSkillBeBreak = false;
    std::vector<engine::Ref<engine::Node>> m_vecEffectNode;
    engine::Weak<FighterObject> m_pSource;

private:
    bool isGreatSkill() const;
    void showDemoPicture();

    int m_nStriking = 0;
    int m_nEffectSoundId = -1;  // while it may be heard
};

// An entry of a list "per phase", or the usual one where the list is shorter.
template <class List>
typename List::value_type entryOr(const List& list, int index, typename List::value_type usual) {
    return index >= 0 && size_t(index) < list.size() ? list[size_t(index)] : usual;
}
