/*
 * Sends replies as text to a game with all handlers and checks what the data managers hold
 * afterwards and what the diary recorded. Table rows are written first, then the server is
 * started, then replies are received; taking the diary also empties it, so tests do this before
 * the step they want to look at. The fixture stops the clock at a fixed time and moves it by hand,
 * because announcements, countdowns and the marks for new activities depend on it.
 */
#include "engine/Clock.h"
#include "messages/MarketActivities.pb.h"
#include "messages/Missions.pb.h"
#include "messages/NewServer.pb.h"
#include "messages/Recharge.pb.h"
#include "messages/Session.pb.h"
#include "state/ActivityOpenTimeDataManager.h"
#include "state/DayMissionsDataManager.h"
#include "state/DiamondCatDataManager.h"
#include "state/FresherRewardDataManager.h"
#include "state/MarketActivityDataManager.h"
#include "state/PayListDataManager.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr int64_t kNow = 1700000000;  // 22:13:20 on a Tuesday, in Greenwich

// Missions, and what runs for a time only.
struct ActivityReplies : testing::Test {
    TestServer server;
    ActivityReplies() {
        // Texts such as "today 23:13" are in local time, so the zone must not depend on the
        // machine.
        setenv("TZ", "UTC", 1);
        tzset();
        // The scripted clock counts in microseconds, kNow in seconds.
        engine::Clock::setScripted(kNow * 1000000);
        // The texts that the managers look up by number. They are short and differ from each
        // other, so a result shows which one was chosen.
        const std::pair<int, const char*> texts[] = {
            {335, "nothing"},  {377, "%d days %s"}, {379, "ends in %d days"}, {380, "ends tomorrow %s"},
            {381, "ends %s"},  {382, "%s left"},    {383, "in %d days"},      {384, "tomorrow %s"},
            {385, "today %s"}, {393, "over"}};
        for (auto [id, text] : texts)
            server.row("syslang", {{"id", std::to_string(id)}, {"text", text}});
    }
    ~ActivityReplies() override { engine::Clock::setReal(); }

    // A time that many hours from kNow, in milliseconds as the replies have it. For 1 hour it is
    // 1700003600000. It counts from kNow and not from the clock, so moving the clock does not
    // change it.
    static std::string inHours(double hours) { return std::to_string(int64_t((kNow + hours * 3600) * 1000)); }
};

}  // namespace

TEST_F(ActivityReplies, MissionsGiveWhatTheTablesSay) {
    server.row("daily_mission", {{"id", "3"}, {"reward", "1|0|50"}});
    server.row("daily_get_vip_reward", {{"id", "5"}, {"reward", "2|0|7"}});
    server.start();
    // Mission 16 has no row in daily_mission: its reward is that of the player's VIP level, the
    // row with id 5.
    localPlayer().SetPlayerVIP(5);
    server.takeDiary();
    server.receive<SC23004>("missionId: 3");
    server.receive<SC23004>("missionId: 16");
    server.receive<SC23008>("energyValue: 60");
    std::vector<std::string> rewards;
    // Keeps only the lines that begin with the word, as events are recorded in between.
    for (const std::string& line : server.takeDiary())
        if (line.find("rewards") == 0) rewards.push_back(line);
    EXPECT_THAT(rewards, ElementsAre("rewards 1|0|50", "rewards 2|0|7", "rewards 12|0|60"));
    // The rewards have to be closed before event 398 comes; until then it is not in the diary.
    server.closeRewards();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 398"));

    server.receive<SC23002>("receivedDailyRewards: 1 receivedDailyRewards: 3");
    // Adds to the list, while the reply before it set the list as a whole: 1 and 3, then 2.
    server.receive<SC23006>("dailyRewardId: 2");
    EXPECT_THAT(dayMissions().getPbData().receiveddailyrewards(), ElementsAre(1, 3, 2));
}

