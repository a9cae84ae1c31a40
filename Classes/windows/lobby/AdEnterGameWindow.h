#pragma once

#include "ui/IWindow.h"

// The server's adverts, one after the other, when the player enters the game. He can send them away for the
// rest of the day.
class AdEnterGameWindow : public IWindow {
public:
    AdEnterGameWindow();

private:
    void onLoad() override;
    void onClose() override;
    void showNext();

    bool m_isIgnored = false;
};
