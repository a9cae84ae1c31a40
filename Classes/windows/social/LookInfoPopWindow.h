#pragma once

#include "ui/IWindow.h"

// Somebody from a list of players, and what one can do about him: look at his heroes, or write to him. Who
// opens it puts him into LocalPlayerDataManager first.
class LookInfoPopWindow : public IWindow {
public:
    LookInfoPopWindow();

protected:
    void onLoad() override;

private:
    void updateInfo();
};
