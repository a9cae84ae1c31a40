/*
 * Carries requests made through the Screen interface to the windows, tips and guide that answer
 * them. While the object lives, it also supplies the handler that shows message boxes. Calls to
 * the window manager and the guide are dropped when these do not exist, so callers need not know
 * whether they are up.
 */
#include "ui/GameScreen.h"

#include <climits>

#include "systems/MessageBox.h"
#include "ui/CusMessageBox.h"
#include "ui/GuideSystem.h"
#include "ui/RewardShowBox.h"
#include "ui/WidgetFightPowerTip.h"
#include "ui/WidgetMessageBox.h"
#include "ui/WidgetTip.h"
#include "ui/WindowManager.h"

GameScreen::GameScreen() {
    setMessageBoxHandler(
        [](const std::string& text, MessageBoxType type, MessageBoxAction confirm, MessageBoxAction cancel) {
            WidgetMessageBox::DoModal("", text, type, std::move(confirm), std::move(cancel));
        });
}

// Clears the handler whoever set it, so a second GameScreen must not be destroyed while the first
// is still needed.
GameScreen::~GameScreen() {
    setMessageBoxHandler(nullptr);
}

void GameScreen::ShowTip(const std::string& text) {
    WidgetTip::ShowTip(text);
}

void GameScreen::ShowFightPowerTip(int64_t difference) {
    // The tip takes an int, so a larger gain is cut to its maximum: 3000000000 is passed as
    // 2147483647.
    WidgetFightPowerTip::ShowTip(int(std::min<int64_t>(difference, INT_MAX)));
}

void GameScreen::ShowRewards(const std::vector<GoodsItem>& rewards, std::function<void()> onClosed) {
    RewardShowBox::DoModal(rewards, std::move(onClosed));
}

void GameScreen::ShowGain(const std::vector<GoodsItem>& rewards, std::function<void()> onClosed) {
    RewardShowBox::ShowGain(rewards, std::move(onClosed));
}

void GameScreen::Ask(const std::string& question, std::function<void()> onYes) {
    CusMessageBox* box = CusMessageBox::create(1, true);
    // Without a box the question goes to the base class. onYes has not been moved from yet at this
    // point.
    if (!box) return Screen::Ask(question, std::move(onYes));
    const auto frame = engine::TextureSource::Frame;
    box->setInfoText(question);
    box->setBtRes_Left("quxiao_normal.png", "quxiao_selected.png", "quxiao_selected.png", frame);
    box->setBtRes_Right("queding_normal.png", "queding_selected.png", "queding_selected.png", frame);
    // Only the right button gets an action here: the left one has none to tell the caller that the
    // answer was no.
    box->setCallBackTow_R(std::move(onYes));
    box->show();
}

bool GameScreen::IsWindowVisible(const std::string& name) {
    // Without a manager no window counts as visible.
    return WindowManager::m_pMySelf && WindowManager::m_pMySelf->IsWindowVisible(name);
}

void GameScreen::HideAllWindow() {
    if (WindowManager::m_pMySelf) WindowManager::m_pMySelf->HideAllWindow();
}

void GameScreen::GuideNext(const char* who) {
    if (GuideSystem::m_pMySelf) GuideSystem::m_pMySelf->Next(who);
}

void GameScreen::StartGuide(int guideType) {
    if (GuideSystem::m_pMySelf) GuideSystem::m_pMySelf->StartGuide(guideType);
}

void GameScreen::AssignUserGuideData(const std::vector<int>& passedGuides) {
    // The list is not kept here: if the guide does not exist yet, the call has no effect and has
    // to be made again later.
    if (GuideSystem::m_pMySelf) GuideSystem::m_pMySelf->AssignUserGuideData(passedGuides);
}
