#pragma once

#include "windows/hero/EquipWindow/EquipPage.h"

// The page of the equipment window where gold makes a piece stronger: by a level, by several at once, or all
// pieces of the hero. No piece is further than the player himself.
class EquipRaisePage : public EquipGrowthPage {
public:
    explicit EquipRaisePage(EquipWindow& window)
        : EquipGrowthPage(window, "Image_qianghualayer", "qianghua") {}

    void show() override;
    void raiseAll() const;
    void flashRaised() const;

protected:
    void onLoad() override;
    void showPiece(const EquipItem& equip) override;

private:
    void raise(bool asFarAsPossible) const;
};
