#pragma once

#include "ui/IWindow.h"
#include "ui/TemplateList.h"

// Over the entrance of tower defence: what waves bring, what ranks bring, or the rules.
class TowerDefenceMainPopWindow : public IWindow {
public:
    TowerDefenceMainPopWindow();

protected:
    void onLoad() override;

private:
    void showPage(int page);
    void showWaveRewards();
    void showRankRewards();

    TemplateList m_waves;
    TemplateList m_ranks;
};
