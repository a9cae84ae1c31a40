#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "tables/GoodsItem.h"

// What the player's state and the handlers of replies want on the screen, beside message boxes
// (systems/MessageBox.h). The user interface implements it; where nothing does yet, the log says what would
// be seen.
class Screen {
public:
    static Screen& get();

    virtual void ShowTip(const std::string& text);       // floats by
    virtual void ShowFightPowerTip(int64_t difference);  // the player's power has changed
    virtual void ShowRewards(const std::vector<GoodsItem>& rewards, std::function<void()> onClosed = nullptr);
    // The same for what RewardShowDataManager has just been told of: new heroes present themselves first.
    virtual void ShowGain(const std::vector<GoodsItem>& rewards, std::function<void()> onClosed = nullptr);

    // A question that stands beside what the player does; its buttons are pictures for no and yes.
    virtual void Ask(const std::string& question, std::function<void()> onYes);

    virtual bool IsWindowVisible(const std::string& name);
    virtual void HideAllWindow();

    // The tutorial: goes on if it waits for what has just happened; begins one that the player hasn't passed.
    virtual void GuideNext(const char* who = __builtin_FILE());  // the caller, for the log
    virtual void StartGuide(int guideType);
    virtual void AssignUserGuideData(const std::vector<int>& passedSteps);

protected:
    Screen();  // the last one made is asked
    virtual ~Screen();
    Screen(const Screen&) = delete;
    Screen& operator=(const Screen&) = delete;

private:
    Screen* m_previous;
};
