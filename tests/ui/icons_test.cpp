/*
 * Checks the icons of goods: which picture, border, count and level each kind gets, where icons
 * stand in a layout, and what a touch on one sets off. IconTest writes its table rows before
 * start() and then gives the player three pies. An icon consists of layers told apart by their
 * local z order; layer() finds one by that order, and picture() and number() read from it what a
 * player would see.
 */
#include <gmock/gmock.h>

#include "Stage.h"
#include "engine/Director.h"
#include "engine/Log.h"
#include "engine/Text.h"
#include "records/Heroes.pb.h"
#include "state/EquipItemManager.h"
#include "state/Goods.h"
#include "state/HeroData.h"
#include "systems/EventIds.h"
#include "systems/LinkToSystem.h"
#include "tables/EquipTables.h"
#include "tables/HeroTables.h"
#include "tables/ItemTables.h"
#include "tables/MediaTables.h"
#include "tables/MonsterTables.h"
#include "ui/CorpsIcons.h"
#include "ui/IconRows.h"
#include "ui/WidgetBagItemIcon.h"
#include "ui/WidgetItemIconExCount.h"

using engine::Node;
using testing::ElementsAre;

namespace {

// Ids of the rows written below: an item, a piece of equipment, a spar, a hero and a monster. Hero
// and monster share avatar 1, so both show the picture "pim".
constexpr int kPie = 12, kCoat = 20, kKeel = 30, kPim = 1020, kUrchin = 50;

struct IconTest : Stage {
    IconTest() {
        useSample();
        const std::string folder = "ql_resource/image/";
        // The two pictures differ on purpose: the icons are expected to show "pie", which is
        // icon2, and not "stew".
        row(ItemData::table(), {{"id", "12"},
                                {"name", "Pie"},
                                {"quality", "3"},
                                {"useParameter", "0"},
                                {"icon", folder + "item/stew.png"},
                                {"icon2", folder + "item/pie.png"}});
        row(EquipData::table(), {{"id", "20"}, {"quality", "5"}, {"icon", folder + "equip/pilot-coat.png"}});
        row(HeroSparData::table(),
            {{"id", "30"}, {"name", "Keel"}, {"quality", "2"}, {"icon", folder + "spar/keel-green.png"}});
        row(AvatarData::table(), {{"id", "1"}, {"icon", folder + "hero/pim.png"}});
        row(HeroItemData::table(),
            {{"id", "1020"}, {"quality", "4"}, {"avatarId", "1"}, {"followTolerance", "0"}});
        row(MonsterItemData::table(), {{"id", "50"}, {"quality", "1"}, {"level", "7"}, {"avatarId", "1"}});
        package.table("syslang", {"1\t61\tGold", "1\t70\tRuin coins"});
        start();
        SpriteFrames::get().add("ql_resource/ui/common.plist");
        own(kPie, 3);
    }
    using SpriteFrames = engine::SpriteFrames;

    // Sets the total and does not add to it: after own(kPie, 3) and own(kPie, 5) the player has 5.
    static void own(int itemId, int amount) {
        PB_Item item;
        item.set_templateid(itemId);
        item.set_amount(amount);
        items().UpdateItemAmount(item);
    }
    // The layer of an icon at this height.
    static Node* layer(Node* icon, int order) {
        for (const auto& child : icon->getChildren())
            if (child->getLocalZ() == order) return child;
        // picture() and number() use the result unchecked, so ask them only for layers the icon
        // has.
        return nullptr;
    }
    // Cuts folder and ending away: "ql_resource/image/item/pie.png" becomes "pie". A name without
    // a slash stays whole, since npos + 1 is 0.
    static std::string picture(Node* icon, int order) {
        std::string file = dynamic_cast<engine::ImageView&>(*layer(icon, order)).getTextureName();
        file = file.substr(file.rfind('/') + 1);
        return file.substr(0, file.find('.'));
    }
    // What stands on a plate of the icon; nothing while that is hidden.
    static std::string number(Node* icon, int order) {
        Node* plate = layer(icon, order);
        // "" means a hidden plate only. A visible plate without a number gets words of its own, so
        // it can't pass for a hidden one.
        if (!plate->isVisible()) return "";
        for (const auto& child : plate->getChildren())
            if (auto* text = dynamic_cast<engine::Text*>(child.get()))
                return text->getString().empty() ? "an empty plate" : text->getString();
        return "no text";
    }
    void put(Node* icon) {
        icon->setPosition(500, 300);
        engine::Director::get().getScene()->addChild(icon);
    }
};

// Local z orders of the layers. WidgetBagItemIcon is read by the same ones: level at 3, count at
// 4, stars at 6.
constexpr int kPicture = 1, kLevel = 3, kCount = 4, kBorder = 5, kMarks = 6;

}  // namespace

