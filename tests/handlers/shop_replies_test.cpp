/*
 * Checks what shops, sign-in, lotteries and gift bags make of their replies: what can be bought
 * and at which price, when drawn rewards reach the player, and which red dots remain. The shared
 * fixture starts the server and gives the player 200 gold, the base for the amounts below. Some
 * dots live in the heartbeat tag and are moved by other replies too, so the tests look at the tag
 * itself. Rewards that are put off need a further step, such as the next draw or the closing of
 * their window.
 */
#include "messages/Gifts.pb.h"
#include "messages/LimitedLottery.pb.h"
#include "messages/Lotteries.pb.h"
#include "messages/Session.pb.h"
#include "messages/Shops.pb.h"
#include "messages/SignIn.pb.h"
#include "state/CorpsDataManager.h"
#include "state/LimitLotteryManager.h"
#include "state/LotteryDataManager.h"
#include "state/ShopDataManager.h"
#include "state/SignInDataManager.h"
#include "state/WelfareDataManager.h"
#include "tests/handlers/TestServer.h"

using testing::ElementsAre;

namespace {

struct ShopReplies : testing::Test {
    TestServer server;
    void SetUp() override {
        server.start();
        localPlayer().SetPlayerGold(200);
    }
};

}  // namespace

TEST_F(ShopReplies, AShopShowsWhatCanBeBought) {
    // Both shops have something new. Opening the material shop below clears its own tip, so the
    // common one stays because of the mystery shop.
    server.receive<SC21004>(
        "shopStatusData { shopType: material showTip: 1 }"
        " shopStatusData { shopType: mystery showTip: 1 }");
    server.takeDiary();
    // A total of -1 means no limit. Goods 2 are sold out for the player but still have 4 left for
    // everybody, which keeps them buyable; goods 3 have no such second limit and are not. A
    // discount of 1 is no discount.
    server.receive<SC22502>(
        "page: 1 maxPage: 3 shop { shopType: material shopName: 'Planks' remainRefreshTime: 60"
        " moneyView { moneyType: gold bigIcon: 'coin.png' } manualRefreshCost { moneyType: gold amount: 5 }"
        " goodsList { goodsId: 1 reward { type: item rewardValue: 7 amount: 2 }"
        "   price { price { moneyType: gold amount: 10 } discount: 1 } totalBuyTimes: -1 "
        "globalTotalBuyTimes: -1 }"
        " goodsList { goodsId: 2 price { price { moneyType: gold amount: 10 } price { moneyType: hero_coin"
        "   amount: 1 } discount: 0.5 } totalBuyTimes: 3 remainBuyTimes: 0 globalTotalBuyTimes: 9"
        "   globalRemainBuyTimes: 4 }"
        " goodsList { goodsId: 3 totalBuyTimes: 3 remainBuyTimes: 0 globalTotalBuyTimes: -1 } }");
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 363"));

    const auto& goods = shops().getGoods();
    ASSERT_EQ(goods.size(), 3u);
    EXPECT_TRUE(goods[0].m_bCanBuy);  // without any limit
    EXPECT_FALSE(goods[0].m_bDiscount);
    EXPECT_EQ(goods[0].m_vecPrice[0].m_strIcon, "coin.png");
    EXPECT_TRUE(goods[1].m_bCanBuy);
    EXPECT_TRUE(goods[1].m_bSelfSoldOut);
    EXPECT_EQ(goods[1].m_nRemainTimes, 4);
    EXPECT_EQ(goods[1].m_nMostTimes, 0);  // his own limit is reached
    EXPECT_EQ(goods[1].m_nOwnTimes, 3);
    EXPECT_EQ(goods[1].m_vecPrice.size(), 2u);
    EXPECT_FALSE(goods[2].m_bCanBuy);
    EXPECT_EQ(shops().getShop().m_vecMoney[0].m_llAmount, 200);

    EXPECT_FALSE(shops().getHasTipByType(PB_ShopType::material));  // seen
    EXPECT_TRUE(shops().getTip());                                 // another one is new

    // The reply replaces goods 1, now with a limit of one that is used up. The gold in the shop's
    // money bar follows the player's new total.
    server.receive<SC22504>(
        "reward { type: item rewardValue: 7 amount: 2 }"
        " changedProperties { type: gold value: 190 }"
        " goods { goodsId: 1 totalBuyTimes: 1 remainBuyTimes: 0 globalTotalBuyTimes: -1 }");
    EXPECT_FALSE(shops().getGoods()[0].m_bCanBuy);
    EXPECT_EQ(shops().getShop().m_vecMoney[0].m_llAmount, 190);
}

