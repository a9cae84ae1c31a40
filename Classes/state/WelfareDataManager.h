#pragma once

#include <memory>
#include <vector>

#include "base/Singleton.h"
#include "state/PlayerState.h"

class PB_GiftBagState;
class SC22902;
class SC22908;

// Gift bags: for being online, for levels, for coming back, and the growth fund. A bag's red dot is a member
// of HeartUpdateTag.
class WelfareDataManager : public PlayerState, public vestra_win::Singleton<WelfareDataManager> {
public:
    WelfareDataManager();
    ~WelfareDataManager() override;

    const SC22902& getWelfareData() const { return *m_data; }
    void updateWelfareData(const SC22902& panel);
    void updateWelfareData(const PB_GiftBagState& state);
    void updateWelfareData(const SC22908& gifts);  // nothing else is left of the panel
    void SetFundId(int fundId);
    void cleanData();

    static std::vector<int> getOnlineIdsByLevel(int level);

private:
    std::unique_ptr<SC22902> m_data;
};

inline WelfareDataManager& welfare() {
    return *WelfareDataManager::m_pMySelf;
}
