/*
 * Ties the columns of the VIP tables to the fields of their rows. The description, upgrade and
 * gift tables link their ids to the "vip" table, so a level has to exist there first.
 */
#include "tables/VipTables.h"

#include "base/TextFormat.h"

TABLE(VipData, "vip") {
    COLUMN(m_nId).optional();
    COLUMN(m_nTowerDefenceTimes).optional();
    COLUMN(m_nEnergyTimes).optional();
    COLUMN(m_nValue4).optional();
    COLUMN(m_nJourneyResetTimes).optional();
    COLUMN(m_nTrialTimes).optional();
    COLUMN(m_nValue7).optional();
    COLUMN(m_nValue8).optional();
    COLUMN(m_nValue9).optional();
    COLUMN(m_nWorldBossRevives).optional();
    COLUMN(m_bSweepAll).optional();
    COLUMN(m_bFlag12).optional();
    COLUMN(m_bFuse).optional();
    COLUMN(m_bFlag14).optional();
    COLUMN(m_bFlag15).optional();
    COLUMN(m_fDecomposeBonus).optional();
    COLUMN(m_fRefineBonus).optional();
    COLUMN(m_bFlag18).optional();
    COLUMN(m_bAwakeSweep).optional();
    COLUMN(m_bTeamBoss).optional();
}

// A line that is too long is shortened and not refused, so this returns true in each case. The
// limit is size - 1, which is 511 for the columns below.
static bool readLine(VipDesData& row, std::string_view text, int size) {
    row.m_vecLine.emplace_back(text.substr(0, fittingLength(text, size - 1)));
    return true;
}

TABLE(VipDesData, "vip_description") {
    COLUMN(m_nId).link("vip");
    // The columns "line1" to "line20" share one reader, which appends to the same vector, so their
    // order here is the order of the lines.
    for (int i = 1; i <= 20; i++)
        COLUMN_READ("line" + std::to_string(i), readLine, 512).optional();
    // One cell holds the whole list: "a|b" gives two privileges.
    COLUMN(m_vecPrivilege).split('|').optional();
}

TABLE(VipUpgradeData, "vip_upgrade") {
    COLUMN(m_nId).link("vip");
    COLUMN(m_nExp);
}

TABLE(VIPGiftData, "vip_gift") {
    COLUMN(m_nId).link("vip");
    COLUMN(m_nPrice);
    COLUMN(m_nOldPrice);
    COLUMN(m_vecReward).closed().optional();
}

TABLE(VIPFirstData, "first_recharge_reward") {
    COLUMN(m_nId);
    COLUMN(m_vecReward).closed().optional();
}
