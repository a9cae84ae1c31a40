/*
 * Clones hidden template widgets and lines the copies up to the right of a caption, as its
 * children. Nothing here removes earlier copies, so filling the same caption twice lays a second
 * set over the first.
 */
#include "windows/lobby/MissionRewards.h"

#include "base/StringHelpers.h"
#include "state/Goods.h"
#include "ui/WidgetItemIconEx.h"

using namespace engine;

static const char* const kExperienceAmount = "Label_RewardIcon_Exp_Value";
static const char* const kItemAmount = "Label_RewardIcon_Item_Value";

MissionRewards::MissionRewards(const Form& window)
    : m_experience(window.find("Image_RewardIcon_Exp")), m_item(window.find("Image_RewardIcon_Item")) {
    m_experience->setVisible(false);
    m_item->setVisible(false);
}

void MissionRewards::show(Widget* caption, const std::vector<GoodsItem>& rewards, bool onlyIcons) const {
    // An object made by the default constructor has no templates and shows nothing.
    if (!m_experience || !m_item) return;
    const Size size = caption->getContentSize();
    float x = size.width + 5;
    for (const GoodsItem& reward : rewards) {
        const bool isExperience = reward.m_nType == GoodsType::Exp || reward.m_nType == GoodsType::HeroExp;
        const bool asItem = onlyIcons || !isExperience;
        const Form copy = asItem ? copyItem(reward) : copyExperience();
        // The label's name has to match the template that was cloned: with onlyIcons, experience
        // uses the item's label too.
        Widget* amount = copy.find(asItem ? kItemAmount : kExperienceAmount);
        copy.setText(amount->getName(), "X" + utility::to_string(reward.m_llAmount));

        Widget* widget = copy.widget();
        const float width = widget->getContentSize().width * widget->getScaleX();
        const float height = widget->getContentSize().height * widget->getScaleY();
        const Vec2 anchor = widget->getAnchorPoint();
        // Cancels out the anchor, so that the left edge lands on x and the middle on the caption's
        // middle line. At width 40 and anchor 0.5, the position is x + 20.
        widget->setPosition(x + width * anchor.x, size.height / 2 + height * (anchor.y - 0.5f));
        caption->addChild(widget);
        // The amount takes room of its own beside the widget. After a caption 100 wide, a copy of
        // 40 with an amount of 30 begins at 105 and the next at 185.
        x += width + amount->getContentSize().width + 10;
    }
}

Form MissionRewards::copyExperience() const {
    Widget* widget = m_experience->clone();
    widget->setVisible(true);
    return Form(widget);
}

Form MissionRewards::copyItem(const GoodsItem& reward) const {
    Widget* widget = m_item->clone();
    widget->setVisible(true);
    auto* icon = WidgetItemIconEx::create(WidgetItemIconEx::Small, WidgetItemIconEx::NoNumbers,
                                          WidgetItemIconEx::OpensTip);
    icon->setItemContent(reward);
    icon->setTouchEnabled(true);
    icon->setPosition(50, widget->getMiddle().y);
    widget->addChild(icon);
    return Form(widget);
}
