#pragma once

#include "logic/ai/BaseAI.h"

struct AiConfigData;

// Somebody whom the heroes protect: he walks to the right behind them, and waits for them and before
// obstacles.
class AI_Type2 : public BaseAI {
public:
    explicit AI_Type2(const AiConfigData& config) : m_config(config) {}

    bool IsMainHeroExist() const;        // and lives
    FighterObject* GetHeadHero() const;  // of the line-up: the last one of those who live; null without any
    bool IsHaveObstacle() const;
    bool IsInFollowRange() const;  // too close behind them
    void Move() override;

private:
    int getFront() const;

    const AiConfigData& m_config;
};
