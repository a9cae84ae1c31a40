#pragma once

#include "systems/VariableSystem.h"

// The settings that several files use, by name:
//     VariableSystem::m_pMySelf->GetVariable(SettingKey::kIsLogined)
namespace SettingKey {

using Setting = VariableSystem::Setting;
using Kind = VariableSystem::ConfigType;

// Packaged.
constexpr Setting kMaxConnect{Kind::System, "SYS", "MaxConnect"};       // int, 1024
constexpr Setting kPackageVersion{Kind::System, "Version", "Version"};  // text

// Kept on the device.
constexpr Setting kFirstInstall{Kind::Account, "APP", "FirstInstall"};  // absent: the very first start
constexpr Setting kLanguage{Kind::Account, "SYS", "SysLangType"};       // int, 0
constexpr Setting kVersion{Kind::Account, "Version", "Version"};        // text, downloaded updates included
constexpr Setting kOriginalVersion{Kind::Account, "Version",
                                   "OriginalVersion"};               // the package's at the last start
constexpr Setting kServerBoNo{Kind::Account, "data", "serverBoNo"};  // int, the server last chosen
constexpr Setting kAccountName{Kind::Account, "data", "account"};    // text
constexpr Setting kMusicMute{Kind::Account, "SOUND", "BackgroundMusicMute"};
constexpr Setting kEffectMute{Kind::Account, "SOUND", "EffectSoundMute"};
constexpr Setting kDemoFightSeen{Kind::Account, "Game", "bHasShowFightDis"};

// In memory, flags false when absent.
constexpr Setting kIsFirstEnter{Kind::Memory, "Game", "bIsFirstEnter"};  // first start of this installation
constexpr Setting kIsAutoLogined{Kind::Memory, "Game", "isAutoLogined"};
constexpr Setting kIsLogined{Kind::Memory, "GAME", "isLogined"};  // requests go to the game server
constexpr Setting kConnectGameServer{Kind::Memory, "SYS", "ConnectGameServer"};  // the player is in the game
constexpr Setting kTcpConnect{Kind::Memory, "NET", "TcpConnect"};                // the push channel is open
constexpr Setting kLoginServerUrl{Kind::Memory, "SYS", "LoginServer_url"};
constexpr Setting kAnnounceServerUrl{Kind::Memory, "SYS", "AnnounceServer_url"};
constexpr Setting kUpdateServerUrl{Kind::Memory, "SYS", "UpdateServer_url"};  // list, separated by ";"
constexpr Setting kServerListUrl{Kind::Memory, "SYS", "serverlist_url"};      // list, separated by ";"
constexpr Setting kGameServerUrl{Kind::Memory, "SYS", "GameServerURL"};
constexpr Setting kChannelId{Kind::Memory, "Android", "ChannelId"};
constexpr Setting kLoginData{Kind::Memory, "Android", "s_data"};
constexpr Setting kAdChannelId{Kind::Memory, "Android", "adChannelID"};
constexpr Setting kPlayerInitialised{Kind::Memory, "Login", "Init"};  // his data has just come
// While a show runs, the player's power changes behind it: LocalPlayerDataManager::showPowerDiffDelayShow.
constexpr Setting kHoldBackPower{Kind::Memory, "POWERDIFFDELAYSHOW", "PWERDIFFVALUE"};
constexpr Setting kPowerBefore{Kind::System, "PlayerProp", "Fighting"};  // long long, the player's last power
// Somebody asks for the corps only to know about it: the reply opens no window. It clears the flag.
constexpr Setting kCorpsAskedQuietly{Kind::Memory, "DAYMISSION", "MIRRORSPACE_DATA"};
constexpr Setting kShopShown{Kind::Memory, "ShopWindow", "isShow"};
// The diamond roll has won the player the recharge return:
// its window then opens with a fanfare.
constexpr Setting kRechargeReturnWon{Kind::Memory, "RechargeReturn", "First"};
constexpr Setting kDemoFightRunning{Kind::Memory, "Login", "FightDisplay"};
constexpr Setting kTeamBossFightEntered{Kind::Memory, "TeamBossFight", "OnEnter"};
constexpr Setting kTrialGroup{Kind::Memory, "TrialGroup", "OnEnter"};  // int, the group he fights in; -1 none
// The lottery is open behind a hero's card that the player has reached through a link.
constexpr Setting kLinkToLottery{Kind::Memory, "Link", "Lottery"};
constexpr Setting kWorldBossActive{Kind::Memory, "WorldBossBattleScene", "ShowTime"};
// The last battle against him was won; and his board was asked for on the way back from it.
constexpr Setting kWorldBossWon{Kind::Memory, "WorldBossBattleScene", "IsWin"};
constexpr Setting kWorldBossToLobby{Kind::Memory, "WorldBossBattleScene", "SendMessage"};
// A section, in memory: true under the player's id when the ruins' map is still to show the rival's fall.
constexpr const char* kSpaceRuinsBeatenSection = "SpaceRuinsEnemyDeadAction";
// A key, in memory, under the player's id: true when the journey's map is to open where he has just fought.
constexpr const char* kReopenLastStageKey = "NeedReOpenLastJourneySingle";

// Keys in the player's section, on the device: the day on which he sent the adverts away, as in std::tm; and
// the stage whose advert he has seen last.
constexpr const char* kAdvertIgnoredYearKey = "Date_Year";
constexpr const char* kAdvertIgnoredDayKey = "Date_Day";
constexpr const char* kJourneyAdvertSeenKey = "AdJourneyPassId";

// Return flags, in memory: whoever leads the player back to the lobby says where he comes from, and the lobby
// opens the matching window. "Lost" ones come from the advice after a lost battle.
constexpr Setting kTowerDefenceLeft{Kind::Memory, "TowerDefenceScene", "OnLeave"};
constexpr Setting kTeamBossSceneLeft{Kind::Memory, "TeamBossFightScene", "OnLeave"};
constexpr Setting kTeamBossClosed{Kind::Memory, "TeamBossFightChalangeWindow", "OnClose"};
constexpr Setting kArenaLeft{Kind::Memory, "ArenaScene", "OnLeave"};
constexpr Setting kAwakeChallengeLeft{Kind::Memory, "HeroAwakeChallenge", "IsBack"};
constexpr Setting kWantedMissionsLeft{Kind::Memory, "WantedChallenge", "IsBack"};
constexpr Setting kMirrorSpaceLeft{Kind::Memory, "MirrorSpace", "OnLeave"};
constexpr Setting kWorldBossLeft{Kind::Memory, "WorldBossBattleScene", "OnLeave"};
constexpr Setting kSpaceRuinsLeft{Kind::Memory, "isFromSpaceRuins", "OnLeave"};
constexpr Setting kCloneBattleLobbyLeft{Kind::Memory, "CloneBattle_Lobby", "OnLeave"};
constexpr Setting kCloneBattleTeamLeft{Kind::Memory, "CloneBattle_Team", "OnLeave"};
constexpr Setting kCloneBattleSwept{Kind::Memory, "CloneBattle", "Sweep"};  // fought without a scene
constexpr Setting kSpecialJourneyToEquipment{Kind::Memory, "SepcialJourney_GotoEquip", "GoToEquip"};
constexpr Setting kLostToStrengthen{Kind::Memory, "BattleFailed", "EquipQiangHua"};
constexpr Setting kLostToForge{Kind::Memory, "BattleFailed", "EquipDuanZao"};
constexpr Setting kLostToRefine{Kind::Memory, "BattleFailed", "EquipJingLian"};
constexpr Setting kLostToHeroes{Kind::Memory, "BattleFailed", "HeroOperation"};
constexpr Setting kLostToSpars{Kind::Memory, "BattleFailed", "HeroJingShi"};
constexpr Setting kLostToTraining{Kind::Memory, "BattleFailed", "HeroPeiYuan"};
constexpr Setting kCorpsDungeonLeft{Kind::Memory, "CorpsDungeonFightScene", "OnLeave"};
constexpr Setting kHeroLeagueMenuLeft{Kind::Memory, "ToLobbyProcedure", "isFromHeroLeagueMenuWindow"};

// All of them. When several are set, the first one counts.
constexpr Setting kReturnFlags[] = {
    kTowerDefenceLeft,
    kLostToStrengthen,
    kLostToForge,
    kLostToRefine,
    kLostToHeroes,
    kLostToSpars,
    kLostToTraining,
    kTeamBossClosed,
    kArenaLeft,
    kAwakeChallengeLeft,
    kWantedMissionsLeft,
    kMirrorSpaceLeft,
    kWorldBossLeft,
    kSpaceRuinsLeft,
    kCloneBattleLobbyLeft,
    kCloneBattleTeamLeft,
    kSpecialJourneyToEquipment,
    kCorpsDungeonLeft,
    kHeroLeagueMenuLeft,
};

}  // namespace SettingKey

// Keys of the packaged configuration (engine::Config) that several files read.
namespace ConfigKey {

constexpr const char* kShowFrameRate = "ShowFPS";  // bool
constexpr const char* kFrameRate = "FPS";          // frames per second: ask TimeSystem::GetFPS
constexpr const char* kAllowGuide = "AllowGuide";  // bool: tutorials may start

}  // namespace ConfigKey
