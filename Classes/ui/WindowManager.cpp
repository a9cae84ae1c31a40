#include "ui/WindowManager.h"

#include "engine/Clock.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "systems/DeviceGrade.h"
#include "systems/LoggerSystem.h"
#include "tables/DBSystem.h"
#include "tables/WindowTables.h"

using namespace engine;

std::string forThisDevice(const std::string& file) {
    if (UtilityHelpFunction::getOptimizeGrade() > 1) return file;
    std::string name = file.substr(file.rfind('/') + 1);
    if (name == "lobby.plist") return "ql_resource/ui/lobby/lobbyLow.plist";
    if (name == "lobby.LayoutJson") return "ql_resource/ui/lobby_Low.LayoutJson";
    return file;
}

bool WindowManager::Init(const std::vector<WindowEntry>& windows) {
    m_windows.clear();
    for (const WindowEntry& entry : windows)
        RegisterWindow(entry.create());
    return true;
}

void WindowManager::RegisterWindow(Ref<IWindow> window) {
    const std::string& name = window->GetWindowName();
    const UIWindowItemData* row = UIWindowDataManager::m_pMySelf->GetWindowByName(name);
    if (row && row->m_bNotCreated) return;
    if (!row) log("%s has no row in the table of windows and cannot open", name.c_str());
    if (!m_windows.emplace(name, window).second) {
        log("There are two windows called %s: the second one is not used", name.c_str());
        return;
    }
    window->Init();
}

void WindowManager::Tick() {
    for (auto& [name, window] : m_windows)
        if (window->IsLoad()) window->Tick();
}

void WindowManager::HideAllWindow(bool) {
    // A window that closes may open the one it came from.
    for (int pass = 0; pass < 3; ++pass)
        for (auto& [name, window] : m_windows)
            window->Destroy();
}

void WindowManager::Destroy() {
    HideAllWindow();
    m_windows.clear();
    m_retained.clear();
}

IWindow* WindowManager::GetWindowByIndex(unsigned index) const {
    return index < m_windows.size() ? std::next(m_windows.begin(), index)->second.get() : nullptr;
}

IWindow* WindowManager::GetWindowByName(const std::string& name) const {
    auto window = m_windows.find(name);
    return window == m_windows.end() ? nullptr : window->second.get();
}

bool WindowManager::IsWindowVisible(const std::string& name) const {
    IWindow* window = GetWindowByName(name);
    return window && window->IsVisible();
}

UILayoutDataManager* WindowManager::GetUILayoutByWindowName(const std::string& name) const {
    return DBSystem::m_pMySelf->GetUILayoutDataManagerByName(name);
}

void WindowManager::LoadPictures(UILayoutDataManager& layout) {
    for (const std::string& sheet :
         {forThisDevice(layout.GetPreLoadBGImageResourceName()), layout.GetPreLoadUIResourceName()}) {
        if (sheet.empty()) continue;
        int64_t start = Clock::microseconds();
        SpriteFrames::get().add(sheet);
        LoggerSystem::LogTrace("Resource:loading %s, time=%f\n", Files::get().fullPath(sheet).c_str(),
                               double(Clock::microseconds() - start) / 1e6);
    }
    for (const std::string& name : layout.GetRetainSpriteFrames())
        if (SpriteFrame* frame = SpriteFrames::get().find(name)) m_retained.emplace(name, frame);
}
