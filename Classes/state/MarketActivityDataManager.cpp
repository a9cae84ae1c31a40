/*
 * Turns the server's panel reply into tabs and works out which activities are new to the player
 * from values kept on this device. SetPanelData replaces the tabs, marks the new ones, then views
 * the first and asks for its details. The red dot comes from setTips, which goes through the
 * player's own labels. Both meet in an activity's stored value: setTips creates it and ViewTab
 * lowers it to seen, in memory until SaveViews runs.
 */
#include "state/MarketActivityDataManager.h"

#include "messages/MarketActivities.pb.h"
#include "protobuf/Opcodes.h"
#include "records/Player.pb.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Texts.h"
#include "systems/Requests.h"
#include "systems/TimeSystem.h"
#include "systems/VariableSystem.h"

using Tab = MarketActivityDataManager::TabDataStruct;

// Tabs

static int kindOf(int handleType) {
    using Manager = MarketActivityDataManager;
    static const std::map<int, Manager::Kind> kinds = {
        {continuous_login, Manager::Times},    {double_rewards, Manager::Annouce},
        {discount, Manager::Annouce},          {common_time_limit_shop, Manager::Goods},
        {times_target, Manager::Times},        {journey_drop, Manager::Annouce},
        {item_exchange, Manager::Exchange},    {hero_recruit, Manager::HeroRecruit},
        {day7Shop, Manager::SevenDaysShop},    {vipShop, Manager::VipsWeekShop},
        {continuous_recharge, Manager::Times}, {consume_total, Manager::Times},
        {daily_recharge, Manager::TopUpSign},  {image_ad, Manager::Annouce},
        {single_recharge, Manager::Times},     {sign_recharge, Manager::Times},
    };
    auto kind = kinds.find(handleType);
    return kind == kinds.end() ? Manager::Unknown : kind->second;
}

static Tab toTab(const PB_OpeActLabel& label) {
    Tab tab;
    tab.m_nKind = kindOf(label.handletype());
    tab.m_strIcon = label.icon();
    tab.m_strCornerSign = label.cornersign();
    tab.m_strLabel = label.label();
    tab.m_nCaseId = label.caseid();
    tab.m_nCaseDetailId = label.casedetailid();
    tab.m_nActivityId = label.activityid();
    tab.m_nCaseType = label.casetype();
    tab.m_nHandleType = label.handletype();
    tab.m_llOpenTime = label.activityopentime();
    tab.m_llCloseTime = label.activityclosetime();
    tab.m_Close = Countdown(label.closecountdown());
    tab.m_bDayRepeat = label.isdayrepeat() != 0;
    tab.m_bHasRewardTip = label.hasrewardtip();
    return tab;
}

// Calendar days of this device from today to that time.
static int64_t daysUntil(int64_t seconds) {
    auto dayNumber = [](int64_t time) {
        std::tm date = TimeSystem::GetLocalDateBySecond(time);
        std::tm day = {};
        // The date comes with the full year and months from 1, while timegm takes years since 1900
        // and months from 0.
        day.tm_year = date.tm_year - 1900;
        day.tm_mon = date.tm_mon - 1;
        day.tm_mday = date.tm_mday;
        // Reading the local date as UTC makes each day exactly 86400 seconds long, so clock
        // changes can't shift the count. From 23:50 to 0:10 the next day is 1, though only 20
        // minutes pass.
        return timegm(&day) / 86400;
    };
    return dayNumber(seconds) - dayNumber(TimeSystem::GetCurrentSecond());
}

// "in 3 days", "tomorrow at 9:05", "today at 9:05": three texts that follow each other.
static std::string dayText(int64_t seconds, int firstText) {
    // With firstText 379, a time 3 days ahead takes text 379 with the number 3, tomorrow takes 380
    // and today 381. A day that has passed gives an empty text.
    int64_t days = daysUntil(seconds);
    if (days < 0) return "";
    if (days > 1) return langText(firstText, days);
    std::tm date = TimeSystem::GetLocalDateBySecond(seconds);
    return langText(firstText + (days == 1 ? 1 : 2), formatText("%d:%02d", date.tm_hour, date.tm_min));
}

