#pragma once

// What the lobby marks with red dots, as the server last said. Heartbeats write it, and the replies of the
// functions themselves.
struct HeartUpdateTag {
    bool hasDayMissions = false;
    bool hasAchievement = false;
    bool hasShiLian = false;  // any of the trials
    int fresherReward = -2;   // targets of a new server; as the server numbers them
    bool hasMarketActivity = false;
    bool hasWorldBoss = false;

    // Welfare
    bool hasOnlineReward = false;
    bool hasOpenerServerReward = false;
    bool hasFundReward = false;
    bool hasAllPeopleReward_Normal = false;
    bool hasAllPeopleReward_Luxury = false;
    bool hasLevelReward = false;
    bool getHasWelfreard() const;  // any of them whose function is open

    bool firstSign = false;
    bool trial1 = false;
    bool trial2 = false;
    bool trial3 = false;
    bool trial4 = false;
    bool openServerGiftIcon = true;
    bool specialActivity1 = false;
    bool specialActivity3 = false;
    bool battleClone = false;
    bool hasVipGift = false;
    bool vipPageSeen = false;  // since the VIP level last rose
    bool hasArmyGroupShop = false;
    bool drawScoreActOpen = false;  // the limited lottery
    bool freeOnceDraw = false;
    bool hasDrawScoreRewards = false;
    bool hasUnpurchasedGift = false;
    bool leagueOpenAndNormal = false;

    struct ArmyGroupTip {
        bool mineTip = false;
        bool hallDonateTip = false;
        bool insDonateTip = false;
        bool battleTip = false;
        bool battleRewardTip = false;
    } armyGroupTip;
};
