#pragma once

// Events of the town, the bag, missions and settings. In "systems/EventIds.h" stands how they are written.
namespace EventId {

constexpr int kCloseLobby = 78;
constexpr int kLobbyPlayerChanged = 79;
constexpr int kLobbyReminders = 83;  // whether there is unread mail, whether there is a sign-in reward
constexpr int kHideLobbyMenus = 84;
constexpr int kShowNewFunctions = 85;
constexpr int kLobbyAdvertClosed = 86;
constexpr int kShowItemBag = 175;    // opens the bag
constexpr int kReopenItemBag = 176;  // the same where the player left it
constexpr int kCloseItemBag = 177;
constexpr int kLeaveItemBag = 178;  // the same for good: no link leads back to it
constexpr int kSaveItemBag = 179;   // the player leaves through an item: the bag notes how to come back
constexpr int kShowLobbyMenus = 241;
constexpr int kChatTipsChanged = 247;
constexpr int kSaveDayMissions = 292;  // the player leaves through a mission: it notes how to come back
constexpr int kOpenDayMissions = 397;  // opens the missions in their frame, and asks for them
constexpr int kMissionRewardClosed = 398;
constexpr int kLeaveDayMissions = 399;  // the same for good: no link leads back to them
constexpr int kCloseDayMissions = 400;  // with its frame: a link leads elsewhere
constexpr int kShowDayMissions = 401;   // the list has come
constexpr int kActivenessRewarded = 402;
constexpr int kOpenAchievements = 418;  // opens the achievements in their frame, and asks for them
constexpr int kShowAchievements = 419;  // the list has come
constexpr int kAchievementRewarded = 420;
constexpr int kAchievementRewardClosed = 421;
constexpr int kCloseAchievements = 422;
constexpr int kShowPlayerLevelUp = 426;  // opens the celebration of a new level
constexpr int kClosePlayerLevelUp = 427;
constexpr int kShowAllFunctions = 464;  // opens the menu of all functions
constexpr int kAllFunctionsTeamChanged = 465;
constexpr int kCloseAllFunctions = 466;
constexpr int kShowPlayerSettings = 475;  // opens the settings at the player's page
constexpr int kShowSettings = 476;        // opens the settings
constexpr int kCloseSettings = 477;
constexpr int kShowGiftCode = 493;  // opens the box for a gift code
constexpr int kCloseGiftCode = 494;
constexpr int kShowLobbyAdvert = 507;  // opens the advert on entering the game
constexpr int kNextLobbyAdvert = 508;
constexpr int kCloseLobbyAdvert = 509;
constexpr int kShowJourneyAdvert = 510;  // opens the advert that follows a stage, if one is due
constexpr int kCloseJourneyAdvert = 512;
constexpr int kShowHeroSuiteAdvert = 529;  // opens the advert for the suite of a hero who was just drawn
constexpr int kCloseHeroSuiteAdvert = 531;
constexpr int kVipLevelChanged = 556;
constexpr int kShowMissionTabs = 626;     // opens missions and achievements: "0" or "1"
constexpr int kMissionTabOpened = 627;    // a window in their frame, by name: the other one closes
constexpr int kMissionTabsChanged = 628;  // red dots and open functions. "1": the page hasn't come
constexpr int kCloseMissionTabs = 629;
constexpr int kShowRename = 638;  // the price
constexpr int kPlayerRenamed = 639;
constexpr int kCloseRename = 640;
constexpr int kShowItemChoice = 641;  // opens a parcel of which one thing may be taken: item, how many he has
constexpr int kCloseItemChoice = 643;

}  // namespace EventId
