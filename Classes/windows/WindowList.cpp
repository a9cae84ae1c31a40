/*
 * Builds the table of windows that the window manager works with: one entry made by window<T>()
 * for each window class named in the list. The class itself is the template argument, so its
 * header must be included here before it can stand in the list. The headers are sorted by folder
 * and their order means nothing, whereas the order of the entries decides who hears an event
 * first. Nothing is opened or shown here. The table is built once, at the first call, and later
 * callers get the same one by reference.
 */
#include "windows/WindowList.h"

#include "ui/GuideWindow.h"
#include "windows/adventure/AwakeChallengeWindow.h"
#include "windows/adventure/CloneBattleLobbyWindow.h"
#include "windows/adventure/CloneBattleTeamWindow.h"
#include "windows/adventure/CloneBattleWinWindow.h"
#include "windows/adventure/ExploreWindow.h"
#include "windows/adventure/FailedWindow.h"
#include "windows/adventure/FightingPauseWindow.h"
#include "windows/adventure/JourneyDetailWindow.h"
#include "windows/adventure/JourneyFastRewardWindow.h"
#include "windows/adventure/JourneyPassRewardCumulativeWindow.h"
#include "windows/adventure/JourneyPassRewardWindow.h"
#include "windows/adventure/JourneyWindow/JourneyWindow.h"
#include "windows/adventure/MirrorSpacePopWindow.h"
#include "windows/adventure/MirrorSpaceWindow.h"
#include "windows/adventure/SpaceRuinsWindow/SpaceRuinsWindow.h"
#include "windows/adventure/SweepWindow.h"
#include "windows/adventure/TDBattleDataDetailWindow.h"
#include "windows/adventure/TeamBossFightChalangeWindow/TeamBossFightChalangeWindow.h"
#include "windows/adventure/TeamBossFightPopWindow/TeamBossFightPopWindow.h"
#include "windows/adventure/TeamBossFightRewardWindow.h"
#include "windows/adventure/TeamBossFightWindow/TeamBossFightWindow.h"
#include "windows/adventure/TowerDefenceConfigWindow.h"
#include "windows/adventure/TowerDefenceMainPopWindow.h"
#include "windows/adventure/TowerDefenceMainWindow.h"
#include "windows/adventure/TowerDefenceVectorWindow.h"
#include "windows/adventure/TowerDefenceWindow.h"
#include "windows/adventure/TrialSaoDangWindow.h"
#include "windows/adventure/TrialWindow.h"
#include "windows/adventure/VectorWindow.h"
#include "windows/adventure/WantedMissionWindow.h"
#include "windows/adventure/WorldBossMainWindow/WorldBossMainWindow.h"
#include "windows/adventure/WorldBossPopWindow.h"
#include "windows/common/AlertBoxWindow.h"
#include "windows/common/HowToPlayWindow.h"
#include "windows/common/ItemTipWindow.h"
#include "windows/common/LinkWindow.h"
#include "windows/common/TouchMaskWindow.h"
#include "windows/common/WaitingWindow.h"
#include "windows/hero/EquipDecomposeWindow.h"
#include "windows/hero/EquipFusePopWindow.h"
#include "windows/hero/EquipFuseWindow.h"
#include "windows/hero/EquipPopBoxWindow.h"
#include "windows/hero/EquipWindow/EquipWindow.h"
#include "windows/hero/FormationWindow.h"
#include "windows/hero/FusionWindow.h"
#include "windows/hero/HandbookWindow.h"
#include "windows/hero/HeroCallWindow.h"
#include "windows/hero/HeroCompoundWindow.h"
#include "windows/hero/HeroDecomposeWindow.h"
#include "windows/hero/HeroFragmentDecomposeWindow.h"
#include "windows/hero/HeroListWindow.h"
#include "windows/hero/HeroPropWindow.h"
#include "windows/hero/HeroShowWindow.h"
#include "windows/hero/HeroSparWindow/HeroSparWindow.h"
#include "windows/hero/HeroSuiteWindow.h"
#include "windows/hero/HeroUnionActiveWindow.h"
#include "windows/hero/HeroUnionWindow.h"
#include "windows/hero/HeroViewWindow.h"
#include "windows/hero/HeroWindow/HeroWindow.h"
#include "windows/hero/SkillConfigWindow.h"
#include "windows/hero/UpStarUpAdvShowWindow.h"
#include "windows/lobby/AchievementWindow.h"
#include "windows/lobby/AdEnterGameWindow.h"
#include "windows/lobby/AdHeroSuiteWindow.h"
#include "windows/lobby/AdJourneyPassWindow.h"
#include "windows/lobby/AllFunctionsWindow.h"
#include "windows/lobby/CDKChangeBoxWindow.h"
#include "windows/lobby/DayMissionsAndAchieveWindow.h"
#include "windows/lobby/DayMissionsWindow.h"
#include "windows/lobby/ItemBagWindow.h"
#include "windows/lobby/LobbyWindow/LobbyWindow.h"
#include "windows/lobby/MultichoiceboxWindow.h"
#include "windows/lobby/NameChangeBoxWindow.h"
#include "windows/lobby/PlayerLevelUpWindow.h"
#include "windows/lobby/SystemConfigWindow.h"
#include "windows/shop/BuyExpItemWindow.h"
#include "windows/shop/BuyGoldWindow.h"
#include "windows/shop/DiamondCatWindow.h"
#include "windows/shop/FirstRechargeWindow.h"
#include "windows/shop/FresherRewardWindow.h"
#include "windows/shop/HeroSparLotteryWindow.h"
#include "windows/shop/LimitLotteryWindow.h"
#include "windows/shop/LoginRewardWindow.h"
#include "windows/shop/LotteryResultWindow.h"
#include "windows/shop/LotteryWindow.h"
#include "windows/shop/MarketActivityWindow/MarketActivityWindow.h"
#include "windows/shop/RankActivityWindow.h"
#include "windows/shop/RechargeReturnWindow.h"
#include "windows/shop/ShopSelectWindow.h"
#include "windows/shop/ShopWindow.h"
#include "windows/shop/SignInWindow.h"
#include "windows/shop/VipPrivilegeWindow.h"
#include "windows/shop/VipRechargeWindow.h"
#include "windows/shop/WelfareWindow/WelfareWindow.h"
#include "windows/social/AnnouncementNBWindow.h"
#include "windows/social/AnnouncementPanelWindow.h"
#include "windows/social/AnnouncementWindow.h"
#include "windows/social/ArenaChallengeHistoryWindow.h"
#include "windows/social/ArenaChallengeListWindow.h"
#include "windows/social/ArenaSceneWindow.h"
#include "windows/social/ArenaVsWindow.h"
#include "windows/social/BattleAlertWindow.h"
#include "windows/social/BattleDataDetailWindow.h"
#include "windows/social/ChatWindow/ChatWindow.h"
#include "windows/social/CorpsBroadWindow/CorpsBroadWindow.h"
#include "windows/social/CorpsDungeonChapterWindow.h"
#include "windows/social/CorpsDungeonPopWindow.h"
#include "windows/social/CorpsDungeonWorldWindow.h"
#include "windows/social/CorpsGoldmineWindow.h"
#include "windows/social/CorpsListWindow.h"
#include "windows/social/CorpsLobbyWindow.h"
#include "windows/social/CorpsPopWindow/CorpsPopWindow.h"
#include "windows/social/CorpsResearchWindow.h"
#include "windows/social/CorpsWarWindows/CorpsWarEventWindow.h"
#include "windows/social/CorpsWarWindows/CorpsWarInforWindow.h"
#include "windows/social/CorpsWarWindows/CorpsWarMainWindow.h"
#include "windows/social/CorpsWarWindows/CorpsWarPopWindow.h"
#include "windows/social/CorpsWarWindows/CorpsWarRankWindow.h"
#include "windows/social/HeroCommentWindow.h"
#include "windows/social/HeroLeagueWindows/HeroLeagueEquipSparWindow.h"
#include "windows/social/HeroLeagueWindows/HeroLeagueEquipWindow.h"
#include "windows/social/HeroLeagueWindows/HeroLeagueGuessWindow.h"
#include "windows/social/HeroLeagueWindows/HeroLeagueLobbyHaiXuanWindow.h"
#include "windows/social/HeroLeagueWindows/HeroLeagueLobbyReadyWindow.h"
#include "windows/social/HeroLeagueWindows/HeroLeagueMenuWindow.h"
#include "windows/social/HeroLeagueWindows/HeroLeaguePopWindow.h"
#include "windows/social/HeroLeagueWindows/HeroLeagueVsRoadMap16Window.h"
#include "windows/social/HeroLeagueWindows/HeroLeagueVsRoadMap4Window.h"
#include "windows/social/HeroLeagueWindows/HeroSparLeagueWindow.h"
#include "windows/social/HeroLeagueWindows/LeagueFormationChangeWindow.h"
#include "windows/social/HeroLeagueWindows/LeagueFormationWindow.h"
#include "windows/social/HeroLeagueWindows/LeagueMyScheduleWindow.h"
#include "windows/social/LookInfoPopWindow.h"
#include "windows/social/LookOverPlayerWindow/LookOverPlayerWindow.h"
#include "windows/social/MailContentWindow.h"
#include "windows/social/MailWindow.h"
#include "windows/social/PvpMainWindow.h"
#include "windows/social/RankingWindow/RankingWindow.h"
#include "windows/start/CreatePlayerWindow.h"
#include "windows/start/LoadingWindow.h"
#include "windows/start/LoginWindow.h"
#include "windows/start/LogoWindow.h"
#include "windows/start/MapConfigWindow/MapConfigWindow.h"
#include "windows/start/ServerListWindow.h"
#include "windows/start/UpdateExWindow.h"

