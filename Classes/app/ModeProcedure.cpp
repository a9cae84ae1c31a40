/*
 * Enters and leaves battle modes and maps by the rows of one table, which modes() builds at its
 * first call. Init calls the row's enter; if that gives false, turnBack asks for the row's back
 * procedure. That change only happens in a later frame, so Destroy also runs for a mode that never
 * opened. Each ModeProcedure refers to its row instead of copying it, so the table must stay
 * unchanged while procedures exist.
 */
#include "app/ModeProcedure.h"

#include <string>

#include "app/Steps.h"
#include "engine/Log.h"
#include "logic/frame/FightDisplayManager.h"
#include "logic/scenes/BattleModes.h"
#include "state/JourneySceneDataManager.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/ProfSystem.h"
#include "systems/SceneManager.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/SocialEvents.h"
#include "systems/events/StartEvents.h"
#include "ui/UISystem.h"
#include "ui/WidgetTip.h"

using namespace EventId;
using steps::push;

namespace {

bool run(const BattleMode& battle) {
    return SceneManager::m_pMySelf->RunScene(battle.sceneType, battle.subType) != nullptr;
}

// The row's closing events go out even when no scene could be run, its opening events only when
// there is one. The result decides in Init whether the player is sent back.
bool enterBattle(const BattleMode& battle) {
    engine::log("%s::Init", battle.state.name);
    const bool isThere = run(battle);
    if (isThere) push(battle.state.opens);
    push(battle.state.closes);
    return isThere;
}

// The event is a template argument, so each instance is a plain function without parameters and
// fits Mode::enter directly.
template <int event>
bool open() {
    return UISystem::m_pMySelf->Open(event);
}

bool enterExplore() {
    const int type = journey().getCurrentJourneyType();
    const bool isBattle = type >= JourneyType::Normal && type <= JourneyType::Wanted;
    // The range is checked first, so battleMode is never asked with an index made from a type
    // outside it. A battle's sub type is the journey type less one: type 3 would ask for sub type
    // 2.
    if (!isBattle || !run(battleMode(IScene::eSceneSubType(type - 1)))) {
        engine::log("There is no battle of the journey type %d", type);
        return false;
    }
    EventSystem::m_pMySelf->PushEvent(kShowExplore, "1");
    return true;
}

bool enterJourney() {
    int type = journey().getCurrentJourneyType();
    // Corrected before the window is opened, so that the journey state already holds Normal or
    // Elite by then.
    if (type != JourneyType::Normal && type != JourneyType::Elite)
        journey().setCurrentJourneyType(JourneyType::Normal);
    return open<kShowJourney>();
}

bool enterTeamBoss() {
    push({kCloseTeamBoss});
    return open<kShowTeamBossChallenge>();
}

bool enterSpaceRuins() {
    // The result is kept until the end because the other windows are closed whether or not this
    // one opened.
    const bool isThere = open<kShowSpaceRuins>();
    push({kCloseMarketActivityInRuins});
    LinkToSystem::m_pMySelf->closeStartingWindow();
    return isThere;
}

// The ends of some are measured under one name.
constexpr char kSharedChunk[] = "LOGINWINDOW::Destroy()";

std::vector<ModeProcedure::Mode> allModes() {
    // A row that stops early takes the defaults of Mode: a chunk named after the procedure, and
    // the lobby as the way back.
    std::vector<ModeProcedure::Mode> modes = {
        {Procedure::CreatePlayer,
         1,
         "CreatePlayerProcedure",
         open<kShowCreatePlayer>,
         {kCloseCreatePlayer},
         kSharedChunk,
         Procedure::Login},
        {Procedure::Explore,
         10,
         "ExploreProcedure",
         enterExplore,
         {BattleMode::ClearField, kCloseExplore, kCloseBattleResult, kCloseBattleDefeat, kCloseBattlePause,
          BattleMode::EndScene}},
        {Procedure::Journey, 11, "JourneyProcedure", enterJourney, {kCloseJourney, kCloseJourneyDetail}},
        {Procedure::Trial,
         13,
         "TrialProcedure",
         open<kShowTrial>,
         {BattleMode::EndScene, kCloseTrial, kCloseTrialSweep}},
        {Procedure::TeamBossFight,
         15,
         "TeamBossFightProcedure",
         enterTeamBoss,
         {BattleMode::EndScene, kCloseExplore, kCloseBattleResult, kCloseBattleDefeat, kCloseBattlePause}},
        {Procedure::SpaceRuins, 17, "SpaceRuinsProcedure", enterSpaceRuins, {kCloseSpaceRuins}},
        {Procedure::HeroLeague,
         22,
         "HeroLeagueProcedure",
         open<kShowLeagueMenu>,
         {kCloseLeagueMenu, kCloseLeagueReady, kCloseLeagueEquipSpar, kCloseLeagueEquip, kCloseLeagueAudition,
          kCloseLeagueFormation, kCloseLeagueSchedule, kCloseLeagueGuess, kCloseLeagueRoadMap4,
          kCloseLeagueRoadMap16, kCloseLeaguePop, kCloseLeagueFormationChange},
         kSharedChunk},
    };
    for (int i = 0; i < IScene::eSceneSubType_Count; ++i) {
        const BattleMode& battle = battleMode(IScene::eSceneSubType(i));
        const BattleMode::State& state = battle.state;
        if (state.procedure == Procedure::None) continue;
        // The lambda holds a reference to what battleMode returns, which must therefore outlast
        // this table. Scripted battles lead back to Update, the others to the lobby.
        modes.push_back({state.procedure, state.type, state.name, [&battle] { return enterBattle(battle); },
                         state.leaves, state.chunk,
                         battle.isScripted ? Procedure::Update : Procedure::Lobby});
    }
    return modes;
}

// Carries out the list strictly in its order: steps of BattleMode are done at once, events are
// pushed. Explore clears the field first and ends the scene last, while Trial ends the scene
// before its closing events. The constants of BattleMode must not be above zero, or they would be
// pushed as events too.
void leave(const std::vector<int>& order) {
    for (int step : order) {
        if (step == BattleMode::ClearField) steps::clearBattle();
        if (step == BattleMode::FinishScene) SceneManager::m_pMySelf->OnFinish();
        if (step == BattleMode::EndScene) SceneManager::m_pMySelf->OnExit();
        if (step > 0) push({step});
    }
}

}  // namespace

