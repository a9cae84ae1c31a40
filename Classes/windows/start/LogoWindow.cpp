/*
 * Fills the whole screen with one of two pictures, chosen by the start events: two of them open
 * the window with a picture, one adds the game's picture while it is open, and one destroys it.
 */
#include "windows/start/LogoWindow.h"

#include "engine/Director.h"
#include "engine/Sprite.h"
#include "systems/events/StartEvents.h"

static const char* const kMaker = "resource/image/maker.png";
static const char* const kGame = "resource/image/logo.png";

LogoWindow::LogoWindow() : IWindow("LogoWindow") {
    handle({
        {EventId::kShowGameLogoAlone, Opens, [this] { fillScreenWith(kGame); }},
        {EventId::kShowLogo, Opens, [this] { fillScreenWith(kMaker); }},
        {EventId::kShowGameLogo, WhileOpen, [this] { fillScreenWith(kGame); }},
        {EventId::kCloseLogo, WhileOpen, [this] { Destroy(); }},
    });
}

void LogoWindow::addPictures(PictureList& list) {
    list.addPicture(kGame);
}

void LogoWindow::fillScreenWith(const char* picture) {
    // A picture that can't be loaded adds nothing.
    engine::Sprite* logo = engine::Sprite::create(picture);
    if (!logo) return;
    const engine::Size screen = engine::Director::get().getVisibleSize();
    const engine::Size size = logo->getContentSize();
    logo->setPosition(screen.width / 2, screen.height / 2);
    // Each axis gets its own factor, so a 100x50 picture on a 200x200 screen grows 2 and 4 times.
    logo->setScale(screen.width / size.width, screen.height / size.height);
    GetRootNode()->addChild(logo);
}
