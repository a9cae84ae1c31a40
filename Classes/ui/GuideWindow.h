#pragma once

#include <set>

#include "ui/GuideTable.h"
#include "ui/IWindow.h"

class GuideMask;
namespace engine {
class Text;
}

// Runs one tutorial at a time and draws its steps over all other windows: a dark screen with a hole over the
// widget to touch, somebody who explains, and a finger that points. Touches inside the hole go on to the
// widget; whatever it does calls GuideSystem::Next(). Use the GuideSystem, which forwards to this window.
class GuideWindow : public IWindow {
public:
    GuideWindow();

    bool Guide_Start(int type);
    void Guide_Next(const char* who = __builtin_FILE());
    void Guide_Finish();
    void Guide_Stop();
    bool Guide_IsGuiding() const { return m_nGuideType != -1; }
    int Guide_GetCurrentGuidingType() const { return m_nGuideType; }
    int Guide_GetCurrentGuidingStep() const { return m_nGuideStep; }

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

    // Of the layer that keeps touches away from the windows.
    virtual bool touchBegan(const engine::Touch& touch);  // false: the touch goes on to them
    virtual void touchEnd(const engine::Touch& touch);

private:
    void Guide_OnGuideFinish(int type);
    void OnShowWindowEventHandler();
    void OnUpdateWindowEventHandler();
    void On_GuideWindow_JumpOver_Event_Handler();
    void OnSkipButtonClick();
    const Guide* guide() const;
    bool isLead() const;  // the player's hero is the man

    void showPicture();
    void showSpeaker();
    void showGirl();
    void showPointer();
    void addPointer(int effect);
    void showDialogue();
    void endTyping();

    // The widget that the step names may move, scroll and come later: the hole, the finger and the button
    // stay at it. The highlight has no area while it isn't there.
    engine::Node* findWidget() const;
    engine::Rect findHighlight() const;
    void follow();

    int m_nGuideType = -1;
    int m_nGuideStep = -1;
    const GuideStep* m_step = nullptr;
    std::set<int> m_missingGuides;  // each is named once

    bool m_isTyping = false;
    size_t m_typed = 0;  // bytes
    int m_typingTicks = 0;
    int m_skipTicks = 0;
    int m_stepTicks = 0;
    engine::Rect m_highlight;

    // While the window is loaded
    GuideMask* m_mask = nullptr;
    engine::Node* m_pictures = nullptr;  // of this step
    engine::Sprite* m_picture = nullptr;
    engine::Node* m_pointer = nullptr;
    engine::Text* m_dialogue = nullptr;
    engine::Widget* m_skip = nullptr;
};
