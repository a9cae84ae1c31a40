#pragma once

#include "base/Singleton.h"

// Keeps the place of the registry of everything that takes part in a battle. Nothing can be registered yet.
class ObjectManager : public vestra_win::Singleton<ObjectManager> {
public:
    bool Init();
    void Tick() {}
    void Destroy();

    void ActiveAllFighter(bool isActive) {}
    void DeleteAllObject() {}
    void ResetFighterDamageAfford() {}
    void ResetCampDieNumber() {}
};