TEST_F(ShopReplies, PricesRiseWithThePurchases) {
    // Purchases up to the 5th cost 10, up to the 8th 20 and up to the 99th 50. Ten more after 3
    // are the 4th to the 13th: 2 * 10 + 3 * 20 + 5 * 50 = 330. With 200 gold, 7 of them are
    // affordable for 20 + 60 + 100 = 180, and that is the price told.
    server.receive<SC22508>(
        "goodsId: 1 timePriceList { buyTimes: 5 price { price { moneyType: gold amount: 10 } } }"
        " timePriceList { buyTimes: 8 price { price { moneyType: gold amount: 20 } } }"
        " timePriceList { buyTimes: 99 price { price { moneyType: gold amount: 50 } } }");
    struct {
        int64_t gold;
        int count, bought;
        int64_t price;
        bool enough;
        int affordable;
    } cases[] = {
        {1000, 10, 3, 330, true, 10},
        {200, 10, 3, 180, false, 7},
        {5, 10, 3, 10, false, 1},  // the price of one is always told
        {1000, 0, 3, 0, true, 0},
        {100000, 200, 90, 450, true, 9},  // no prices are known behind the last one
    };
    for (const auto& it : cases) {
        localPlayer().SetPlayerGold(it.gold);
        // Both are filled in by the call, which therefore has to come before the checks on them.
        // Index 0 is the one currency these prices use. With 90 bought, prices exist for just 9
        // more: 9 * 50 = 450.
        bool enough;
        int affordable;
        EXPECT_EQ(shops().getPriceByBuyTimes(it.count, it.bought, false, enough, affordable)[0], it.price);
        EXPECT_EQ(enough, it.enough) << it.gold;
        EXPECT_EQ(affordable, it.affordable) << it.gold;
    }
}

TEST(SignIn, KnowsTheNextGoal) {
    // It has its own server because the rows go in before start(), which the fixture has already
    // called when a test begins.
    TestServer server;
    for (const char* days : {"7", "14", "21"})
        server.row("sign_continue_reward",
                   {{"id", days}, {"month", "2"}, {"days", days}, {"reward", "1|0|" + std::string(days)}});
    server.start();
    auto goal = [](int days, bool takeLast) {
        return SignInDataManager::GetGoodsVecAndGoalByContinue(2, days, takeLast).m_nDays;
    };
    // After 15 days the next goal is 21. After 25 none is left, which gives 0 unless the last one
    // is asked for.
    EXPECT_EQ(goal(15, false), 21);
    EXPECT_EQ(goal(25, false), 0);
    EXPECT_EQ(goal(25, true), 21);

    server.receive<SC22704>("rewards { type: gold amount: 5 } panel { month: 2 signDays: 3 }");
    EXPECT_EQ(signIn().getSignDays(), 3);
    EXPECT_THAT(server.takeDiary(),
                ElementsAre("event 113", "rewards 1|0|5", "event 378", "CS21003 reqType: 0"));
    server.miss<SC22702>();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 376"));
}

TEST_F(ShopReplies, ADrawIsThePlayersWhenItsShowIsOver) {
    auto draw = [](int gold) {
        return "drawType: 2 drawMode: draw_once rewardsResult { roleProperties { type: gold value: " +
               std::to_string(gold) + " } }";
    };
    // The new total is held back while the draw is shown, so the gold is still 200. The next draw
    // settles the one before it, and the call at the end of the show settles the last.
    server.receive<SC22104>(draw(300));
    EXPECT_EQ(localPlayer().GetPlayerGold(), 200);
    server.receive<SC22104>(draw(400));  // the first show was cut short
    EXPECT_EQ(localPlayer().GetPlayerGold(), 300);
    lottery().LoadRewardsResultDataFromRecord();
    EXPECT_EQ(localPlayer().GetPlayerGold(), 400);
    // An amount no draw has set shows whether the second call applies the 400 again.
    localPlayer().SetPlayerGold(1);
    lottery().LoadRewardsResultDataFromRecord();  // only once
    EXPECT_EQ(localPlayer().GetPlayerGold(), 1);
}

