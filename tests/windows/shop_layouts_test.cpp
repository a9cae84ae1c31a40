// Windows of the shops with a package whose layouts put things elsewhere.
#include "engine/Layout.h"
#include "state/Goods.h"
#include "state/LotteryDataManager.h"
#include "systems/events/ShopEvents.h"
#include "tables/WindowTables.h"
#include "tests/windows/AllWindows.h"
#include "windows/shop/ShopGoodsPanel.h"

using ShopLayouts = AllWindows;

TEST_F(ShopLayouts, AHeroIsTappedAwayAlsoWhereNoPanelMakesRoomForHim) {
    auto* table = WindowManager::m_pMySelf->GetUILayoutByWindowName("LotteryResultWindow");
    ASSERT_TRUE(table);
    auto& layout = const_cast<std::string&>(table->GetLayoutText());
    const std::string stage = "lotteryresult/stage";
    ASSERT_NE(layout.find(stage), std::string::npos);
    layout.replace(layout.find(stage), stage.size(), "everything");
    lottery().m_nLastDrawType = lottery().m_nLastDrawMode = 1;
    lottery().m_vecLastRewards = {{GoodsType::Hero, 1080, 1}};

    const auto wait = [this](int frames) {
        for (int i = 0; i < frames; ++i) {
            ui.Tick();
            player.frames();
        }
    };

    EventSystem::m_pMySelf->PushEvent(EventId::kShowLotteryResult);
    wait(10);
    EXPECT_FALSE(player.findVisible("everything")) << "he stands behind it";
    EXPECT_TRUE(player.findVisible("lotteryresult/hero/comment"));
    ui.closeBoxes();  // a session that ends meanwhile takes only boxes along
    wait(10);
    ASSERT_TRUE(player.tap("lotteryresult/touch"));
    wait(30);
    EXPECT_FALSE(player.findVisible("lotteryresult/touch"));
    ASSERT_TRUE(player.tap("lotteryresult/ok"));
    player.frames();
    EXPECT_FALSE(player.find("lotteryresult/touch"));
}

TEST_F(ShopLayouts, TwoPricesInOneColumnStandOneAboveTheOther) {
    const engine::Ref<engine::Widget> window(engine::layout::load("ql_resource/ui/ShopWindow.LayoutJson"));
    const Form panel = Form(window.get()).part("Image_item");
    engine::Widget *first = panel.find("Image_621_0"), *second = panel.find("Image_621_1");
    first->setPosition(second->getPosition() + engine::Vec2(1, 0));
    const float line = panel.find("Label_bag_count_0_0")->getPositionY();

    ShopGoodsPanel goods;
    goods.load(Form(window.get()), [] {});
    shopDataItem item;
    item.m_Goods = {GoodsType::Item, 2103, 1};
    item.m_vecPrice = {{1, 100, "icon_jinbi_2.png"}, {2, 10, "icon_zuanshi_2.png"}};
    goods.updateContent(item);
    EXPECT_GT(first->getPositionY(), second->getPositionY() + 20);
    EXPECT_EQ(panel.find("Label_41_0")->getPositionY(), first->getPositionY());

    item.m_vecPrice.pop_back();
    goods.updateContent(item);
    EXPECT_EQ(first->getPositionY(), line);
}
