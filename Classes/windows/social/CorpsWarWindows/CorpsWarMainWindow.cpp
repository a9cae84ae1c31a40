/*
 * Opens and closes on its two events; the back button pushes the closing event instead of
 * destroying the window itself.
 */
#include "windows/social/CorpsWarWindows/CorpsWarMainWindow.h"

#include "systems/events/SocialEvents.h"

CorpsWarMainWindow::CorpsWarMainWindow() : IWindow("CorpsWarMainWindow") {
    handle({
        {EventId::kShowCorpsWar, Opens},
        {EventId::kCloseCorpsWar, WhileOpen, [this] { Destroy(); }},
    });
}

void CorpsWarMainWindow::onLoad() {
    bindClick("back", [] { PushEvent(EventId::kCloseCorpsWar); });
}
