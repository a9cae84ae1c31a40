/*
 * Lays a clock over a running fight and, in ranked modes, the names of both sides. onTick feeds
 * the clock through logicTick, which reads the time from the logic of the current battle, until
 * kStopArenaClock freezes it. onLoad lets it run again, with an empty label. Both kCloseArenaScene
 * and kFightEnded destroy the window.
 */
#include "windows/social/ArenaSceneWindow.h"

#include <cmath>

#include "base/TextFormat.h"
#include "logic/frame/BaseScene.h"
#include "state/ArenaSceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/SettingKeys.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/SocialEvents.h"
#include "windows/social/ArenaLabels.h"

constexpr float kNoLimit = 86400;  // seconds: a fight without an end has more

ArenaSceneWindow::ArenaSceneWindow() : IWindow("ArenaSceneWindow") {
    handle({
        {EventId::kShowArenaScene, Opens, [this] { updateVsTile(); }},
        {EventId::kCloseArenaScene, WhileOpen, [this] { Destroy(); }},
        {EventId::kStopArenaClock, WhileOpen,
         [this] {
             // One last reading before the stop, so that the label keeps the time at which the
             // clock was halted.
             logicTick();
             m_isStopped = true;
         }},
        {EventId::kFightEnded, WhileOpen, [this] { Destroy(); }},
    });
}

void ArenaSceneWindow::onLoad() {
    m_isStopped = false;
    setText("BitmapLabel_time", "");
    const BaseScene* battle = currentBattle();
    if (!battle || !battle->getControlLayer() || !battle->getControlLayer()->hasPause()) return;
    engine::Widget* clock = find("Image_time_bg");  // beside that button
    clock->setPositionX(clock->getPositionX() + 60);
}

void ArenaSceneWindow::onTick() {
    if (!m_isStopped) logicTick();
}

void ArenaSceneWindow::logicTick() {
    const BaseScene* battle = currentBattle();
    if (!battle || !battle->getSceneLogic()) return;
    const float left = battle->getSceneLogic()->getLeftTime();
    // Nothing is written then, so the label stays empty as onLoad has left it.
    if (left > kNoLimit) return;
    // Rounded up, so that 00:00 doesn't show while there is still time: 59.3 seconds give 01:00,
    // and 0.2 give 00:01.
    const int seconds = int(std::ceil(left));
    setText("BitmapLabel_time", formatText("%02d:%02d", seconds / 60, seconds % 60));
}

void ArenaSceneWindow::updateVsTile() {
    const BattleMode& mode = currentMode();
    setShown("Image_Vs_Tile_Bg", mode.isRanked);
    if (!mode.isRanked) return;
    const ArenaSceneDataManager& arena = ladder();
    const LocalPlayerDataManager& player = localPlayer();
    // The player may be missing from the list of challenges; then name and level come from his own
    // data.
    const struChallengeItem* own = arena.getMineChallengeItem();
    showDuel(part("Image_Vs_Tile_Bg"),
             {own ? own->m_strName : player.GetPlayerName(),
              own ? own->m_nMainHeroLevel : player.GetPlayerLevel()},
             mode.rival());
}

void ArenaSceneWindow::onClose() {
    // Both flags are cleared, whatever kind of fight this was.
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTeamBossFightEntered, false);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossActive, false);
}
