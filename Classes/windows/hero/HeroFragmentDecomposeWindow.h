#pragma once

#include "ui/IWindow.h"
#include "windows/hero/FragmentPicker.h"

// Fragments of heroes whom the player doesn't want are melted into coins for the heroes' shop.
class HeroFragmentDecomposeWindow : public IWindow {
public:
    HeroFragmentDecomposeWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void show();
    void showBagSums();
    void showPurse();
    void showChosen();
    void chooseAll();
    void convert();
    void showConversion();
    void onAdd(bool isHeld);
    void showEffectBehind(int effect);

    FragmentPicker m_fragments;
    bool m_isConverting = false;  // the bag stays as it is until the show is over
    bool m_isFlashing = false;    // while he holds an item, not more often than twice a second
    bool m_isFurnaceLit = false;
};
