#include "windows/social/ArenaSceneWindow.h"

#include <cmath>

#include "base/TextFormat.h"
#include "logic/frame/BaseScene.h"
#include "state/ArenaSceneDataManager.h"
#include "state/LocalPlayerDataManager.h"
#include "systems/SettingKeys.h"
#include "windows/social/ArenaLabels.h"

constexpr float kNoLimit = 86400;  // seconds: a fight without an end has more

static bool isIn(IScene::eSceneSubType subType) {
    const IScene* battle = SceneManager::m_pMySelf->GetCurrentScene();
    return battle && battle->getSceneSubType() == subType;
}

ArenaSceneWindow::ArenaSceneWindow() : IWindow("ArenaSceneWindow") {
    handle({
        {EventId::kShowArenaScene, Opens, [this] { updateVsTile(); }},
        {EventId::kCloseArenaScene, WhileOpen, [this] { Destroy(); }},
        {EventId::kStopArenaClock, WhileOpen,
         [this] {
             logicTick();
             m_isStopped = true;
         }},
        {EventId::kFightEnded, WhileOpen, [this] { Destroy(); }},
    });
}

void ArenaSceneWindow::onLoad() {
    m_isStopped = false;
    setText("BitmapLabel_time", "");
    // Beside the pause button that the ruins have.
    const bool isBossFight = VariableSystem::m_pMySelf->GetVariable(SettingKey::kWorldBossActive);
    if (isBossFight || !isIn(IScene::eSceneSubType_SpaceRuins)) return;
    engine::Widget* clock = find("Image_time_bg");
    clock->setPositionX(clock->getPositionX() + 60);
}

void ArenaSceneWindow::onTick() {
    if (!m_isStopped) logicTick();
}

void ArenaSceneWindow::logicTick() {
    const BaseScene* battle = currentBattle();
    if (!battle || !battle->getSceneLogic()) return;
    const float left = battle->getSceneLogic()->getLeftTime();
    if (left > kNoLimit) return;
    const int seconds = int(std::ceil(left));
    setText("BitmapLabel_time", formatText("%02d:%02d", seconds / 60, seconds % 60));
}

void ArenaSceneWindow::updateVsTile() {
    const bool isArena = isIn(IScene::eSceneSubType_Arena);
    setShown("Image_Vs_Tile_Bg", isArena);
    if (!isArena) return;
    const ArenaSceneDataManager& arena = *ArenaSceneDataManager::m_pMySelf;
    const LocalPlayerDataManager& player = *LocalPlayerDataManager::m_pMySelf;
    const struChallengeItem* own = arena.getMineChallengeItem();
    const struChallengeItem& rival = arena.getEnemyChallengeItem();
    showDuel(part("Image_Vs_Tile_Bg"),
             {own ? own->m_strName : player.GetPlayerName(),
              own ? own->m_nMainHeroLevel : player.GetPlayerLevel()},
             {rival.m_strName, rival.m_nMainHeroLevel});
}

void ArenaSceneWindow::onClose() {
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kTeamBossFightEntered, false);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossActive, false);
}
