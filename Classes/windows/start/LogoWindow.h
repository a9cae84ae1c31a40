#pragma once

#include "ui/IWindow.h"
#include "ui/PictureList.h"

// The first thing on the screen: the maker's logo, and the game's over it.
class LogoWindow : public IWindow {
public:
    LogoWindow();

    static void addPictures(PictureList& list);  // what it will show

private:
    void fillScreenWith(const char* picture);
};
