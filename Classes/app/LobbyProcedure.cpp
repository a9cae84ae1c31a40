#include "app/LobbyProcedure.h"

#include "app/Steps.h"
#include "state/Screen.h"
#include "systems/EventSystem.h"
#include "systems/LinkToSystem.h"
#include "systems/Music.h"
#include "systems/Procedures.h"
#include "systems/ProfSystem.h"
#include "systems/SceneManager.h"
#include "systems/SettingKeys.h"
#include "systems/SoundSystem.h"
#include "systems/events/AdventureEvents.h"
#include "systems/events/CommonEvents.h"
#include "systems/events/HeroEvents.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/SocialEvents.h"

using steps::push;

namespace {

void openEquipment(const char* page) {
    EventSystem::m_pMySelf->PushEvent(EventId::kShowEquip, page);
}

// Where the player comes from, and what he finds open again. The first flag that is set counts.
struct WayBack {
    SettingKey::Setting flag;
    void (*open)();
};

const WayBack kWaysBack[] = {
    {SettingKey::kTowerDefenceLeft,
     [] {
         // The mode's own reply has opened its window, unless the server has refused it.
         if (!Screen::get().IsWindowVisible("TowerDefenceMainWindow")) push({EventId::kShowLobby});
     }},
    {SettingKey::kLostToStrengthen, [] { openEquipment("1"); }},
    {SettingKey::kLostToForge, [] { openEquipment("2"); }},
    {SettingKey::kLostToRefine, [] { openEquipment("3"); }},
    {SettingKey::kLostToHeroes, [] { push({EventId::kShowHeroes}); }},
    {SettingKey::kLostToSpars, [] { push({EventId::kShowHeroSpar}); }},
    {SettingKey::kLostToTraining, [] { push({EventId::kShowHeroUnion}); }},
    {SettingKey::kTeamBossClosed,
     [] {
         push({EventId::kShowTeamBoss, EventId::kCloseTeamBossChallenge});
     }},
    {SettingKey::kArenaLeft,
     [] {
         push({EventId::kShowArenaList, EventId::kRefreshArenaList});
     }},
    {SettingKey::kAwakeChallengeLeft, [] { push({EventId::kShowAwakeChallenge}); }},
    {SettingKey::kWantedMissionsLeft,
     [] {
         push({EventId::kShowLobby, EventId::kShowWantedMissions});
     }},
    {SettingKey::kMirrorSpaceLeft,
     [] {
         push({EventId::kShowCorpsBoard, EventId::kShowMirrorSpace, EventId::kRefreshMirrorSpace});
     }},
    {SettingKey::kWorldBossLeft,
     [] {
         if (!SceneManager::m_pMySelf->RunScene(IScene::eSceneType_WorldBoss,
                                                IScene::eSceneSubType_WorldBoss))
             push({EventId::kShowLobby});
     }},
    {SettingKey::kSpaceRuinsLeft, [] { push({EventId::kShowAllFunctions}); }},
    {SettingKey::kCloneBattleLobbyLeft, [] { push({EventId::kShowCloneBattleLobby}); }},
    {SettingKey::kCloneBattleTeamLeft, [] { push({EventId::kShowCloneBattleTeam}); }},
    {SettingKey::kSpecialJourneyToEquipment, [] { push({EventId::kShowEquip}); }},
    {SettingKey::kCorpsDungeonLeft, [] { push({EventId::kShowCorpsDungeon}); }},
    {SettingKey::kHeroLeagueMenuLeft, [] { push({EventId::kShowPvpMain}); }},
};

bool isSet(const SettingKey::Setting& flag) {
    return VariableSystem::m_pMySelf->GetVariable(flag);
}

}  // namespace

void LobbyProcedure::Init() {
    {
        ProfChunk chunk("LobbyProcedure::Init()");
        if (isSet(SettingKey::kDemoFightRunning))
            VariableSystem::m_pMySelf->SetVariable(SettingKey::kDemoFightRunning, false);
        push({EventId::kShowChat});

        const WayBack* wayBack = std::find_if(std::begin(kWaysBack), std::end(kWaysBack),
                                              [](const WayBack& each) { return isSet(each.flag); });
        bool hadOtherMusic = isSet(SettingKey::kArenaLeft) || isSet(SettingKey::kWorldBossLeft);
        for (const SettingKey::Setting& flag : SettingKey::kReturnFlags)
            VariableSystem::m_pMySelf->SetVariable(flag, false);
        if (wayBack != std::end(kWaysBack)) {
            wayBack->open();
        } else {
            LinkToSystem::m_pMySelf->endJumps();
            push({EventId::kShowLobby});
        }

        ProfChunk music("LobbyProcedure::Play worldmap.mp3");
        if (hadOtherMusic || !SoundSystem::m_pMySelf->IsBackgroundMusicPlaying()) {
            SoundSystem::m_pMySelf->StopBackgroundMusic();
            SoundSystem::m_pMySelf->PlayBackgroundMusic(kWorldMapMusic);
        }
    }
    logEnter();
}

void LobbyProcedure::Destroy() {
    {
        ProfChunk chunk("LobbyProcedure::Destroy()");
        push({EventId::kCloseLobby,
              EventId::kCloseTowerDefenceMain,
              EventId::kCloseItemBag,
              EventId::kCloseHeroes,
              EventId::kCloseHandbook,
              EventId::kCloseJourneyDetail,
              EventId::kCloseJourneyFastReward,
              EventId::kCloseEquip,
              EventId::kCloseTrial,
              EventId::kCloseTrialSweep,
              EventId::kCloseTeamBoss,
              EventId::kCloseTeamBossChallenge,
              EventId::kCloseTeamBossPop,
              EventId::kCloseWorldBossMain,
              EventId::kCloseHeroSpar,
              EventId::kCloseHeroUnion,
              EventId::kCloseAllFunctions,
              EventId::kCloseWantedMissions,
              EventId::kCloseCloneBattleLobby,
              EventId::kCloseCloneBattleTeam,
              EventId::kCloseLeagueMenu,
              EventId::kClosePvpMain,
              EventId::kCloseDayMissions});
    }
    if (GetActiveProcedure() != Procedure::Journey) steps::stopMusic("LobbyProcedure::StopBackground Music");
    logLeave();
}