TEST_F(IconTest, APlaceMayBeAPoint) {
    const GoodsItem pie{GoodsType::Item, kPie, 1};
    auto* holder = engine::Panel::create();
    put(holder);
    const Form place(holder);
    holder->setName("place");
    // A place of size 0 is a point: the icon keeps its full scale and stands at the origin. In a
    // place of 36 it is halved, from 72, and stands in the middle at 18, 18.
    for (float size : {0, 36}) {
        holder->setContentSize({size, size});
        WidgetItemIconEx* icon = showIcon(holder, pie);
        fillPlace(icon);
        EXPECT_EQ(icon->getPosition(), engine::Vec2(size / 2, size / 2));
        EXPECT_EQ(icon->getScale(), size > 0 ? 0.5f : 1);
        // Unlike showIcon, this leaves the icon at the origin whatever the size of the place.
        EXPECT_EQ(showIconAt(holder, pie)->getPosition(), engine::Vec2());
        // A picture is the ground of a panel, but stands alone at a point.
        place.setImage("place", "ql_resource/image/item/pie.png");
        const auto& child = dynamic_cast<engine::ImageView&>(*holder->getAddedChildren().at(0));
        // Must be true at size 0 and false at 36, where the first added child shows something
        // other than the picture.
        EXPECT_EQ(child.getTextureName() == "ql_resource/image/item/pie.png", size == 0);
    }
}

