#pragma once

#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"
#include "tables/GoodsItem.h"

class PB_SignRewardPanel;

struct SignDayGoods {
    GoodsItem m_Goods;
    int m_nVipLevel = 0;  // earns an extra; 0 none
};
struct SignContinueGoal {
    std::vector<GoodsItem> m_vecGoods;
    int m_nDays = 0;
};

// The month's sign-in: a reward for each day, and more for many days.
class SignInDataManager : public PlayerState, public vestra_win::Singleton<SignInDataManager> {
public:
    int getMonth() const { return m_nMonth; }
    int getSignDays() const { return m_nSignDays; }  // today counts when its reward was taken
    int getSignState() const {
        return m_nSignState;
    }  // today's: 1 nothing taken, 2 all but the VIP extra, 3 all
    bool getHasContinueSignReward() const { return m_bHasContinueSignReward; }
    void updateSignInData(const PB_SignRewardPanel& panel);

    static std::vector<SignDayGoods> GetGoodsVecByMonth(int month);
    // The first goal that asks for at least so many days; behind the last one it or nothing.
    static SignContinueGoal GetGoodsVecAndGoalByContinue(int month, int days, bool takeLast);
    static SignContinueGoal GetReachedGoal(int month, int days);  // the last one of so many days

private:
    int m_nMonth = 0;
    int m_nSignDays = 0;
    int m_nSignState = 0;
    bool m_bHasContinueSignReward = false;
};

inline SignInDataManager& signIn() {
    return *SignInDataManager::m_pMySelf;
}
