#pragma once

#include "ui/IWindow.h"
#include "windows/hero/FragmentPicker.h"

// Enough fragments of whomever make somebody new: the player chooses a quality, then which of his fragments
// go into it. He sees who has come, or, if that one was there already, what he has become.
class HeroCompoundWindow : public IWindow {
public:
    HeroCompoundWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void choose(int quality);
    void goBack();
    void showBag();
    void showProgress();
    void showReminders();
    void compound();
    void showResult(int templateId, bool isItems);
    void clearResult();
    std::string qualityPanel() const;

    int m_quality = -1;  // -1 before he has chosen
    int m_needed = 0;
    int m_gold = 0;
    FragmentPicker m_fragments;
};
