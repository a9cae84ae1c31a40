#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/Node.h"
#include "systems/Countdown.h"
#include "ui/Form.h"
#include "ui/Params.h"

// A screen or a pop-up. There is one object of each class from the start of the game to its end; its widgets
// are there only while it is open. An event opens it: the layout is loaded, onLoad() looks up and binds what
// it needs, and the event's handler fills it in. Destroy() takes the widgets away again.
//
//     MailWindow::MailWindow() : IWindow("MailWindow") {
//         handle({{EventId::kShowMails, Opens, [this] { showMails(); }},
//                 {EventId::kMailsChanged, WhileOpen, [this] { showMails(); }}});
//     }
//     void MailWindow::onLoad() {
//         bindClick("Button_7", [] { send(CS21705()); });
//     }
//
// docs/windows.md shows a whole window with its layout and its play script.
class IWindow : public engine::Node, public Form {
public:
    static constexpr int kRootTag = 8888;  // of each window's widget on the layer of the UI system

    explicit IWindow(const std::string& name) : m_name(name) {}

    const std::string& GetWindowName() const { return m_name; }
    bool IsLoad() const { return m_loaded; }
    engine::Widget* GetRootNode() const { return widget(); }
    bool IsVisible() const { return m_visible && !m_fadingOut; }
    bool IsFadein() const { return m_fadingIn; }
    // Fades out or shrinks: an event that opens the window now opens it anew.
    bool IsLeaving() const { return m_fadingOut || m_shrinking; }

    // While the answer to a poll is handled, windows neither open nor close: see systems/Requests.h.
    bool isLeftAlone() const;

    // What the window manager and the UI system call. Init registers the events of handle().
    virtual bool Init();
    bool Load();  // false, and a line in the log, when there is no layout
    void Tick();
    virtual void OnEventHandler(int id, EventParams& params);

    // Windows with event rows need neither of these two.
    void RegisterEvent(int id, bool onlyWhenLoaded);
    void Show(bool visible);

    // Closes at once. May be called at any time, also twice and from inside the window's own buttons.
    void Destroy();
    // Closes as pop-ups do: the widget shrinks, and nothing on the screen can be touched meanwhile.
    void BackInDestory() { BackInDestory(findIfThere("root")); }
    void BackInDestory(engine::Node* shrinking);
    void Fadein(float seconds);
    void Fadeout(float seconds);  // and closes

    // After a request: isWaiting() until its reply has come. `refused` runs instead when none will, whatever
    // the reason. The next call takes the place of this one; closing ends both.
    //     send(CS23711());
    //     waitForReply([this] { stopRolling(); });
    void waitForReply(std::function<void()> refused = nullptr);
    bool isWaiting() const { return m_isWaiting; }
    // The request was a quiet one; now the player waits for it.
    void showWaiting() const;

    // Numbers become texts by themselves.
    template <class... Values>
    static void PushEvent(int id, const Values&... values) {
        EventSystem::m_pMySelf->PushEvent(id, EventParams{_to_event_param_(values)...});
    }

    // Agreed with callers elsewhere
    bool IsFadeout() const { return m_fadingOut; }

protected:
    enum When {
        Opens,      // loads the window if need be and shows it
        Loads,      // the same without showing it
        WhileOpen,  // reaches it only while it is loaded
    };
    struct EventRow {
        EventRow(int id, When when) : id(id), when(when) {}
        EventRow(int id, When when, std::function<void()> handler)
            : id(id), when(when), handler([handler](const Params&) { handler(); }) {}
        EventRow(int id, When when, std::function<void(const Params&)> handler)
            : id(id), when(when), handler(std::move(handler)) {}

        int id;
        When when;
        std::function<void(const Params&)> handler;
    };

    // For the constructor: the events that the window hears.
    void handle(std::vector<EventRow> rows);
    // For the constructor of a window that comes and goes beside what the player does, a line of notices for
    // example: also when the answer to a poll says so.
    void comeAnytime() { m_comesAnytime = true; }
    // For the constructor of a window that fills the screen: it closes the others of its kind when it opens,
    // and closes when one of them does.
    void fillScreen();
    // For the constructor: when the player leaves through a link, this event brings the window back
    // afterwards. `save` notes what it was showing.
    void comeBackBy(int showEvent, std::function<void()> save = nullptr);

    // The widgets are there, hidden. Pointers to them are good until onClose.
    virtual void onLoad() {}
    virtual void onTick() {}
    // Once for every onLoad, while the widgets are still there.
    virtual void onClose() {}

    // Plays an animation of the layout. `end` runs after it, unless the window has closed before.
    void playAnimation(const std::string& name, std::function<void()> end = nullptr);
    // Runs once, later, unless the window has closed before.
    void after(float seconds, std::function<void()> action);

    // A text that shows the time left, in one of the patterns of to_format_time ("mm:ss"). `end` runs once,
    // when the time is over. The next countdown for the same text takes the place of this one.
    void showCountdown(const std::string& text, const Countdown& countdown, const std::string& pattern,
                       std::function<void()> end = nullptr);
    // The same for times that are shown in another way: `show` hears every new number of seconds.
    void countDown(const std::string& key, const Countdown& countdown, std::function<void(int seconds)> show,
                   std::function<void()> end = nullptr);

private:
    struct RunningClock {
        std::string key;
        Countdown countdown;
        std::function<void(int)> show;
        std::function<void()> end;
        int shown = -1;
        bool ended = false;
    };

    bool hasLayout() const;
    bool loadLayout();
    void appear();
    void tickFades();
    void tickClocks();
    static void showSeconds(RunningClock& clock);

    const std::string m_name;
    std::string m_layoutFile;
    std::vector<EventRow> m_events;
    std::vector<std::shared_ptr<RunningClock>> m_clocks;
    int m_animation = 0;  // the one that the window appeared with
    int m_fadeFrames = 0;
    bool m_fillsScreen = false;
    bool m_comesAnytime = false;
    bool m_loaded = false;
    bool m_visible = false;
    bool m_fadingIn = false;
    bool m_fadingOut = false;
    bool m_shrinking = false;
    bool m_closing = false;  // onClose is at work
    bool m_isWaiting = false;
    long long m_waitsFor = 0;  // the request: an answer to one before the last means nothing any more
};
