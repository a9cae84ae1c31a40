#pragma once

#include "ui/IWindow.h"

// Everything that can be said about a hero in numbers: of one of the player's, of somebody else's, or of one
// whom nobody has yet. A panel explains the words.
class HeroPropWindow : public IWindow {
public:
    HeroPropWindow();

protected:
    void onLoad() override;
    void onClose() override { m_isExplained = false; }

private:
    void showHero(int64_t id);
    void showValue(int property, float value);
    void explain();

    bool m_isExplained = false;
};
