#pragma once

#include "ui/GrowingList.h"
#include "ui/IWindow.h"
#include "windows/shop/DrawShow.h"

struct RewardBoxStruct;

// The lottery of some days: draws bring points, points open boxes, and the best are ranked. What a draw
// brings is shown over the rest of the window.
class LimitLotteryWindow : public IWindow {
public:
    LimitLotteryWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void showPanel();
    void showPrices();
    void showPrizeHero();
    void showBoxes();
    void showBox(const Form& box, const RewardBoxStruct& reward);
    float progressEnd(const std::vector<float>& boxes) const;
    void openBox(int index);
    void showRanking();
    void showPlayer();

    void draw(bool isTen);
    void showResult();
    void showMenu();

    TemplateList m_rankRewards;
    GrowingList m_ranking;
    DrawShow m_show;
};
