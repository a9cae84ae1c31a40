#pragma once

#include "engine/Button.h"
#include "ui/IWindow.h"

// Six pieces of a quality are melted into one of the next: for gold with luck, or for diamonds. The player
// first chooses what it is to become, then what goes into the pot.
class EquipFuseWindow : public IWindow {
public:
    EquipFuseWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    int quality() const { return m_kind - 1; }  // of what goes in
    void showKinds();
    void chooseKind(int kind);
    void showRedDots() const;
    void showCosts() const;
    void showBag();
    void back();

    void tapPiece(int index);
    void takeOut(int place);
    void fillUp();
    void showPot() const;
    void empty();

    void fuse(int currency) const;
    void showSuccess();
    void showFailure();
    void endFusing(int effect, int resultEvent);

    int m_kind = 0;  // 2 to 7: the quality that comes out. 0 while he chooses it
    std::vector<int64_t> m_bag;
    std::vector<engine::Button*> m_pieces;  // of these
    std::vector<int64_t> m_pot;             // in the order in which they were chosen
};
