#pragma once

#include "tables/SkillTable.h"

class IEffect;

class EffectFactory {
public:
    static IEffect* CreateEffect(int type);  // eEffectType; null for an unknown one
};
