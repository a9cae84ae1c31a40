#pragma once

#include "ui/IWindow.h"

// The rules of a mode, a page for each: opened with the number of the page, closed by a tap beside it.
class HowToPlayWindow : public IWindow {
public:
    HowToPlayWindow();

protected:
    void onLoad() override;

private:
    void showPage(int page);
};