TEST_F(ActivityReplies, TheLobbyAnnouncesOneActivity) {
    // Needs level 99, which this player does not have, so activity 7 is never announced to him
    // although it is running. The others have -1 and depend on no function.
    server.row("function_open", {{"id", "30"}, {"level", "99"}, {"journeyId", "-1"}});
    server.row("activity_announce", {{"id", "2"}, {"functionId", "-1"}, {"leadSeconds", "600"}});
    server.row("activity_announce", {{"id", "5"}, {"functionId", "-1"}, {"leadSeconds", "600"}});
    server.row("activity_announce", {{"id", "7"}, {"functionId", "30"}, {"leadSeconds", "600"}});
    server.start();
    ActivityOpenTimeDataManager& times = openingHours();
    // Lets a few frames pass, so that the choice is up to date, and gives the id of the chosen
    // activity or 0 for none.
    auto current = [&] {
        for (int frame = 0; frame < 4; frame++)
            times.Tick();
        const ActivityOpenTime* activity = times.getCurrentActivityOpenTimeData();
        return activity ? activity->m_nId : 0;
    };
    times.setActivityOpenTimeData(7, kNow - 100, kNow + 100, 0);  // not for him
    // Opens in 700 seconds and is announced 600 ahead, so not yet. After 200 seconds only 500 are
    // left and it is chosen.
    times.setActivityOpenTimeData(2, kNow + 700, kNow + 900, 0);
    EXPECT_EQ(current(), 0);
    engine::Clock::advance(200);
    EXPECT_EQ(current(), 2);
    times.setActivityOpenTimeData(5, kNow + 300, kNow + 400, 0);
    EXPECT_EQ(current(), 5);  // comes sooner
    // 200 seconds have passed and it opens at 300.
    EXPECT_EQ(times.getCurrentActivityOpenTimeData()->m_llRemaining, 100);
    // Now at 350, between its opening at 300 and its end at 400: it stays the current one.
    engine::Clock::advance(150);
    EXPECT_EQ(times.getCurrentActivityOpenTimeData()->m_eState, ActivityOpenTime::Announced);
    EXPECT_EQ(current(), 5);
    times.getCurrentActivityOpenTimeData()->m_eState = ActivityOpenTime::Dismissed;
    // The same times again must not bring back what the player has dismissed, so activity 2 is
    // shown instead.
    times.setActivityOpenTimeData(5, kNow + 300, kNow + 400, 0);  // said again
    EXPECT_EQ(current(), 2);
    // Another end makes it a new announcement, and the dismissal no longer counts.
    times.setActivityOpenTimeData(5, kNow + 300, kNow + 500, 0);
    EXPECT_EQ(current(), 5);
    // Takes activity 5 away without any change to its times, so the choice falls back to 2.
    server.receive<SC21004>("isLeagueOpenAndNormal: false");
    EXPECT_EQ(current(), 2);
}

TEST_F(ActivityReplies, NewServersHaveTargetsForAWeek) {
    // The types become the tabs, in rising order whatever the order of the targets in the reply.
    // Type 5 is the second of three and has three targets.
    for (const char* type : {"2", "5", "9"})
        server.row("achieve_type", {{"id", type}, {"linkId", "1"}});
    const char* targets[][2] = {{"10", "5"}, {"11", "5"}, {"12", "2"}, {"13", "9"}, {"14", "5"}};
    for (auto [id, type] : targets)
        server.row("open_service_achieve", {{"id", id}, {"typeId", type}, {"target", "3"}});
    for (const char* day : {"1", "2", "3", "4"})
        server.row("open_service_days", {{"id", day}});
    server.start();
    FresherRewardDataManager& board = newServerTargets();
    server.receive<SC23702>(
        "openServiceDays: 3 hasRewardDays: 2 hasRewardDays: 9 hasRewardDays: 0"
        " dayAchievesDetail { achieveId: 10 rewardState: achieve_reward_received }"
        " dayAchievesDetail { achieveId: 11 rewardState: achieve_reward_disable }"
        " dayAchievesDetail { achieveId: 12 } dayAchievesDetail { achieveId: 13 }"
        " dayAchievesDetail { achieveId: 14 rewardState: achieve_reward_enable }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 478"));
    const auto& tabs = board.getBoard().m_vecTab;
    ASSERT_EQ(tabs.size(), 3u);
    EXPECT_EQ(tabs[1].m_nType, 5);
    std::vector<int> order;
    for (const auto& detail : tabs[1].m_vecDetail)
        order.push_back(detail.m_nAchieveId);
    // What can be collected comes first, then what is not reached yet, and last what has been
    // received.
    EXPECT_THAT(order, ElementsAre(14, 11, 10));
    EXPECT_TRUE(board.IsOpenOfTheDay(3));
    EXPECT_FALSE(board.IsOpenOfTheDay(2));
    EXPECT_FALSE(board.IsOpenOfTheDay(77));

    EXPECT_TRUE(board.isHasTipsByDays(1));
    // The board has no such target and no day is selected. The reply must leave everything as it
    // was, so the tip is still there below.
    server.receive<SC23706>("achieveId: 99");  // before a day is selected
    board.m_nSelectedDay = 1;
    EXPECT_TRUE(board.isHasTipsByTabs(1));
    // 14 was the only target with a reward to collect, so the tips go away for the tab and for the
    // whole board.
    server.receive<SC23706>("achieveId: 14");
    EXPECT_FALSE(board.isHasTipsByTabs(1));
    EXPECT_FALSE(board.isTips());
}

