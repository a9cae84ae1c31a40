#include "app/ModeProcedure.h"

#include <string>

#include "app/Steps.h"
#include "engine/Log.h"
#include "logic/frame/FightDisplayManager.h"
#include "state/JourneySceneDataManager.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/ProfSystem.h"
#include "systems/SceneManager.h"
#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "tables/TowerDefenceSceneDataManager.h"

using steps::clearBattle;
using steps::playMusic;
using steps::push;
using steps::stopMusic;

namespace {

IScene* run(IScene::eSceneType type, IScene::eSceneSubType subType) {
    return SceneManager::m_pMySelf->RunScene(type, subType);
}

void endScene() {
    SceneManager::m_pMySelf->OnExit();
}

void enterExplore() {
    const int type = JourneySceneDataManager::m_pMySelf->getCurrentJourneyType();
    const bool isBattle = type >= JourneyType::Normal && type <= JourneyType::Wanted;
    if (!isBattle || !run(IScene::eSceneType_Fight, IScene::eSceneSubType(type - 1))) {
        engine::log("There is no battle of the journey type %d: the player is back in the town", type);
        push({EventId::kCloseLoading});
        return SetActiveProcedure(Procedure::Lobby);
    }
    EventSystem::m_pMySelf->PushEvent(EventId::kShowExplore, "1");
}

void leaveExplore() {
    clearBattle();
    push({EventId::kCloseExplore, EventId::kCloseBattleResult, EventId::kCloseBattleDefeat,
          EventId::kCloseBattlePause});
    endScene();
    stopMusic("ExploreProcedure::Stop worldmap.mp3");
}

void enterJourney() {
    JourneySceneDataManager& journey = *JourneySceneDataManager::m_pMySelf;
    int type = journey.getCurrentJourneyType();
    if (type != JourneyType::Normal && type != JourneyType::Elite)
        journey.setCurrentJourneyType(JourneyType::Normal);
    push({EventId::kShowJourney});
    if (!SoundSystem::m_pMySelf->IsBackgroundMusicPlaying())
        playMusic("JourneyProcedure::Play worldmap.mp3", steps::kWorldMapMusic);
}

void leaveJourney() {
    push({EventId::kCloseJourney, EventId::kCloseJourneyDetail});
    if (GetActiveProcedure() != Procedure::Lobby) stopMusic("JourneyProcedure::Stop worldmap.mp3");
}

void enterTowerDefence() {
    TowerDefenceSceneDataManager::m_pMySelf->Init();
    run(IScene::eSceneType_TowerDefence, IScene::eSceneSubType_TowerDefence);
    push({EventId::kShowTowerDefence});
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

void enterTeamBoss() {
    push({EventId::kCloseTeamBoss, EventId::kShowTeamBossChallenge});
    playMusic("TeamBossFightProcedure::Play music", "ql_resource/media/attack_on_boss.mp3");
}

void leaveTeamBoss() {
    endScene();
    push({EventId::kCloseExplore, EventId::kCloseBattleResult, EventId::kCloseBattleDefeat,
          EventId::kCloseBattlePause});
    stopMusic("TeamBossFightProcedure::Stop music");
}

// Battles against another line-up share their window.
template <IScene::eSceneSubType subType>
void enterArenaLike() {
    run(IScene::eSceneType_Arena, subType);
    push({EventId::kShowArenaScene});
}

void leaveArenaLike() {
    clearBattle();
    push({EventId::kCloseBattleResult, EventId::kCloseBattleDefeat, EventId::kCloseArenaScene,
          EventId::kCloseBattlePause});
    endScene();
}

void enterMirrorSpace() {
    run(IScene::eSceneType_Arena, IScene::eSceneSubType_MirrorSpace);
    push({EventId::kCloseMirrorSpacePop, EventId::kCloseMirrorSpace, EventId::kCloseCorpsBoard,
          EventId::kCloseCorpsLobby});
}

void leaveMirrorSpace() {
    clearBattle();
    push({EventId::kCloseBattleResult, EventId::kCloseBattleDefeat, EventId::kCloseBattlePause});
    endScene();
}

void enterFightDisplay() {
    engine::log("FightDisplayProcedure::Init");
    run(IScene::eSceneType_FightDisplay, IScene::eSceneSubType_FightDisplay);
}

void leaveFightDisplay() {
    leaveMirrorSpace();
    delete FightDisplayManager::m_pMySelf;
}

void enterSpaceRuins() {
    push({EventId::kShowSpaceRuins, EventId::kCloseMarketActivityInRuins});
    LinkToSystem::m_pMySelf->closeStartingWindow();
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

void enterWorldBoss() {
    run(IScene::eSceneType_WorldBossBattle, IScene::eSceneSubType_WorldBossBattle);
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossActive, true);
    push({EventId::kShowArenaScene, EventId::kCloseWorldBossMain});
}

void leaveWorldBoss() {
    SceneManager::m_pMySelf->OnFinish();
    endScene();
    VariableSystem::m_pMySelf->SetVariable(SettingKey::kWorldBossActive, false);
    push({EventId::kCloseBattleResult, EventId::kCloseBattleDefeat, EventId::kCloseArenaScene,
          EventId::kCloseBattlePause});
}

void enterCorpsDungeon() {
    push({EventId::kCloseCorpsDungeonChapter, EventId::kCloseCorpsDungeon, EventId::kCloseArenaScene,
          EventId::kCloseBattlePause});
    run(IScene::eSceneType_CorpsDungeon, IScene::eSceneSubType_CorpsDungeon);
}

void leaveHeroLeague() {
    push({EventId::kCloseLeagueMenu, EventId::kCloseLeagueReady, EventId::kCloseLeagueEquip,
          EventId::kCloseLeagueAudition, EventId::kCloseLeagueFormation, EventId::kCloseLeagueSchedule,
          EventId::kCloseLeagueGuess, EventId::kCloseLeagueRoadMap4, EventId::kCloseLeagueRoadMap16,
          EventId::kCloseLeaguePop, EventId::kCloseLeagueFormationChange});
}

template <int event>
void pushOne() {
    push({event});
}

// The ends of some are measured under one name.
constexpr char kSharedChunk[] = "LOGINWINDOW::Destroy()";

const std::vector<ModeProcedure::Mode> kModes = {
    {Procedure::CreatePlayer, 1, "CreatePlayerProcedure", pushOne<EventId::kShowCreatePlayer>,
     pushOne<EventId::kCloseCreatePlayer>, kSharedChunk},
    {Procedure::Explore, 10, "ExploreProcedure", enterExplore, leaveExplore},
    {Procedure::Journey, 11, "JourneyProcedure", enterJourney, leaveJourney},
    {Procedure::TowerDefence, 12, "TowerDefenceProcedure", enterTowerDefence, leaveTowerDefence},
    {Procedure::Trial, 13, "TrialProcedure", pushOne<EventId::kShowTrial>, leaveTrial},
    {Procedure::TeamBossFight, 15, "TeamBossFightProcedure", enterTeamBoss, leaveTeamBoss},
    {Procedure::Arena, 17, "ArenaProcedure", enterArenaLike<IScene::eSceneSubType_Arena>, leaveArenaLike},
    {Procedure::FightDisplay, 16, "FightDisplayProcedure", enterFightDisplay, leaveFightDisplay},
    {Procedure::MirrorSpace, 0, "MirrorSpaceProcedure", enterMirrorSpace, leaveMirrorSpace},
    {Procedure::SpaceRuins, 17, "SpaceRuinsProcedure", enterSpaceRuins, leaveSpaceRuins},
    {Procedure::SpaceRuinsBattle, 18, "SpaceRuinsBattleProcedure",
     enterArenaLike<IScene::eSceneSubType_SpaceRuins>, leaveSpaceRuinsBattle},
    {Procedure::WorldBoss, 0, "WorldBossProcedure", enterWorldBoss, leaveWorldBoss},
    {Procedure::CloneBattle, 20, "CloneBattleProcedure", enterArenaLike<IScene::eSceneSubType_CloneBattle>,
     leaveArenaLike},
    {Procedure::CorpsDungeonFight, 21, "CorpsDungeonFightProcedure", enterCorpsDungeon, leaveArenaLike},
    {Procedure::HeroLeague, 22, "HeroLeagueProcedure", pushOne<EventId::kShowLeagueMenu>, leaveHeroLeague,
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
    m_mode.enter();
    logEnter();
}

void ModeProcedure::Destroy() {
    const std::string chunk = m_mode.leaveChunk ? m_mode.leaveChunk : std::string(GetName()) + "::Destroy()";
    ProfChunk measured(chunk.c_str());
    m_mode.leave();
    logLeave();
}
