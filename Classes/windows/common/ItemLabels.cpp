#include "windows/common/ItemLabels.h"

#include "ui/FitText.h"

void showOwned(const Form& panel, int64_t amount) {
    panel.setText("Label_bag_count_1", static_cast<long long>(amount));
    placeBehind(panel.find("Label_bag_count_0"), panel.find("Label_bag_count_1"));
    placeBehind(panel.find("Label_bag_count_1"), panel.find("Label_bag_count_2"));
}

WidgetBagItemIcon* showItemIcon(engine::Widget* place, const ItemData* item) {
    place->removeAllChildren();
    auto* icon = WidgetBagItemIcon::create(item, WidgetItemIcon::Medium);
    icon->setAmountVisible(false);
    icon->setPosition(place->getContentSize().width / 2, place->getContentSize().height / 2);
    place->addChild(icon);
    return icon;
}
