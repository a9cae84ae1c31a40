#pragma once

#include "logic/ai/BaseAI.h"

// A monster that guards its post: it goes for heroes who come near, but not too far.
class MonsterAI : public BaseAI {
public:
    void Move() override;
    virtual bool IsReadyEscape() const { return false; }  // it flees: no time to attack
    bool IsInHomeRange() const;
    bool IsInChaseRange() const;
    bool IsInDiscoverRange() const;
};
