#include "app/ModeProcedure.h"

#include <string>

#include "app/Steps.h"
#include "engine/Log.h"
#include "logic/frame/FightDisplayManager.h"
#include "logic/scenes/BattleModes.h"
#include "state/JourneySceneDataManager.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/Music.h"
#include "systems/ProfSystem.h"
#include "systems/SceneManager.h"
#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/SocialEvents.h"
#include "systems/events/StartEvents.h"
#include "ui/UISystem.h"
#include "ui/WidgetTip.h"

using steps::clearBattle;
using steps::playMusic;
using steps::push;
using steps::stopMusic;

namespace {

bool run(IScene::eSceneSubType subType) {
    return SceneManager::m_pMySelf->RunScene(battleMode(subType).sceneType, subType) != nullptr;
}

bool open(int event) {
    return UISystem::m_pMySelf->Open(event);
}

void endScene() {
    SceneManager::m_pMySelf->OnExit();
}

bool enterExplore() {
    const int type = journey().getCurrentJourneyType();
    const bool isBattle = type >= JourneyType::Normal && type <= JourneyType::Wanted;
    if (!isBattle || !run(IScene::eSceneSubType(type - 1))) {
        engine::log("There is no battle of the journey type %d", type);
        return false;
    }
    EventSystem::m_pMySelf->PushEvent(EventId::kShowExplore, "1");
    return true;
}

void leaveExplore() {
    clearBattle();
    push({EventId::kCloseExplore, EventId::kCloseBattleResult, EventId::kCloseBattleDefeat,
          EventId::kCloseBattlePause});
    endScene();
    stopMusic("ExploreProcedure::Stop worldmap.mp3");
}

bool enterJourney() {
    JourneySceneDataManager& journey = *JourneySceneDataManager::m_pMySelf;
    int type = journey.getCurrentJourneyType();
    if (type != JourneyType::Normal && type != JourneyType::Elite)
        journey.setCurrentJourneyType(JourneyType::Normal);
    if (!open(EventId::kShowJourney)) return false;
    if (!SoundSystem::m_pMySelf->IsBackgroundMusicPlaying())
        playMusic("JourneyProcedure::Play worldmap.mp3", kWorldMapMusic);
    return true;
}

void leaveJourney() {
    push({EventId::kCloseJourney, EventId::kCloseJourneyDetail});
    if (GetActiveProcedure() != Procedure::Lobby) stopMusic("JourneyProcedure::Stop worldmap.mp3");
}

bool enterTowerDefence() {
    if (!run(IScene::eSceneSubType_TowerDefence)) return false;
    push({EventId::kShowTowerDefence});
    return true;
}

void leaveTowerDefence() {
    push({EventId::kCloseTowerDefence, EventId::kCloseBattleDefeat, EventId::kCloseTowerDefenceResult,
          EventId::kCloseBattlePause, EventId::kCloseTowerDefenceConfig});
    clearBattle();
    endScene();
    stopMusic("TowerDefenceProcedure::Stop music");
}

void leaveTrial() {
    endScene();
    push({EventId::kCloseTrial, EventId::kCloseTrialSweep});
}

bool enterTeamBoss() {
    push({EventId::kCloseTeamBoss});
    if (!open(EventId::kShowTeamBossChallenge)) return false;
    playMusic("TeamBossFightProcedure::Play music", "ql_resource/media/attack_on_boss.mp3");
    return true;
}

void leaveTeamBoss() {
    endScene();
    push({EventId::kCloseExplore, EventId::kCloseBattleResult, EventId::kCloseBattleDefeat,
          EventId::kCloseBattlePause});
    stopMusic("TeamBossFightProcedure::Stop music");
}

// Battles against another line-up share their window.
template <IScene::eSceneSubType subType>
bool enterArenaLike() {
    if (!run(subType)) return false;
    push({EventId::kShowArenaScene});
    return true;
}

void leaveArenaLike() {
    clearBattle();
    push({EventId::kCloseBattleResult, EventId::kCloseBattleDefeat, EventId::kCloseArenaScene,
          EventId::kCloseBattlePause});
    endScene();
}

bool enterMirrorSpace() {
    const bool isThere = run(IScene::eSceneSubType_MirrorSpace);
    push({EventId::kCloseMirrorSpacePop, EventId::kCloseMirrorSpace, EventId::kCloseCorpsBoard,
          EventId::kCloseCorpsLobby});
    return isThere;
}

void leaveMirrorSpace() {
    clearBattle();
    push({EventId::kCloseBattleResult, EventId::kCloseBattleDefeat, EventId::kCloseBattlePause});
    endScene();
}

bool enterFightDisplay() {
    engine::log("FightDisplayProcedure::Init");
    return run(IScene::eSceneSubType_FightDisplay);
}

void leaveFightDisplay() {
    leaveMirrorSpace();
    delete FightDisplayManager::m_pMySelf;
}

bool enterSpaceRuins() {
    const bool isThere = open(EventId::kShowSpaceRuins);
    push({EventId::kCloseMarketActivityInRuins});
    LinkToSystem::m_pMySelf->closeStartingWindow();
    return isThere;
}

void leaveSpaceRuins() {
    push({EventId::kCloseSpaceRuins});
    stopMusic("SpaceRuinsProcedure::Stop music");
}

void leaveSpaceRuinsBattle() {
    clearBattle();
    endScene();
    push({EventId::kCloseBattleResult, EventId::kCloseBattleDefeat, EventId::kCloseBattlePause,
          EventId::kCloseArenaScene});
}

bool enterWorldBoss() {
    if (!run(IScene::eSceneSubType_WorldBossBattle)) return false;
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossActive, true);
    push({EventId::kShowArenaScene, EventId::kCloseWorldBossMain});
    return true;
}

