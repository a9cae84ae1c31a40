#include "ui/GameScreen.h"

#include "ui/WindowManager.h"

bool GameScreen::IsWindowVisible(const std::string& name) {
    return WindowManager::m_pMySelf && WindowManager::m_pMySelf->IsWindowVisible(name);
}

void GameScreen::HideAllWindow() {
    if (WindowManager::m_pMySelf) WindowManager::m_pMySelf->HideAllWindow();
}
