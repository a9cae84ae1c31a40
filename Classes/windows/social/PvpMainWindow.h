#pragma once

#include "ui/IWindow.h"

// Where players fight each other: the way to the arena and to the hero league, with what can be won there.
class PvpMainWindow : public IWindow {
public:
    PvpMainWindow();

protected:
    void onLoad() override;

private:
    void showRewards(const Form& entry, int previewId);
};
