#pragma once

#include <functional>
#include <vector>

#include "ui/Form.h"

// What has opened for the player since he was in the lobby last, one after the other, and what comes next.
class LobbyNews : public Form {
public:
    // `end` runs after each show, also after one that had nothing to tell.
    void load(engine::Widget* root, std::function<void()> end);
    void tick(bool isInView);  // nothing new appears behind another window

    void begin();
    void stop();

private:
    void showNext();
    void finish();
    void showWhatComes() const;

    std::function<void()> m_end;
    std::vector<int> m_functions;
    int m_next = -1;  // -1: none is shown
    float m_shown = 0;
    engine::Weak<engine::Node> m_light, m_icon;
};