std::string Tab::GetSubName() const {
    int64_t now = TimeSystem::GetCurrentSecond();
    bool isCountedDown = m_nCaseType >= 2 && m_nCaseType <= 4;
    // A close time of 0 or less isn't taken as over. Case types 2 to 4 go on saying that they are
    // over; the others say so only on the day of closing.
    if (m_llCloseTime > 0 && now >= m_llCloseTime / 1000)
        return isCountedDown || daysUntil(m_llCloseTime / 1000) == 0 ? langText(393) : "";
    if (!isCountedDown)
        return now < m_llOpenTime / 1000 ? dayText(m_llOpenTime / 1000, 383)
                                         : dayText(m_llCloseTime / 1000, 379);
    int64_t seconds = m_llCloseTime / 1000 - now;
    // A begun day counts as a full one: 90000 seconds left give 90000 / 86400 + 1 = 2 days.
    return seconds < 86400 ? langText(382, shortClockText(seconds)) : langText(379, seconds / 86400 + 1);
}

// What the player has seen, kept on this device

namespace {

constexpr auto kSettings = VariableSystem::ConfigType::MarketActivity;

// Each new state is its seen state plus 1, and ViewTab relies on it when it subtracts 1: 1 becomes
// 0, 3 becomes 2. The numbers are also what is stored, so they can't be reordered freely.
enum Viewed : int64_t { Seen = 0, New = 1, SeenBeforeOpening = 2, NewBeforeOpening = 3 };

bool isNew(long long viewed) {
    return viewed == New || viewed == NewBeforeOpening;
}

std::string playerSection() {
    return localPlayer().GetPlayerId_String();
}

// Tabs and the player's labels must build the same key, or viewing a tab would leave the red dot
// on.
std::string activityKey(int activityId, int caseId, int caseDetailId) {
    return formatText("activityId%d__m_nCaseId%d__CaseDetailId%d", activityId, caseId, caseDetailId);
}

// One value of an activity. False, and the value stays, when there is none.
template <class Value>
bool readSetting(const std::string& key, Value& value) {
    return VariableSystem::m_pMySelf->GetVariable(kSettings, playerSection().c_str(), key.c_str(), value);
}

// In memory: the file is written by SaveViews.
template <class Value>
void writeSetting(const std::string& key, Value value) {
    VariableSystem::m_pMySelf->SetVariableWithoutSave(kSettings, playerSection().c_str(), key.c_str(), value);
}

std::string keyOf(const Tab& tab) {
    return activityKey(tab.m_nActivityId, tab.m_nCaseId, tab.m_nCaseDetailId);
}

// Some are new again: the VIP shop for each VIP level, the seven days' shop on each day.
bool isNewTab(const Tab& tab) {
    if (tab.m_nHandleType == vipShop) {
        int vipLevel = -1;
        return !readSetting(keyOf(tab) + "VipLevel", vipLevel) || vipLevel < localPlayer().GetPlayerVIP();
    }
    if (tab.m_nHandleType == day7Shop) {
        long long time = 0;
        return !readSetting(keyOf(tab) + "_times:", time) ||
               TimeSystem::GetIntervalDay(time, TimeSystem::GetCurrentSecond()) != 0;
    }
    // Stays New when nothing is stored.
    long long viewed = New;
    readSetting(keyOf(tab), viewed);
    return isNew(viewed);
}

}  // namespace

void MarketActivityDataManager::ViewTab(int index) {
    if (index < 0 || index >= int(m_vecTab.size())) return;
    Tab& tab = m_vecTab[index];
    tab.m_bNew = false;
    int vipLevel = 0;
    // The first look stores 0, not the player's level, so the shop stays new for anyone above VIP
    // 0 until ViewVipLevel stores a level that reaches his own.
    if (tab.m_nHandleType == vipShop && !readSetting(keyOf(tab) + "VipLevel", vipLevel))
        writeSetting(keyOf(tab) + "VipLevel", vipLevel);
    if (tab.m_nHandleType == day7Shop) writeSetting(keyOf(tab) + "_times:", TimeSystem::GetCurrentSecond());
    long long viewed = New;
    readSetting(keyOf(tab), viewed);
    if (isNew(viewed)) writeSetting(keyOf(tab), viewed - 1);
}