TEST_F(IconTest, EveryKindHasItsLook) {
    // The border of gold rises with the amount: the steps seen here lie at 10000, 100000 and
    // 500000. From 100000 on the count is given in units of ten thousand, so 500000 reads "50w",
    // while 10000 is still written out.
    struct {
        GoodsItem goods;
        std::string picture, border, count, level;
    } cases[] = {
        {{GoodsType::Gold, -1, 9999}, "tubiao_jinbi", "frame_lv_72", "9999", ""},
        {{GoodsType::Gold, -1, 10000}, "tubiao_jinbi", "frame_lan_72", "10000", ""},
        {{GoodsType::Gold, -1, 100000}, "tubiao_jinbi", "frame_zi_72", "10w", ""},
        {{GoodsType::Gold, -1, 500000}, "tubiao_jinbi", "frame_cheng_72", "50w", ""},
        {{GoodsType::GoldIngot, -1, 70}, "tubiao_zuanshi", "frame_zi_72", "70", ""},
        {{GoodsType::HeroExp, -1, -5}, "tubiao_exp", "frame_zi_72", "0", ""},
        {{GoodsType::Hero, kPim, 1}, "pim", "frame_zi_72", "", ""},
        {{GoodsType::Item, kPie, 5}, "pie", "frame_lan_72", "5", ""},
        {{GoodsType::Item, kPie, -1}, "pie", "frame_lan_72", "3", ""},
        {{GoodsType::Equip, kCoat, 1}, "pilot-coat", "frame_cheng_72", "", ""},
        {{GoodsType::Spar, kKeel, 2}, "keel-green", "frame_lv_72", "2", ""},
        {{GoodsType::Monster, kUrchin, -1}, "pim", "frame_bai_72", "", "7"},
        {{GoodsType::BossScore, -1, 5}, "tubiao_weizhi_78", "frame_zi_72", "", ""},
        {{GoodsType::Item, 999, 5}, "tubiao_weizhi_78", "frame_zi_72", "", ""},
        {{-1, -1, -1}, "tubiao_weizhi_78", "frame_zi_72", "", ""},
    };
    // Amounts below zero differ by kind: -5 of experience shows "0", but -1 of an item shows how
    // many the player owns, here 3. Goods that don't exist get a placeholder picture and no count.
    for (const auto& [goods, pictureName, border, count, level] : cases) {
        // All cases run through the same checks, so a failure has to say which goods it was.
        SCOPED_TRACE(testing::Message()
                     << goods.m_nType << "|" << goods.m_llValue << "|" << goods.m_llAmount);
        auto* icon = WidgetItemIconEx::create(0, 2, 0);
        icon->setItemContent(goods);
        EXPECT_EQ(picture(icon, kPicture), pictureName);
        EXPECT_EQ(picture(icon, kBorder), border);
        EXPECT_EQ(number(icon, kCount), count);
        EXPECT_EQ(number(icon, kLevel), level);
        // Every picture is brought to 62 by 62, whatever its own size.
        EXPECT_EQ(layer(icon, kPicture)->getContentSize(), engine::Size(62, 62));

        // The second argument decides about the numbers: with 0 both plates stay hidden, even the
        // monster's level.
        auto* silent = WidgetItemIconEx::create(0, 0, 0);
        silent->setItemContent(goods);
        EXPECT_EQ(number(silent, kCount) + number(silent, kLevel), "");
    }
    std::string said;
    engine::setLogSink([&said](const std::string& line) { said = line; });
    WidgetItemIconEx::create(0, 2, 0)->setItemContent(999, GoodsType::Item, 5, -1);
    // The sink holds a reference to the local string, so it has to go before the test ends.
    engine::setLogSink({});
    EXPECT_EQ(said, "An icon is to show something that does not exist: item 999");
}

TEST_F(IconTest, TellsHowManyAreNeeded) {
    const ItemData* pie = items().GetItemById(kPie);
    // With 1 as second argument the count reads "owned/needed".
    auto* icon = WidgetItemIconEx::create(1, 1, 0);
    // Looked up anew at each call, so it gives the colour the number has at that moment.
    auto color = [&] { return layer(icon, kCount)->getChildren().back()->getColor(); };
    icon->setItemContent(pie, 5);
    // Turns the number red when the player owns fewer than needed, as 3 of 5.
    icon->checkItemAmoutEnough();
    EXPECT_EQ(number(icon, kCount), "3/5");
    EXPECT_EQ(color(), engine::Color3B(255, 0, 0));
    own(kPie, 5);
    // The same icon is used again, so the red has to disappear once 5 of 5 are there.
    icon->setItemContent(pie, 5);
    icon->checkItemAmoutEnough();
    EXPECT_EQ(number(icon, kCount), "5/5");
    EXPECT_EQ(color(), engine::Color3B());
    // A need below zero is shown as 0, while the owned amount stays.
    icon->setItemContent(pie, -2);
    EXPECT_EQ(number(icon, kCount), "5/0");
}

TEST_F(IconTest, RefinedEquipmentHasMarks) {
    EquipItem equip;
    equip.m_pTemplate = TDataManager<EquipData>::m_pMySelf->GetDataByID(kCoat);
    equip.m_nLevel = 12;
    // Marks run from 1 to 5 and begin again: 5 gives five, 6 gives one, 15 five, 16 one. By that
    // count 99 would give four, but five are expected, so very high levels end at a full row.
    for (auto [refineLevel, marks] : {std::pair(0, 0), {1, 1}, {5, 5}, {6, 1}, {15, 5}, {16, 1}, {99, 5}}) {
        equip.m_nRefineLevel = refineLevel;
        auto* icon = WidgetItemIconEx::create(2, 2, 0);
        icon->setItemContent(&equip);
        EXPECT_EQ(layer(icon, kMarks)->getChildrenCount(), size_t(marks)) << refineLevel;
        EXPECT_EQ(number(icon, kLevel), "12");
    }
}