TEST_F(ActivityReplies, TheDiamondRollIsForWhoCanPay) {
    server.start();
    DiamondCatDataManager& roll = diamondCat();
    // A price of 60 is too much for 50 ingots, and a price of exactly 50 can be paid.
    localPlayer().SetPlayerGoldIngot(50);
    server.receive<SC23710>("catPanel { pay: 60 vipLimitCount: 3 }");
    EXPECT_FALSE(roll.IsHaveTip());
    server.receive<SC23710>("catPanel { pay: 50 vipLimitCount: 3 }");
    EXPECT_TRUE(roll.IsHaveTip());
    server.takeDiary();
    const char* rolled = "catPanel { pay: 50 } luckCatRechargeReturnIconStatus { hasIcon: true }";
    server.receive<SC23712>(rolled);
    // The same reply twice: the icon is news only the first time, so the second event carries no
    // 1.
    server.receive<SC23712>(rolled);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 505 1", "event 113", "event 505"));

    server.visibleWindows = {"DiamondCatWindow"};
    server.receive<SC23710>("catPanel { closeCountdown: 9000 }");
    EXPECT_FALSE(roll.m_Close.isRunning());  // the window counts by itself
    server.visibleWindows = {};
    server.receive<SC23710>("catPanel { closeCountdown: 9000 }");
    EXPECT_TRUE(roll.m_Close.isRunning());
}

TEST_F(ActivityReplies, ProductsAndGiftsForMoney) {
    server.start();
    server.receive<SC23902>(
        "goldIngotProducts { productId: 'b' buyTimes: 2 } monthCardProducts { productId: 'a' remainDays: 9 "
        "}");
    const PayListDataManager& products = payList();
    // Month cards come before ingots, although the reply names the ingots first: index 0 is
    // product a and index 1 is product b. A card has no number of purchases and gives -1, and an
    // index past the end gives null.
    EXPECT_EQ(products.getDataByIdxFromSever(0)->m_nRemainDays, 9);
    EXPECT_EQ(products.getDataByIdxFromSever(0)->m_nBuyTimes, -1);
    EXPECT_EQ(products.getDataByIdxFromSever(1)->m_strProductId, "b");
    EXPECT_EQ(products.getDataByIdxFromSever(2), nullptr);

    server.receive<SC23908>("vipLevels: 1 vipLevels: 2");
    server.receive<SC23910>("vipLevel: 4");
    EXPECT_TRUE(products.IsVipGiftBought(2) && products.IsVipGiftBought(4));
    server.takeDiary();
    // This reply replaces the whole list of bought gifts, so one without levels empties it, while
    // the reply for a single level adds to it. Its reqParam is passed on with the event.
    server.receive<SC23908>("reqParam: 7");
    EXPECT_FALSE(products.IsVipGiftBought(4));
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 495 7"));
}

// The market activities

