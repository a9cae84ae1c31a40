/*
 * Keeps track of the screen in charge and gives default answers, mostly lines in the log. Each
 * screen puts itself on top when made and remembers the one before, which returns when it goes.
 */
#include "state/Screen.h"

#include "systems/LoggerSystem.h"
#include "systems/MessageBox.h"

static Screen* g_screen = nullptr;

Screen::Screen() : m_previous(g_screen) {
    g_screen = this;
}

Screen::~Screen() {
    // Screens have to go in the reverse order of their making, because m_previous isn't adjusted
    // when a lower one goes.
    if (g_screen == this) g_screen = m_previous;
}

Screen& Screen::get() {
    struct Nothing : Screen {};
    // The constructor enters the new object in g_screen, so nothing is assigned here.
    if (!g_screen) new Nothing;  // for as long as the program runs
    return *g_screen;
}

void Screen::ShowTip(const std::string& text) {
    LoggerSystem::LogInfo("No screen for the tip: %s\n", text.c_str());
}

void Screen::ShowFightPowerTip(int64_t difference) {
    LoggerSystem::LogInfo("No screen for the change of power: %lld\n", static_cast<long long>(difference));
}

void Screen::ShowRewards(const std::vector<GoodsItem>& rewards, std::function<void()> onClosed) {
    LoggerSystem::LogInfo("No screen for %zu rewards\n", rewards.size());
    // Nobody will close a box, so what waits for that goes on at once.
    if (onClosed) onClosed();
}

void Screen::ShowGain(const std::vector<GoodsItem>& rewards, std::function<void()> onClosed) {
    // A virtual call: a screen that overrides only ShowRewards gets these too.
    ShowRewards(rewards, std::move(onClosed));
}

void Screen::Ask(const std::string& question, std::function<void()> onYes) {
    showMessageBox(question, MessageBoxType::ConfirmCancel, std::move(onYes));
}

bool Screen::IsWindowVisible(const std::string& name) {
    return false;
}

void Screen::HideAllWindow() {}

void Screen::GuideNext(const char*) {}

void Screen::StartGuide(int guideType) {
    LoggerSystem::LogInfo("No screen for the tutorial %d\n", guideType);
}

void Screen::AssignUserGuideData(const std::vector<int>& passedSteps) {}