TEST_F(IconTest, ATouchExplainsIt) {
    LinkToSystem links;
    // Static, because the handlers below capture nothing and can only reach it that way. It
    // outlives the test and is therefore cleared first.
    static std::vector<std::string> heard;
    heard.clear();
    for (int id : {EventId::kShowItemTip, EventId::kShowItemSources})
        events.RegisterEventHandler(id, [](int id, const std::string&, EventParams& params) {
            std::string line = std::to_string(id);
            for (const std::string& text : params)
                line += " " + text;
            heard.push_back(line);
        });
    // Builds an icon, applies the change, taps it and takes it away again, so that the next one at
    // the same spot lies alone under the finger.
    auto touch = [this](int info, const std::function<void(WidgetItemIconEx*)>& change) {
        auto* icon = WidgetItemIconEx::create(1, 2, info);
        icon->setItemContent({GoodsType::Item, kPie, 1});
        icon->setTouchEnabled(true);
        change(icon);
        put(icon);
        player.tap(icon->getPosition());
        icon->removeFromParent();
    };
    auto asItIs = [](WidgetItemIconEx*) {};
    touch(WidgetItemIconEx::OpensTip, asItIs);
    touch(WidgetItemIconEx::OpensSources, asItIs);
    touch(WidgetItemIconEx::OpensSources, [](auto* icon) { icon->setIsLinkNotBack(true); });
    touch(WidgetItemIconEx::OpensSources, [](auto* icon) { icon->setIsAllowLink(false); });
    touch(WidgetItemIconEx::NoInfo, asItIs);
    // A callback of its own takes the place of the tip: "own" is heard and no second 294.
    touch(WidgetItemIconEx::OpensTip,
          [](auto* icon) { icon->setClickCallBack([] { heard.push_back("own"); }); });
    // 294 is the tip, with kind 6 and id 12 of the pie. 286 opens the sources, and its parameter
    // tells the variants apart: 0 as it is, 2 after setIsLinkNotBack(true), 1 when links are not
    // allowed. NoInfo adds nothing.
    EXPECT_THAT(heard, ElementsAre("294 6 12", "286 0", "286 2", "286 1", "own"));
    int kind = 0, id = 0, count = 0;
    links.getLinkItemData(kind, id, count);
    // The pie's kind and id are now held by LinkToSystem.
    EXPECT_THAT((std::vector{kind, id, count}), ElementsAre(6, kPie, 99123456));
}

