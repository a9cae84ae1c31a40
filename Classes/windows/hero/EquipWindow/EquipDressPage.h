#pragma once

#include <vector>

#include "windows/hero/EquipWindow/EquipPage.h"

// The first page of the equipment window: all pieces that nobody wears, and a panel about the one that the
// player has touched, in the bag or on the hero, where he puts it on or takes it off.
class EquipDressPage : public EquipPage {
public:
    explicit EquipDressPage(EquipWindow& window) : EquipPage(window, "Image_dresslayer") {}

    void show() override;
    void onHeroSelected() override;
    void onPieceSelected() override;
    void onClose() override;
    void closeDetail() const;

    void wearAll() const;
    void takeAllOff() const;

protected:
    void onLoad() override;

private:
    void showDetail() const;
    void showBetterOnes() const;  // marks on those that would improve the hero

    Form m_detail;
    engine::Vec2 m_besideBag;
    engine::Vec2 m_besideHero;
    engine::Size m_bagSize;
    std::vector<int64_t> m_bag;
    std::vector<WidgetItemIconEx*> m_icons;  // of these
};
