#pragma once

#include "windows/hero/EquipWindow/EquipPage.h"

struct EquipRefiningData;

// The page of the equipment window where a piece is refined: for material and gold, with luck. A lucky gem
// helps the luck; another one keeps the piece from losing a level when it fails. The player ticks whether he
// wants to use them, and sees them only where they change something.
class EquipRefinePage : public EquipGrowthPage {
public:
    explicit EquipRefinePage(EquipWindow& window) : EquipGrowthPage(window, "Image_refining", "refining") {}

    void showRefining();

protected:
    void onLoad() override;
    void showPiece(const EquipItem& equip) override;

private:
    const EquipRefiningData* nextStep() const;  // null when the table knows none
    void showChances();
    void showGem(const char* place, int itemId, bool isWanted) const;
    void refine() const;

    bool m_luckyGemHelps = false;
    bool m_saveGemHelps = false;
};
