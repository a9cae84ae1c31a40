#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"
#include "windows/hero/HeroGrid.h"

class HeroData;

// Heroes leave the player, and what he has spent on them comes back. He sees what it would be before he
// decides; the lead never leaves.
class HeroDecomposeWindow : public IWindow {
public:
    HeroDecomposeWindow();

protected:
    void onLoad() override;
    void onTick() override { m_heroes.tick(); }
    void onClose() override;

private:
    void open();
    void update();
    void select(int64_t heroId);
    void selectFirst();
    void showHero(const HeroData* hero);
    void showReturns();
    void askAndDecompose();

    HeroGrid m_heroes;
    TemplateList m_returns;
    int64_t m_hero = -1;
};
