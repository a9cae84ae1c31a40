#pragma once

#include "systems/events/SocialEvents.h"
#include "ui/IWindow.h"

// A window that stands below the tabs of the hero league's hub. Of these only one is open at a time: whoever
// opens sends the others away. An onLoad of its own calls this one first.
class LeaguePage : public IWindow {
protected:
    explicit LeaguePage(const std::string& name) : IWindow(name) {
        handle({{EventId::kLeaguePageOpened, WhileOpen, [this](const Params& params) {
                     if (params.text(0) != GetWindowName()) Destroy();
                 }}});
    }

    void onLoad() override { PushEvent(EventId::kLeaguePageOpened, GetWindowName()); }
};
