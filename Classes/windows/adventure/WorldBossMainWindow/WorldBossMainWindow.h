#pragma once

#include "logic/hud/MutiTopBar.h"
#include "systems/VariableSystem.h"
#include "ui/IWindow.h"
#include "windows/adventure/WorldBossMainWindow/WBoss_Crowd.h"
#include "windows/adventure/WorldBossMainWindow/WBoss_RankBroad.h"

// Whether the box about reviving comes by itself while the player's hero is dead; true when absent.
constexpr VariableSystem::Setting kWorldBossAsksToRevive{VariableSystem::ConfigType::Memory, "WorldBoss",
                                                         "ShowDescReLive"};

// Lies over the beach where everybody waits for the world boss: her blood, the time until the fight, who has
// done how much, and what the player can buy. Every few seconds it asks how the fight stands.
class WorldBossMainWindow : public IWindow {
public:
    WorldBossMainWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void open(const Params& params);
    void arrive();
    void onSync();
    void askForState();
    void tickActivity();
    void tickRevival();

    void showBlood();
    void updateInfo();
    void updateInspire();
    void showReviving();
    void showPlayers(bool shown);

    void extendRanks();
    void pullRanks();
    void inspire() const;
    void leave();

    WBoss_Crowd m_crowd;
    WBoss_RankBroad m_ranks;
    engine::Weak<MutiTopBar> m_blood;
};