void leaveWorldBoss() {
    SceneManager::m_pMySelf->OnFinish();
    endScene();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossActive, false);
    push({EventId::kCloseBattleResult, EventId::kCloseBattleDefeat, EventId::kCloseArenaScene,
          EventId::kCloseBattlePause});
}

bool enterCorpsDungeon() {
    push({EventId::kCloseCorpsDungeonChapter, EventId::kCloseCorpsDungeon, EventId::kCloseArenaScene,
          EventId::kCloseBattlePause});
    return run(IScene::eSceneSubType_CorpsDungeon);
}

void leaveHeroLeague() {
    push({EventId::kCloseLeagueMenu, EventId::kCloseLeagueReady, EventId::kCloseLeagueEquipSpar,
          EventId::kCloseLeagueEquip, EventId::kCloseLeagueAudition, EventId::kCloseLeagueFormation,
          EventId::kCloseLeagueSchedule, EventId::kCloseLeagueGuess, EventId::kCloseLeagueRoadMap4,
          EventId::kCloseLeagueRoadMap16, EventId::kCloseLeaguePop, EventId::kCloseLeagueFormationChange});
}

template <int event>
bool openOne() {
    return open(event);
}

template <int event>
void pushOne() {
    push({event});
}

// The ends of some are measured under one name.
constexpr char kSharedChunk[] = "LOGINWINDOW::Destroy()";

const std::vector<ModeProcedure::Mode> kModes = {
    {Procedure::CreatePlayer, 1, "CreatePlayerProcedure", openOne<EventId::kShowCreatePlayer>,
     pushOne<EventId::kCloseCreatePlayer>, kSharedChunk, Procedure::Login},
    {Procedure::Explore, 10, "ExploreProcedure", enterExplore, leaveExplore},
    {Procedure::Journey, 11, "JourneyProcedure", enterJourney, leaveJourney},
    {Procedure::TowerDefence, 12, "TowerDefenceProcedure", enterTowerDefence, leaveTowerDefence},
    {Procedure::Trial, 13, "TrialProcedure", openOne<EventId::kShowTrial>, leaveTrial},
    {Procedure::TeamBossFight, 15, "TeamBossFightProcedure", enterTeamBoss, leaveTeamBoss},
    {Procedure::Arena, 17, "ArenaProcedure", enterArenaLike<IScene::eSceneSubType_Arena>, leaveArenaLike},
    {Procedure::FightDisplay, 16, "FightDisplayProcedure", enterFightDisplay, leaveFightDisplay, nullptr,
     Procedure::Update},
    {Procedure::MirrorSpace, 0, "MirrorSpaceProcedure", enterMirrorSpace, leaveMirrorSpace},
    {Procedure::SpaceRuins, 17, "SpaceRuinsProcedure", enterSpaceRuins, leaveSpaceRuins},
    {Procedure::SpaceRuinsBattle, 18, "SpaceRuinsBattleProcedure",
     enterArenaLike<IScene::eSceneSubType_SpaceRuins>, leaveSpaceRuinsBattle},
    {Procedure::WorldBoss, 0, "WorldBossProcedure", enterWorldBoss, leaveWorldBoss},
    {Procedure::CloneBattle, 20, "CloneBattleProcedure", enterArenaLike<IScene::eSceneSubType_CloneBattle>,
     leaveArenaLike},
    {Procedure::CorpsDungeonFight, 21, "CorpsDungeonFightProcedure", enterCorpsDungeon, leaveArenaLike},
    {Procedure::HeroLeague, 22, "HeroLeagueProcedure", openOne<EventId::kShowLeagueMenu>, leaveHeroLeague,
     kSharedChunk},
    {Procedure::HeroLeagueFight, 23, "HeroLeagueFightProcedure",
     enterArenaLike<IScene::eSceneSubType_HeroLeague>, leaveArenaLike, kSharedChunk},
};

}  // namespace

const std::vector<ModeProcedure::Mode>& ModeProcedure::modes() {
    return kModes;
}

void ModeProcedure::Init() {
    const std::string chunk = std::string(GetName()) + "::Init()";
    ProfChunk measured(chunk.c_str());
    if (!m_mode.enter()) turnBack();
    logEnter();
}

void ModeProcedure::turnBack() const {
    constexpr int kNotThereYet = 311;
    engine::log("%s: there is nothing to open, the player goes back", GetName());
    push({EventId::kCloseLoading});
    if (m_mode.back == Procedure::Lobby) WidgetTip::ShowTip(kNotThereYet);
    SetActiveProcedure(m_mode.back);
}

void ModeProcedure::Destroy() {
    const std::string chunk = m_mode.leaveChunk ? m_mode.leaveChunk : std::string(GetName()) + "::Destroy()";
    ProfChunk measured(chunk.c_str());
    m_mode.leave();
    logLeave();
}
