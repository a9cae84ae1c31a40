/*
 * Lets the player resume or give up a paused battle, mute music and effects, and choose between
 * manual and automatic control. Sound and control changes are stored first, then showSwitches
 * reads the settings back and redraws the buttons, so the window keeps no state of its own.
 * Resuming and quitting both let the scene run again before the close event destroys the window.
 */
#include "windows/adventure/FightingPauseWindow.h"

#include "logic/frame/BaseScene.h"
#include "logic/hud/PlayerSettings.h"
#include "logic/scenes/BattleModes.h"
#include "state/JourneySceneDataManager.h"
#include "systems/SoundSystem.h"
#include "systems/events/AdventureEvents.h"
#include "ui/WidgetTip.h"

namespace {

// Before stage 1 is passed, the automatic button takes no touch and a label names the condition.
// Between the two stages a touch only brings the tip; after stage 3 it switches.
constexpr int kStageForChoice = 1;     // the switch is there
constexpr int kStageForAutomatic = 3;  // and can be used
constexpr int kNotYet = 361;

SoundSystem& sounds() {
    return *SoundSystem::m_pMySelf;
}

bool hasPassed(int stage) {
    return journey().isJourneyHasPass(stage);
}

}  // namespace

FightingPauseWindow::FightingPauseWindow() : IWindow("FightingPauseWindow") {
    handle({
        {EventId::kShowBattlePause, Opens},
        {EventId::kCloseBattlePause, WhileOpen, [this] { Destroy(); }},
    });
}

void FightingPauseWindow::onLoad() {
    bindClick("Button_resume", [] {
        if (BaseScene* battle = currentBattle()) battle->SceneResume();
        PushEvent(EventId::kCloseBattlePause);
    });
    bindClick("Button_quitfighter", [this] { quit(); });
    for (bool mute : {false, true}) {
        // The name tells what the button does to the sound: "close" mutes, "open" brings it back.
        const std::string which = mute ? "close" : "open";
        bindClick("Button_music_" + which, [this, mute] {
            sounds().MuteBackgroundMusic(mute);
            showSwitches();
        });
        bindClick("Button_effect_" + which, [this, mute] {
            sounds().MuteEffectSound(mute);
            showSwitches();
        });
    }
    bindClick("Button_Manual", [this] { setLayout(PlayerSettings::kManual); });
    bindClick("Button_Auto", [this] {
        if (hasPassed(kStageForAutomatic))
            setLayout(PlayerSettings::kAutomatic);
        else
            WidgetTip::ShowTip(kNotYet);
    });
    setShown("Label_Need_Pass_1_1", !hasPassed(kStageForChoice));
    showSwitches();
}

// The button that turns it off lies over the one that turns it on.
void FightingPauseWindow::showSwitches() {
    setShown("Button_music_open", true);
    setShown("Button_effect_open", true);
    setShown("Button_music_close", !sounds().IsBackgroundMusicMute());
    setShown("Button_effect_close", !sounds().IsEffectSoundMute());
    const int layout = PlayerSettings().layout();
    // The button of the layout in use is disabled, so only the other one can be chosen.
    setEnabled("Button_Manual", layout != PlayerSettings::kManual);
    setEnabled("Button_Auto", layout != PlayerSettings::kAutomatic);
    if (!hasPassed(kStageForChoice)) find("Button_Auto")->setTouchEnabled(false);
}

// The setting is stored even without a battle or a control layer; if both are there, the running
// fight changes over at once.
void FightingPauseWindow::setLayout(int layout) {
    PlayerSettings().setLayout(layout);
    const BaseScene* battle = currentBattle();
    if (battle && battle->getControlLayer()) battle->getControlLayer()->setControlType(layout);
    showSwitches();
}

void FightingPauseWindow::quit() {
    BaseScene* battle = currentBattle();
    if (battle) {
        // The scene is set going before anything else, as the pause would otherwise outlast this
        // window.
        battle->SceneResume();
        // Where he only watches, he stops doing so, and the fight goes on to its end.
        if (!battle->mode().isWatched) battle->FightPause();
        if (battle->getSceneLogic()) battle->getSceneLogic()->giveUp();
    }
    for (int id : {EventId::kCloseBattlePause, EventId::kBattleDecided, EventId::kTowerDefenceGivenUp})
        PushEvent(id);
}
