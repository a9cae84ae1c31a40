/*
 * Declares the implementation of Screen that is made of real windows; code below the user
 * interface calls it through the base class and needs no window headers.
 */
#pragma once

#include "state/Screen.h"

// What the floors below the windows ask of them.
class GameScreen : public Screen {
public:
    GameScreen();
    ~GameScreen() override;

    void ShowTip(const std::string& text) override;
    void ShowFightPowerTip(int64_t difference) override;
    void ShowRewards(const std::vector<GoodsItem>& rewards, std::function<void()> onClosed) override;
    void ShowGain(const std::vector<GoodsItem>& rewards, std::function<void()> onClosed) override;

    // Runs onYes on consent only; a refusal is not reported to the caller.
    void Ask(const std::string& question, std::function<void()> onYes) override;
    bool IsWindowVisible(const std::string& name) override;
    void HideAllWindow() override;

    void GuideNext(const char* who) override;
    void StartGuide(int guideType) override;
    void AssignUserGuideData(const std::vector<int>& passedGuides) override;
};
