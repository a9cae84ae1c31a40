/*
 * Shows the local player's advert pictures one by one, taking each name off the front of a shared
 * queue. Opening pushes kNextLobbyAdvert, so the first picture comes by the same path as the later
 * ones. The OK button asks for the next, or for the close once the queue is empty. The ignore
 * button just flips a flag, which onClose turns into a stored date.
 */
#include "windows/lobby/AdEnterGameWindow.h"

#include "state/LocalPlayerDataManager.h"
#include "systems/SettingKeys.h"
#include "systems/TimeSystem.h"
#include "systems/events/LobbyEvents.h"

static std::deque<std::string>& pictures() {
    return localPlayer().getAdvertPics();
}

AdEnterGameWindow::AdEnterGameWindow() : IWindow("AdEnterGameWindow") {
    handle({
        {EventId::kShowLobbyAdvert, Opens, [] { PushEvent(EventId::kNextLobbyAdvert); }},
        {EventId::kNextLobbyAdvert, WhileOpen, [this] { showNext(); }},
        {EventId::kCloseLobbyAdvert, WhileOpen,
         [this] {
             Destroy();
             PushEvent(EventId::kLobbyAdvertClosed);
         }},
    });
}

void AdEnterGameWindow::onLoad() {
    bindClick("adentergame/ok",
              [] { PushEvent(pictures().empty() ? EventId::kCloseLobbyAdvert : EventId::kNextLobbyAdvert); });
    bindClick("adentergame/ignore", [this] {
        m_isIgnored = !m_isIgnored;
        find("adentergame/ignore")->setBright(!m_isIgnored);
    });
}

void AdEnterGameWindow::showNext() {
    engine::ImageView* picture = engine::ImageView::create();
    bool isThere = false;
    // Of three names whose first fails to load, this pass removes two, shows the second and leaves
    // the third for the next tap. If nothing loads, the window asks to be closed.
    while (!isThere && !pictures().empty()) {  // one that the package lacks is left out
        isThere = picture->loadTexture(pictures().front());
        pictures().pop_front();
    }
    if (!isThere) return PushEvent(EventId::kCloseLobbyAdvert);
    engine::Widget* place = find("adentergame/pic");
    place->removeAllChildren();
    place->addChild(picture);
}

void AdEnterGameWindow::onClose() {
    if (!m_isIgnored) return;
    m_isIgnored = false;
    const std::string player = localPlayer().GetPlayerId_String();
    const std::tm today = TimeSystem::GetCurrentLocalDate();
    VariableSystem& settings = *VariableSystem::m_pMySelf;
    // The year is stored beside the day of the year, since the day alone would match again a year
    // later: 1 February 2025 becomes 125 and 31.
    settings.SetVariable(VariableSystem::ConfigType::Account, player.c_str(),
                         SettingKey::kAdvertIgnoredYearKey, today.tm_year);
    settings.SetVariable(VariableSystem::ConfigType::Account, player.c_str(),
                         SettingKey::kAdvertIgnoredDayKey, today.tm_yday);
}
