// What lies over what in the windows of shops and draws.
#include "engine/Layout.h"
#include "state/Goods.h"
#include "state/LotteryDataManager.h"
#include "systems/events/ShopEvents.h"
#include "tests/windows/AllWindows.h"
#include "windows/shop/ShopGoodsPanel.h"

using ShopLayouts = AllWindows;

// Nothing else keeps touches from them while his friends are told of him.
TEST_F(ShopLayouts, ThingsBehindADrawnHeroTakeNoTouches) {
    // Both the windows and the player's frames have to move on, in turn.
    const auto wait = [this](int frames) {
        for (int i = 0; i < frames; ++i) {
            ui.Tick();
            player.frames();
        }
    };
    lottery().m_nLastDrawType = 1;
    lottery().m_nLastDrawMode = 2;
    // The result is put straight into the state, with no draw from a server: gold, which lies
    // among the things, and a hero, who is shown on his own.
    lottery().m_vecLastRewards = {{GoodsType::Gold, 0, 100}, {GoodsType::Hero, 1080, 1}};
    EventSystem::m_pMySelf->PushEvent(EventId::kShowLotteryResult);
    auto* things = dynamic_cast<engine::Widget*>(player.find("lotteryresult/item"));
    ASSERT_TRUE(things);
    // Only the gold lies there at this moment.
    ASSERT_EQ(things->getAddedChildren().size(), 1u);
    auto* gold = dynamic_cast<engine::Widget*>(things->getAddedChildren()[0].get());
    EXPECT_TRUE(gold->isTouchEnabled());
    // By now the hero's panel is up. The gold took touches before and must refuse them for as long
    // as he is shown.
    wait(40);
    ASSERT_TRUE(player.findVisible("lotteryresult/hero/info"));
    EXPECT_FALSE(gold->isTouchEnabled());
    // This tap sends the hero away, and the gold answers touches again.
    ASSERT_TRUE(player.tap("lotteryresult/touch"));
    EXPECT_TRUE(gold->isTouchEnabled());
}

TEST_F(ShopLayouts, TwoPricesStandOneAboveTheOther) {
    const engine::Ref<engine::Widget> window(engine::layout::load("ql_resource/ui/ShopWindow.LayoutJson"));
    const Form panel = Form(window.get()).part("Image_item");
    engine::Widget *first = panel.find("Image_621_0"), *second = panel.find("Image_621_1");
    // The height of the count label is the line on which a single price stands. It is read before
    // the panel changes anything.
    const float line = panel.find("Label_bag_count_0_0")->getPositionY();

    ShopGoodsPanel goods;
    goods.load(Form(window.get()), [] {});
    shopDataItem item;
    item.m_Goods = {GoodsType::Item, 2103, 1};
    item.m_vecPrice = {{1, 100, "icon_jinbi_2.png"}, {2, 10, "icon_zuanshi_2.png"}};
    goods.updateContent(item);
    // More than 20 points apart, so that the two pictures don't merely differ by a rounding.
    EXPECT_GT(first->getPositionY(), second->getPositionY() + 20);
    EXPECT_EQ(panel.find("Label_41_0")->getPositionY(), first->getPositionY());

    // The same panel is filled again, now with one price. The first must come back down from its
    // raised place to the line, so nothing of the former arrangement may stay behind.
    item.m_vecPrice.pop_back();
    goods.updateContent(item);
    EXPECT_EQ(first->getPositionY(), line);
}
