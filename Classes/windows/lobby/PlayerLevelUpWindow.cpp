/*
 * Opens on the level-up event, starts a flash, an animation and a fanfare, and fills in the values
 * before and after. showLevels() takes the span of levels from the local player's data, adds up
 * what the growth table gives for it, and then clears that data. A tap on the panel goes out as
 * the close event, which the window itself answers by destroying itself.
 */
#include "windows/lobby/PlayerLevelUpWindow.h"

#include "platform/EventRecords.h"
#include "platform/Platform.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/events/LobbyEvents.h"
#include "tables/GrowthTables.h"
#include "ui/AnimationEx.h"
#include "ui/Sounds.h"

static constexpr int kFlash = 1138;
static constexpr int kFanfare = 1012;

PlayerLevelUpWindow::PlayerLevelUpWindow() : IWindow("PlayerLevelUpWindow") {
    handle({
        {EventId::kShowPlayerLevelUp, Loads, [this] { celebrate(); }},
        {EventId::kClosePlayerLevelUp, WhileOpen, [this] { Destroy(); }},
    });
}

void PlayerLevelUpWindow::onLoad() {
    bindClick("Panel_empty", [] { PushEvent(EventId::kClosePlayerLevelUp); });
    CreateEffectBodyEx(kFlash, find("Panel_Center_Point"));
}

// Nobody taps it away before it has come.
void PlayerLevelUpWindow::celebrate() {
    setMask("Panel_Touch_Mask", true);
    Show(true);
    playAnimation("Animation0", [this] { setMask("Panel_Touch_Mask", false); });
    showLevels();
    playSound(kFanfare, SoundSystem::kReward);
}

void PlayerLevelUpWindow::showLevels() {
    LocalPlayerDataManager& player = localPlayer();
    const LocalPlayerDataManager::LevelUpInfo levels = player.getPlayerLevelUpInfo();
    if (levels.m_nNewLevel == 2) Platform::get().logEventRecord(EventRecord::kLevelTwoShown);

    int64_t energy = 0, reward = 0;
    // The old level's own row is left out: going from 4 to 6 adds the rows of 5 and 6.
    for (int level = levels.m_nOldLevel + 1; level <= levels.m_nNewLevel; ++level) {
        const RoleLevelUpData* row = TDataManager<RoleLevelUpData>::m_pMySelf->GetDataByID(level);
        if (!row) break;  // the highest that this version knows
        energy += row->m_nEnergy;
        reward += row->m_nReward;
    }
    for (const char* label : {"Label_Pre_Level", "Label_Pre_LevelLimit"})
        setText(label, levels.m_nOldLevel);
    for (const char* label : {"Label_Last_Level", "Label_Last_LevelLimit"})
        setText(label, levels.m_nNewLevel);
    setText("Label_Energy_Limit_Pre", levels.m_llOldMaxEnergy);
    setText("Label_Energy_Limit_Last", levels.m_llNewMaxEnergy);
    // The current energy is taken to contain the gain, so the earlier amount is worked out
    // backwards: 130 now with 50 gained shows 80. Zero is the floor for when the gain is larger
    // than what is left.
    setText("Label_Energy_Current_Pre", std::max<int64_t>(player.GetPlayerEnergy() - energy, 0));
    setText("Label_Energy_Current_Last", player.GetPlayerEnergy());
    setText("Label_Reward_Value", reward);
    player.cleanPlayerLevelUpInfo();
}