void MarketActivityDataManager::ViewVipLevel(int level) {
    if (m_nSelectedTab >= 0 && m_nSelectedTab < int(m_vecTab.size()))
        writeSetting(keyOf(m_vecTab[m_nSelectedTab]) + "VipLevel", level);
}

void MarketActivityDataManager::SaveViews() {
    VariableSystem::m_pMySelf->SaveConfigWithTypeByManually(kSettings);
}

static bool isAbout(const Tab& tab, const PB_SimpleOpeActLabel& label) {
    return tab.m_nActivityId == label.activityid() && tab.m_nCaseId == label.caseid() &&
           tab.m_nCaseDetailId == label.casedetailid();
}

void MarketActivityDataManager::setTips() {
    m_bTip = false;
    const auto& labels = localPlayer().getPbLogicParam().simpleopeactlabels();
    for (const PB_SimpleOpeActLabel& label : labels) {
        const std::string key = activityKey(label.activityid(), label.caseid(), label.casedetailid());
        bool isOpen = TimeSystem::GetCurrentSecond() >= label.activityopentime() / 1000;
        long long viewed = -1;
        readSetting(key, viewed);
        // An activity met for the first time becomes new. One seen before it opened becomes new
        // once more on opening: 2 turns into 1. One not yet seen keeps 3 after opening, which
        // still counts as new.
        if (viewed == -1 || (viewed == SeenBeforeOpening && isOpen)) {
            viewed = isOpen ? New : NewBeforeOpening;
            writeSetting(key, viewed);
        }
        // One that was open when the tabs came, and has none, has closed since: nobody can look at it any
        // more.
        const bool hasTab = std::any_of(m_vecTab.begin(), m_vecTab.end(),
                                        [&label](const Tab& tab) { return isAbout(tab, label); });
        // Without a tab, an activity counts until a panel has come, and afterwards only if it
        // opens later than that panel: with a panel at 1000, one opening at 1200 counts and one
        // from 900 doesn't.
        m_bTip |= isNew(viewed) &&
                  (hasTab || m_llPanelTime == 0 || label.activityopentime() / 1000 > m_llPanelTime);
    }
}

// The panel

bool MarketActivityDataManager::SetPanelData(const SC23802& panel) {
    // Has to run before the tabs are marked, as isNewTab reads what it stores: an activity seen
    // before opening and open by now must already be New again.
    setTips();
    m_bPanelRefreshed = true;
    m_llPanelTime = TimeSystem::GetCurrentSecond();
    m_nSelectedTab = 0;
    m_vecTab.clear();
    for (const PB_OpeActLabel& label : panel.labels()) {
        m_vecTab.push_back(toTab(label));
        m_vecTab.back().m_bNew = isNewTab(m_vecTab.back());
    }
    if (m_vecTab.empty()) {
        // Counts again with no tabs and the new panel time, so only activities that open later can
        // light the red dot.
        setTips();
        return false;
    }

    ViewTab(0);
    SaveViews();
    AskForDetail(0);
    return true;
}

void MarketActivityDataManager::AskForDetail(int index) const {
    if (index < 0 || index >= int(m_vecTab.size())) return;
    const Tab& tab = m_vecTab[index];
    CS23803 request;
    request.set_caseid(tab.m_nCaseId);
    request.set_casedetailid(tab.m_nCaseDetailId);
    send(request, activityDetailReply(tab.m_nHandleType));
}

void MarketActivityDataManager::LoadPlayer(const PB_Player& player) {
    if (player.logicparam().simpleopeactlabels().empty())  // and not later, when he may have seen new ones
        VariableSystem::m_pMySelf->ClearSection(kSettings, playerSection().c_str());
    // Must be 0 before setTips, so that new labels count without a tab until the next panel comes.
    m_llPanelTime = 0;
    setTips();
}
