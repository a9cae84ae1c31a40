#pragma once

#include "ui/IWindow.h"
#include "windows/common/CountButtons.h"

// Sells an item that gives a hero experience, up to a hundred at once.
class BuyExpItemWindow : public IWindow {
public:
    BuyExpItemWindow();

protected:
    void onLoad() override;
    void onTick() override;

private:
    void show(int itemId);
    void setCount(int count);
    int affordable() const;
    void buy();

    int m_itemId = -1;
    int m_price = 0;  // of one
    int m_count = 1;
    CountButtons m_countButtons;
};
