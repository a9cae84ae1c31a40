#pragma once

// The events that several parts of the game push or handle, by name. "Opens" means that the UI system loads
// the window when it is not there; the others reach a window only while it is loaded. Keep the list in order.
namespace EventId {

constexpr int kItemAmountsChanged = 4;  // how many the player has
constexpr int kVersionUpdated = 12;     // start-up's update is done; "1" when it changed resources, else "0"
constexpr int kNetworkStatistics = 14;  // every two seconds while the frame rate is shown
constexpr int kShowFrameRate = 16;      // "1" or "0"
constexpr int kGiveUpLostRequest = 22;  // instead of sending it again
constexpr int kShowLogo = 31;           // opens the logo window with the maker's logo
constexpr int kCloseLogo = 32;
constexpr int kShowGameLogo = 34;
constexpr int kLoginSucceeded = 73;        // the platform has accepted the login to the game server
constexpr int kRequestSent = 111;          // opens the waiting window
constexpr int kRequestWillBeResent = 112;  // likewise
constexpr int kRequestFinished = 113;      // the waiting is over, whatever the outcome
constexpr int kSurfaceCreated = 119;       // the drawing surface is new
constexpr int kShowAwakeResult = 199;  // opens the window that compares the main hero before and after
constexpr int kCloseBattleResult = 272;
constexpr int kCloseBattleDefeat = 274;
constexpr int kCloseBattlePause = 285;
constexpr int kShowArenaScene = 373;  // opens the battle window of arena-like fights
constexpr int kCloseArenaScene = 374;

}  // namespace EventId
