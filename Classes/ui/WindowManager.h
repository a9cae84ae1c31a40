#pragma once

#include <map>
#include <string>
#include <vector>

#include "base/Singleton.h"
#include "engine/SpriteFrames.h"
#include "ui/IWindow.h"

class UILayoutDataManager;

// A line in the list of windows: window<MailWindow>().
struct WindowEntry {
    IWindow* (*create)();
};
template <class T>
WindowEntry window() {
    return {[]() -> IWindow* { return new T; }};
}

// Slow devices have a lighter lobby: its layout and sheet of pictures are other files there.
std::string forThisDevice(const std::string& file);

// Owns the windows, one object of each, and finds them by name.
class WindowManager : public vestra_win::Singleton<WindowManager> {
public:
    // Makes all windows, in the order of the list.
    bool Init(const std::vector<WindowEntry>& windows);
    void Tick();
    void Destroy();

    // Takes the window over. One whose row in the table says that it is not used, or whose name is taken, is
    // dropped.
    void RegisterWindow(engine::Ref<IWindow> window);
    // Closes every window that is open.
    void HideAllWindow(bool = true);

    unsigned GetWindowCount() const { return unsigned(m_windows.size()); }
    IWindow* GetWindowByIndex(unsigned index) const;  // in the order of names; null behind the last one
    IWindow* GetWindowByName(const std::string& name) const;  // null for an unknown one
    bool IsWindowVisible(const std::string& name) const;
    UILayoutDataManager* GetUILayoutByWindowName(const std::string& name) const;  // null without a row

    // What a layout needs in memory before it is made.
    void LoadPictures(UILayoutDataManager& layout);

private:
    std::map<std::string, engine::Ref<IWindow>> m_windows;
    // Frames that windows want to keep although nobody shows them.
    std::map<std::string, engine::Ref<engine::SpriteFrame>> m_retained;
};
