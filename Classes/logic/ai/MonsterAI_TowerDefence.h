#pragma once

#include "logic/ai/BaseAI.h"

// A monster that marches into the heroes. Some are only after what the player defends and pass the heroes by.
class MonsterAI_TowerDefence : public BaseAI {
public:
    explicit MonsterAI_TowerDefence(bool afterObjective) : m_bAfterObjective(afterObjective) {}

    void Move() override;
    bool IsInAttackRange() override;

private:
    bool m_bAfterObjective;
};
