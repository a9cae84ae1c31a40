#pragma once

#include "windows/hero/EquipWindow/EquipPage.h"

// The page of the equipment window where a worn piece, at the left, takes over what another one has grown to.
// The player looks for that one in a pop-up of its own. The pair stands in EquipItemManager: it may also come
// from there, when a new piece has just replaced a better one.
class EquipInheritPage : public EquipPage {
public:
    explicit EquipInheritPage(EquipWindow& window) : EquipPage(window, "Image_inherit") {}

    void show() override;  // with the selected piece, and nobody to inherit from yet
    void showPair() const;
    void showInheriting();

protected:
    void onLoad() override;

private:
    void showCost() const;
    void inherit() const;
};
