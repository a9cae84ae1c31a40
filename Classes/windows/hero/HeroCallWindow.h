#pragma once

#include "ui/IWindow.h"

struct HeroItemData;

// Somebody has joined the player, or would have if he weren't there already: then he leaves his fragments.
// Several heroes present themselves one after the other, and what else was won is shown at the end.
class HeroCallWindow : public IWindow {
public:
    HeroCallWindow();

protected:
    void onLoad() override;

private:
    void show(int64_t hero, bool isFragments);
    void showFragments(const HeroItemData& hero);
    void leave();
    void goOn();

    int64_t m_hero = -1;     // the hero's own id, or a template
    int m_newTemplate = -1;  // of one whose friends are still to hear of him
};
