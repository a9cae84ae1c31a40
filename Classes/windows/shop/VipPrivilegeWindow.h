#pragma once

#include "engine/PageView.h"
#include "ui/IWindow.h"

// What VIP levels bring: a page for each, with its gift, which can be bought once. Pages are made when the
// player comes near them.
class VipPrivilegeWindow : public IWindow {
public:
    VipPrivilegeWindow();

protected:
    void onLoad() override;
    void onClose() override;

private:
    void open(int level);
    void showSpecials();

    int level() const;  // whose page is in view
    void addPage(int level, bool inFront = false);
    void onPageTurned();
    void turn(int step);
    // Arrows lead to the neighbours. Their dots tell of gifts that he can buy, there or anywhere behind.
    void showArrows(bool isNextOnly);

    void showGift(int level);
    void buyGift();

    engine::PageView* m_pages = nullptr;
    engine::Ref<engine::Widget> m_page;  // the template
    int m_first = 0;                     // the level of the first page

    std::vector<engine::Color3B> m_specialColors;  // of the privileges' words, as the layout has them
};
