/*
 * Follows links on behalf of different windows and checks what they set off, together with the
 * helpers for prices, times, amounts and names. Events, requests, tips and guide steps all land in
 * g_said as text, so an expectation also fixes their order. LinksTest opens each function at a
 * level equal to its number, which lets a test close functions just by lowering the player's
 * level.
 */
#include "ui/GotoLinks.h"

#include <gmock/gmock.h>
#include <google/protobuf/message.h>

#include "Stage.h"
#include "state/FunctionOpen.h"
#include "state/LocalPlayerDataManager.h"
#include "state/Screen.h"
#include "systems/EventIds.h"
#include "systems/LinkToSystem.h"
#include "systems/Procedures.h"
#include "systems/Requests.h"
#include "systems/VariableSystem.h"
#include "ui/Purse.h"
#include "ui/Texts.h"
#include "ui/Times.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

std::vector<std::string> g_said;

// Notes tips and guide steps as text where a test can read them.
struct Tips : Screen {
    void ShowTip(const std::string& text) override { g_said.push_back("tip " + text); }
    void GuideNext(const char*) override { g_said.push_back("guide"); }
};

// A player of level 5 to whom functions open at their own number as a level.
struct LinksTest : Stage {
    VariableSystem variables;
    LinkToSystem links;
    std::unique_ptr<Tips> tips;

    LinksTest() {
        std::vector<std::string> functions;
        // Every function from 1 to 49 gets its number as level and "closed N" as hint, so a tip
        // tells which function was in the way.
        for (int id = 1; id < 50; ++id) {
            std::string n = std::to_string(id);
            functions.push_back(n + "\tf\t-1\t-1\t" + n + "\t0\t0\t0\ttext\ticon\ticon\tclosed " + n);
        }
        package.table("function_open", functions);
        package.table("syslang", {"1\t120\tno gold", "2\t168\tfull", "3\t426\tno corps",
                                  "4\t251\t%d ten thousands", "5\t61\tGold", "6\t235\t days "});
        package.table("hero", {});
        start();
        tips = std::make_unique<Tips>();
        for (int event : {EventId::kShowAlert, EventId::kSaveDayMissions, EventId::kSaveMarketActivity,
                          EventId::kCloseDayMissions, EventId::kCloseMarketActivity, EventId::kShowArenaList,
                          EventId::kShowRankActivity, EventId::kShowHeroCompound, EventId::kSaveForReturn,
                          EventId::kCloseLinkWindow, EventId::kSaveItemBag, EventId::kShowEquip})
            events.RegisterEventHandler(event, [](int id, const std::string&, EventParams& params) {
                std::string text = std::to_string(id);
                for (const std::string& param : params)
                    text += " " + param;
                g_said.push_back(text);
            });
        setRequestSink([](const google::protobuf::Message& request, unsigned) {
            g_said.push_back(request.GetTypeName() + " " + request.ShortDebugString());
        });
        // Above all the levels in the table, so each function is open until a test lowers it.
        player().SetPlayerLevel(99);
        // Whatever the setup itself caused must not show up in the first expectation.
        g_said.clear();
    }
    ~LinksTest() override { setRequestSink(nullptr); }

    static LocalPlayerDataManager& player() { return *LocalPlayerDataManager::m_pMySelf; }
    // Hands over what was said and empties the list. Whether followLink went anywhere is kept in
    // m_went.
    std::vector<std::string> follow(int link, const GotoCaller& caller) {
        m_went = followLink(link, caller);
        return std::exchange(g_said, {});
    }
    bool m_went = false;
};

}  // namespace

TEST_F(LinksTest, EachCallerGoesAndNotesTheWayBack) {
    // The first number depends on the caller: 292 for the day missions, 293 for the market
    // activity, 290 for the fresher reward, 179 for the item bag. It comes before the link's own
    // event or request, so the way back is noted before anything else happens. 333 is
    // kShowArenaList.
    EXPECT_THAT(follow(6, kFromDayMissions), ElementsAre("292", "333", "400"));
    EXPECT_THAT(follow(6, kFromMarketActivity), ElementsAre("293", "333", "486"));
    EXPECT_THAT(follow(3, kFromDayMissions), ElementsAre("292", "CS21801 "));
    EXPECT_THAT(follow(14, kFromMarketActivity), ElementsAre("293", "CS22501 shopType: material"));
    EXPECT_THAT(follow(25, kFromMarketActivity), ElementsAre("293", "guide", "CS23601 "));
    EXPECT_THAT(follow(27, kFromMarketActivity), ElementsAre("293", "517"));
    EXPECT_TRUE(m_went);
    EXPECT_THAT(follow(28, kFromMarketActivity), ElementsAre("293", "CS22501 shopType: heroShop"));
    EXPECT_THAT(follow(28, kFromFresherReward), ElementsAre("290", "CS22501 shopType: heroShop"));
    EXPECT_THAT(follow(27, kFromFresherReward), ElementsAre("290", "517", "400"));
    EXPECT_THAT(follow(37, kFromItemBag), ElementsAre("179", "250 2"));
    EXPECT_THAT(follow(27, kFromDayMissions), ElementsAre());  // none of its own
    EXPECT_FALSE(m_went);
    follow(2, kFromDayMissions);
    EXPECT_EQ(GetActiveProcedure(), Procedure::Journey);

    // Too little energy raises an alert, too much a tip. In both cases the caller's 292 is
    // missing, so no way back is noted.
    player().SetPlayerEnergy(-1);
    EXPECT_THAT(follow(10, kFromDayMissions), ElementsAre("305 2 DayMissionsWindow"));
    player().SetPlayerEnergy(1000000);
    EXPECT_THAT(follow(10, kFromDayMissions), ElementsAre("tip full"));
}

