/*
 * Describes, table by table, which field of a line goes into which member of a row. The COLUMN
 * lines follow the order of the fields, since TableCheck pairs field and column by position;
 * moving one changes how existing files are read.
 */
#include "tables/TeamBossTables.h"

TABLE(BossPlusData, "boss_plus") {
    COLUMN(m_nId);
    COLUMN(m_vecHeroId).link("hero");
    // Needs as many pieces as the list of heroes above: TableCheck compares heroId and bonus of
    // boss_plus.
    COLUMN(m_vecBonus);
    COLUMN(m_vecReward);
}

TABLE(BossScoreRankRewardData, "boss_score_rank_reward") {
    COLUMN(m_nId);
    COLUMN(m_nPeriodId).link("boss_plus");
    COLUMN(m_nRankFrom);
    COLUMN(m_nRankTo);
    COLUMN(m_vecReward);
}

TABLE(BossScoreRewardData, "boss_score_reward") {
    COLUMN(m_nId);
    COLUMN(m_nPeriodId).link("boss_plus");
    COLUMN(m_nScore);
    COLUMN(m_vecReward);
    COLUMN(m_nBigReward);
}

TABLE(BossTeamRankRewardData, "boss_team_rank_reward") {
    COLUMN(m_nId);
    COLUMN(m_nPeriodId).link("boss_plus");
    COLUMN(m_nRankFrom);
    COLUMN(m_nRankTo);
    COLUMN(m_vecReward);
    COLUMN(m_vecReward2);
}

TABLE(BossTeamWinRewardData, "boss_team_win_reward") {
    COLUMN(m_nId);
    COLUMN(m_nPeriodId).link("boss_plus");
    COLUMN(m_nWins);
    COLUMN(m_vecReward);
}

TABLE(BossMonsterRankRewardData, "boss_monster_rank_reward") {
    COLUMN(m_nId);
    COLUMN(m_nPeriodId).link("boss_plus");
    COLUMN(m_nMonsterId).link("monster");
    COLUMN(m_nRank);
    COLUMN(m_vecReward);
}

TABLE(BossMonsterRewardData, "boss_monster_reward") {
    COLUMN(m_nId);
    COLUMN(m_nPeriodId).link("boss_plus");
    COLUMN(m_nMonsterId).link("monster");
    COLUMN(m_strIcon);
    COLUMN(m_vecReward1);
    COLUMN(m_vecReward3);
    COLUMN(m_vecReward4);
    COLUMN(m_vecKillReward);
    COLUMN(m_vecEndReward);
    COLUMN(m_nValue);
    COLUMN(m_vecPreview);
}

TABLE(BossMapData, "boss_mapdata") {
    // Takes the place of an id: two rows with the same text here count as duplicates in
    // TableCheck.
    COLUMN(m_strMap).key();
    COLUMN(m_MonsterPosition);
    COLUMN(m_vecHeroPosition);
}

TABLE(BuyBpData, "buy_bp_times") {
    COLUMN(m_nId);
    COLUMN(m_nPrice);
}
