#pragma once

// Events that many parts of the game push or hear. In "systems/EventIds.h" stands how they are written.
namespace EventId {

constexpr int kPlayerChanged = 1;       // level, coins or another property of the player
constexpr int kItemAmountsChanged = 4;  // how many the player has
constexpr int kVersionUpdated = 12;     // start-up's update is done; "1" when it changed resources, else "0"
constexpr int kNetworkStatistics = 14;  // every two seconds while the frame rate is shown
constexpr int kShowFrameRate = 16;      // "1" or "0"
constexpr int kScreenOpened = 21;  // a window that fills the screen, by name: the others of its kind close
constexpr int kGiveUpLostRequest = 22;     // instead of sending it again
constexpr int kShowLobby = 77;             // opens the lobby window
constexpr int kRequestSent = 111;          // opens the waiting window
constexpr int kRequestWillBeResent = 112;  // likewise
constexpr int kRequestFinished = 113;      // the waiting is over, whatever the outcome
constexpr int kPrepareWaiting = 114;       // loads the waiting window without showing it
constexpr int kRemindersChanged = 116;     // red dots of the lobby
constexpr int kSurfaceCreated = 119;       // the drawing surface is new
constexpr int kShowGuide = 120;            // the tutorial's window, see GuideSystem
constexpr int kCloseGuide = 121;
constexpr int kJumpOverGuide = 123;  // a battle begins: the guide counts as passed
constexpr int kGoldPickedUp = 130;   // see JourneySceneDataManager::getPickedUp
constexpr int kPlayNotices = 172;    // opens the ticker on the screen and runs its notices
constexpr int kShowNotice = 173;     // notices have come: opens the ticker
constexpr int kCloseNotices = 174;
constexpr int kShowItemSources = 286;  // opens the window that lists where to get an item
constexpr int kItemSourcesChanged = 287;
constexpr int kCloseLinkWindow = 288;
constexpr int kLeaveLinkWindow = 289;  // he follows none of the links
constexpr int kSaveForReturn = 290;    // the player follows a link: open windows note how to come back
constexpr int kShowItemTip = 294;      // opens the tip about an item: kind, id
constexpr int kCloseItemTip = 295;
constexpr int kDropItemTip = 296;  // the same at once
constexpr int kShowAlert = 305;    // opens the alert box: mode and what belongs to it
constexpr int kEnergyBought = 306;
constexpr int kItemUsed = 307;
constexpr int kItemSold = 308;  // also closes the alert box
constexpr int kGoldBoughtReminder = 332;
constexpr int kShowRules = 371;  // opens the rules of a mode: page
constexpr int kCloseRules = 372;
constexpr int kGrowthFundBought = 384;
constexpr int kCloseCorpsPopUp = 386;
constexpr int kShowSweep = 446;
constexpr int kShowNewServerTargets = 478;
constexpr int kNewServerTargetsChanged = 479;
constexpr int kNewServerAllTargetsRewarded = 481;
constexpr int kShowTouchMask = 542;  // opens the mask that keeps all touches away
constexpr int kCloseTouchMask = 543;
constexpr int kPlayUrgentNotices = 650;  // as kPlayNotices, for the second ticker
constexpr int kShowUrgentNotice = 651;   // opens the second ticker
constexpr int kCloseUrgentNotices = 652;

}  // namespace EventId
