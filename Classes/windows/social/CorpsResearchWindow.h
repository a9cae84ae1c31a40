#pragma once

#include "ui/IWindow.h"

// The corps' workshop: what the shop and the gold mine are worth at their level and at the next one, and the
// way to give to them.
class CorpsResearchWindow : public IWindow {
public:
    CorpsResearchWindow();

protected:
    void onLoad() override;

private:
    void updateBoard();
};
