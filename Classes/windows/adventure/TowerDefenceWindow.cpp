/*
 * Follows a running battle through its events. Waves and bosses are announced by effects in the
 * middle of the root node, and a touch mask goes up when the run is given up and comes down when
 * the battle resumes. The end of the fight and the close event both destroy the window.
 */
#include "windows/adventure/TowerDefenceWindow.h"

#include "engine/Actions.h"
#include "engine/Director.h"
#include "engine/Text.h"
#include "systems/events/AdventureEvents.h"
#include "tables/TowerDefenceSceneDataManager.h"
#include "ui/AnimationEx.h"

using namespace engine;

namespace {

enum Effects { kBossWarning = 1008, kWaveBanner = 1041 };

// Plays once in the middle of the screen; null when there is no such effect.
Node* playInMiddle(Node* root, int effectId) {
    Action* play = nullptr;
    // The action comes back apart from the node, so the node can be placed and added before it
    // starts to play.
    Node* effect = CreateEffectBody(effectId, false, &play);
    if (!effect) return nullptr;
    const Size screen = Director::get().getWinSize();
    effect->setPosition(screen.width / 2, screen.height / 2);
    root->addChild(effect);
    if (play) effect->runAction(play);
    return effect;
}

}  // namespace

TowerDefenceWindow::TowerDefenceWindow() : IWindow("TowerDefenceWindow") {
    handle({
        {EventId::kShowTowerDefence, Opens},
        {EventId::kTowerDefenceWaveBegins, WhileOpen, [this] { announceWave(); }},
        {EventId::kTowerDefenceBossComes, WhileOpen, [this] { playInMiddle(GetRootNode(), kBossWarning); }},
        {EventId::kTowerDefenceGivenUp, WhileOpen, [this] { setMask("Panel_touchmask", true); }},
        {EventId::kBattleResumed, WhileOpen, [this] { setMask("Panel_touchmask", false); }},
        {EventId::kFightEnded, WhileOpen, [this] { Destroy(); }},
        {EventId::kCloseTowerDefence, WhileOpen, [this] { Destroy(); }},
    });
}

void TowerDefenceWindow::onLoad() {
    setMask("Panel_touchmask", false);
}

void TowerDefenceWindow::announceWave() {
    Node* banner = playInMiddle(GetRootNode(), kWaveBanner);
    if (!banner) return;
    auto* wave =
        BitmapText::create(std::to_string(towerDefence().getWaveId()), "ql_resource/ui/font/pvelaixi.fnt");
    if (wave) {
        wave->setPosition(-95, 117);
        // Starts invisible, so that the number does not flash up before it fades in.
        wave->setOpacity(0);
        wave->runAction(sequence({fadeIn(0.3f), delay(1.8f), fadeOut(0.33f)}));
        // As a child of the banner the number is placed relative to it and goes away with it.
        banner->addChild(wave);
    }
    banner->runAction(sequence({delay(2.33f), removeSelf()}));
}
