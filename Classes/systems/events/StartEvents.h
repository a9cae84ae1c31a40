#pragma once

// Events of the way into the game: logos, update, login. In "systems/EventIds.h" stands how they are written.
namespace EventId {

constexpr int kShowGameLogoAlone = 30;  // opens the logo window with the game's logo
constexpr int kShowLogo = 31;           // opens the logo window with the maker's logo
constexpr int kCloseLogo = 32;
constexpr int kShowGameLogo = 34;
constexpr int kShowUpdate = 36;  // opens the update window
constexpr int kCloseUpdate = 37;
constexpr int kInstalledVersion = 38;  // "1.0.2.0"
constexpr int kUpdateChecking = 40;    // which versions there are
constexpr int kVersionsReceived = 42;
constexpr int kUpdateOffered = 43;         // the newest version, bytes to download
constexpr int kUpdateDownloadFailed = 45;  // "1" when the device has no room
constexpr int kUpdateDownloaded = 46;
constexpr int kUpdateProgress = 47;  // bytes of this archive, bytes that have come; or only "100"
constexpr int kUpdateDamaged = 48;   // what has come is not the archive
constexpr int kUpdateUnpacking = 49;
constexpr int kUpdateFinished = 50;
constexpr int kUpdateUnpackFailed = 51;  // "1" when the device has no room
constexpr int kAppUpdateNeeded = 55;     // the newest version runs in another application only
constexpr int kShowLoading = 56;         // opens the loading window
constexpr int kPlayerArrived = 57;  // the server has sent the player's record, which is about to be applied
constexpr int kCloseLoading = 58;
constexpr int kLoadingProgress = 59;  // how many pictures are there, how many there will be
constexpr int kShowLogin = 70;        // opens the login window
constexpr int kLoggedOut = 71;        // at the login window: it begins anew
constexpr int kCloseLogin = 72;
constexpr int kLoginSucceeded = 73;  // the platform has accepted the login to the game server
constexpr int kServerListReceived = 74;
constexpr int kUpdateGuide = 122;       // its next step
constexpr int kShowMapEditor = 134;     // opens the map editor
constexpr int kCloseMapEditor = 135;
constexpr int kShowCreatePlayer = 206;  // opens the role creation
constexpr int kRandomNameArrived = 207;
constexpr int kCloseCreatePlayer = 208;
constexpr int kAutoLoginStarted = 364;  // at the login window; in the game it is kCloseShop
constexpr int kShowServerList = 490;    // opens the choice of a server
constexpr int kServerChosen = 491;
constexpr int kCloseServerList = 492;

}  // namespace EventId
