#pragma once

#include "ui/IWindow.h"

// Lies over a fight against others: the time that is left, and in the arena both players' names.
class ArenaSceneWindow : public IWindow {
public:
    ArenaSceneWindow();

protected:
    void onLoad() override;
    void onTick() override;
    void onClose() override;

private:
    void logicTick();
    void updateVsTile();

    bool m_isStopped = false;
};
