#pragma once

#include <initializer_list>
#include <vector>

#include "windows/hero/EquipWindow/EquipPage.h"
#include "windows/hero/EquippedHero.h"

// The selected hero among the six pieces that he wears, on all pages of the equipment window.
class EquipHeroPart : public EquipPage {
public:
    explicit EquipHeroPart(EquipWindow& window) : EquipPage(window, "Image_heropart") {}

    void showFigure();     // who he is
    void show() override;  // what changes with his equipment
    void showButtons() const;
    void showRedDots() const;
    // Over those of the pieces that he wears.
    void flashPieces(const std::vector<int64_t>& equipIds, std::initializer_list<int> effects) const;

    engine::Widget* slot(int type) const { return m_hero.slot(type); }  // 1 to 6

protected:
    void onLoad() override;

private:
    EquippedHero m_hero;
};