TEST_F(ShopReplies, FreeDrawsAreAnnounced) {
    // This name hides the lottery() accessor for the rest of the test.
    const LotteryDataManager& lottery = *LotteryDataManager::m_pMySelf;
    // A tip needs a free draw left and its countdown over. Type 1 still waits and type 2 has none
    // left. Type 3 has both, yet raises no common tip.
    server.receive<SC22102>(
        "luckDraws { drawType: 1 remainFreeDrawTimes: 1 freeDrawCountdown: 60000 }"
        " luckDraws { drawType: 2 remainFreeDrawTimes: 0 freeDrawCountdown: 0 }"
        " luckDraws { drawType: 3 remainFreeDrawTimes: 1 freeDrawCountdown: 0 }");
    EXPECT_FALSE(lottery.IsHaveTip());
    // The new list replaces the old one, so type 2 is now free and type 1 is gone.
    server.receive<SC22102>("luckDraws { drawType: 2 remainFreeDrawTimes: 1 freeDrawCountdown: 0 }");
    EXPECT_TRUE(lottery.IsHaveTip(2));
    EXPECT_EQ(lottery.GetDataByType(1), nullptr);
}

TEST_F(ShopReplies, PointsOpenTheBoxesOfTheLimitedLottery) {
    HeartUpdateTag& tag = localPlayer().getHeartUpdateTag();
    // With 5 points the first stage can be collected, while the second needs 20.
    server.receive<SC24502>(
        "freeDraw: true score: 5"
        " stageRewardEntries { entryId: 1 minScore: 5 rewardStatus: 1 rewards { type: gold"
        "   amount: 1 } }"
        " stageRewardEntries { entryId: 2 minScore: 20 rewardStatus: 0 }");
    server.takeDiary();
    // The reply names just the stage. Its rewards come from the entries received before, and with
    // stage 1 collected nothing else is reached.
    server.receive<SC24506>("stageRewardEntryId: 1");
    EXPECT_FALSE(tag.hasDrawScoreRewards);
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "rewards 1|0|1", "event 634"));

    // Whatever brings other than ten things uses up the free draw.
    std::string ten = "drawMode: draw_series score: 19";
    for (int i = 0; i < 10; ++i)
        ten += " rewards { type: gold amount: 1 }";
    // 19 points are one short of the second stage, so no dot appears. The single draw below brings
    // the 20th and uses up the free draw.
    server.receive<SC24508>(ten);
    EXPECT_TRUE(limitLottery().m_bFreeDraw);
    EXPECT_FALSE(tag.hasDrawScoreRewards);
    server.receive<SC24508>("drawMode: draw_once score: 20");
    EXPECT_FALSE(limitLottery().m_bFreeDraw);
    EXPECT_TRUE(tag.hasDrawScoreRewards);

    server.takeDiary();
    server.receive<SC24506>("stageRewardEntryId: 77");  // unknown: nothing is shown
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 113", "event 634"));
}

TEST_F(ShopReplies, GiftsMoveTheirRedDots) {
    HeartUpdateTag& tag = localPlayer().getHeartUpdateTag();
    tag.hasOnlineReward = true;
    server.receive<SC22902>(
        "giftBagStates { giftBagType: online_gift hasGifts: false }"
        " giftBagStates { giftBagType: level_gift hasGifts: true } fundId: 3");
    EXPECT_FALSE(tag.hasOnlineReward);
    EXPECT_TRUE(tag.hasLevelReward);

    // The entries are emptied once more after the reply, so that what follows the closing of the
    // rewards is checked alone. The dots are asked for again at that moment, not when the reply
    // arrives.
    server.takeDiary();
    server.receive<SC22904>(
        "giftBagType: level_gift giftBagState { giftBagType: level_gift hasGifts: false }");
    EXPECT_FALSE(tag.hasLevelReward);
    server.takeDiary();
    server.closeRewards();
    EXPECT_THAT(server.takeDiary(), ElementsAre("event 380", "CS21003 reqType: 0"));

    // With the login rewards open, closing leads to CS22907 instead of a heartbeat.
    server.visibleWindows.insert("LoginRewardWindow");
    server.receive<SC22904>();
    server.takeDiary();
    server.closeRewards();
    EXPECT_THAT(server.takeDiary(), ElementsAre("CS22907", "event 111"));

    // The reply replaces the welfare data as a whole: fundId 3 from the first reply is gone, as
    // this one does not name it.
    server.receive<SC22908>("canReceiveGits: 4");
    EXPECT_FALSE(welfare().getWelfareData().has_fundid());
    EXPECT_EQ(welfare().getWelfareData().canreceivegits_size(), 1);
}
