#pragma once

#include "ui/IWindow.h"
#include "ui/Tabs.h"

// The settings: a page about the player, from which he changes his name, redeems gift codes and logs out, and
// one with the switches for music, sounds and how battles are played.
class SystemConfigWindow : public IWindow {
public:
    SystemConfigWindow();

protected:
    void onLoad() override;
    void onTick() override;

private:
    void showPlayer();
    void showEnergyTime();
    void showSounds();
    void showBattleLayout(int layout);
    void chooseBattleLayout(int layout);

    Tabs m_pages;
};
