#pragma once

#include "state/RivalHeroes.h"
#include "ui/IWindow.h"

// The rival's line-up against the player's, before a fight in the arena. It stays on the screen until
// everybody has taken his place on the battlefield behind it; then it opens like a curtain.
class ArenaVsWindow : public IWindow {
public:
    ArenaVsWindow();

protected:
    void onLoad() override;

private:
    void showSide(const char* panel, const std::string& name, int64_t power,
                  const std::vector<HeroView>& heroes);
    void enterAction();
    void vsLeaveAction();
    void raiseCurtain();
};