TEST_F(ActivityReplies, MarketActivitiesAreNewUntilTheyAreSeen) {
    server.start();
    MarketActivityDataManager& market = marketActivities();
    // What the player brings along when he is loaded. The opening time is put into the text once,
    // so it stays the same when the clock is moved later.
    const std::string player =
        "playerId: 8 logicParam { simpleOpeActLabels { caseId: 1 activityId: 5 activityOpenTime: " +
        inHours(5) + " } }";
    const std::string panel =
        "labels { caseId: 1 activityId: 5 handleType: item_exchange activityOpenTime: " + inHours(5) + " }";
    auto load = [&] { StateManagers::m_pMySelf->LoadPlayer(message<PB_Player>(player)); };
    load();
    EXPECT_TRUE(market.GetTips());
    server.takeDiary();
    // The panel opens on its first tab and asks for that tab's details. This counts as looking at
    // it, so loading the player again gives no tip.
    server.receive<SC23802>(panel);
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "CS23803 caseId: 1 caseDetailId: 0", "event 111"));
    load();
    EXPECT_FALSE(market.GetTips());
    // The activity opened after 5 hours, so it is new a second time: seeing it before its opening
    // does not cover the time after.
    engine::Clock::advance(6 * 3600);  // it has opened
    load();
    EXPECT_TRUE(market.GetTips());
    server.receive<SC23802>(panel);
    load();
    EXPECT_FALSE(market.GetTips());

    // One that closes before he has looked at it has no tab any more.
    StateManagers::m_pMySelf->LoadPlayer(
        message<PB_Player>("playerId: 8 logicParam { simpleOpeActLabels { caseId: 1 activityId: 5 }"
                           " simpleOpeActLabels { caseId: 2 activityId: 6 } }"));
    EXPECT_TRUE(market.GetTips());
    // Has a tab for case 1 only. Case 2 is still unseen but can no longer be looked at, so once
    // the tips are worked out again it must not keep one alight.
    server.receive<SC23802>(panel);
    market.setTips();
    EXPECT_FALSE(market.GetTips());

    // Who has no activities any more is forgotten; others are not.
    StateManagers::m_pMySelf->LoadPlayer(message<PB_Player>("playerId: 9"));
    // Player 9 came in between without any activities, and what player 8 had seen is still known.
    load();
    EXPECT_FALSE(market.GetTips());
    StateManagers::m_pMySelf->LoadPlayer(message<PB_Player>("playerId: 8"));
    // Player 8 himself was loaded without activities, which cleared his marks, so the same
    // activity is new to him again.
    load();
    EXPECT_TRUE(market.GetTips());

    server.takeDiary();
    server.receive<SC23802>();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "tip nothing"));

    // The VIP shop is new again at each VIP level.
    const char* shop = "labels { caseId: 2 } labels { caseId: 3 handleType: vipShop }";
    server.receive<SC23802>(shop);
    EXPECT_TRUE(market.getTabs()[1].m_bNew);
    market.ViewTab(1);
    server.receive<SC23802>(shop);
    EXPECT_FALSE(market.getTabs()[1].m_bNew);
    localPlayer().SetPlayerVIP(3);
    // He is at level 3. Looking at level 2 in the first round is not enough, so the shop is still
    // new in the second; looking at level 3 settles it.
    for (int level : {2, 3}) {  // until he has looked at what his own level gets
        server.receive<SC23802>(shop);
        EXPECT_TRUE(market.getTabs()[1].m_bNew);
        market.m_nSelectedTab = 1;
        market.ViewTab(1);
        market.ViewVipLevel(level);
    }
    server.receive<SC23802>(shop);
    EXPECT_FALSE(market.getTabs()[1].m_bNew);
}

TEST_F(ActivityReplies, MarketTabsTellWhenTheyOpenAndClose) {
    server.start();
    // Now is 22:13 on a Tuesday, so one hour ahead is still today and two are tomorrow. Type 3
    // counts down where type 1 names a time: 1.5 hours become "01:30 left", and 30 hours become 2
    // days, not 1. One hour after the end it says "over", but 30 hours after it the text is empty.
    struct {
        int caseType;
        double open, close;  // hours from now
        const char* text;
    } cases[] = {
        {1, 1, 99, "today 23:13"},
        {1, 2, 99, "tomorrow 0:13"},
        {1, 72, 99, "in 3 days"},
        {1, -1, 1, "ends 23:13"},
        {1, -1, 24, "ends tomorrow 22:13"},
        {1, -1, 24 * 60, "ends in 60 days"},
        {3, -1, 30, "ends in 2 days"},
        {3, -1, 1.5, "01:30 left"},
        {1, -2, -1, "over"},
        {1, -60, -30, ""},
        {3, -2, -1, "over"},
    };
    for (const auto& it : cases) {
        server.receive<SC23802>("labels { caseType: " + std::to_string(it.caseType) + " activityOpenTime: " +
                                inHours(it.open) + " activityCloseTime: " + inHours(it.close) + " }");
        EXPECT_EQ(marketActivities().getTabs()[0].GetSubName(), it.text);
    }
}

