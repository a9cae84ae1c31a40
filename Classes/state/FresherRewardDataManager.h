#pragma once

#include <array>
#include <vector>

#include "base/Singleton.h"
#include "protobuf/RepeatedPtrField.h"
#include "state/PlayerState.h"
#include "systems/Countdown.h"

class PB_AchieveDetail;
class SC23702;
class SC23704;

// A day of the targets that players of a new server have.
struct FresherBoardStruct {
    struct FresherAchieveDetail {
        int m_nRewardState = 1;  // 1 not reached, 2 can be taken, 3 taken
        int m_nAchieveId = -1;
        int m_nType = -1;
        int m_nProcess = 0;
        int m_nTarget = -1;
        bool m_bShowsProgress = true;
        bool m_bNoLink = false;
    };
    struct Tab {
        int m_nType = 0;
        bool m_bTip = false;
        std::vector<FresherAchieveDetail> m_vecDetail;  // those to take first, the taken ones last
    };
    Countdown m_End;
    int m_nCurrentDay = 1;
    int m_nFinishedTargets = 0;
    int m_nTotalTargets = -1;
    bool m_bAllRewardTaken = false;
    std::array<bool, 7> m_arrDayTip = {};
    std::vector<Tab> m_vecTab;  // by type
};

class FresherRewardDataManager : public PlayerState, public vestra_win::Singleton<FresherRewardDataManager> {
public:
    const FresherBoardStruct& getBoard() const { return m_board; }
    void updateBoardInfo(const SC23702& reply);
    void updateDaysInfo(const SC23704& reply);
    void updateAchieveInfo(int takenAchieveId);
    void SetAllRewardTaken() { m_board.m_bAllRewardTaken = true; }

    int m_nSelectedDay = -1;  // places in their lists, from 0; the windows set them
    int m_nSelectedTab = -1;
    bool isReOpened() const { return m_bReopened; }  // the player comes back from another window
    void setReOpend(bool value) { m_bReopened = value; }

    bool IsOpenOfTheDay(int day) const;  // whether that day is still to come
    bool isHasTipsByDays(int day) const;
    bool isHasTipsByTabs(int tab) const;
    bool isTips() const;

private:
    void setPage(const google::protobuf::RepeatedPtrField<PB_AchieveDetail>& details);

    FresherBoardStruct m_board;
    bool m_bReopened = false;
};

inline FresherRewardDataManager& newServerTargets() {
    return *FresherRewardDataManager::m_pMySelf;
}
