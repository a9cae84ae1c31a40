#pragma once

#include "ui/IWindow.h"

struct _LOTTERY_DATA_;

// Draws for heroes: a card for each kind of draw, for gold, for diamonds, and for the activity of some days.
// A touch turns a card to the buttons on its back. LotteryResultWindow shows what a draw brings.
class LotteryWindow : public IWindow {
public:
    LotteryWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    static constexpr int kCards = 3;
    Form card(int type) const;

    void refresh();
    void showCard(const _LOTTERY_DATA_& draw);
    void showHotHeroes(const _LOTTERY_DATA_& draw);
    void placeCards();
    void showTimes(const _LOTTERY_DATA_& draw);
    void flip(int type);

    void drawOnce(int type);
    void drawMany(int type);

    void showDiamondPreview();
    void showActivityPreview();
    void leave();

    bool m_isFlipped[kCards] = {};  // shows its back
};
