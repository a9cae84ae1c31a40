#pragma once

#include <vector>

#include "windows/hero/EquipWindow/EquipPage.h"

struct EquipForgeLevelUp;

// The page of the equipment window where material and gold lift the level that a piece can reach. After the
// reply the material flies into the piece, one after the other.
class EquipForgePage : public EquipGrowthPage {
public:
    explicit EquipForgePage(EquipWindow& window) : EquipGrowthPage(window, "Image_duanzhao", "duanzao") {}

    void showForging();
    void onClose() override { m_materials.clear(); }

protected:
    void onLoad() override;
    void showPiece(const EquipItem& equip) override;

private:
    const EquipForgeLevelUp* nextStep() const;  // null when the table knows none
    engine::Widget* materialButton(int place) const;
    void showMaterials(bool canGrow);
    void forge() const;
    void finishForging();

    std::vector<WidgetItemIconEx*> m_materials;
};
