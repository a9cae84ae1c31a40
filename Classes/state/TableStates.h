#pragma once

#include "state/PlayerState.h"
#include "tables/TowerDefenceSceneDataManager.h"

class PB_Player;

// Parts of the player's state that managers of the tables' floor keep. These take care that nothing of the
// last player is left there, and hand over what the new one brings.

struct ItemState : PlayerState {
    ItemState();
    void LoadPlayer(const PB_Player& player) override;
};

struct AwakeState : PlayerState {
    AwakeState();
    void LoadPlayer(const PB_Player& player) override;
};

struct TowerDefenceState : PlayerState, TowerDefenceSceneDataManager {
    void LoadPlayer(const PB_Player& player) override;
};