// Where two windows hear the same event, the one that stands here first hears it first.
const std::vector<WindowEntry>& allWindows() {
    // A static inside the function is built when the function is first called, not at program
    // start, so the entries don't depend on the order in which globals of other files are set up.
    // Put a new line where its turn for shared events should be, not simply at the end. For
    // example, ExploreWindow stands before AwakeChallengeWindow, which closes on kShowExplore: if
    // both handle that event, ExploreWindow has done its part before the other one goes. Moving a
    // line can therefore change behaviour although nothing else is touched. The braces copy the
    // entries into the vector, so WindowEntry must remain copyable.
    static const std::vector<WindowEntry> windows = {
        window<LogoWindow>(),
        window<UpdateExWindow>(),
        window<LoginWindow>(),
        window<WaitingWindow>(),
        window<MapConfigWindow>(),
        window<LoadingWindow>(),
        window<ExploreWindow>(),
        window<FormationWindow>(),
        window<JourneyWindow>(),
        window<HeroWindow>(),
        window<ItemBagWindow>(),
        window<EquipWindow>(),
        window<TeamBossFightWindow>(),
        window<TeamBossFightRewardWindow>(),
        window<TowerDefenceWindow>(),
        window<TowerDefenceConfigWindow>(),
        window<TowerDefenceMainWindow>(),
        window<TowerDefenceMainPopWindow>(),
        window<VectorWindow>(),
        window<FailedWindow>(),
        window<CreatePlayerWindow>(),
        window<TowerDefenceVectorWindow>(),
        window<JourneyDetailWindow>(),
        window<JourneyFastRewardWindow>(),
        window<UpStarUpAdvShowWindow>(),
        window<FightingPauseWindow>(),
        window<LinkWindow>(),
        window<HandbookWindow>(),
        window<HeroViewWindow>(),
        window<HeroCallWindow>(),
        window<HeroCompoundWindow>(),
        window<LotteryWindow>(),
        window<LotteryResultWindow>(),
        window<HeroSparWindow>(),
        window<ItemTipWindow>(),
        window<AlertBoxWindow>(),
        window<EquipFuseWindow>(),
        window<EquipFusePopWindow>(),
        window<TrialWindow>(),
        window<TrialSaoDangWindow>(),
        window<BuyGoldWindow>(),
        window<ArenaChallengeListWindow>(),
        window<ArenaVsWindow>(),
        window<MailWindow>(),
        window<MailContentWindow>(),
        window<SkillConfigWindow>(),
        window<BattleAlertWindow>(),
        window<ArenaChallengeHistoryWindow>(),
        window<ShopWindow>(),
        window<HowToPlayWindow>(),
        window<ArenaSceneWindow>(),
        window<ShopSelectWindow>(),
        window<SignInWindow>(),
        window<DayMissionsWindow>(),
        window<AchievementWindow>(),
        window<RankingWindow>(),
        window<ChatWindow>(),
        window<AwakeChallengeWindow>(),
        window<PlayerLevelUpWindow>(),
        window<LookOverPlayerWindow>(),
        window<HeroDecomposeWindow>(),
        window<LookInfoPopWindow>(),
        window<HeroShowWindow>(),
        window<AllFunctionsWindow>(),
        window<EquipDecomposeWindow>(),
        window<HeroUnionWindow>(),
        window<FusionWindow>(),
        window<SystemConfigWindow>(),
        window<AnnouncementPanelWindow>(),
        window<AnnouncementWindow>(),
        window<HeroPropWindow>(),
        window<BattleDataDetailWindow>(),
        window<ServerListWindow>(),
        window<HeroUnionActiveWindow>(),
        window<CDKChangeBoxWindow>(),
        window<VipPrivilegeWindow>(),
        window<FirstRechargeWindow>(),
        window<VipRechargeWindow>(),
        window<DiamondCatWindow>(),
        window<AdEnterGameWindow>(),
        window<AdJourneyPassWindow>(),
        window<HeroSuiteWindow>(),
        window<HeroFragmentDecomposeWindow>(),
        window<AdHeroSuiteWindow>(),
        window<EquipPopBoxWindow>(),
        window<TDBattleDataDetailWindow>(),
        window<TeamBossFightChalangeWindow>(),
        window<TeamBossFightPopWindow>(),
        window<TouchMaskWindow>(),
        window<LobbyWindow>(),
        window<WantedMissionWindow>(),
        window<WorldBossMainWindow>(),
        window<WorldBossPopWindow>(),
        window<SpaceRuinsWindow>(),
        window<SweepWindow>(),
        window<MirrorSpaceWindow>(),
        window<MirrorSpacePopWindow>(),
        window<CloneBattleLobbyWindow>(),
        window<CloneBattleTeamWindow>(),
        window<CloneBattleWinWindow>(),
        window<HeroListWindow>(),
        window<PvpMainWindow>(),
        window<HeroLeagueMenuWindow>(),
        window<HeroLeagueLobbyReadyWindow>(),
        window<HeroLeagueLobbyHaiXuanWindow>(),
        window<LeagueMyScheduleWindow>(),
        window<HeroLeagueVsRoadMap16Window>(),
        window<HeroLeagueVsRoadMap4Window>(),
        window<HeroLeagueGuessWindow>(),
        window<HeroLeaguePopWindow>(),
        window<CorpsListWindow>(),
        window<CorpsLobbyWindow>(),
        window<CorpsBroadWindow>(),
        window<CorpsPopWindow>(),
        window<CorpsResearchWindow>(),
        window<CorpsGoldmineWindow>(),
        window<CorpsDungeonWorldWindow>(),
        window<CorpsDungeonChapterWindow>(),
        window<CorpsDungeonPopWindow>(),
        window<CorpsWarMainWindow>(),
        window<CorpsWarInforWindow>(),
        window<CorpsWarEventWindow>(),
        window<CorpsWarPopWindow>(),
        window<CorpsWarRankWindow>(),
        window<GuideWindow>(),
        window<DayMissionsAndAchieveWindow>(),
        window<HeroSparLotteryWindow>(),
        window<LimitLotteryWindow>(),
        window<HeroCommentWindow>(),
        window<NameChangeBoxWindow>(),
        window<MultichoiceboxWindow>(),
        window<BuyExpItemWindow>(),
        window<AnnouncementNBWindow>(),
        window<RechargeReturnWindow>(),
        window<MarketActivityWindow>(),
        window<FresherRewardWindow>(),
        window<RankActivityWindow>(),
        window<WelfareWindow>(),
        window<LoginRewardWindow>(),
        window<JourneyPassRewardWindow>(),
        window<JourneyPassRewardCumulativeWindow>(),
        window<LeagueFormationWindow>(),
        window<LeagueFormationChangeWindow>(),
        window<HeroLeagueEquipSparWindow>(),
        window<HeroLeagueEquipWindow>(),
        window<HeroSparLeagueWindow>(),
    };
    // The caller gets a reference to the one table, not a copy. As the vector is const and static,
    // it neither grows nor moves after it is built, so references and pointers to its entries stay
    // good until the program ends. Whoever wants another order or a selection has to make a copy
    // of his own.
    return windows;
}
