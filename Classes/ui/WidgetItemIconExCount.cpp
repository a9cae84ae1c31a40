/*
 * Puts a plain icon, a plate with a count and a title together in one node. init makes the parts
 * and then calls setItemContent, which fills the icon, writes the count and looks up the title.
 * The count goes through showCount, which places the text by the size of the number.
 */
#include "ui/WidgetItemIconExCount.h"

#include "state/Goods.h"
#include "ui/Texts.h"

using namespace engine;

static const char* const kFont = "ql_resource/ui/font/GameRound.ttf";

bool WidgetItemIconExCount::init(int id, int kind, int count, int style, bool titleVisible,
                                 bool countVisible) {
    // Starts without content. The real content follows at the end of init, because setItemContent
    // also writes to the count and the title, which must exist by then.
    m_icon = WidgetItemIcon::create(-1, -1, style);
    addChild(m_icon);
    m_plate = Sprite::create();
    m_plate->setTexture(style == 0 ? "ql_resource/image/widgeticon/diban_num_72.png"
                                   : "ql_resource/image/widgeticon/diban_num_90.png");
    m_plate->setPosition(-3, 3);
    m_plate->setVisible(countVisible);
    addChild(m_plate);
    m_count = Text::create("", kFont, 18);
    m_plate->addChild(m_count);
    m_title = Text::create("", kFont, 24);
    m_title->setAnchorPoint({0.5f, 1});
    m_title->setPosition(0, -m_icon->getContentSize().height / 2 - 8);
    m_title->setVisible(titleVisible);
    addChild(m_title);
    setItemContent(id, kind, count);
    return true;
}

void WidgetItemIconExCount::setItemContent(int id, int kind, int count) {
    m_icon->setItemContent(id, kind);
    showCount(count, kind == GoodsType::Gold ? getFormatGold(count, 0) : std::to_string(count));
    // Neither has a picture here, and a name alone says little.
    bool isNameless = kind == GoodsType::ExpeditionCoin || kind == GoodsType::Energy;
    // A boss score leaves the title as it is, so a title set earlier stays.
    if (kind != GoodsType::BossScore) setTitle(isNameless ? " " : PublicFunc_Poj::getItemName(kind, id));
}

void WidgetItemIconExCount::setItemContent(const GoodsItem& goods) {
    setItemContent(int(goods.m_llValue), goods.m_nType, int(goods.m_llAmount));
}

void WidgetItemIconExCount::setItemContent(const std::string& picture, int quality, const std::string& title,
                                           int count) {
    m_icon->setItemContent(picture, quality);
    setTitle(title);
    setCount(count);
}

void WidgetItemIconExCount::setCount(int count) {
    showCount(count, std::to_string(count));
}

void WidgetItemIconExCount::showCount(int count, const std::string& text) {
    bool isLong = count > 999;
    m_count->setString(text);
    // Up to 999 the number is centred 24 from the right edge of the plate. From 1000 on it ends 10
    // from that edge and grows to the left.
    m_count->setAnchorPoint({isLong ? 1 : 0.5f, 0.5f});
    m_count->setPosition(m_plate->getContentSize().width - (isLong ? 10.0f : 24.0f), 17);
}

void WidgetItemIconExCount::setTitleColor(int rgb) {
    // Takes the colour apart by bytes: 0xff8000 becomes 255, 128, 0.
    setTitleColor(Color3B(uint8_t(rgb >> 16), uint8_t(rgb >> 8), uint8_t(rgb)));
}

Size WidgetItemIconExCount::getContentSize() const {
    // Before init has made the icon, the size is a default one.
    return m_icon ? m_icon->getContentSize() : Size();
}
