#pragma once

class IEffect;

enum eEffectType {
    eEffectType_DirectHurt = 1,
    eEffectType_EnergyAttack = 2,
    eEffectType_Cure = 3,
    eEffectType_Buff = 4,
    eEffectType_DrinkBlood = 5,
    eEffectType_Ejection = 6,
    eEffectType_Sacrifice = 7,
    eEffectType_HpPercentHurt = 8,
    eEffectType_CallMonster = 9,
    eEffectType_ClearBuff = 10,
    eEffectType_BreakSkill = 11,
    eEffectType_KnockBack = 12,
    eEffectType_Shake = 13,
    eEffectType_Splash = 21,  // only direct damage makes it
};

class EffectFactory {
public:
    static IEffect* CreateEffect(int type);  // null for an unknown type
};
