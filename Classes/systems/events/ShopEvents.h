#pragma once

// Events of shops, draws, activities and gifts. In "systems/EventIds.h" stands how they are written.
namespace EventId {

constexpr int kShowNextNewHero = 224;  // the next one that waits to be presented, then the other rewards
constexpr int kShowLottery = 239;      // whether the player came through a link
constexpr int kCloseLottery = 241;     // the player goes back to where a link started; the lobby hears it too
constexpr int kShowLotteryResult = 242;
constexpr int kLotteryDrawn = 244;
constexpr int kSaveMarketActivity = 293;  // the same for the timed activities
constexpr int kShowBuyGold = 327;         // bought, at most, cost, gold
constexpr int kShowNeedGold = 328;        // the same numbers, for a player who hasn't enough
constexpr int kGoldBought = 329;          // the same, and the gold gained
constexpr int kCloseBuyGold = 330;
constexpr int kRemoveBuyGold = 331;  // at once
constexpr int kShowShop = 363;
constexpr int kCloseShop = 364;
constexpr int kShopGoodsChanged = 365;
constexpr int kShopChanged = 366;
constexpr int kShopPricesArrived = 367;
constexpr int kShowShopChoice = 368;  // opens the choice of a shop
constexpr int kCloseShopChoice = 369;
constexpr int kShopClosed = 370;
constexpr int kShowSignIn = 376;
constexpr int kCloseSignIn = 377;
constexpr int kSignInRewarded = 378;
constexpr int kShowWelfarePage = 379;      // opens the welfare window: page
constexpr int kWelfareRewardClosed = 380;  // the gift's page is gone
constexpr int kCloseWelfare = 381;
constexpr int kShowWelfare = 382;
constexpr int kWelfareChanged = 383;
constexpr int kCloseFresherReward = 480;
constexpr int kShowMarketActivity = 482;
constexpr int kMarketActivityChanged = 483;
constexpr int kMarketEntryChanged = 484;
constexpr int kLeaveMarketActivity = 485;  // for good: no link leads back to it
constexpr int kCloseMarketActivity = 486;
constexpr int kVipGiftsArrived = 495;  // the request's parameter, if it had one
constexpr int kVipGiftBought = 496;
constexpr int kCloseVipPrivilege = 497;
constexpr int kFirstRechargeChanged = 498;
constexpr int kFirstRechargeRewarded = 499;
constexpr int kCloseFirstRecharge = 500;
constexpr int kShowRecharge = 501;
constexpr int kRechargeChanged = 502;
constexpr int kCloseRecharge = 503;
constexpr int kShowDiamondCat = 504;
constexpr int kDiamondCatRolled = 505;  // "1" when the recharge return has just begun
constexpr int kCloseDiamondCat = 506;
constexpr int kShowRankActivity = 517;  // opens the activity of ranks
constexpr int kCloseRankActivity = 519;
constexpr int kShowLoginRewards = 534;
constexpr int kCloseLoginRewards = 536;
constexpr int kLoginRewardsChanged = 537;
constexpr int kShowSparCharge = 623;
constexpr int kSparCharged = 624;
constexpr int kCloseSparCharge = 625;
constexpr int kLimitLotteryChanged = 634;
constexpr int kLimitLotteryDrawn = 635;
constexpr int kCloseLimitLottery = 636;
constexpr int kLimitLotteryRankChanged = 637;
constexpr int kShowBuyExp = 644;  // opens the box that sells an experience item: its id
constexpr int kExpItemBought = 646;
constexpr int kRechargeReturnChanged = 647;
constexpr int kRechargeReturnRewarded = 648;  // reward id
constexpr int kCloseRechargeReturn = 649;

}  // namespace EventId
