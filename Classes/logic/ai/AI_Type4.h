#pragma once

#include "logic/ai/MonsterAI.h"

struct AiConfigData;

// A monster that flees once, when it is badly hurt, and then casts a skill that it has for this moment only.
class AI_Type4 : public MonsterAI {
public:
    explicit AI_Type4(const AiConfigData& config) : m_config(config) {}

    virtual bool IsCanEscape() const;
    virtual void Escape();  // a step of the flight
    virtual bool IsEscapeFinish() const;
    virtual void UseSkill();

private:
    const AiConfigData& m_config;
    float m_fEscapedDistance = 0;
    bool m_bSkillUsed = false;
    engine::Ref<engine::Node> m_pEscapeEffect;
};