TEST_F(ActivityReplies, MarketTargetsAreReachedAndRewarded) {
    server.start();
    MarketActivityDataManager& market = marketActivities();
    server.receive<SC23802>(
        "labels { caseId: 4 caseDetailId: 2 handleType: times_target hasRewardTip: true }");
    // 90061000 milliseconds are one day, one hour, one minute and one second. With 25 times so
    // far, 10 and 20 are reached and 30 is not.
    server.receive<SC23808>(
        "actDetail { caseId: 4 caseDetailId: 2 closeCountdown: 90061000 } totalTimes: 25"
        " timesTargetEntries { times: 30 rewardStatus: 2 labelText: '%s%n %d times' }"
        " timesTargetEntries { times: 10 rewardStatus: 0 labelText: 'Win %d times' }"
        " timesTargetEntries { times: 20 rewardStatus: 1 }");
    auto targets = [&] {
        std::vector<int> result;
        for (const auto& item : market.m_Times.m_vecItem)
            result.push_back(item.m_nTarget);
        return result;
    };
    // Reward status 1 comes first, then 0, then 2.
    EXPECT_THAT(targets(), ElementsAre(20, 10, 30));
    EXPECT_EQ(market.m_Times.m_vecItem[1].m_strLabel, "Win 10 times");
    // Progress stops at the target: 25 times count as 10 of 10, but as 25 of 30.
    EXPECT_EQ(market.m_Times.m_vecItem[1].m_strProgress, "10/10");
    EXPECT_EQ(market.m_Times.m_vecItem[2].m_strProgress, "25/30");
    EXPECT_EQ(market.m_Times.GetCountdownText(), "1 days 01:01:01");
    // In seconds, so more than the 90061 that were left.
    engine::Clock::advance(100000);
    EXPECT_EQ(market.m_Times.GetCountdownText(), "over");

    server.takeDiary();
    server.receive<SC23824>("times: 20 rewards { type: gold amount: 5 }");
    // 20 has been collected and goes behind 10. Among those that are done the smaller target comes
    // first, so it stands before 30.
    EXPECT_THAT(targets(), ElementsAre(10, 20, 30));
    // No other target had a reward waiting, so the tab loses its tip at once, without a new panel
    // from the server.
    EXPECT_FALSE(market.getTabs()[0].m_bHasRewardTip);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "rewards 1|0|5", "event 484"));
}

TEST_F(ActivityReplies, MarketShopsAndExchangesCount) {
    server.start();
    MarketActivityDataManager& market = marketActivities();
    server.receive<SC23814>(
        "itemExchangeEntries { id: 1 exchangeTimes: 2 exchangeTimesLimit: 3 }"
        " itemExchangeEntries { id: 2 exchangeTimes: 9 exchangeTimesLimit: -1 }");
    // The third of three exchanges uses up entry 1, which moves behind entry 2. A limit of -1 does
    // not count as used up, even after 9 exchanges.
    server.receive<SC23828>("id: 1 exchangedTimes: 3");
    EXPECT_EQ(market.m_Exchange.m_vecItem[0].m_nId, 2);
    EXPECT_EQ(market.m_Exchange.m_vecItem[1].m_nExchanged, 3);

    server.receive<SC23810>("shopGoods { goodsId: 5 }");  // an offer of nothing
    server.receive<SC23826>("goodsId: 5 buyTimes: 2");
    EXPECT_EQ(market.m_Goods.m_vecItem[0].m_nBought, 2);

    // There are three rewards, so 0 to 2 are their indices and 3 is past the end. With all three
    // days rewarded, an amount of 0 gives 3 and done, while an amount of 6 keeps the last index,
    // 2, and is not done. With one reward received the index is 1, and with no days at all it
    // stays 0 and does not fall below.
    struct {
        int days, received, amount, current;
        bool isDone;
    } cases[] = {{3, 3, 0, 3, true}, {3, 3, 6, 2, false}, {3, 1, 6, 1, false}, {0, 0, 6, 0, false}};
    for (const auto& it : cases) {
        server.receive<SC23816>("rechargeDays: " + std::to_string(it.days) +
                                " revRewardDays: " + std::to_string(it.received) +
                                " rechargeAmount: " + std::to_string(it.amount) +
                                " dailyRewards {} dailyRewards {} dailyRewards {}");
        EXPECT_EQ(market.m_TopUpSign.m_nCurrentDay, it.current);
        EXPECT_EQ(market.m_TopUpSign.m_bDone, it.isDone);
    }
}