TEST_F(IconTest, PlainIconsCarryCountsAndStars) {
    // The count is what the player owns, 3 from the fixture.
    auto* bag = WidgetBagItemIcon::create(items().GetItemById(kPie), 0);
    EXPECT_EQ(number(bag, 4), "3");
    bag->setAmountVisible(false);
    EXPECT_EQ(number(bag, 4), "");

    PB_Hero record;
    record.set_herotemplateid(kPim);
    HeroData hero(record);
    hero.SetProperty(HeroProperty::Level, 35);
    hero.SetProperty(HeroProperty::StarLevel, 4);
    bag = WidgetBagItemIcon::create(&hero, 1);
    EXPECT_EQ(number(bag, 3), "35");
    // One child for each star of the hero.
    EXPECT_EQ(layer(bag, 6)->getChildrenCount(), 4u);

    // The anchor follows the amount and not the length of the text: "999" is centred at 0.5, while
    // "1000" and also "15w", from 150000, are anchored at 1.
    struct {
        GoodsItem goods;
        std::string count, name;
        float anchor;
    } cases[] = {{{GoodsType::Item, kPie, 999}, "999", "Pie", 0.5f},
                 {{GoodsType::Item, kPie, 1000}, "1000", "Pie", 1},
                 {{GoodsType::Gold, -1, 150000}, "15w", "Gold", 1},
                 {{GoodsType::ExpeditionCoin, -1, 1}, "1", " ", 0.5f}};
    for (const auto& [goods, count, name, anchor] : cases) {
        auto* icon = WidgetItemIconExCount::create(goods, 0, true, true);
        // A text may be a child of the icon or the first child of one of its layers, so both are
        // looked at. The null for a layer without children is harmless, as dynamic_cast passes it
        // on as null. The count is found before the name.
        std::vector<engine::Text*> texts;
        for (const auto& child : icon->getChildren())
            for (Node* node :
                 {child.get(), child->getChildrenCount() ? child->getChildren()[0].get() : nullptr})
                if (auto* text = dynamic_cast<engine::Text*>(node)) texts.push_back(text);
        ASSERT_EQ(texts.size(), 2u);
        EXPECT_EQ(texts[0]->getString(), count);
        EXPECT_EQ(texts[0]->getAnchorPoint().x, anchor);
        EXPECT_EQ(texts[1]->getString(), name);
        // A name beside the icon must not widen it, or rows of icons would shift.
        EXPECT_EQ(icon->getContentSize().width, 72);
    }
}

TEST_F(IconTest, FillPlacesAndRows) {
    std::vector<GoodsItem> goods = {{GoodsType::Item, kPie, 1}, {GoodsType::Gold, -1, 5}};
    auto* window = engine::Panel::create();
    for (int i = 0; i < 3; ++i) {
        auto* place = engine::Panel::create();
        place->setName("place_" + std::to_string(i));
        place->setContentSize({100, 80});
        window->addChild(place);
    }
    Form form(window);
    showIcons(form, "place_", goods);
    // Filling the places a second time must replace the icons: each place still has one child.
    showIcons(form, "place_", goods);
    EXPECT_EQ(form.find("place_0")->getChildrenCount(), 1u);
    EXPECT_EQ(form.find("place_0")->getChildren()[0]->getPosition(), engine::Vec2(50, 40));
    EXPECT_TRUE(form.find("place_1")->isVisible());
    // Two goods for three places: the one left over is hidden.
    EXPECT_FALSE(form.find("place_2")->isVisible());

    std::vector<float> columns;
    // Two icons 30 apart are centred in a place 100 wide: 50 - 15 and 50 + 15.
    for (WidgetItemIconEx* icon : showIconRow(form.find("place_2"), goods, 30))
        columns.push_back(icon->getPositionX());
    EXPECT_THAT(columns, ElementsAre(35, 65));
}

TEST_F(IconTest, CorpsBadgesTakeTheShapeOfAMask) {
    const std::string face = "ql_resource/image/corps/1.png", mask = "ql_resource/image/item/pie.png";
    engine::Sprite* badge = BlendSprite(face, mask);
    ASSERT_TRUE(badge);
    // The badge takes its size from the mask and not from the face; without a mask file there is
    // no badge at all.
    EXPECT_EQ(badge->getContentSize(), engine::Sprite::create(mask)->getContentSize());
    EXPECT_FALSE(BlendSprite(face, "nothing.png"));

    auto* place = engine::Panel::create();
    place->setContentSize({100, 80});
    getItemIcon(place, GoodsType::Item, kPie, 5, 0.5f);
    ASSERT_EQ(place->getChildrenCount(), 1u);
    // The middle of a place of 100 by 80.
    EXPECT_EQ(place->getChildren()[0]->getPosition(), engine::Vec2(50, 40));
    getHeroIcon(place, 99, 1, 1);  // no such role
    EXPECT_EQ(place->getChildrenCount(), 1u);
}