const std::vector<ModeProcedure::Mode>& ModeProcedure::modes() {
    static const std::vector<Mode> modes = allModes();
    return modes;
}

void ModeProcedure::Init() {
    const std::string name = GetName(), chunk = name + "::Init()";
    ProfChunk measured(chunk.c_str());
    // A failed entry doesn't cut Init short: the music still starts, and Destroy stops it when the
    // procedure is changed.
    if (!m_mode.enter()) turnBack();
    steps::playMusic((name + "::Play worldmap.mp3").c_str());
    logEnter();
}

void ModeProcedure::turnBack() const {
    constexpr int kNotThereYet = 311;
    engine::log("%s: there is nothing to open, the player goes back", GetName());
    push({kCloseLoading});
    // The tip only goes with a return to the lobby; a return to the login or to Update comes
    // without one.
    if (m_mode.back == Procedure::Lobby) WidgetTip::ShowTip(kNotThereYet);
    SetActiveProcedure(m_mode.back);
}

void ModeProcedure::Destroy() {
    // Declared before the measurement and so destroyed after it: the pointer given to ProfChunk
    // stays valid until the chunk ends.
    const std::string name = GetName(), chunk = m_mode.leaveChunk ? m_mode.leaveChunk : name + "::Destroy()";
    ProfChunk measured(chunk.c_str());
    leave(m_mode.leave);
    // Deleted after the leave list, so the manager still exists while those steps end the battle.
    if (m_mode.procedure == Procedure::FightDisplay) delete FightDisplayManager::m_pMySelf;
    steps::stopMusic((name + "::Stop worldmap.mp3").c_str());
    logLeave();
}
