#pragma once

#include <deque>
#include <map>
#include <memory>
#include <set>
#include <string>
#include <type_traits>
#include <vector>

#include "base/Singleton.h"

// The texts that travel with an event, at most ten.
using EventParams = std::vector<std::string>;

// `tag` is what the handler was registered with: the UI system puts the window's name there. Each handler
// gets a parameter list of its own, which it may change.
using EventHandler = void (*)(int id, const std::string& tag, EventParams& params);

// The switch through which all parts of the game talk: whoever has news pushes an event, and every handler of
// its id runs at once, in the order of registration. Main thread only; workers hand their results over by
// queues.
class EventSystem : public vestra_win::Singleton<EventSystem> {
public:
    bool Init();
    void Tick();  // delivers what PushEvent2 has queued, also what is queued meanwhile
    void Destroy();

    // The same pair may be registered several times and is then called as often.
    void RegisterEventHandler(int id, EventHandler handler, const std::string& tag = "");
    // Takes back the first registration of this handler. Possible at any time: a handler removed while its
    // event is on the way is not called any more, one added then waits for the next event.
    void UnRegisterEventHandler(int id, EventHandler handler);

    // Returns when the last handler has returned. An event that nobody hears leaves a line in the log, the
    // first time. Numbers become texts with _to_event_param_.
    void PushEvent(int id, const EventParams& params);
    template <class... Texts>
    void PushEvent(int id, const Texts&... texts) {
        static_assert(sizeof...(Texts) <= 10, "an event carries up to ten texts");
        PushEvent(id, EventParams{std::string(texts)...});
    }

    // The same, in the next tick.
    void PushEvent2(int id, const EventParams& params);
    template <class... Texts>
    void PushEvent2(int id, const Texts&... texts) {
        static_assert(sizeof...(Texts) <= 10, "an event carries up to ten texts");
        PushEvent2(id, EventParams{std::string(texts)...});
    }

private:
    struct Registration {
        EventHandler handler;
        std::string tag;
        bool removed = false;
    };
    using Registrations = std::vector<std::shared_ptr<Registration>>;

    struct DelayedEvent {
        int id;
        EventParams params;
    };

    // A list is replaced, never changed, while an event walks it.
    std::map<int, std::shared_ptr<Registrations>> m_handlers;
    std::set<int> m_unheard;  // pushed to nobody, and the log says so
    std::deque<DelayedEvent> m_delayed;
};

// A value as the text in which it travels: whole numbers in decimal, booleans as 1 or 0, fractions with six
// decimals, a char as itself.
std::string _to_event_param_(bool value);
std::string _to_event_param_(char value);
std::string _to_event_param_(unsigned char value);
std::string _to_event_param_(int value);
std::string _to_event_param_(unsigned short value);
std::string _to_event_param_(unsigned int value);
std::string _to_event_param_(long value);
std::string _to_event_param_(unsigned long value);
std::string _to_event_param_(long long value);
std::string _to_event_param_(unsigned long long value);
std::string _to_event_param_(double value);
std::string _to_event_param_(const char* value);
std::string _to_event_param_(const std::string& value);
