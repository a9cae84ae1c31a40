#pragma once

#include <vector>

#include "ui/IWindow.h"

// The corps' gold mine. A member digs some times a day for free and some more for diamonds; every dig adds to
// the day's heap, a lucky one doubles it. Who takes the heap home has finished for the day.
class CorpsGoldmineWindow : public IWindow {
public:
    CorpsGoldmineWindow();

protected:
    void onLoad() override;

private:
    void initBoard();
    void updateBoard();
    void showButtons();
    void showPrizes();
    void onCollected();
    void ShowGoldEffect();
    void playAnimation();
    void AnimationCallback();
    void updateTotalAnimal(int64_t to);
    void showGain(int64_t gain, float left);

    engine::Weak<engine::Node> m_idle;  // the mine while nobody digs
    std::vector<engine::Weak<engine::Node>> m_piles;
    int64_t m_shownTotal = 0;
    bool m_isDigging = false;
};
