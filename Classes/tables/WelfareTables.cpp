/*
 * Ties the row structs of the sign-in, gift, growth fund, new-server and hero suite tables to the
 * names of their tables and lists their columns. Nothing is computed here. In each block the
 * columns stand in the same order as the members of the struct in the header, so a new member
 * needs its line in both places.
 */
#include "tables/WelfareTables.h"

TABLE(SignRewardsData, "sign_reward") {
    COLUMN(m_nId);
    COLUMN(m_nMonth);
    COLUMN(m_nValue);
    COLUMN(m_vecReward);
    COLUMN(m_nVipLevel);
}

TABLE(ContinueSignRewardsData, "sign_continue_reward") {
    COLUMN(m_nId);
    COLUMN(m_nMonth);
    COLUMN(m_nDays);
    COLUMN(m_vecReward);
}

TABLE(GiftOnlineData, "gift_online") {
    COLUMN(m_nId);
    COLUMN(m_nLevel);
    COLUMN(m_nMinutes);
    COLUMN(m_vecReward);
}

TABLE(GiftLevelData, "gift_level") {
    COLUMN(m_nId);
    COLUMN(m_nLevel);
    COLUMN(m_vecReward);
}

TABLE(GiftOpenServerData, "gift_open_server") {
    COLUMN(m_nId);
    COLUMN(m_nDay);
    COLUMN(m_vecReward);
}

TABLE(GiftAllPeopleData, "gift_all_people") {
    COLUMN(m_nId);
    COLUMN(m_nBuyers);
    COLUMN(m_vecReward);
    COLUMN(m_nVipLevel);
    COLUMN(m_vecVipReward);
}

TABLE(GiftGrowthFundData, "gift_growth_fund") {
    COLUMN(m_nId);
    COLUMN(m_nVipLevel);
    COLUMN(m_nPrice);
    COLUMN(m_nTotal);
    // This list and the next run side by side: the first amount is paid at the first level, the
    // second at the second, so a row needs as many gains as levels.
    COLUMN(m_vecLevel);
    COLUMN(m_vecGain);
    COLUMN(m_strName).size(1024);
}

TABLE(OpenServiceDaysData, "open_service_days") {
    COLUMN(m_nId);
    // Days and targets meet through these types: a day lists several, a target in
    // open_service_achieve has one.
    COLUMN(m_vecType).link("achieve_type");
    COLUMN(m_strName).size(256);
}

TABLE(OpenServiceAchieveData, "open_service_achieve") {
    COLUMN(m_nId);
    COLUMN(m_nTypeId).link("achieve_type");
    COLUMN(m_strName);
    COLUMN(m_strDescription).size(256);
    COLUMN(m_nTarget);
    COLUMN(m_nValue1);
    COLUMN(m_nValue2);
    COLUMN(m_vecReward);
}

TABLE(OpenServiceTargetRewardData, "open_service_target_reward") {
    COLUMN(m_nId);
    COLUMN(m_vecReward);
}

TABLE(HeroSuiteData, "special_activity_hero_suit") {
    COLUMN(m_nId);
    COLUMN(m_vecHeroId).link("hero");
    COLUMN(m_vecReward);
    COLUMN(m_strText);
}
