/*
 * Holds the board of a new server's targets, with the tabs of one day at a time. A full reply sets
 * the countdown, the totals and the marks of the seven days; a day reply changes the current day
 * and the tabs; a taken reward changes the tabs in place. In each case arrange sorts a tab's
 * entries and sets its mark, which the tip queries read.
 */
#include "state/FresherRewardDataManager.h"

#include "messages/NewServer.pb.h"
#include "tables/MissionTables.h"
#include "tables/WelfareTables.h"

using Detail = FresherBoardStruct::FresherAchieveDetail;
using Tab = FresherBoardStruct::Tab;

static bool canTake(const Detail& detail) {
    return detail.m_nRewardState == PB_AchieveDetail::achieve_reward_enable;
}

static Detail toDetail(const PB_AchieveDetail& message) {
    Detail detail;
    detail.m_nRewardState = message.rewardstate();
    detail.m_nAchieveId = message.achieveid();
    detail.m_nProcess = message.process();
    const auto* target = TDataManager<OpenServiceAchieveData>::m_pMySelf->GetDataByID(message.achieveid());
    // An id missing from the table keeps type -1, so setPage gathers such targets in a tab of
    // their own.
    if (!target) return detail;
    detail.m_nType = target->m_nTypeId;
    detail.m_nTarget = target->m_nTarget;
    // These are reached at once, or their number means something else than a count.
    static const std::set<int> kWithoutProgress = {1, 2, 14, 15, 17, 19};
    detail.m_bShowsProgress = !kWithoutProgress.count(detail.m_nType);
    const auto* type = TDataManager<AchievementTypeData>::m_pMySelf->GetDataByID(detail.m_nType);
    detail.m_bNoLink = !type || type->m_nLinkId == -1;
    return detail;
}

// Those to take first, the taken ones last.
static void arrange(Tab& tab) {
    auto place = [](const Detail& detail) {
        // Takeable ones get 0, below states 1 and 3, and the id breaks ties. Id 5 not reached, 3
        // taken and 9 takeable come out as 9, 5, 3.
        return std::pair(canTake(detail) ? 0 : detail.m_nRewardState, detail.m_nAchieveId);
    };
    std::stable_sort(tab.m_vecDetail.begin(), tab.m_vecDetail.end(),
                     [&](const Detail& a, const Detail& b) { return place(a) < place(b); });
    tab.m_bTip = std::any_of(tab.m_vecDetail.begin(), tab.m_vecDetail.end(), canTake);
}

void FresherRewardDataManager::setPage(const google::protobuf::RepeatedPtrField<PB_AchieveDetail>& details) {
    // The map sorts the tabs by type whatever order the message has. The old tabs are destroyed,
    // so keep no reference to one across a reply.
    std::map<int, Tab> tabs;
    for (const PB_AchieveDetail& message : details) {
        Detail detail = toDetail(message);
        tabs[detail.m_nType].m_vecDetail.push_back(detail);
    }
    m_board.m_vecTab.clear();
    for (auto& [type, tab] : tabs) {
        tab.m_nType = type;
        arrange(tab);
        m_board.m_vecTab.push_back(std::move(tab));
    }
}

void FresherRewardDataManager::updateBoardInfo(const SC23702& reply) {
    m_board.m_End = Countdown(reply.activityendcountdown());
    m_board.m_nCurrentDay = reply.openservicedays();
    m_board.m_nFinishedTargets = reply.finishedtargetamount();
    m_board.m_nTotalTargets = reply.totaltargetamount();
    m_board.m_bAllRewardTaken = reply.istargetrewardrev();
    m_board.m_arrDayTip = {};
    // Days count from 1 and the array from 0: day 3 sets place 2. A day outside 1 to 7 is skipped.
    for (int day : reply.hasrewarddays())
        if (day >= 1 && day <= int(m_board.m_arrDayTip.size())) m_board.m_arrDayTip[day - 1] = true;
    setPage(reply.dayachievesdetail());
}

void FresherRewardDataManager::updateDaysInfo(const SC23704& reply) {
    m_board.m_nCurrentDay = reply.openservicedays();
    setPage(reply.dayachievesdetail());
}

void FresherRewardDataManager::updateAchieveInfo(int takenAchieveId) {
    bool hasTip = false;
    for (Tab& tab : m_board.m_vecTab) {
        for (Detail& detail : tab.m_vecDetail)
            if (detail.m_nAchieveId == takenAchieveId)
                detail.m_nRewardState = PB_AchieveDetail::achieve_reward_received;
        arrange(tab);
        hasTip |= tab.m_bTip;
    }
    // The tabs must belong to the selected day, as their marks together decide that day's mark. It
    // goes out with the last takeable reward; with -1 selected no day is touched.
    if (m_nSelectedDay >= 0 && m_nSelectedDay < int(m_board.m_arrDayTip.size()))
        m_board.m_arrDayTip[m_nSelectedDay] = hasTip;
}

bool FresherRewardDataManager::IsOpenOfTheDay(int day) const {
    const auto& days = *TDataManager<OpenServiceDaysData>::m_pMySelf;
    const OpenServiceDaysData* row = day >= 0 ? days.GetDataByPos(day) : nullptr;
    // On day 2 a row with id 3 gives true and one with id 2 gives false, as does a missing row.
    return row && row->m_nId > m_board.m_nCurrentDay;
}

bool FresherRewardDataManager::isHasTipsByDays(int day) const {
    return day >= 0 && day < int(m_board.m_arrDayTip.size()) && m_board.m_arrDayTip[day];
}

bool FresherRewardDataManager::isHasTipsByTabs(int tab) const {
    return tab >= 0 && tab < int(m_board.m_vecTab.size()) && m_board.m_vecTab[tab].m_bTip;
}

bool FresherRewardDataManager::isTips() const {
    return std::count(m_board.m_arrDayTip.begin(), m_board.m_arrDayTip.end(), true) > 0;
}
