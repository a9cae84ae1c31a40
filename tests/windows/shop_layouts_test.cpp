// Where the prices of a shop's goods stand.
#include "engine/Layout.h"
#include "state/Goods.h"
#include "tests/windows/AllWindows.h"
#include "windows/shop/ShopGoodsPanel.h"

using ShopLayouts = AllWindows;

TEST_F(ShopLayouts, TwoPricesStandOneAboveTheOther) {
    const engine::Ref<engine::Widget> window(engine::layout::load("ql_resource/ui/ShopWindow.LayoutJson"));
    const Form panel = Form(window.get()).part("Image_item");
    engine::Widget *first = panel.find("Image_621_0"), *second = panel.find("Image_621_1");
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
