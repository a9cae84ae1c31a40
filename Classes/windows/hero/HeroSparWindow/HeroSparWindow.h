#pragma once

#include "ui/IWindow.h"
#include "ui/Tabs.h"
#include "windows/hero/HeroSparWindow/SparCompoundPage.h"
#include "windows/hero/HeroSparWindow/SparDecomposePage.h"
#include "windows/hero/HeroSparWindow/SparWearPage.h"

// The player's spars: those that nobody wears at the right, and three tabs for what can be done with them.
// Heroes wear them, six melt into a better one, and others are taken apart.
class HeroSparWindow : public IWindow {
public:
    HeroSparWindow();
    void OnEventHandler(int id, EventParams& params) override;

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    enum Tab { Wear, Compound, Decompose };

    void open(const Params& params);
    void reopen();
    void leave();
    void showTab(int tab);
    void showSpars();  // in the grid, with the marks of the tab
    void sortSpars() const;
    void tapSpar(int index);

    Tabs m_tabs;
    SparGrid m_grid;
    SelectionLight m_light;
    SparWearPage m_wear;
    SparCompoundPage m_compound;
    SparDecomposePage m_decompose;
    int m_tab = Wear;
    // Notes of the events of a frame: each is acted on once.
    bool m_hasHeard = false;
    bool m_hasTakenOff = false;
};
