/*
 * Gathers opening times from the player's data, the heartbeats and the daily shop hours in one map
 * by activity id, and picks the one to announce. New times pass through setActivityOpenTimeData,
 * which ignores repeats and starts a changed activity afresh; every fourth Tick then works out
 * states, remaining seconds and the current activity. Only the id of the current one is kept, so
 * an entry that has been removed is found as null instead of leaving a dangling pointer.
 */
#include "state/ActivityOpenTimeDataManager.h"

#include "engine/Log.h"
#include "messages/Session.pb.h"
#include "state/FunctionOpen.h"
#include "systems/TimeSystem.h"
#include "tables/ScreenTables.h"

void ActivityOpenTimeDataManager::setActivityOpenTimeData(int id, int64_t start, int64_t end,
                                                          int64_t instance) {
    // Rejected times leave an entry that is already known as it was.
    if (id < 0 || start == -1 || end == -1) return;
    if (const ActivityOpenTime* known = getActivityOpenTimeDataById(id)) {
        // The times of team bosses move a little with each message.
        bool isTeamBoss = id == ActivityId::TeamBossMonsters || id == ActivityId::TeamBoss;
        // Replacing the entry would also reset its state, so a dismissed boss would come back with
        // each heartbeat.
        if (isTeamBoss && known->m_llInstance == instance) return;
        if (known->m_llStart == start && known->m_llEnd == end) return;
    }
    // A fresh entry has the state New, so an activity that was dismissed can be announced again
    // once its times change.
    ActivityOpenTime activity;
    activity.m_nId = id;
    activity.m_llStart = start;
    activity.m_llEnd = end;
    activity.m_llInstance = instance;
    // Without a row the function id stays -1, which asks for no open function, and the lead time
    // stays 0, so nothing is announced before the start.
    if (const FunctionOpenTimeData* row = TDataManager<FunctionOpenTimeData>::m_pMySelf->GetDataByID(id)) {
        activity.m_nFunctionId = row->m_nFunctionId;
        activity.m_llLeadTime = row->m_nLeadSeconds;
    }
    m_mapActivity[id] = activity;
    if (id == m_nCurrentId) m_nCurrentId = -1;  // until its turn has been worked out again
    engine::log("acvitity time = %d, %lld, %lld", id, (long long)start, (long long)end);
}

ActivityOpenTime* ActivityOpenTimeDataManager::getActivityOpenTimeDataById(int id) {
    auto activity = m_mapActivity.find(id);
    return activity == m_mapActivity.end() ? nullptr : &activity->second;
}

ActivityOpenTime* ActivityOpenTimeDataManager::getCurrentActivityOpenTimeData() {
    // While nothing is current the id is -1, which is never in the map because negative ids are
    // rejected.
    return getActivityOpenTimeDataById(m_nCurrentId);
}

void ActivityOpenTimeDataManager::Tick() {
    if (++m_nFrame < 4) return;
    m_nFrame = 0;
    logicTick();
}

void ActivityOpenTimeDataManager::logicTick() {
    // The shops' times are those of one date, so they are set anew when the local day changes.
    if (m_nShopDay != TimeSystem::GetCurrentLocalDate().tm_yday) openShopsToday();
    const int64_t now = TimeSystem::GetCurrentSecond();
    ActivityOpenTime* current = nullptr;
    for (auto& [id, activity] : m_mapActivity) {
        // Activities that are over stay in the map and are merely passed over. The last second
        // still counts as open.
        if (activity.m_eState == ActivityOpenTime::Dismissed || now > activity.m_llEnd) continue;
        bool isOpen = now >= activity.m_llStart;
        // With a start at 1000 and a lead time of 300, the announcement begins when now is 700.
        if (!isOpen && activity.m_llStart > now + activity.m_llLeadTime) continue;
        if (activity.m_nFunctionId >= 0 && !UtilityHelpFunction::isFunctionOpen(activity.m_nFunctionId))
            continue;
        activity.m_eState = isOpen ? ActivityOpenTime::Open : ActivityOpenTime::Announced;
        activity.m_llRemaining = (isOpen ? activity.m_llEnd : activity.m_llStart) - now;

        // Relies on the order of the enum, where Open is greater than Announced. An open activity
        // thus wins over an announced one that starts earlier, and for equal states and starts the
        // smaller id stays, as the map is walked by id.
        bool isFirst = !current || activity.m_eState > current->m_eState ||
                       (activity.m_eState == current->m_eState && activity.m_llStart < current->m_llStart);
        if (isFirst) current = &activity;
    }
    m_nCurrentId = current ? current->m_nId : -1;
}

