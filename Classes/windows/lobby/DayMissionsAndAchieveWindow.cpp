/*
 * Holds the two tab buttons and decides which of the two windows lies over the frame. Choosing a
 * tab pushes that window's open event; the daily missions leave by themselves when another window
 * announces itself with kMissionTabOpened. Leaving the frame closes both windows and then the
 * frame.
 */
#include "windows/lobby/DayMissionsAndAchieveWindow.h"

#include "state/FunctionOpen.h"
#include "state/RedDots.h"
#include "systems/events/LobbyEvents.h"
#include "systems/events/SocialEvents.h"
#include "ui/GuideSystem.h"

using UtilityHelpFunction::isFunctionOpen;

static const char* const kButtons[] = {"Button_Daymission", "Button_Achieve"};

DayMissionsAndAchieveWindow::DayMissionsAndAchieveWindow() : IWindow("DayMissionsAndAchieveWindow") {
    handle({
        {EventId::kShowMissionTabs, Opens,
         [this](const Params& params) {
             showButtons();
             // Without a parameter the last tab returns; 1 means the achievements, and any other
             // number the daily missions.
             m_tabs.select(params.number(0, m_tab) == 1 ? 1 : 0);
         }},
        {EventId::kMissionTabsChanged, WhileOpen,
         [this](const Params& params) {
             showButtons();
             if (params.number(0) == 1) m_tabs.offerAgain();
         }},
        {EventId::kCloseMissionTabs, WhileOpen, [this] { Destroy(); }},
    });
}

void DayMissionsAndAchieveWindow::onLoad() {
    // Taken before showButtons moves anything, since these are the layout's own places.
    for (int i = 0; i < 2; ++i)
        m_places[i] = find(kButtons[i])->getPosition();
    m_tabs = Tabs(*this, {kButtons[0], kButtons[1]});
    m_tabs.onSelect([this](int tab) { showTab(tab); });
    for (const char* name : {"Panel_empty", "Button_Back"})
        bindClick(name, [] {
            GuideSystem::m_pMySelf->Next();
            // Both windows are told, whichever is open, and the frame goes after them.
            PushEvent(EventId::kLeaveDayMissions);
            PushEvent(EventId::kCloseAchievements);
            PushEvent(EventId::kCloseMissionTabs);
            PushEvent(EventId::kAskForReminders);
        });
}

// Whatever is open moves up to the first place.
void DayMissionsAndAchieveWindow::showButtons() {
    const RedDot dots[] = {RedDot::DailyMissions, RedDot::Achievements};
    const int functions[] = {FunctionId::DailyMissions, FunctionId::Achievements};
    int place = 0;
    // If only the achievements are open, their button takes m_places[0]; a hidden button uses up
    // no place.
    for (int i = 0; i < 2; ++i) {
        const bool isOpen = isFunctionOpen(functions[i]);
        part(kButtons[i]).setDot("Image_red_tip", dots[i]);
        setShown(kButtons[i], isOpen);
        if (isOpen) find(kButtons[i])->setPosition(m_places[place++]);
    }
}

void DayMissionsAndAchieveWindow::showTab(int tab) {
    const engine::Color3B kChosen(206, 243, 255), kOther(54, 192, 237);
    m_tab = tab;
    for (int i = 0; i < 2; ++i)
        setTextColor(kButtons[i], i == tab ? kChosen : kOther);
    PushEvent(tab == 0 ? EventId::kOpenDayMissions : EventId::kOpenAchievements);
}
