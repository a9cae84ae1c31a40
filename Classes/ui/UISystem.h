#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Node.h"
#include "systems/EventSystem.h"

class GameScreen;
class StatisticsLine;
class WindowManager;
struct WindowEntry;

// Hosts all windows: the layer they are shown on, their manager, and the way that events take to them. A
// window is opened by pushing one of its events; there is no other way.
class UISystem : public vestra_win::Singleton<UISystem> {
public:
    // The windows of the game, from upper floors: windows/WindowList.h.
    explicit UISystem(const std::vector<WindowEntry>& windows);
    ~UISystem();

    bool Init();  // needs the tables and a scene
    void Tick();
    void Destroy();

    engine::Node* GetUILayer() const { return m_layer; }
    // The player has left: questions, rewards and whatever else lies over the windows go without an answer.
    void closeQuestions();
    void closeBoxes();
    void stopUIEvent() { m_stopped = true; }  // no event reaches a window any more

    // Events of the first kind load a closed window and then reach it; those of the second reach it only
    // while it is loaded. A window's registrations last until Destroy.
    void RegisterUIEvent(int id, const std::string& windowName);
    void RegisterUIEvent2(int id, const std::string& windowName);

    bool hears(int id) const;  // whether there is a window for this event, be it open or not

    // For code that is no window. Numbers become texts by themselves.
    template <class... Values>
    static void PushEvent(int id, const Values&... values) {
        EventSystem::m_pMySelf->PushEvent(id, EventParams{_to_event_param_(values)...});
    }

    // The same for an event that opens a window: false when none has opened, because there is none yet or the
    // package has switched it off. Whoever has closed others for it must lead the player back.
    template <class... Values>
    bool Open(int id, const Values&... values) {
        PushEvent(id, values...);
        return hasOpened(id);
    }

private:
    bool hasOpened(int id) const;
    static void OnUISystemEventHandler(int id, const std::string& tag, EventParams& params);
    static void OnUISystemEventHandler2(int id, const std::string& tag, EventParams& params);
    void registerEvent(int id, EventHandler handler, const std::string& windowName);

    const std::vector<WindowEntry>& m_windows;
    std::unique_ptr<WindowManager> m_manager;
    std::unique_ptr<GameScreen> m_screen;
    std::unique_ptr<StatisticsLine> m_statistics;
    engine::Ref<engine::Node> m_layer;
    std::vector<std::pair<int, EventHandler>> m_registrations;
    std::vector<std::pair<int, std::string>> m_openers;  // events, and the windows that they open
    bool m_stopped = false;
};
