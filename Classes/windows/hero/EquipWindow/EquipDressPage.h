#pragma once

#include "windows/hero/EquipBag.h"
#include "windows/hero/EquipWindow/EquipPage.h"

// The first page of the equipment window: all pieces that nobody wears, and a panel about the one that the
// player has touched, in the bag or on the hero, where he puts it on or takes it off.
class EquipDressPage : public EquipPage {
public:
    explicit EquipDressPage(EquipWindow& window) : EquipPage(window, "Image_dresslayer") {}

    void show() override;
    void onHeroSelected() override;
    void onPieceSelected() override;
    void onClose() override { m_bag.unload(); }
    void closeDetail() const { m_bag.closeDetail(); }

    void wearAll() const;
    void takeAllOff() const;

protected:
    void onLoad() override;

private:
    void showBetterOnes() const;

    EquipBag m_bag;
};
