#pragma once

#include "logic/skills/BaseSkillObject.h"

class PlayerObject;

// The normal attack of the lead: strokes that follow each other as long as the player taps, or by themselves
// while his target lives. Each of them is a skill of its own, which this one lets act: the lead gives
// himself, runs the combo and registers it.
class PhasedComboSkill : public BaseSkillObject {
public:
    static PhasedComboSkill* create(int comboId) { return engine::make<PhasedComboSkill>(comboId); }
    bool init(int comboId);

    bool Run() override;                                            // the present phase; false: there is none
    BaseSkillObject* GetSkill() override { return m_pPhaseSkill; }  // null between two phases
    void SetSkillBeBreak(bool broken) override;
    void OnSkeletonAniFinish() override { finishCombo(); }

protected:
    void OnSkeletonStartCommandHandler(void* payload) override;
    void OnSkeletonEndCommandHandler(void* payload) override;
    void OnSkeletonCompleteCommandHandler(void* payload) override;
    void OnSkeletonEventCommandHandler(void* payload) override;

private:
    PlayerObject* lead() const;
    void runNextPhase();
    void finishCombo();

    bool m_bFirstHitPending =
        false;  // the phase has found somebody to strike, and hasn't given its energy yet
    int m_nComboId = -1;
    int m_nPhase = 1;
    int m_nPhaseCount = 0;
    engine::Weak<BaseSkillObject> m_pPhaseSkill;
    bool m_bClosing = false;  // no other phase follows: he lowers his arm
};
