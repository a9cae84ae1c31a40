/*
 * Stores the sign-in panel's figures and looks up rewards in two tables. Only updateSignInData
 * changes the stored state; the lookups are static and work from the month and days they are
 * given.
 */
#include "state/SignInDataManager.h"

#include "records/Gifts.pb.h"
#include "tables/WelfareTables.h"

void SignInDataManager::updateSignInData(const PB_SignRewardPanel& panel) {
    m_nMonth = panel.month();
    m_nSignDays = panel.signdays();
    m_nSignState = panel.signstate();
    m_bHasContinueSignReward = panel.hascontinuesignreward();
}

std::vector<SignDayGoods> SignInDataManager::GetGoodsVecByMonth(int month) {
    std::vector<SignDayGoods> days;
    const auto& rows = *TDataManager<SignRewardsData>::m_pMySelf;
    for (unsigned i = 0; i < rows.GetDataNumber(); i++) {
        const SignRewardsData* row = rows.GetDataByPos(i);
        if (row->m_nMonth != month) continue;
        // A row without rewards still adds an empty item, so that places in the list follow the
        // month's rows.
        days.push_back({row->m_vecReward.empty() ? GoodsItem() : row->m_vecReward[0], row->m_nVipLevel});
    }
    return days;
}

// Returns the first row that fits, so a month's goals must stand in rising order of days. With
// goals 3, 7 and 15, 4 days give 7; 16 give 15 with takeLast, else an empty goal of 0 days.
SignContinueGoal SignInDataManager::GetGoodsVecAndGoalByContinue(int month, int days, bool takeLast) {
    const ContinueSignRewardsData* last = nullptr;
    const auto& rows = *TDataManager<ContinueSignRewardsData>::m_pMySelf;
    for (unsigned i = 0; i < rows.GetDataNumber(); i++) {
        const ContinueSignRewardsData* row = rows.GetDataByPos(i);
        if (row->m_nMonth != month) continue;
        if (row->m_nDays >= days) return {row->m_vecReward, row->m_nDays};
        last = row;
    }
    if (!last || !takeLast) return {};
    return {last->m_vecReward, last->m_nDays};
}

SignContinueGoal SignInDataManager::GetReachedGoal(int month, int days) {
    SignContinueGoal goal;
    const auto& rows = *TDataManager<ContinueSignRewardsData>::m_pMySelf;
    for (unsigned i = 0; i < rows.GetDataNumber(); i++) {
        const ContinueSignRewardsData* row = rows.GetDataByPos(i);
        // Goes on after a match, since a later row may be reached too; with none reached the goal
        // keeps 0 days.
        if (row->m_nMonth == month && row->m_nDays <= days) goal = {row->m_vecReward, row->m_nDays};
    }
    return goal;
}