TEST_F(LinksTest, ClosedOnesSayWhy) {
    // At level 99 every function is open; it is the missing corps that stops this one.
    EXPECT_THAT(follow(19, kFromDayMissions), ElementsAre("tip no corps"));
    EXPECT_FALSE(m_went);
    // Level 18 is just enough for function 18 and one short of 19, which link 6 needs.
    player().SetPlayerLevel(18);
    EXPECT_THAT(follow(5, kFromDayMissions), ElementsAre("292", "CS22201 "));  // function 18
    EXPECT_THAT(follow(6, kFromDayMissions), ElementsAre("tip closed 19"));
    EXPECT_THAT(follow(46, kFromDayMissions), ElementsAre("tip isGotoFunctionEnable: unknow function"));
    std::string message;
    // Go by the result and not by the message, which is filled here although the answer is yes.
    EXPECT_TRUE(UtilityHelpFunction::isGotoFunctionEnable(35, message));  // the hint comes all the same
    EXPECT_EQ(message, "closed 11");
}

TEST_F(LinksTest, TheWayBackTakesTheFirstActiveSlot) {
    EXPECT_FALSE(returnThroughLink());
    // Slot 3 is set first, to show that the lower number wins and not the earlier call.
    for (int slot : {3, 1}) {
        links.setLinkState(slot, true);
        links.saveWindow(slot, "Window", slot == 1 ? EventId::kShowArenaList : EventId::kShowRankActivity);
    }
    EXPECT_TRUE(returnThroughLink());
    EXPECT_THAT(g_said, ElementsAre("333"));
    // The slot that was used is cleared; 3 stays for the next way back.
    EXPECT_FALSE(links.isLinkState(1));
    EXPECT_TRUE(links.isLinkState(3));
}

TEST_F(LinksTest, PricesAreCheckedBeforeAnythingIsSent) {
    player().SetPlayerGold(100);
    player().SetPlayerGoldIngot(100);
    // Having exactly the price is enough, and nothing is said about it.
    EXPECT_TRUE(canPayGold(100) && canPayDiamonds(100));
    // The second check runs only because the first is false, so both leave their message: a tip
    // for gold, alert 3 for diamonds.
    EXPECT_FALSE(canPayGold(101) || canPayDiamonds(101));
    EXPECT_THAT(g_said, ElementsAre("tip no gold", "305 3"));
}

TEST_F(LinksTest, Times) {
    using namespace utility::time;
    // 3725 is 1 hour, 2 minutes and 5 seconds; "mm:ss" drops the hour. Hours don't wrap at a day,
    // so 90061 gives 25:01 and 360000 gives 100:00:00. An unknown format yields an empty text, and
    // times below zero count as 0.
    const struct {
        int seconds;
        const char* format;
        const char* text;
    } cases[] = {{3725, "hh:mm:ss", "01:02:05"}, {3725, "mm:ss", "02:05"},
                 {90061, "hh:mm", "25:01"},      {3725, "h:m", ""},
                 {-5, "hh:mm:ss", "00:00:00"},   {360000, "hh:mm:ss", "100:00:00"}};
    for (const auto& c : cases)
        EXPECT_EQ(to_format_time(c.seconds, c.format), c.text) << c.seconds << " " << c.format;
    // 90061 is 86400 + 3600 + 60 + 1, one of each.
    DayTime time = convertDayTime(90061);
    EXPECT_THAT((std::vector{time.days, time.hours, time.minutes, time.seconds}), ElementsAre(1, 1, 1, 1));
    // " days " is row 235 of syslang with its own spaces, used as it stands for 1 and for 0.
    EXPECT_EQ(time.text, "1 days 01:01:01");
    EXPECT_EQ(convertDayTime(59).text, "0 days 00:00:59");
}

TEST_F(LinksTest, AmountsAndNames) {
    EXPECT_EQ(getFormatGold(99999, 0), "99999");
    // From 100000 on, whole ten thousands are given: 150000 / 10000 = 15. The second argument
    // picks the form, 1 takes the text from syslang, and an unknown one gives nothing.
    EXPECT_EQ(getFormatGold(150000, 0), "15w");
    EXPECT_EQ(getFormatGold(150000, 1), "15 ten thousands");
    EXPECT_EQ(getFormatGold(150000, 2), "");
    EXPECT_EQ(PublicFunc_Poj::getItemName(1, 0), "Gold");
    EXPECT_EQ(PublicFunc_Poj::getItemName(8, 5), "");
    EXPECT_EQ(PublicFunc_Poj::getItemName(13, 5), " ");
    EXPECT_EQ(UtilityHelpFunction::getColor(2, 0), g_szQualityColor[5]);
    // An id that no table knows gets the first colour.
    EXPECT_EQ(UtilityHelpFunction::getColor(7, 12345), g_szQualityColor[0]);
    // Only the first %d is replaced; the second is left for another call.
    EXPECT_EQ(utilityFun::replaceIntToString("%d and %d", 7), "7 and %d");
}
