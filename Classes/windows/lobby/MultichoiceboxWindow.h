#pragma once

#include "ui/IWindow.h"
#include "windows/common/CountButtons.h"

// A box out of which the player takes one of two to four things. Who has several boxes opens as many as he
// wants at once, and gets the same out of each.
class MultichoiceboxWindow : public IWindow {
public:
    MultichoiceboxWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void showBox(int itemId, int owned);
    void addChoices();
    void showCounter();
    void select(int choice);
    void setCount(int count);
    void open();

    int m_itemId = 0;
    int m_owned = 0;
    int m_selected = -1;
    int m_count = 1;
    CountButtons m_countButtons;
    std::vector<engine::Weak<engine::Widget>> m_choices;
};