// Today at a time written as 930 for half past nine.
static int64_t todayAt(int time) {
    std::tm date = TimeSystem::GetCurrentLocalDate();
    date.tm_hour = time / 100;
    date.tm_min = time % 100;
    date.tm_sec = 0;
    date.tm_isdst = -1;  // clocks may change between now and then
    return TimeSystem::GetNowSecondByDate(date);
}

// The day is noted even when no hours are known yet; the loop then does nothing.
void ActivityOpenTimeDataManager::openShopsToday() {
    m_nShopDay = TimeSystem::GetCurrentLocalDate().tm_yday;
    static const int kShops[] = {ActivityId::Shop, ActivityId::SecondShop};
    // Hours belong to shops by position: the first pair to Shop, the second to SecondShop. Further
    // pairs are ignored.
    for (size_t i = 0; i < std::min(m_vecShopHours.size(), std::size(kShops)); i++)
        setActivityOpenTimeData(kShops[i], todayAt(m_vecShopHours[i].first),
                                todayAt(m_vecShopHours[i].second), 0);
}

// What the server announces

void ActivityOpenTimeDataManager::LoadPlayer(const PB_Player& player) {
    for (const PB_ShopConfig& shop : player.logicparam().shopconifgs())
        m_vecShopHours.emplace_back(shop.starttime(), shop.endtime());
    // Called directly, because logicTick may already have noted today's date while there were no
    // hours, and would then wait until tomorrow.
    openShopsToday();
    if (player.has_worldbosssceneentrytime() && player.has_worldbosssceneexittime())
        setActivityOpenTimeData(ActivityId::WorldBoss, player.worldbosssceneentrytime() / 1000,
                                player.worldbosssceneexittime() / 1000, 0);
}

void ActivityOpenTimeDataManager::LoadHeartbeat(const SC21004& reply) {
    // When the field is absent this is protobuf's default instance, so it can be read before
    // has_bossactivityinfo is asked.
    const PB_BossActivityInfo& boss = reply.bossactivityinfo();
    if (reply.has_nextmonsterstarttime() && reply.has_nextmonsterendtime())
        setActivityOpenTimeData(ActivityId::TeamBossMonsters, reply.nextmonsterstarttime() / 1000,
                                reply.nextmonsterendtime() / 1000, boss.nextactivityid());
    if (reply.has_bossactivityinfo()) {
        // Despite its name the field is taken as a length in seconds from now: 600 ends the
        // activity ten minutes from now. The clamp keeps the end from lying before now and the sum
        // from overflowing.
        int64_t length = std::clamp<int64_t>(boss.curactivitysectionendtime(), 0, INT32_MAX);
        setActivityOpenTimeData(ActivityId::TeamBoss, boss.curactivitysectionstarttime() / 1000,
                                TimeSystem::GetCurrentSecond() + length, boss.curactivityid());
    }
    // A league that the server doesn't mention isn't open.
    auto setLeague = [&](int id, bool isAnnounced, const PB_ActTimeStampSlot& time) {
        // If the removed league was the current activity, its id finds nothing until the next
        // logicTick chooses another.
        if (reply.isleagueopenandnormal() && isAnnounced)
            setActivityOpenTimeData(id, time.opentime() / 1000, time.closetime() / 1000, 0);
        else
            removeActivityOpenTimeDataById(id);
    };
    setLeague(ActivityId::LeagueSignUp, reply.has_leaguesignuptimestampslot(),
              reply.leaguesignuptimestampslot());
    setLeague(ActivityId::LeagueMatch, reply.has_leaguematchtimestampslot(),
              reply.leaguematchtimestampslot());
}
